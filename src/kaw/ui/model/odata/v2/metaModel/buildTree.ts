/**
 * The metadata as a tree of records to which controls can bind: each element with its annotations as
 * members under their terms, and with our own attributes as members that begin with "kaw:".
 */

import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { MetadataValue, SchemaElement } from '../metadata/types.ts';
import type { Annotations } from '../ServiceAnnotations.ts';

export interface MetaTree {
  dataServices: {
    schema: (SchemaElement & { namespace: string })[];
    [member: string]: MetadataValue;
  };
}

const SKIPPED = /^(__|annotations$|extensions$)/;

function buildTree(metadata: ODataMetadata, annotations: Annotations): MetaTree {
  const { schema: schemas, ...others } = metadata.oMetadata!.dataServices;
  const copy = (value: MetadataValue): MetadataValue => {
    if (Array.isArray(value)) {
      return value.map(copy);
    }
    if (value === null || typeof value !== 'object') {
      return value;
    }
    const own = Object.entries(value).filter(([name]) => !SKIPPED.test(name));
    const attributes = (value.extensions ?? [])
      .filter(({ name }: SchemaElement) => metadata._getOwnExtension(value, name))
      .map(({ name, value: text }: SchemaElement) => [`kaw:${name}`, text]);
    return Object.fromEntries([...own.map(([name, inner]) => [name, copy(inner)]), ...attributes]);
  };

  // a type has all members here, also those of its base types
  const schema = schemas.map((one) => ({
    ...copy(one),
    entityType: one.entityType?.map((type) => {
      const whole = {
        ...type,
        key: metadata._getLine(type).find(({ key }) => key)?.key,
        property: metadata._getMembers(type, 'property'),
        navigationProperty: metadata._getMembers(type, 'navigationProperty'),
      };
      return copy(whole);
    }),
  }));
  const tree: MetaTree = { dataServices: { ...copy(others), schema } };
  annotateTree(tree, annotations, metadata);
  return tree;
}

/** Adds annotations to the elements that they are about. What an element has already stays. */
function annotateTree(tree: MetaTree, annotations: Annotations, metadata: ODataMetadata): void {
  const annotate = (element: SchemaElement, terms?: object) => {
    for (const [term, value] of Object.entries(terms ?? {})) {
      element[term] ??= value;
    }
  };

  for (const schema of tree.dataServices.schema) {
    for (const type of [...(schema.entityType ?? []), ...(schema.complexType ?? [])]) {
      // what is said of a type holds for those that derive from it
      const bases = metadata._getLine(type).slice(0, -1).reverse();
      for (const { namespace, name: typeName } of [
        { namespace: schema.namespace, name: type.name },
        ...bases,
      ]) {
        const name = `${namespace}.${typeName}`;
        const properties = annotations.propertyAnnotations?.[name] ?? {};
        annotate(type, annotations[name]);
        for (const member of [...(type.property ?? []), ...(type.navigationProperty ?? [])]) {
          annotate(member, properties[member.name]);
        }
      }
    }
    for (const container of schema.entityContainer ?? []) {
      const name = `${schema.namespace}.${container.name}`;
      const members = annotations.EntityContainer?.[name] ?? {};
      annotate(container, annotations[name]);
      for (const member of [...(container.entitySet ?? []), ...(container.functionImport ?? [])]) {
        annotate(member, members[member.name]);
        for (const parameter of member.parameter ?? []) {
          annotate(parameter, members[`${member.name}/${parameter.name}`]);
        }
      }
    }
  }
}

export default Object.assign(buildTree, { annotate: annotateTree });
