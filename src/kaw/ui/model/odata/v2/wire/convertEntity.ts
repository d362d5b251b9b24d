/**
 * Gives the values of entities the types that the metadata declares, or takes them away for a payload.
 * Only what differs between the two is touched: dates, times, and what can hold them.
 */

import type { ModelData } from '../../../Model.ts';
import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { EntityType, StructuredType } from '../metadata/types.ts';
import edmValues from './edmValues.ts';

export type ConvertValue = (value: unknown, type: string) => unknown;

/** How a member is to be treated: by its type, or as an entity or list of them. */
type Plan = [name: string, type: string | StructuredType][];

const plans = new WeakMap<StructuredType, Plan>();

/** A record without known type stays as it is. Answers the record, which is changed in place. */
function convertEntity(
  record: ModelData,
  type: StructuredType | null | undefined,
  metadata: ODataMetadata,
  convert: ConvertValue,
): unknown {
  if (record === null || typeof record !== 'object') {
    return record;
  }
  const own = record.__metadata?.type && metadata._getEntityTypeByName(record.__metadata.type);
  const known: StructuredType | null | undefined = own || type;
  if (!known) {
    return record;
  }

  for (const [name, target] of planOf(known, metadata)) {
    const value = record[name];
    if (value === undefined || value === null) {
      continue;
    }
    if (typeof target === 'string') {
      record[name] = convert(value, target);
    } else {
      const entries = Array.isArray(value) ? value : (value.results ?? [value]);
      for (const entry of entries) {
        convertEntity(entry, target, metadata, convert);
      }
    }
  }
  return record;
}

export default convertEntity;

function planOf(type: StructuredType, metadata: ODataMetadata): Plan {
  let plan = plans.get(type);
  if (!plan) {
    plan = [];
    for (const property of metadata._getMembers(type, 'property')) {
      const complexType = metadata._getComplexType(property.type);
      if (complexType || edmValues.isConverted(property.type)) {
        plan.push([property.name, complexType ?? property.type]);
      }
    }
    for (const name of metadata._getNavigationPropertyNames(type)) {
      const target: EntityType | null | undefined = metadata._getEntityTypeByNavProperty(
        type,
        name,
      );
      if (target) {
        plan.push([name, target]);
      }
    }
    plans.set(type, plan);
  }
  return plan;
}
