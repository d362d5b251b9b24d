import type { MetadataValue, SchemaElement } from '../metadata/types.ts';

/** What an input can offer as values, and where they come from. */
export interface ValueList {
  CollectionPath: { String: string };
  [member: string]: MetadataValue;
}

const VALUE_LIST = 'com.kaw.vocabularies.Common.v1.ValueList';

const metadataUtils = {
  /** The value lists of a property or parameter by their qualifiers; "" for the one without. */
  getValueLists(element: SchemaElement): Record<string, ValueList> {
    const lists = Object.entries(element).flatMap(([term, value]) => {
      const [name, qualifier = ''] = term.split('#');
      return name === VALUE_LIST ? [[qualifier, value]] : [];
    });
    return Object.fromEntries(lists);
  },

  /** The position of a record, by its name; -1 if there is none. */
  findIndex(records: SchemaElement[] | undefined, name: string, member = 'name'): number {
    return (records ?? []).findIndex((record) => record[member] === name);
  },
};
export default metadataUtils;
