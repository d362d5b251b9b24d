/**
 * A small service of orders with their items, for `ODataService` to answer with. It pages, filters,
 * counts, selects and expands, and checks ETags; it is written from the protocol, not from our queries.
 */
import type { AnswerRecord } from '../../platform/Network.ts';
import { SyncPromise } from '../../src/kaw/ui/base/SyncPromise.ts';
import type { ServiceRequest } from './ODataService.ts';
import { inOrder } from './odataExpressions.ts';

export type Row = Record<string, any>;

interface Options {
  [name: string]: string;
}

const property = ($Type: string) => ({ $kind: 'Property', $Type });
const ITEM = {
  $kind: 'EntityType',
  $Key: ['ID'],
  ID: property('Edm.String'),
  Text: property('Edm.String'),
};
const CUSTOMER = {
  $kind: 'EntityType',
  $Key: ['ID'],
  ID: property('Edm.String'),
  City: property('Edm.String'),
};
const ORDER = {
  $kind: 'EntityType',
  $Key: ['ID'],
  ID: property('Edm.String'),
  Note: property('Edm.String'),
  Amount: property('Edm.Decimal'),
  Currency: property('Edm.String'),
  Address: property('example.Address'),
  Messages: property('example.Message'),
  Items: { $kind: 'NavigationProperty', $isCollection: true, $Type: 'example.Item' },
  Customer: { $kind: 'NavigationProperty', $Type: 'example.Customer' },
};

/** By absolute meta path; one that ends in "/" leads to the type. */
const METADATA: Record<string, unknown> = {
  '/Orders': { $kind: 'EntitySet', $Type: 'example.Order' },
  '/Orders/': ORDER,
  '/Orders/@com.kaw.vocabularies.Common.v1.Messages': { $Path: 'Messages' },
  '/Orders/@com.kaw.vocabularies.Common.v1.Messages/$Path': 'Messages',
  '/Orders/Address/': { $kind: 'ComplexType', City: property('Edm.String') },
  '/Orders/Address/City': property('Edm.String'),
  '/Orders/Items/': ITEM,
  '/Orders/Customer/': CUSTOMER,
  '/Me': { $kind: 'Singleton', $Type: 'example.Customer' },
  '/Me/': CUSTOMER,
};
// Adds the path of each member, such as `/Orders/Items/Text`, without replacing an entry written
// above.
for (const [path, type] of Object.entries({
  '/Orders': ORDER,
  '/Orders/Items': ITEM,
  '/Orders/Customer': CUSTOMER,
  '/Me': CUSTOMER,
})) {
  for (const [name, member] of Object.entries(type)) {
    METADATA[`${path}/${name}`] ??= member;
  }
}

/** Answers what gives the list and each of its rows the present state back. */
export function rememberRows(rows: Row[]): () => void {
  // Keeps the row objects next to deep copies, so that both their identity and their content can
  // be brought back.
  const before = rows.map((row) => ({ row, copy: structuredClone(row) }));
  return () => {
    // Refills the same array, because others may hold a reference to it.
    rows.splice(0, rows.length, ...before.map(({ row }) => row));
    for (const { row, copy } of before) {
      // Properties that were added since would survive `Object.assign`, so the row is emptied
      // first.
      for (const name of Object.keys(row)) {
        delete row[name];
      }
      Object.assign(row, copy);
    }
  };
}

export class EntityStore {
  orders: Row[];
  me: Row = { ID: 'me', City: 'Here' };
  /** Pages that the server ends itself. */
  maxPageSize = Number.POSITIVE_INFINITY;
  /**
   * Serves both ETags and generated IDs, so it has to go up with each use.
   */
  private version = 1;

  /**
   * Takes over the array itself and writes ETags into its rows, which the caller sees too.
   */
  constructor(orders: Row[]) {
    this.orders = orders;
    for (const order of orders) {
      this.touch(order);
    }
  }

  /**
   * Looks the path up literally; an unknown one resolves to undefined.
   */
  static fetchMetadata(metaPath: string): SyncPromise<any> {
    return SyncPromise.resolve(METADATA[metaPath]);
  }

  touch(order: Row): void {
    order['@odata.etag'] = `W/"${this.version++}"`;
  }

