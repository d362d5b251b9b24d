import isEmptyObject from '../../../base/util/isEmptyObject.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import type { ChartDocument } from '../../migrate/ChartDocument.ts';
import PropertyPath from '../../migrate/PropertyPath.ts';

type Members = Record<string, unknown>;

type PropertyRule = { action: 'rename'; to: string } | { action: 'remove' };

/** What changed in saved charts from one version to the next. */
export interface VersionModel {
  fromVersion: string;
  toVersion: string;
  /** By chart type, or for "all", from each old path to what becomes of it. */
  charts: Record<string, { properties?: Record<string, PropertyRule> }>;
}

export interface VersionMigrator {
  readonly fromVersion: string;
  /** Answers a new record, which shares its properties with the given one. */
  migrate(record: ChartDocument): ChartDocument;
}

const BaseMigrator = {
  factory({ fromVersion, toVersion, charts }: VersionModel): VersionMigrator {
    return {
      fromVersion,

      migrate(record) {
        for (const scope of [record.type ?? '', 'all']) {
          const rules = Object.hasOwn(charts, scope) ? charts[scope].properties : undefined;

          if (rules && isPlainObject(record.properties)) {
            for (const rule of Object.entries(rules)) {
              move(record.properties, ...rule);
            }
            prune(record.properties);
          }
        }
        return { ...record, version: toVersion };
      },
    };
  },
};

/** What is false, 0 or empty stays where it is. */
function move(properties: Members, path: string, rule: PropertyRule): void {
  const value = ObjectPath.get<unknown>(path, properties);

  if (!value || (rule.action === 'rename' && !PropertyPath.canHold(properties, rule.to))) {
    return;
  }
  if (rule.action === 'rename') {
    ObjectPath.set(rule.to, value, properties);
  }
  PropertyPath.remove(properties, path.split('.'));
}

/** Removes the records and lists that hold nothing, the innermost first, but for items of lists. */
function prune(holder: Members | unknown[]): void {
  for (const [name, member] of Object.entries(holder)) {
    if (Array.isArray(member) || isPlainObject(member)) {
      prune(member);
      if (!Array.isArray(holder) && isEmptyObject(member)) {
        delete holder[name];
      }
    }
  }
}

export default BaseMigrator;
