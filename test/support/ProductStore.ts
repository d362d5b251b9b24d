/**
 * The products of a shop in memory, with their parts, for `ScriptedService` to answer with. It pages, sorts,
 * filters and counts, and checks ETags; it is written from the protocol, not from our queries.
 */
import type { ScriptedService, ServiceAnswer, ServiceRequest } from './ScriptedService.ts';

export interface Product {
  ID: number;
  Name: string;
  /**
   * Text, so sorting and comparing go by characters: "10" comes before "9".
   */
  Price: string;
}

export interface Part {
  Product: number;
  No: string;
  Text: string;
}

const NOT_FOUND = {
  status: 404,
  json: { error: { code: '404', message: 'There is no such product' } },
};

export class ProductStore {
  readonly products: Product[] = [];
  /** In the order in which they came. */
  readonly parts: Part[] = [];
  /** Pages that the service ends itself. */
  maxPageSize = Number.POSITIVE_INFINITY;
  /** A name or text that holds this word is refused, with a message for its field. */
  refusedWord: string | undefined;

  private readonly service: ScriptedService;
  /**
   * A product without an entry has version 1, so the first `touch` makes it 2. The keys are the
   * row objects themselves, which is why rows are changed in place and not replaced.
   */
  private readonly versions = new Map<Product, number>();
  /**
   * Products and parts draw from the same counter. Taking back a change set leaves it as it is, so
   * a number isn't given twice.
   */
  private lastId = 0;

  constructor(service: ScriptedService, count: number) {
    this.service = service;
    service.respond = (request) => this.respond(request);
    service.remember = () => this.remember();
    for (let index = 0; index < count; index++) {
      this.add({ Name: `p${index}` });
    }
  }

  /** By a path or key that ends in its ID. */
  find(path: string): Product | undefined {
    // `Products(7)` gives 7; a path without such an end gives NaN, which equals no ID.
    const id = Number(/\((\d+)\)$/.exec(path)?.[1]);
    return this.products.find(({ ID }) => ID === id);
  }

  /** Whoever has read it before can't change it any more. */
  touch(product: Product | undefined): void {
    if (product) {
      this.versions.set(product, (this.versions.get(product) ?? 1) + 1);
    }
  }

  /**
   * Copies the versions and the values of each row, and returns what puts them back.
   * `Object.assign` fills the former values into the same row objects, so that these still match
   * the keys of `versions`, and `splice` drops added rows and brings back deleted ones within the
   * same arrays.
   */
  private remember(): () => void {
    const versions = [...this.versions];
    const lists = [this.products, this.parts].map((rows: Row[]) => {
      const former = rows.map((row) => ({ row, values: { ...row } }));
      return () =>
        rows.splice(0, rows.length, ...former.map(({ row, values }) => Object.assign(row, values)));
    });
    return () => {
      for (const takeBack of lists) {
        takeBack();
      }
      this.versions.clear();
      for (const [product, version] of versions) {
        this.versions.set(product, version);
      }
    };
  }

  private add(values: object): Product {
    this.lastId += 1;
    // The ID comes last, so that one in the given values can't replace it.
    const product = { Name: '', Price: '0', ...values, ID: this.lastId };
    this.products.push(product);
    return product;
  }

  private addPart(owner: number, values: object): Part {
    this.lastId += 1;
    const part = { Text: '', ...values, Product: owner, No: String(this.lastId) };
    this.parts.push(part);
    return part;
  }

  private respond({ method, path, headers, data }: ServiceRequest): ServiceAnswer {
    const [resource, query = ''] = path.split('?');
    // `URLSearchParams` would read a plus sign as a space, so it is encoded first.
    const options = new URLSearchParams(query.replaceAll('+', '%2B'));
    const isOne = resource.endsWith(')');
    const [, owner] = /^Products\((\d+)\)\/Parts/.exec(resource) ?? [];
    const rows = owner
      ? this.parts.filter(({ Product }) => Product === Number(owner))
      : this.products;

    if (owner && !this.find(`(${owner})`)) {
      return NOT_FOUND;
    }
    // Refusals come before anything is written, so a refused request leaves no trace in the rows.
    const refused = ['Name', 'Text'].find((name) => this.isRefused(data?.[name]));
    if (refused) {
      return refuse(refused);
    }
    if (data?.Parts?.some(({ Text }: Part) => this.isRefused(Text))) {
      return refuse('');
    }
    if (resource.endsWith('/$count')) {
      const headers = { 'content-type': 'text/plain' };
      return { headers, body: String(select(rows, options).length) };
    }
    if (method === 'POST' && !isOne) {
      // Parts sent along with a product become rows of their own, tied to it by its new ID.
      const { Parts = [], ...values } = withoutMetadata(data);
      if (owner) {
        return { d: this.write(this.addPart(Number(owner), values)) };
      }
      const product = this.add(values);
      Parts.forEach((part: object) => void this.addPart(product.ID, part));
      return { d: this.write(product) };
    }
    if (!isOne) {
      return { d: this.page(rows, options) };
    }

    const product = this.find(resource);
    const part = this.parts.find((one) => resource === decodeURIComponent(keyOf(one)));
    if (part) {
      // Without data, as for a GET, nothing is assigned. Parts have no ETag, and need no
      // `if-match` to change.
      Object.assign(part, withoutMetadata(data ?? {}));
      return method === 'GET' ? { d: this.write(part) } : { status: 204 };
    }
    if (!product) {
      return NOT_FOUND;
    }
    if (method === 'GET') {
      return { d: this.write(product) };
    }
    // A change or deletion needs the present ETag: whoever read version 1 before a `touch` sends
    // W/"1", while the product has W/"2", and gets 412. So does a request without the header.
    if (headers['if-match'] !== this.eTag(product)) {
      return { status: 412, json: { error: { code: '412', message: 'Somebody else was first' } } };
    }
    if (method === 'DELETE') {
      this.products.splice(this.products.indexOf(product), 1);
      return { status: 204 };
    }
    Object.assign(product, withoutMetadata(data));
    // Must come before the answer, which carries the new ETag for the client's next change.
    this.touch(product);
    return { status: 204, headers: { ETag: this.eTag(product) } };
  }