  readonly respond = ({ method, url, headers, body }: ServiceRequest): AnswerRecord => {
    const [path, query = ''] = url.split('?');
    const options: Options = Object.fromEntries(new URLSearchParams(query));
    // `Orders('1')/Items('2')` gives the key 1, `Items` and the item key 2. A segment such as
    // `example.Special` behind the key is skipped.
    const [, key, below, itemKey, count] =
      /^Orders(?:\('(.*?)'\))?(?:\/example\.\w+)?(?:\/(\w+)(?:\('(.*?)'\))?)?(\/\$count)?$/.exec(
        path,
      ) ?? [];

    if (path === 'Orders/$count') {
      return { json: this.orders.filter((row) => matches(row, options.$filter)).length };
    }
    // The expression above doesn't match `Me`, which would therefore be answered with the list of
    // orders if it were not handled before the check for a key.
    if (path === 'Me') {
      return { json: shape(this.me, options, this.maxPageSize) };
    }
    if (key === undefined) {
      return method === 'POST' ? this.create(body) : { json: this.page(this.orders, options) };
    }

    const order = this.orders.find(({ ID }) => ID === decodeURIComponent(key));
    if (!order) {
      return { status: 404, json: { error: { message: `No order ${key}` } } };
    }
    if (count) {
      return { json: order[below!].length };
    }
    // Changes to items pass by the ETag check and leave the ETag of the order as it is.
    if (itemKey !== undefined || (method === 'POST' && below === 'Items')) {
      return this.changeItem(order.Items, itemKey, method, body);
    }
    // A list below the order is paged, a complex value is shaped like a row, and a simple one is
    // wrapped first.
    if (method === 'GET') {
      return below && Array.isArray(order[below])
        ? { json: this.page(order[below], options) }
        : { json: shape(below ? asRecord(order[below]) : order, options, this.maxPageSize) };
    }
    if (below) {
      // The generated ID comes first, so an ID that is already there or in the body wins.
      order[below] = { ID: `new${this.version++}`, ...order[below], ...body };
      return { json: order[below] };
    }
    // A missing header passes only for an order without an ETag.
    if (headers['if-match'] !== '*' && headers['if-match'] !== order['@odata.etag']) {
      return { status: 412, json: { error: { message: 'Changed by somebody else' } } };
    }
    if (method === 'DELETE') {
      this.orders.splice(this.orders.indexOf(order), 1);
      return { status: 204 };
    }
    merge(order, body);
    // Has to follow the change and precede the answer, which carries the new ETag in its body and
    // its header.
    this.touch(order);
    const eTag = order['@odata.etag'];
    return { json: shape(order, {}, this.maxPageSize), ...(eTag && { headers: { etag: eTag } }) };
  };

  private create(body: Row): AnswerRecord {
    // Doesn't count up by itself; `touch` below does so, and keeps the next ID different.
    const id = `new${this.version}`;
    // The clone keeps the stored order independent of the body that the caller still holds.
    const order: Row = { ID: id, Items: [], ...structuredClone(body) };
    order.Items.forEach((item: Row, index: number) => {
      // With the ID `new7` the items become `new7-1` and `new7-2`, unless they bring their own.
      item.ID ??= `${id}-${index + 1}`;
    });
    this.touch(order);
    this.orders.push(order);
    // Items are sent back only if the request came with some.
    return {
      status: 201,
      json: shape(order, { $expand: body.Items ? 'Items' : '' }, this.maxPageSize),
    };
  }

  private changeItem(
    items: Row[],
    key: string | undefined,
    method: string,
    body: Row,
  ): AnswerRecord {
    if (key === undefined) {
      const created = { ID: `new${this.version++}`, ...body };
      items.push(created);
      return { status: 201, json: created };
    }
    const item = items.find(({ ID }) => ID === decodeURIComponent(key));
    if (!item) {
      return { status: 404, json: { error: { message: `No item ${key}` } } };
    }
    if (method === 'DELETE') {
      items.splice(items.indexOf(item), 1);
      return { status: 204 };
    }
    return { json: Object.assign(item, body) };
  }

