/**
 * The products of a shop in memory, for `ScriptedService` to answer with. It pages, sorts, filters and
 * counts, and checks ETags; it is written from the protocol, not from our queries.
 */
import type { ScriptedService, ServiceAnswer, ServiceRequest } from './ScriptedService.ts';

export interface Product {
  ID: number;
  Name: string;
  Price: string;
}

export class ProductStore {
  readonly products: Product[] = [];
  /** Pages that the service ends itself. */
  maxPageSize = Number.POSITIVE_INFINITY;

  private readonly service: ScriptedService;
  private readonly versions = new Map<Product, number>();
  private lastId = 0;

  constructor(service: ScriptedService, count: number) {
    this.service = service;
    service.respond = (request) => this.respond(request);
    for (let index = 0; index < count; index++) {
      this.add({ Name: `p${index}` });
    }
  }

  /** By a path or key that ends in its ID. */
  find(path: string): Product | undefined {
    const id = Number(/\((\d+)\)$/.exec(path)?.[1]);
    return this.products.find(({ ID }) => ID === id);
  }

  /** Whoever has read it before can't change it any more. */
  touch(product: Product | undefined): void {
    if (product) {
      this.versions.set(product, (this.versions.get(product) ?? 1) + 1);
    }
  }

  private add(values: object): Product {
    this.lastId += 1;
    const product = { Name: '', Price: '0', ...values, ID: this.lastId };
    this.products.push(product);
    return product;
  }

  private respond({ method, path, headers, data }: ServiceRequest): ServiceAnswer {
    const [resource, query = ''] = path.split('?');
    const options = new URLSearchParams(query.replaceAll('+', '%2B'));
    const isOne = resource.endsWith(')');

    if (resource === 'Products/$count') {
      const headers = { 'content-type': 'text/plain' };
      return { headers, body: String(this.select(options).length) };
    }
    if (method === 'POST' && !isOne) {
      return { d: this.write(this.add(withoutMetadata(data))) };
    }
    if (!isOne) {
      return { d: this.page(options) };
    }

    const product = this.find(resource);
    if (!product) {
      return { status: 404, json: { error: { code: '404', message: 'There is no such product' } } };
    }
    if (method === 'GET') {
      return { d: this.write(product) };
    }
    if (headers['if-match'] !== this.eTag(product)) {
      return { status: 412, json: { error: { code: '412', message: 'Somebody else was first' } } };
    }
    if (method === 'DELETE') {
      this.products.splice(this.products.indexOf(product), 1);
      return { status: 204 };
    }
    Object.assign(product, withoutMetadata(data));
    this.touch(product);
    return { status: 204, headers: { ETag: this.eTag(product) } };
  }

  private page(options: URLSearchParams): object {
    const rows = this.select(options);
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

  private select(options: URLSearchParams): Product[] {
    const [property, direction] = (options.get('$orderby') ?? 'ID asc').split(' ');
    const sign = direction === 'desc' ? -1 : 1;
    const name = property as 'ID' | 'Name';
    return this.products
      .filter((product) => matches(product, options.get('$filter')))
      .sort((a, b) => sign * (a[name] < b[name] ? -1 : Number(a[name] > b[name])) || a.ID - b.ID);
  }

  private write(product: Product): object {
    return this.service.entity(`Products(${product.ID})`, product, { etag: this.eTag(product) });
  }

  private eTag(product: Product): string {
    return `W/"${this.versions.get(product) ?? 1}"`;
  }
}

function withoutMetadata({ __metadata, ...values }: any): object {
  return values;
}

/** Reads "and", "or", "not", brackets and comparisons of numbers and texts. */
function matches(product: Product, filter: string | null): boolean {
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
    return compare[operator](product[token as keyof Product], value);
  };
  return !tokens.length || either();
}
