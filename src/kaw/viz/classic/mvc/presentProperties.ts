import isPlainObject from '../../../base/util/isPlainObject.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import definitions from '../manifests/definitions.ts';
import type { PropertyDefinition, PropertyDefinitions } from '../manifests/types.ts';
import type { Module } from '../modules/contract.ts';

type Categories = Readonly<Record<string, PropertyDefinitions>>;

/**
 * The properties of a chart as its modules have them now, by category, as far as users may set them. Of
 * several modules at one place the first speaks for all.
 */
function presentProperties(
  modules: Readonly<Record<string, Module>>,
  all: Categories,
): PropertyTree {
  const properties: PropertyTree = {};

  for (const [path, module] of Object.entries(modules)) {
    const values = module.getProperties?.() ?? module.properties?.();
    const place = path.replace('[0]', '');

    if (values && Object.keys(values).length > 0 && !/^[^[]*\[[1-9]/.test(path)) {
      for (const [category, own] of Object.entries(all)) {
        if ((own as { moduleRefPath?: unknown }).moduleRefPath === place) {
          const group = { supportedValueType: 'Object', supportedValues: own };
          properties[category] = merge(definitions.defaultsOf(own), values, group);
        }
      }
    }
  }
  return properties;
}

/** Takes those values that the definitions know, each only where it is of the default's kind. */
// biome-ignore lint/suspicious/noExplicitAny: records of properties, and all that they hold
function merge(defaults: any, values: any, definition?: PropertyDefinition): unknown {
  if (definition?.uncheck) {
    return ObjectUtils.clone(values);
  }
  const hasGeneral = Boolean(values?.general && defaults.layout);
  const { layout, ...others } = defaults;
  const known = hasGeneral ? { ...others, general: { layout } } : defaults;
  const result = ObjectUtils.clone(known);

  for (const name of Object.keys(known).filter((member) => Object.hasOwn(values ?? {}, member))) {
    const value = values[name];

    if (isPlainObject(known[name])) {
      result[name] = merge(known[name], value, memberOf(definition, name));
    } else if (fits(value, known[name])) {
      result[name] = value;
    }
  }
  if (!hasGeneral) {
    return result;
  }
  const { general, ...rest } = result;
  return { ...rest, layout: general.layout ?? {} };
}

function memberOf(definition: PropertyDefinition | undefined, name: string) {
  return (definition && definitions.membersOf(definition)?.[name]) ?? undefined;
}

function fits(value: unknown, known: unknown): boolean {
  return (
    value === null ||
    (Array.isArray(value) ? Array.isArray(known) : value !== undefined && typeof value !== 'object')
  );
}

export default presentProperties;