  /**
   * With 10 rows, pages of 4 and no `$top`, `end` is 4 and the answer has a `__next`; with
   * `$top=3` it ends at 3 and has none, as the client got all it asked for. `__count` is taken
   * after the filter but before paging.
   */
  private page(all: Row[], options: URLSearchParams): object {
    const rows = select(all, options);
    const start = Number(options.get('$skip') ?? 0);
    const wanted = Number(options.get('$top') ?? Number.POSITIVE_INFINITY);
    const end = start + Math.min(wanted, this.maxPageSize);
    const isCut = wanted > this.maxPageSize && end < rows.length;
    return {
      results: rows.slice(start, end).map((row) => this.write(row)),
      ...(options.has('$inlinecount') && { __count: String(rows.length) }),
      ...(isCut && { __next: `${this.service.url}/Products?$skiptoken=${end}` }),
    };
  }

  private write(row: Row): object {
    if ('No' in row) {
      return this.service.entity(keyOf(row), row);
    }
    return this.service.entity(`Products(${row.ID})`, row, { etag: this.eTag(row) });
  }

  private isRefused(text: string | undefined): boolean {
    return !!this.refusedWord && !!text?.includes(this.refusedWord);
  }

  private eTag(product: Product): string {
    return `W/"${this.versions.get(product) ?? 1}"`;
  }
}

type Row = Product | Part;

function keyOf({ Product, No }: Part): string {
  return `Parts(Product=${Product},No='${No}')`;
}

function refuse(target: string): ServiceAnswer {
  const errordetails = [{ code: '400', message: 'Not this word', target }];
  return { status: 400, json: { error: { message: 'Refused', innererror: { errordetails } } } };
}

function select(rows: Row[], options: URLSearchParams): Row[] {
  const [name, direction] = options.get('$orderby')?.split(' ') ?? [];
  const sign = direction === 'desc' ? -1 : 1;
  const read = (row: Row) => row[name as keyof Row] as string | number;
  // `filter` makes a new array, so the sort below doesn't disturb the order of the store's own
  // rows.
  const found = rows.filter((row) => matches(row, options.get('$filter')));
  return name
    ? found.sort((a, b) => sign * (read(a) < read(b) ? -1 : Number(read(a) > read(b))))
    : found;
}

function withoutMetadata({ __metadata, ...values }: any): any {
  return values;
}

/** Reads "and", "or", "not", brackets and comparisons of numbers and texts. */
function matches(row: Row, filter: string | null): boolean {
  // `not (ID gt 3)` becomes `not`, `(`, `ID`, `gt`, `3`, `)`; a quoted text stays one token,
  // spaces included. The functions below use up this list from the front, `either` calling `both`,
  // so "and" binds more tightly than "or".
  const tokens = filter?.match(/\(|\)|'(?:[^']|'')*'|[^\s()]+/g) ?? [];
  const compare: Record<string, (a: any, b: any) => boolean> = {
    eq: (a, b) => a === b,
    gt: (a, b) => a > b,
    lt: (a, b) => a < b,
  };
  const either = (): boolean => {
    let result = both();
    while (tokens[0] === 'or') {
      tokens.shift();
      // `both()` stands first, since it has to use up its tokens even when the result is already
      // true.
      result = both() || result;
    }
    return result;
  };
  const both = (): boolean => {
    let result = single();
    while (tokens[0] === 'and') {
      tokens.shift();
      result = single() && result;
    }
    return result;
  };
  const single = (): boolean => {
    const token = tokens.shift()!;
    if (token === 'not') {
      return !single();
    }
    if (token === '(') {
      const result = either();
      tokens.shift();
      return result;
    }
    const [operator, literal] = tokens.splice(0, 2);
    const value = literal.startsWith("'") ? literal.slice(1, -1) : Number(literal);
    return compare[operator](row[token as keyof Row], value);
  };
  return !tokens.length || either();
}
