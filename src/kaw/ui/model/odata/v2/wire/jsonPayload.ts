/** Entities as the JSON of OData V2. */

import deepClone from '../../../../../base/util/deepClone.ts';
import parseJSON from '../../../../../base/util/parseJSON.ts';
import type { ModelData } from '../../../Model.ts';
import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { EntityType } from '../metadata/types.ts';
import convertEntity from './convertEntity.ts';
import edmValues from './edmValues.ts';
import type { PayloadContext } from './types.ts';

const MAX_DEPTH = 100;

const jsonPayload = {
  /** Lists come as `{ results }`, also where the service leaves that out. */
  read(
    text: string,
    type: EntityType | undefined,
    { metadata, request }: PayloadContext,
  ): ModelData {
    const parsed = parseJSON(text);
    // Unwraps the "d" around the data, if there is one: { d: [a, b] } gives { results: [a, b] }. A
    // "d" of null counts as present, and null is the answer.
    const data = withResults(parsed?.d === undefined ? parsed : parsed.d);
    if (!metadata || data === null || typeof data !== 'object') {
      return data;
    }

    const { functionMetadata } = request ?? {};
    // A function may put its result under its own name. That wrapper is kept, and only the value
    // in it is converted; a result without it is treated as an entity or list below.
    if (functionMetadata && Object.hasOwn(data, functionMetadata.name)) {
      const { name, returnType = '' } = functionMetadata;
      // "Collection(Edm.DateTime)" becomes "Edm.DateTime"; a type that is no collection stays as
      // it is.
      const element = returnType.replace(/^Collection\((.*)\)$/, '$1');
      data[name] = readResult(withResults(data[name]), element, metadata);
      return data;
    }
    for (const entity of Array.isArray(data.results) ? data.results : [data]) {
      wrapLists(entity);
      convertEntity(entity, type, metadata, edmValues.read);
    }
    return data;
  },

  write(data: unknown, type: EntityType | undefined, { metadata }: PayloadContext): string {
    // convertEntity changes records in place, so without the copy the dates in the caller's data
    // would turn into texts.
    const copy = deepClone(data, MAX_DEPTH);
    if (metadata) {
      convertEntity(copy, type, metadata, edmValues.write);
    }
    // Catches dates that convertEntity has not reached, for want of metadata or a declared type:
    // the one at 0 ms becomes "/Date(0)/". It has to be a function with its own this, through
    // which the unconverted value is found.
    return JSON.stringify(copy, function (this: Record<string, unknown>, name) {
      // dates have become texts of another form in the value that is handed over
      return edmValues.write(this[name]);
    });
  },
};
export default jsonPayload;

function withResults(data: unknown): ModelData {
  return Array.isArray(data) ? { results: data } : data;
}

/** Expanded lists, at any depth. Only entities hold such: other lists have no metadata in them. */
function wrapLists(entity: ModelData): void {
  for (const [name, value] of Object.entries<ModelData>(entity ?? {})) {
    if (value === null || typeof value !== 'object' || name === '__metadata') {
      continue;
    }
    if (Array.isArray(value)) {
      entity[name] = { results: value };
    }
    // Reads the member again, since an array has just been replaced by its wrapper. An object
    // without results is searched itself.
    for (const inner of entity[name].results ?? [value]) {
      wrapLists(inner);
    }
  }
}

function readResult(data: ModelData, type: string, metadata: ODataMetadata): ModelData {
  const read = (value: ModelData) =>
    edmValues.isConverted(type)
      ? edmValues.read(value, type)
      : convertEntity(
          value,
          metadata._getComplexType(type) ?? metadata._getEntityTypeByName(type),
          metadata,
          edmValues.read,
        );
  // Each entry of a list is converted on its own, and what stands beside the results is kept.
  // Values whose type the metadata does not know come back unchanged, unless they name a known
  // type themselves.
  return Array.isArray(data?.results) ? { ...data, results: data.results.map(read) } : read(data);
}
