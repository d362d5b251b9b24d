/** Entities as Atom feeds and entries. They read like those of JSON. */

import encodeXML from '../../../../../base/security/encodeXML.ts';
import isForbiddenName from '../../../../../base/util/isForbiddenName.ts';
import XMLHelper from '../../../../util/XMLHelper.ts';
import type { ModelData } from '../../../Model.ts';
import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { EntityType, Property, StructuredType } from '../metadata/types.ts';
import edmValues from './edmValues.ts';
import type { PayloadContext } from './types.ts';

const DATA = 'http://schemas.microsoft.com/ado/2007/08/dataservices';
const METADATA = `${DATA}/metadata`;
const RELATED = `${DATA}/related/`;

const atomPayload = {
  read(text: string): ModelData {
    const { documentElement: root, parseError } = XMLHelper.parse(text);
    if (parseError.errorCode !== 0) {
      throw new SyntaxError(`The answer is no XML: ${parseError.reason}`);
    }
    switch (root.localName) {
      case 'feed':
        return readFeed(root, '');
      case 'entry':
        return readEntry(root, '');
      case 'html':
        throw new Error('The answer is a page in place of data');
      default:
        // A single value comes under the name of its element, as in JSON: a root named Total with
        // type Edm.Int32 and text 5 gives { Total: 5 }.
        return { [root.localName]: readValue(root) };
    }
  },

  write(data: unknown, type: EntityType | undefined, { metadata }: PayloadContext): string {
    // Only the outermost entry declares the namespaces; entries nested in links inherit the
    // prefixes d and m from it.
    return `<?xml version="1.0" encoding="utf-8"?>${writeEntry(data, type, metadata, NAMESPACES)}`;
  },
};
export default atomPayload;

const NAMESPACES = ` xmlns="http://www.w3.org/2005/Atom" xmlns:d="${DATA}" xmlns:m="${METADATA}"`;

// reading

function readFeed(feed: Element, base: string): unknown {
  // A feed without a base of its own takes over the one around it, since resolve answers the base
  // for an empty reference.
  const root = resolve(feed.getAttribute('xml:base') ?? '', base);
  // Stays a text. A count of "0" is therefore truthy and is kept below, while a feed without the
  // element gets no __count at all.
  const count = find(feed, 'count')?.textContent;
  const next = findAll(feed, 'link').find((link) => link.getAttribute('rel') === 'next');

  return {
    results: findAll(feed, 'entry').map((entry) => readEntry(entry, root)),
    ...(count && { __count: count }),
    ...(next && { __next: resolve(next.getAttribute('href') ?? '', root) }),
  };
}

function readEntry(entry: Element, outerBase: string): unknown {
  const base = resolve(entry.getAttribute('xml:base') ?? '', outerBase);
  const links = findAll(entry, 'link');
  const edit = links.find((link) => link.getAttribute('rel') === 'edit')?.getAttribute('href');
  const id = find(entry, 'id')?.textContent ?? '';
  const eTag = entry.getAttributeNS(METADATA, 'etag');
  const content = find(entry, 'content');
  // media entries have their properties beside the content
  const properties = find(entry, 'properties') ?? (content && find(content, 'properties'));

  // An id with a scheme and "://" serves as the uri. Any other id gives way to the edit link, if
  // there is one: "Items(1)" with the base "/svc/" becomes "/svc/Items(1)". Links are spread last,
  // so they win over a property of the same name.
  return {
    __metadata: {
      id,
      uri: /^\w+:\/\//.test(id) || !edit ? id : resolve(edit, base),
      type: find(entry, 'category')?.getAttribute('term') ?? undefined,
      ...(eTag && { etag: eTag }),
    },
    ...(properties && readProperties(properties)),
    ...Object.fromEntries(links.flatMap((link) => readLink(link, base))),
  };
}

/**
 * Answers a list of no or one pair, so that flatMap drops links that are no navigation property,
 * such as "edit" or "next".
 */
function readLink(link: Element, base: string): [string, unknown][] {
  const relation = link.getAttribute('rel') ?? '';
  const name = relation.slice(RELATED.length);
  if (!relation.startsWith(RELATED) || isForbiddenName(name)) {
    return [];
  }
  // Three cases are kept apart: without an inline element the property is deferred and can be read
  // later by its uri; an empty inline element means that it was expanded and there is nothing, so
  // null; otherwise the feed or entry inside is read.
  const inline = find(link, 'inline');
  if (!inline) {
    return [[name, { __deferred: { uri: resolve(link.getAttribute('href') ?? '', base) } }]];
  }
  const feed = find(inline, 'feed');
  const entry = find(inline, 'entry');
  return [[name, feed ? readFeed(feed, base) : entry ? readEntry(entry, base) : null]];
}

function readProperties(parent: Element): Record<string, unknown> {
  const properties = XMLHelper.childrenOf(parent).filter(
    ({ localName }) => !isForbiddenName(localName),
  );
  return Object.fromEntries(
    properties.map((property) => [property.localName, readValue(property)]),
  );
}

