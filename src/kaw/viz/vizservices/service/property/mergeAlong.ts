import type { PropertyTree } from '../../../framework/core/options.ts';
import type { PropertiesDef } from '../../common/metadata/MetadataBase.ts';

/**
 * Merges the sources into the target: groups member by member, while a property that the definitions
 * name, a list, or any other value replaces the earlier one whole. Groups are never shared with a source.
 *
 * The text of this function also runs in a worker, so it names nothing outside itself.
 */
function mergeAlong(
  definitions: PropertiesDef | undefined,
  target: PropertyTree,
  ...sources: (PropertyTree | null | undefined)[]
): PropertyTree {
  // records of another realm count too
  const isRecord = (value: unknown) =>
    typeof value === 'object' &&
    value !== null &&
    Object.getPrototypeOf(Object.getPrototypeOf(value) ?? value) === null;

  for (const [name, value] of sources.flatMap((source) => Object.entries(source ?? {}))) {
    const definition = definitions?.[name];
    if (value === undefined || ['__proto__', 'constructor', 'prototype'].includes(name)) {
      continue;
    }
    target[name] =
      definition === null || !isRecord(value)
        ? value
        : mergeAlong(definition, isRecord(target[name]) ? target[name] : {}, value);
  }
  return target;
}

export default mergeAlong;
