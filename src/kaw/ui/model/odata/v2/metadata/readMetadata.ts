/** Reads the XML of a "$metadata" document. Elements that may stand several times become lists. */
import isForbiddenName from '../../../../../base/util/isForbiddenName.ts';
import XMLHelper from '../../../../util/XMLHelper.ts';
import readAnnotation from './readAnnotation.ts';
import { SchemaNames } from './SchemaNames.ts';
import type { Extension, MetadataDocument, MetadataValue } from './types.ts';

type ElementRecord = { extensions?: Extension[]; [member: string]: MetadataValue };

/** Elements of which there is one at most. */
const SINGLE = new Set(['dataServices', 'dependent', 'key', 'principal', 'referentialConstraint']);

/** The schema language, whose versions have namespaces of their own, and the attributes for it. */
const SCHEMA_NAMESPACE = /\/edm$|\/edmx$|^http:\/\/schemas\.microsoft\.com\/ado\/|^$/;

/** Attributes that name something of a schema. */
const NAMING = new Set([
  'association',
  'baseType',
  'entityType',
  'relationship',
  'returnType',
  'target',
  'type',
]);

const EXTENSION_PREFIX = 'kaw';

/**
 * Throws for text that is no XML, but returns undefined for XML without data services; callers
 * have to tell the two apart.
 */
function readMetadata(text: string): MetadataDocument | undefined {
  const { documentElement: root, parseError } = XMLHelper.parse(text);
  if (parseError.errorCode !== 0) {
    throw new SyntaxError(`The metadata is no XML: ${parseError.reason}`);
  }
  const document = readElement(root, new SchemaNames(root));
  if (!document.dataServices) {
    return undefined;
  }
  // Readers loop over the schemas without a check, so a document with none gets an empty list.
  document.dataServices.schema ??= [];
  document.extensionNamespace = findExtensionNamespace(root);
  return document as MetadataDocument;
}

export default readMetadata;

/**
 * Turns an element into a record, and its children by recursion. `<Property Name="ID"
 * kaw:label="Key"/>` becomes a name "ID" and an extension "label" with the value "Key".
 */
function readElement(element: Element, names: SchemaNames): ElementRecord {
  const record: ElementRecord = {};

  for (const { localName, namespaceURI, value, prefix, name } of Array.from(element.attributes)) {
    if (prefix === 'xmlns' || name === 'xmlns') {
      continue;
    }
    // Attributes without a prefix have no namespace, which the pattern accepts as empty; only
    // foreign ones become extensions.
    if (SCHEMA_NAMESPACE.test(namespaceURI ?? '')) {
      const member = toMember(localName);
      // Aliases are expanded here, so that later lookups can compare full names.
      record[member] = NAMING.has(member) ? names.expand(value) : value;
    } else {
      (record.extensions ??= []).push({ name: localName, namespace: namespaceURI!, value });
    }
  }
  for (const child of XMLHelper.childrenOf(element)) {
    const member = toMember(child.localName);
    // A child of a foreign namespace is dropped with all its content, unlike a foreign attribute.
    if (!SCHEMA_NAMESPACE.test(child.namespaceURI ?? '') || isForbiddenName(member)) {
      continue;
    }
    if (SINGLE.has(member)) {
      record[member] = readElement(child, names);
    } else {
      // Lists are made even for a single child, so readers need not distinguish. Annotations hold
      // expressions and not schema elements, hence their own reader; their term includes the
      // qualifier.
      (record[member] ??= []).push(
        member === 'annotation'
          ? { term: names.termOf(child), value: readAnnotation(child, names) }
          : readElement(child, names),
      );
    }
  }
  // Only elements without children keep their text; elsewhere it would repeat the text of the
  // descendants and the whitespace between them.
  if (!element.firstElementChild && element.textContent) {
    record.text = element.textContent;
  }
  return record;
}

/**
 * "EntityType" becomes "entityType"; only the first letter changes.
 */
function toMember(name: string): string {
  return name.charAt(0).toLowerCase() + name.slice(1);
}

/** Documents bind it at the root or only where they use it. */
function findExtensionNamespace(root: Element): string {
  // The root comes first, so its binding wins over those further down; without any the result is
  // "".
  const elements = [root, ...Array.from(root.querySelectorAll('*'))];
  const name = `xmlns:${EXTENSION_PREFIX}`;
  return elements.find((element) => element.hasAttribute(name))?.getAttribute(name) ?? '';
}