/**
 * Child elements make a complex value, which is read member by member. A text is converted by its
 * type attribute, and stays a text where that is missing.
 */
function readValue(element: Element): unknown {
  if (element.getAttributeNS(METADATA, 'null') === 'true') {
    return null;
  }
  return element.firstElementChild
    ? readProperties(element)
    : edmValues.readText(element.textContent ?? '', element.getAttributeNS(METADATA, 'type'));
}

/**
 * Looks at direct children only, and by local name whatever the prefix. Entries expanded inside a
 * link are thus not mistaken for those of the outer feed.
 */
function find(parent: Element, name: string): Element | undefined {
  return XMLHelper.childrenOf(parent).find(({ localName }) => localName === name);
}

function findAll(parent: Element, name: string): Element[] {
  return XMLHelper.childrenOf(parent).filter(({ localName }) => localName === name);
}

/** Bases that name a collection stand for its folder. */
function resolve(reference: string, base: string): string {
  if (!base || !reference || /^\w+:/.test(reference)) {
    return reference || base;
  }
  // Cuts the base after its last slash: "Items(1)" gives "/svc/Items(1)" both with the base
  // "/svc/Items" and with "/svc/".
  return base.slice(0, base.lastIndexOf('/') + 1) + reference;
}

// writing

function writeEntry(
  data: ModelData,
  type: EntityType | undefined | null,
  metadata: ODataMetadata | undefined,
  attributes = '',
): string {
  // Takes __metadata out of the members, so that it is not written as a property. Missing data
  // gives an entry without properties.
  const { __metadata: own = {}, ...members } = data ?? {};
  // The type that the entity names itself goes before the expected one, which steps in where the
  // metadata does not know that name.
  const known = (own.type && metadata?._getEntityTypeByName(own.type)) || type;
  // Without a known type or metadata no member is a link, and all are written as properties. This
  // is also why the link branch below may rely on both being there.
  const isLink = (name: string) => !!(known && metadata?._getNavigationProperty(known, name));
  const names = Object.keys(members);
  const typeName = own.type ?? known?.entityType;

  return [
    `<entry${attributes}>`,
    typeName && `<category term="${encodeXML(typeName)}" scheme="${DATA}/scheme"/>`,
    '<title/><updated/><author><name/></author>',
    ...names.filter(isLink).map((name) => writeLink(name, members[name], known!, metadata!)),
    '<content type="application/xml"><m:properties>',
    ...names
      .filter((name) => !isLink(name))
      .map((name) => writeProperty(name, members[name], known, metadata)),
    '</m:properties></content></entry>',
  ]
    .filter(Boolean)
    .join('');
}

function writeLink(
  name: string,
  value: ModelData,
  owner: EntityType,
  metadata: ODataMetadata,
): string {
  const target = metadata._getEntityTypeByNavProperty(owner, name);
  const uri = value?.__metadata?.uri;
  const kind = `rel="${RELATED}${encodeXML(name)}"`;
  // An object with nothing but __metadata refers to an entity that exists, so only its uri is
  // written. With any further member it is written inline as an entity of its own.
  if (uri && Object.keys(value).length === 1) {
    return `<link ${kind} type="application/atom+xml;type=entry" href="${encodeXML(uri)}"/>`;
  }
  const list = Array.isArray(value) ? value : value?.results;
  const inner = list
    ? `<feed>${list.map((entry: unknown) => writeEntry(entry, target, metadata)).join('')}</feed>`
    : writeEntry(value, target, metadata);
  const form = list ? 'feed' : 'entry';
  return `<link ${kind} type="application/atom+xml;type=${form}" href="${encodeXML(name)}"><m:inline>${inner}</m:inline></link>`;
}

function writeProperty(
  name: string,
  value: ModelData,
  owner: StructuredType | undefined | null,
  metadata: ODataMetadata | undefined,
): string {
  const property: Property | undefined = owner
    ? metadata?._getPropertyMetadata(owner, name)
    : undefined;
  const type = property?.type;
  // An undefined member is written as an explicit null, and not left out.
  if (value === null || value === undefined) {
    return `<d:${name} m:null="true"/>`;
  }
  // A text needs no type attribute: without one, readValue takes the content as a text too.
  const attribute = type && type !== 'Edm.String' ? ` m:type="${encodeXML(type)}"` : '';
  const complexType = type ? metadata?._getComplexType(type) : undefined;
  // Members of a complex value are looked up in the complex type and not in the owner, so that
  // nested dates get their own declared type.
  const content = complexType
    ? Object.keys(value)
        .filter((member) => member !== '__metadata')
        .map((member) => writeProperty(member, value[member], complexType, metadata))
        .join('')
    : encodeXML(edmValues.writeText(value, type));
  return `<d:${name}${attribute}>${content}</d:${name}>`;
}
