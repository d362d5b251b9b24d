import type { EntitySet, MetadataDocument, MetadataValue, Schema, SchemaElement } from './types.ts';

/**
 * Adds what a further document of the same service knows: types and sets of new names, and all
 * annotations. Answers the entity sets that the source has of the target's containers, known or new.
 */
function mergeMetadata(target: MetadataDocument, source: MetadataDocument): EntitySet[] {
  const entitySets: EntitySet[] = [];

  for (const schema of target.dataServices.schema) {
    for (const other of source.dataServices.schema) {
      if (other.namespace === schema.namespace) {
        entitySets.push(...mergeSchema(schema, other));
      }
    }
  }
  return entitySets;
}

export default mergeMetadata;

function mergeSchema(target: Schema, source: Schema): EntitySet[] {
  for (const kind of ['entityType', 'complexType', 'association'] as const) {
    if (source[kind]) {
      target[kind] = withNew<MetadataValue>(target[kind], source[kind]);
    }
  }
  if (source.annotations) {
    target.annotations = [...(target.annotations ?? []), ...source.annotations];
  }

  return (target.entityContainer ?? []).flatMap((container) =>
    (source.entityContainer ?? []).flatMap(({ name, entitySet }) => {
      if (name !== container.name || !entitySet) {
        return [];
      }
      container.entitySet = withNew(container.entitySet, entitySet);
      return entitySet;
    }),
  );
}

function withNew<Element extends SchemaElement>(
  known: Element[] = [],
  added: Element[],
): Element[] {
  const names = new Set(known.map(({ name }) => name));
  return [...known, ...added.filter(({ name }) => !names.has(name) && names.add(name))];
}
