/** The values of annotations, as constants or as records that say how to get the value. */
import isForbiddenName from '../../../../../../base/util/isForbiddenName.ts';
import type { Aliases } from './Aliases.ts';
import elements from './elements.ts';

type Read = (text: string, aliases: Aliases) => unknown;

/** Stand in an attribute or in an element of the name. */
const VALUES: Record<string, Read> = {
  AnnotationPath: toPath('$AnnotationPath'),
  Binary: (text) => ({ $Binary: text }),
  Bool: (text) => text === 'true',
  Date: (text) => ({ $Date: text }),
  DateTimeOffset: (text) => ({ $DateTimeOffset: text }),
  Decimal: (text) => ({ $Decimal: text }),
  Duration: (text) => ({ $Duration: text }),
  EnumMember: toPath('$EnumMember'),
  Float: (text) => (Number.isFinite(Number(text)) ? Number(text) : { $Float: text }),
  Guid: (text) => ({ $Guid: text }),
  Int: (text) => (Number.isSafeInteger(Number(text)) ? Number(text) : { $Int: text }),
  LabeledElementReference: toPath('$LabeledElementReference'),
  ModelElementPath: toPath('$ModelElementPath'),
  NavigationPropertyPath: toPath('$NavigationPropertyPath'),
  Path: toPath('$Path'),
  PropertyPath: toPath('$PropertyPath'),
  String: (text) => text,
  TimeOfDay: (text) => ({ $TimeOfDay: text }),
  UrlRef: (text) => ({ $UrlRef: text }),
};

/** Elements with any number of operands, which are elements as well. */
const LISTS = 'And Or Eq Ne Gt Ge Lt Le Add Sub Mul Div DivBy Mod If Apply Has In'.split(' ');
const SINGLES = ['Not', 'Neg', 'Cast', 'IsOf', 'LabeledElement', 'UrlRef'];

const expressions = {
  /** Adds the annotations that stand in the element, under "@", the term and perhaps "#" and a qualifier. */
  readAnnotations(
    element: Element,
    aliases: Aliases,
    target: Record<string, unknown>,
    prefix = '',
    defaultQualifier?: string | null,
  ): void {
    for (const annotation of elements.childrenOf(element, 'Annotation')) {
      const term = aliases.resolve(elements.attribute(annotation, 'Term'));
      const qualifier = annotation.getAttribute('Qualifier') || defaultQualifier;
      const key = `${prefix}@${term}${qualifier ? `#${qualifier}` : ''}`;
      target[key] = expressions.readValue(annotation, aliases, true);
      expressions.readAnnotations(annotation, aliases, target, key);
    }
  },

  /** The value that an element has in an attribute or a child. */
  readValue(element: Element, aliases: Aliases, defaultValue: unknown = null): unknown {
    for (const [name, read] of Object.entries(VALUES)) {
      const text = element.getAttribute(name);
      if (text !== null) {
        return read(text, aliases);
      }
    }
    const [expression] = operandsOf(element);
    return expression ? readExpression(expression, aliases) : defaultValue;
  },
};
export default expressions;

function readExpression(element: Element, aliases: Aliases): unknown {
  const { localName: name } = element;
  const operands = operandsOf(element);

  if (name === 'Collection') {
    return operands.map((operand) => readExpression(operand, aliases));
  }
  if (name === 'Record') {
    return readRecord(element, aliases);
  }
  if (name === 'Null') {
    return null;
  }
  if (LISTS.includes(name)) {
    return {
      [`$${name}`]: operands.map((operand) => readExpression(operand, aliases)),
      ...readFacets(element, aliases),
    };
  }
  if (SINGLES.includes(name) && (operands.length > 0 || !(name in VALUES))) {
    return {
      [`$${name}`]: expressions.readValue(element, aliases),
      ...readFacets(element, aliases),
    };
  }
  return VALUES[name]?.(element.textContent ?? '', aliases) ?? null;
}

function readRecord(element: Element, aliases: Aliases): Record<string, unknown> {
  const record: Record<string, unknown> = readFacets(element, aliases);

  for (const property of elements.childrenOf(element, 'PropertyValue')) {
    const name = elements.attribute(property, 'Property');
    if (!isForbiddenName(name)) {
      record[name] = expressions.readValue(property, aliases, true);
      expressions.readAnnotations(property, aliases, record, name);
    }
  }
  expressions.readAnnotations(element, aliases, record);
  return record;
}

/** What else such an element names: a function, a type, or itself. */
function readFacets(element: Element, aliases: Aliases): Record<string, unknown> {
  const facets = ['Function', 'Type', 'Name'].flatMap((name) => {
    const text = element.getAttribute(name);
    return text === null ? [] : [[`$${name}`, aliases.resolve(text)]];
  });
  return Object.fromEntries(facets);
}

function operandsOf(element: Element): Element[] {
  return elements.childrenOf(element).filter(({ localName }) => localName !== 'Annotation');
}

function toPath(member: string): Read {
  return (text, aliases) => ({ [member]: aliases.resolve(text.trim()) });
}
