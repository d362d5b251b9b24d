import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { ModuleEntry } from '../modules/Manifest.ts';
import definitions from './definitions.ts';
import type { PropertyDefinition, PropertyDefinitions } from './types.ts';

/**
 * What can be set up in a chart type: for each category the definitions of its module, as the type has
 * changed them and with the type's values as defaults. Each category knows the path of its module.
 */
function collectProperties(entries: readonly ModuleEntry[]): Record<string, PropertyDefinitions> {
  const categories: Record<string, PropertyDefinitions> = {};

  for (const { module, config, moduleRef, subModules } of entries) {
    const { propertyCategory, propertiesOverride, properties } = config.configure ?? {};

    if (propertyCategory) {
      const own = ObjectUtils.clone(module.properties ?? {});

      override(own, propertiesOverride);
      setDefaults(own, properties);
      Object.defineProperty(own, 'moduleRefPath', { value: moduleRef });
      categories[propertyCategory] = own;
    }
    Object.assign(categories, collectProperties(subModules));
  }
  return categories;
}

/** Changes definitions in place. Removes what is hidden, and groups of which nothing is left. */
function override(all: PropertyDefinitions, changes: PropertyTree | null | undefined): void {
  for (const [name, definition] of Object.entries(all)) {
    const change = changes?.[name] ?? {};

    if (!definition || !isOffered(definition, change)) {
      delete all[name];
    }
  }
}

function isOffered(definition: PropertyDefinition, change: PropertyTree): boolean {
  // a group's change also holds those of its members, by their names
  const memberNames = Object.keys(definitions.membersOf(definition) ?? {});
  const own = Object.entries(change).filter(([name]) => !memberNames.includes(name));
  ObjectUtils.extend(true, definition, Object.fromEntries(own));

  if (definition.isExported === false && !definition.uncheck) {
    return false;
  }
  const members = definitions.membersOf(definition);
  if (members) {
    override(members, change);
  }
  return !members || Object.keys(members).length > 0;
}

function setDefaults(all: PropertyDefinitions, values: PropertyTree | null | undefined): void {
  for (const [name, definition] of definitions.entries(all)) {
    const members = definitions.membersOf(definition);
    const value = values?.[name];

    if (members) {
      setDefaults(members, value);
    } else if (value !== undefined) {
      definition.defaultValue = ObjectUtils.clone(value);
    }
  }
}

export default collectProperties;
