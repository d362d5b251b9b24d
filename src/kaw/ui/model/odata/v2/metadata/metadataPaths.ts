/**
 * Paths into the metadata. They name a type, or lead to data, and go on behind "#": through properties
 * to an attribute ("@maxLength", "@kaw:label") or an annotation (its term).
 * "/#Product/Name/@kaw:label" and "/Products(1)/Name/#@kaw:label" give the same.
 */
import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { EntityType, MetadataValue, SchemaElement } from './types.ts';

export type AnnotationPath = string[];

const metadataPaths = {
  read(metadata: ODataMetadata, path: string): MetadataValue {
    // Splits at the first "/#". "/#Product/Name" gives an empty data path and "Product/Name"; a
    // path without "/#" has no answer.
    const [, dataPath, metadataPath] = /^(.*?)\/#(.*)$/s.exec(path) ?? [];
    if (metadataPath === undefined) {
      return undefined;
    }
    const parts = metadataPath.split('/').filter(Boolean);
    // Without a data path the first part names the type and is taken off the list, so that `step`
    // starts with the part behind it.
    const subject = dataPath
      ? findByData(metadata, dataPath)
      : { type: metadata._getEntityTypeByName(parts.shift() ?? ''), property: undefined };
    return subject?.type ? step(metadata, subject.type, subject.property, parts) : undefined;
  },
};
export default metadataPaths;

interface Subject {
  type: EntityType | null | undefined;
  property: SchemaElement | undefined;
}

/**
 * Shortens the path until it leads to an entity type, then finds the cut segments as properties on
 * the way back. "/Products(1)/Address/City" resolves "/Products(1)" first, then Address, then City
 * within the complex type of Address. A first segment that is unknown ends the search, as its
 * slash is at 0.
 */
function findByData(metadata: ODataMetadata, path: string): Subject | undefined {
  const type = metadata._getEntityTypeByPath(path);
  if (type) {
    return { type, property: undefined };
  }
  const slash = path.lastIndexOf('/');
  const owner = slash > 0 ? findByData(metadata, path.slice(0, slash)) : undefined;
  return owner && { ...owner, property: findProperty(metadata, owner, path.slice(slash + 1)) };
}

function findProperty(metadata: ODataMetadata, owner: Subject, name: string) {
  // Below a property of a complex type the name belongs to that type, otherwise to the entity
  // type.
  const complexType = owner.property && metadata._getComplexType(owner.property.type);
  return metadata._getPropertyMetadata(complexType ?? owner.type, name);
}

function step(
  metadata: ODataMetadata,
  type: EntityType,
  property: SchemaElement | undefined,
  [part, ...rest]: string[],
): MetadataValue {
  const element = property ?? type;
  if (part === undefined) {
    return element;
  }
  if (part.startsWith('@')) {
    return readAttribute(element, part.slice(1));
  }
  const next = findProperty(metadata, { type, property }, part);
  if (next) {
    // The entity type stays the same all the way down; only the property changes.
    return step(metadata, type, next, rest);
  }
  // What is no property is tried as an annotation term, with all remaining parts, but only below a
  // property.
  return property && metadata._getV4AnnotationObject(type, property, [part, ...rest]);
}

function readAttribute(element: SchemaElement, name: string): unknown {
  // "kaw:label" is looked up as "label" among the extensions, whatever its prefix. A name without
  // a prefix, as "maxLength", is tried there first and then among the element's own members.
  const [, local = name] = /^[^:]+:(.+)$/.exec(name) ?? [];
  const extension = element.extensions?.find((one) => one.name === local);
  return extension ? extension.value : Object.hasOwn(element, name) ? element[name] : undefined;
}
