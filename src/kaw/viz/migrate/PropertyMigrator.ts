import isEmptyObject from '../../base/util/isEmptyObject.ts';
import isPlainObject from '../../base/util/isPlainObject.ts';
import ObjectPath from '../../base/util/ObjectPath.ts';
import ObjectUtils from '../framework/common/util/ObjectUtils.ts';
import type { Migrator } from './ChartDocument.ts';
import PropertyPath from './PropertyPath.ts';

/** Moves and converts properties by a model. What the document has at a new path already stays. */

export type PropertyAction =
  | { action: 'rename'; to: string }
  | { action: 'changeFormatString' }
  | { action: 'migrateSeriesStyle'; to: string; subProp: 'line' | 'area' };

/**
 * Scope → old path → action, in the order of their application. A scope is a chart type; "all" and
 * "common" hold for every type.
 */
export type PropertyModel = Record<string, { properties: Record<string, PropertyAction> }>;

interface Rule {
  path: string[];
  action: PropertyAction;
}

type Members = Record<string, unknown>;

const PropertyMigrator = {
  factory(model: PropertyModel): Migrator {
    const scopes = new Map<unknown, Rule[]>(
      Object.entries(model).map(([scope, { properties }]) => [
        scope,
        Object.entries(properties).map(([path, action]) => ({ path: path.split('.'), action })),
      ]),
    );

    return {
      migrate(document) {
        const { properties, type } = document;
        if (isPlainObject(properties)) {
          for (const scope of ['all', 'common', type]) {
            scopes.get(scope)?.forEach((rule) => void apply(properties, rule));
          }
        }
        return document;
      },
    };
  },
};

function apply(properties: Members, { path, action }: Rule): void {
  const old = ObjectPath.get<unknown>(path, properties);
  // the format strings of all versions are read as they are
  if (
    old === undefined ||
    action.action === 'changeFormatString' ||
    !PropertyPath.canHold(properties, action.to)
  ) {
    return;
  }

  const present = ObjectPath.get<unknown>(action.to, properties);
  const value =
    action.action === 'rename'
      ? underlay(present, old)
      : addToSeriesStyle(present, old, action.subProp);
  if (value !== undefined) {
    ObjectPath.set(action.to, value, properties);
  }
  PropertyPath.remove(properties, path);
}

/** The present value; the old one where there is none, member by member. */
function underlay(present: unknown, old: unknown): unknown {
  if (isPlainObject(present) && isPlainObject(old)) {
    return ObjectUtils.extendByRepalceArray(true, {}, old, present);
  }
  return present === undefined ? old : present;
}

/** The old style's rules come last, since the first rule that sets a property wins. */
function addToSeriesStyle(present: unknown, old: unknown, part: string): unknown {
  if (!isPlainObject(old) || isEmptyObject(old)) {
    return present;
  }

  const toPart = (rule: Members | null) => ({
    ...rule,
    properties: { [part]: rule?.properties ?? {} },
  });
  const { rules, others } =
    'rules' in old || 'others' in old ? old : { rules: null, others: { properties: old } };
  const style: Members = isPlainObject(present) ? present : {};
  if (Array.isArray(rules)) {
    style.rules = [...(Array.isArray(style.rules) ? style.rules : []), ...rules.map(toPart)];
  }
  if (others) {
    style.others = underlay(style.others, toPart(others));
  }
  return style;
}

export default PropertyMigrator;
