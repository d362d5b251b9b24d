/**
 * Reads what an annotation says. A plain value is a record with its kind, as `{ String: 'Name' }`; a
 * record has its properties as members, and a collection is a list. Annotations of annotations stand
 * among the members under their terms.
 */

import isForbiddenName from '../../../../../base/util/isForbiddenName.ts';
import XMLHelper from '../../../../util/XMLHelper.ts';
import type { SchemaNames } from './SchemaNames.ts';
import type { MetadataValue } from './types.ts';

export type AnnotationValue = { [member: string]: MetadataValue } | AnnotationValue[];

/** Attributes that say what the element is, in place of holding a value. */
const DESCRIBING = new Set(['Term', 'Qualifier', 'Property', 'Type', 'Name']);

/** Values in which names stand. */
const NAMING = new Set(['AnnotationPath', 'EnumMember', 'Path', 'PropertyPath']);

/** The value of an element that holds one, as an attribute or as a child; a bare term says yes. */
function readAnnotation(element: Element, names: SchemaNames): AnnotationValue {
  const attribute = Array.from(element.attributes).find(
    ({ localName, prefix }) => !prefix && localName !== 'xmlns' && !DESCRIBING.has(localName),
  );
  const child = XMLHelper.childrenOf(element).find(({ localName }) => localName !== 'Annotation');
  const value = attribute
    ? { [attribute.localName]: readText(attribute.localName, attribute.value, names) }
    : child
      ? readExpression(child, names)
      : { Bool: 'true' };

  return Array.isArray(value) ? value : { ...value, ...readNested(element, names) };
}

export default readAnnotation;

function readExpression(element: Element, names: SchemaNames): AnnotationValue {
  const { localName: kind } = element;
  const children = XMLHelper.childrenOf(element);

  switch (kind) {
    case 'Collection':
      return children.map((entry) => readExpression(entry, names));
    case 'Record':
      return readRecord(element, names);
    case 'Apply': {
      const parameters = children.map((entry) => ({
        Type: entry.localName,
        Value: Object.values(readExpression(entry, names))[0],
      }));
      const name = element.getAttribute('Function') ?? '';
      return { Apply: { Name: name, Parameters: parameters } };
    }
  }
  return {
    [kind]: children.length
      ? children.map((entry) => readExpression(entry, names))
      : readText(kind, element.textContent ?? '', names),
  };
}

function readRecord(element: Element, names: SchemaNames): AnnotationValue {
  const type = element.getAttribute('Type');
  const members = XMLHelper.childrenOf(element).flatMap((property) => {
    const name = property.getAttribute('Property');
    return name && !isForbiddenName(name) ? [[name, readAnnotation(property, names)]] : [];
  });

  return {
    ...Object.fromEntries(members),
    ...(type && { RecordType: names.expand(type) }),
    ...readNested(element, names),
  };
}

function readNested(element: Element, names: SchemaNames): Record<string, AnnotationValue> {
  return Object.fromEntries(
    XMLHelper.childrenOf(element)
      .filter(({ localName }) => localName === 'Annotation')
      .map((annotation) => [names.termOf(annotation), readAnnotation(annotation, names)]),
  );
}

function readText(kind: string, text: string, names: SchemaNames): string {
  return NAMING.has(kind) ? names.expand(text.trim()) : text;
}
