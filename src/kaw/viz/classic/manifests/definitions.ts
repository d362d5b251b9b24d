import isPlainObject from '../../../base/util/isPlainObject.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type { PropertyDefinition, PropertyDefinitions } from './types.ts';

/** Walks through the definitions of properties. One that is null has been taken away. */
const definitions = {
  /** The definitions within a group; nothing for a single property. */
  membersOf({ supportedValueType, supportedValues }: PropertyDefinition) {
    return supportedValueType === 'Object' && isPlainObject(supportedValues)
      ? (supportedValues as PropertyDefinitions)
      : undefined;
  },

  /** Those that are there, by name. */
  entries(all: PropertyDefinitions | null | undefined): [string, PropertyDefinition][] {
    return Object.entries(all ?? {}).filter((entry): entry is [string, PropertyDefinition] =>
      Boolean(entry[1]),
    );
  },

  /** Writes into each definition under which name it stands. */
  addNames(all: PropertyDefinitions | null | undefined): void {
    for (const [name, definition] of definitions.entries(all)) {
      definition.name ??= name;
      definitions.addNames(definitions.membersOf(definition));
    }
  },

  /** A new tree of the default values. */
  defaultsOf(all: PropertyDefinitions | null | undefined): Record<string, unknown> {
    const defaults = definitions.entries(all).map(([name, definition]) => {
      const members = definitions.membersOf(definition);
      const value = members
        ? definitions.defaultsOf(members)
        : ObjectUtils.clone(definition.defaultValue);
      return [name, value];
    });
    return Object.fromEntries(defaults);
  },
};

export default definitions;