  private page(rows: Row[], options: Options): Row {
    const found = inOrder(
      rows.filter((row) => matches(row, options.$filter)),
      options.$orderby,
    );
    const skip = Number(options.$skip ?? 0);
    const top = Math.min(Number(options.$top ?? Number.POSITIVE_INFINITY), this.maxPageSize);
    const value = found.slice(skip, skip + top).map((row) => shape(row, options, this.maxPageSize));
    // A link is due only if the limit of the server cut the list, not `$top`. With five rows and a
    // page size of 2, a request without `$top` gets one, while `$top=2` gets none, since 2 is not
    // below 2.
    const isEndedEarly =
      top === this.maxPageSize && skip + top < found.length && top < Number(options.$top ?? 1e9);
    return {
      '@odata.context': '$metadata#Orders',
      ...(options.$count === 'true' && { '@odata.count': String(found.length) }),
      ...(isEndedEarly && { '@odata.nextLink': 'Orders?next' }),
      value,
    };
  }
}

/** A part of a complex value leaves the rest as it is. */
function merge(target: Row, change: Row): void {
  for (const [name, value] of Object.entries(change)) {
    // Only two records are merged; lists, null and simple values replace what was there.
    if (isRecord(value) && isRecord(target[name])) {
      merge(target[name], value);
    } else {
      target[name] = value;
    }
  }
}

function isRecord(value: unknown): value is Row {
  // `typeof` calls null and arrays objects too, so both are ruled out.
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** A single value comes with a name. */
function asRecord(value: unknown): Row | null {
  return typeof value === 'object' ? value : { value };
}

/** The row as the options want it, with the first page of its parts. */
function shape(
  row: Row | null,
  { $select, $expand = '' }: Options,
  maxPageSize: number,
): Row | null {
  if (!row) {
    return row;
  }
  // `Items($select=ID,Text),Customer` maps `Items` to `ID,Text` and `Customer` to undefined, which
  // selects everything.
  const expanded = new Map(
    [...$expand.matchAll(/(\w+)(?:\(\$select=([\w,]+)\))?/g)].map(([, name, select]) => [
      name,
      select,
    ]),
  );
  const result: Row = {};
  for (const [name, value] of Object.entries(row)) {
    // These come only when expanded, whatever `$select` says. Another navigation property would
    // have to be named here.
    if (name === 'Items' || name === 'Customer') {
      if (expanded.has(name)) {
        const nested = { $select: expanded.get(name)! };
        result[name] = Array.isArray(value)
          ? value.slice(0, maxPageSize).map((element) => shape(element, nested, maxPageSize))
          : shape(value, nested, maxPageSize);
        if (Array.isArray(value) && value.length > maxPageSize) {
          result[`${name}@odata.nextLink`] = `${name}?next`;
        }
      }
    } else if (!$select || name.startsWith('@') || isSelected(name, $select)) {
      // Cloned, so that an answer shares no complex value with the store.
      result[name] = structuredClone(value);
    }
  }
  return result;
}

/** A path selects a part of a complex value, with which all of it may come. It can begin with a derived type. */
function isSelected(name: string, $select: string): boolean {
  // The first segment without a dot counts: `example.Special/Address/City` selects `Address`.
  return $select
    .split(',')
    .some((path) =>
      ['*', name].includes(path.split('/').find((segment) => !segment.includes('.'))!),
    );
}

/** Reads "and", "or", "not", brackets and comparisons with "eq". */
function matches(row: Row, filter = ''): boolean {
  // A quoted text stays one token, with its blanks and doubled quotes: `Note eq 'a b'` gives three
  // tokens.
  const tokens = filter.match(/\(|\)|'(?:[^']|'')*'|[^\s()]+/g) ?? [];
  // The three functions below share this position and each leaves it behind what it has read. As
  // `either` calls `both` and that calls `single`, "and" binds more tightly than "or".
  let position = 0;

  const either = (): boolean => {
    let result = both();
    while (tokens[position] === 'or') {
      position += 1;
      // Read before it is combined, since `||=` would skip the call once the result is true and
      // leave its tokens unread.
      const next = both();
      result ||= next;
    }
    return result;
  };
  const both = (): boolean => {
    let result = single();
    while (tokens[position] === 'and') {
      position += 1;
      const next = single();
      result &&= next;
    }
    return result;
  };
  const single = (): boolean => {
    const token = tokens[position++];
    if (token === 'not') {
      return !single();
    }
    if (token === '(') {
      const result = either();
      // Steps over the closing bracket.
      position += 1;
      return result;
    }
    // The position is already at the operator, so the literal is one further.
    const literal = tokens[position + 1];
    position += 2;
    // Compares with a text, so a number in the row never matches.
    return row[token] === literal.slice(1, -1).replaceAll("''", "'");
  };
  return tokens.length === 0 || either();
}
