/**
 * Key predicates, which name one entity of a collection: "('42')", or "(ID='42',Item='10')" with
 * several keys. Entities that the server does not know yet have "($uid=…)".
 */

import toWellFormed from '../../../../../../base/strings/toWellFormed.ts';
import { Filter } from '../../../../Filter.ts';
import FilterOperator from '../../../../FilterOperator.ts';
import type { ModelData } from '../../../../Model.ts';
import ODataUrlParser from '../ODataUrlParser.ts';
import type { KeyEntry, MetadataValue, StructuredType, TypeMap } from '../queryOptions.ts';
import literals from './literals.ts';
import paths from './paths.ts';

/** An entity or a part of it. */
export type Entity = Record<string, ModelData>;

interface TypeReader {
  getObject(metaPath: string): MetadataValue;
}

interface Key {
  /** The alias, if there is one. */
  name: string;
  path: string;
}

const predicates = {
  /** The literals by name; absent when the entity lacks a key. */
  getKeyProperties(
    entity: Entity,
    metaPath: string,
    types: TypeMap,
    keyList?: KeyEntry[],
    keepsAliases?: boolean,
  ): Record<string, string> | undefined {
    const result: Record<string, string> = {};

    for (const { name, path } of keysOf(types[metaPath], keyList)) {
      const literal = keyLiteral(entity, path, metaPath, types);
      if (literal === undefined) {
        return undefined;
      }
      result[keepsAliases ? name : path] = literal;
    }
    return result;
  },

  /** In the order of the keys. With one key its name is left out, unless `isNamed`. */
  getKeyPredicate(
    entity: Entity,
    metaPath: string,
    types: TypeMap,
    keyList?: KeyEntry[],
    isNamed?: boolean,
  ): string | undefined {
    const keys = predicates.getKeyProperties(entity, metaPath, types, keyList, true);
    if (!keys) {
      return undefined;
    }
    const pairs = Object.entries(keys).map(([name, literal]) => {
      const value = encodeURIComponent(toWellFormed(literal));
      return isNamed || Object.keys(keys).length > 1
        ? `${encodeURIComponent(name)}=${value}`
        : value;
    });
    return `(${pairs.join(',')})`;
  },

  /** The text of a filter that selects just this entity; the same for one entity each time. */
  getKeyFilter(
    entity: Entity,
    metaPath: string,
    types: TypeMap,
    keyList?: KeyEntry[],
  ): string | undefined {
    const keys = predicates.getKeyProperties(entity, metaPath, types, keyList);
    return (
      keys &&
      Object.entries(keys)
        .map(([path, literal]) => `${path} eq ${literal}`)
        .join(' and ')
    );
  },

  /** The same text for an entity whose keys may not have been read yet. */
  toKeyFilter(predicate: string, type: StructuredType | undefined): string {
    const values = ODataUrlParser.parseKeyPredicate(predicate);
    return keysOf(type)
      .map(({ name, path }) => `${path} eq ${decodeURIComponent(values[name] ?? values['']!)}`)
      .join(' and ');
  },

  /** With `usesNames` the names in the predicate count as paths, whatever the type's keys are. */
  getFilterForPredicate(
    predicate: string,
    type: StructuredType,
    metaModel: TypeReader,
    metaPath: string,
    usesNames?: boolean,
  ): Filter {
    const values = ODataUrlParser.parseKeyPredicate(predicate);
    const typeKeys = keysOf(type);
    if ('' in values) {
      values[typeKeys[0]!.name] = values['']!;
      delete values[''];
    }

    const keys = usesNames ? keysOf(type, Object.keys(values)) : typeKeys;
    const filters = keys.map(({ name, path }) => {
      const literal = decodeURIComponent(values[name]!);
      const propertyType: string = metaModel.getObject(`${metaPath}/${path}/$Type`);
      const value = literals.parseLiteral(literal, propertyType, path);
      return new Filter(path, FilterOperator.EQ, value);
    });
    return filters.length === 1 ? filters[0]! : new Filter({ filters, and: true });
  },

  /** The paths of the type's key properties. */
  getKeyPaths(type: StructuredType | undefined): string[] {
    return keysOf(type).map(({ path }) => path);
  },
};
export default predicates;

function keysOf(type: StructuredType | undefined, keyList = type?.$Key ?? []): Key[] {
  return keyList.map((entry) => {
    const [name, path] = typeof entry === 'string' ? [entry, entry] : Object.entries(entry)[0]!;
    return { name, path };
  });
}

/**
 * A service that annotates a key with a type of its own sends a value of another form. Without a declared type
 * nobody knows how the value is written.
 */
function keyLiteral(
  entity: Entity,
  path: string,
  metaPath: string,
  types: TypeMap,
): string | undefined {
  const segments = path.split('/');
  const name = segments.pop()!;
  const owner = segments.reduce<Entity | null | undefined>((part, step) => part?.[step], entity);
  const value = owner?.[name];

  if (value === undefined || `${name}@odata.type` in owner!) {
    return undefined;
  }
  const type = types[paths.buildPath(metaPath, ...segments)]?.[name]?.$Type;
  return type && literals.formatLiteral(value, type);
}
