/**
 * A shop as an OData V4 service, made by others than us, in a process of its own. It writes its port to the
 * standard output. Of the rows it finds, sorts and cuts out those that are asked for; the rest is the package's.
 */
import { createRequire } from 'node:module';

type Row = Record<string, any>;
interface Call {
  url: string;
}

const require = createRequire(import.meta.url);
const { Edm, ODataController, ODataServer, odata } = require('odata-v4-server');
const { createFilter } = require('odata-v4-inmemory');

/**
 * The classes are empty; what the service knows of their properties comes from the decorators that
 * the loop below applies to the prototypes.
 */
class Category {}
class Product {}
const isKey = [Edm.Key, Edm.Int32];
const properties: [type: typeof Product, name: string, decorators: ((...args: any[]) => void)[]][] =
  [
    [Category, 'ID', isKey],
    [Category, 'Name', [Edm.String]],
    [Category, 'Products', [Edm.Collection(Edm.EntityType(Edm.ForwardRef(() => Product)))]],
    [Product, 'ID', isKey],
    [Product, 'Name', [Edm.String]],
    [Product, 'Price', [Edm.Decimal]],
    [Product, 'Since', [Edm.Date]],
    [Product, 'CategoryID', [Edm.Int32]],
    [Product, 'Category', [Edm.EntityType(Edm.ForwardRef(() => Category))]],
  ];
// Calls each decorator as a function, with the prototype and the property's name, in place of
// decorator syntax; ID gets two of them.
for (const [type, name, decorators] of properties) {
  for (const decorate of decorators) {
    decorate(type.prototype, name);
  }
}

const categories: Row[] = ['Tools', 'Toys'].map((Name, index) => ({ ID: index + 1, Name }));
/**
 * The first row has ID 1, price 1.5 and category 1, the second ID 2, price 2.5 and category 2, and
 * so on in turn up to the 25th of January.
 */
const products: Row[] = Array.from({ length: 25 }, (_none, index) => ({
  ID: index + 1,
  Name: `Product ${String(index + 1).padStart(2, '0')}`,
  Price: index + 1.5,
  Since: `2024-01-${String(index + 1).padStart(2, '0')}`,
  CategoryID: (index % 2) + 1,
}));

/** The rows that the URL asks for. */
function find(rows: Row[], { url }: Call): Row[] {
  // The base only makes a relative URL parseable; nothing is sent to it.
  const options = new URL(url, 'http://localhost').searchParams;
  const filter = options.get('$filter');
  const matches = filter ? createFilter(filter) : () => true;
  // The filter sees a copy in which Since is a Date, while the rows found keep their text.
  const found = rows.filter((row) => matches({ ...row, Since: new Date(row.Since) }));
  // Sorting is stable, so the last criterion goes first and the first one decides in the end. With
  // "CategoryID,Price desc" the rows are sorted by falling price, then by category, and keep the
  // order of prices within each category. Without $orderby there is one pass with an empty name,
  // which finds all rows equal and moves none.
  for (const order of (options.get('$orderby') ?? '').split(',').reverse()) {
    const [name = '', direction] = order.trim().split(' ');
    const sign = direction === 'desc' ? -1 : 1;
    found.sort((a, b) => sign * (a[name] < b[name] ? -1 : Number(a[name] > b[name])));
  }
  const start = Number(options.get('$skip') ?? 0);
  const end = start + Number(options.get('$top') ?? found.length);
  // Copies, so that what is added to an answer does not get into the stored rows. Of 25 rows,
  // $skip=20 and $top=10 leave the last five.
  const page = found.slice(start, end).map((row) => ({ ...row }));
  // The count is taken before $skip and $top but after the filter, and travels as a property of
  // the array.
  return options.get('$count') === 'true'
    ? Object.assign(page, { inlinecount: found.length })
    : page;
}

/** The usual operations on the rows, and the ways from one to others. */
function createController(
  rows: Row[],
  type: typeof Product,
  ways: Record<string, (row: Row, call: Call) => unknown>,
) {
  class Controller extends ODataController {
    find(call: Call) {
      return find(rows, call);
    }

    findOne(key: number) {
      const row = rows.find(({ ID }) => ID === key);
      return row && { ...row };
    }

    insert(body: Row) {
      // A new row gets the highest ID plus one, 26 for the untouched products, unless the body
      // brings an ID, which is spread later and wins.
      const row = { ID: Math.max(...rows.map(({ ID }) => ID)) + 1, ...body };
      rows.push(row);
      return row;
    }

    update(key: number, body: Row) {
      Object.assign(rows.find(({ ID }) => ID === key)!, body);
    }

    remove(key: number) {
      rows.splice(
        rows.findIndex(({ ID }) => ID === key),
        1,
      );
    }
  }
  const { prototype } = Controller;
  // The numbers here and below are positions of parameters: update takes the key first and the
  // body second.
  odata.context(prototype, 'find', 0);
  for (const name of ['findOne', 'update', 'remove']) {
    odata.key(prototype, name, 0);
  }
  odata.body(prototype, 'insert', 0);
  odata.body(prototype, 'update', 1);
  const methods = {
    find: 'GET',
    findOne: 'GET',
    insert: 'POST',
    update: 'PATCH',
    remove: 'DELETE',
  };
  for (const [name, method] of Object.entries(methods)) {
    // The decorator gets the descriptor too, as decorator syntax would pass it. Of the two methods
    // for GET only findOne has a key.
    odata[method](prototype, name, Object.getOwnPropertyDescriptor(prototype, name));
  }
  // Each way becomes a method such as getCategory, which gets the row it starts from and then the
  // call.
  for (const [way, follow] of Object.entries(ways)) {
    const name = `get${way}`;
    Object.defineProperty(prototype, name, { value: follow, configurable: true });
    odata.result(prototype, name, 0);
    odata.context(prototype, name, 1);
    odata.GET(way)(prototype, name, Object.getOwnPropertyDescriptor(prototype, name));
  }
  odata.type(type)(Controller);
  // the server knows controllers by their names
  Object.defineProperty(Controller, 'name', { value: `${type.name}Controller` });
  return Controller;
}

class Server extends ODataServer {}
const toCategory = ({ CategoryID }: Row) => categories.find(({ ID }) => ID === CategoryID);
const toProducts = ({ ID }: Row, call: Call) => {
  // A URL such as Categories(1)/Products?$top=5 has its options applied to the products; with
  // Categories?$expand=Products&$top=1 each category keeps all of its products.
  const rows = products.filter(({ CategoryID }) => CategoryID === ID);
  // where they are expanded, the options are those of the categories
  return /\/Products\?/.test(call.url) ? find(rows, call) : rows;
};
odata.controller(createController(products, Product, { Category: toCategory }), 'Products')(Server);
odata.controller(
  createController(categories, Category, { Products: toProducts }),
  'Categories',
)(Server);
odata.namespace('Shop')(Server);

const server = (Server as any).create('/shop', 0, '127.0.0.1');
server.on('listening', () => console.log(`listening ${server.address().port}`));
