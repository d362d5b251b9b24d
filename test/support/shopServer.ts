/**
 * A shop as an OData V2 service, made by others than us, in a process of its own: it needs global names
 * that a test's document has too. It writes its port to the standard output.
 */
import { createServer } from 'node:http';
import { createRequire } from 'node:module';
import initSqlJs, { type SqlValue, type Database as Tables } from 'sql.js';

/**
 * A statement's outcome comes in two ways: the rows as an argument and lastID on `this`, so
 * whoever calls back must use call() with an object.
 */
type Callback = (this: { lastID?: SqlValue }, error: Error | null, rows?: unknown[]) => void;

const tables: Tables = new (await initSqlJs()).Database();

/** As much of the interface of another package as the server uses. */
class Database {
  exec(sql: string): void {
    // all connections are one here, so transactions of theirs may overlap
    if (!/^(BEGIN|COMMIT)/.test(sql)) {
      tables.exec(sql);
    }
  }

  /**
   * Nothing runs yet: the SQL is compiled and executed when all or run is called, and the callback
   * has been called by the time that returns. Parameters that are not an array count as none.
   */
  prepare(sql: string, parameters: unknown) {
    const run = (callback: Callback) => {
      let rows: unknown[] = [];
      let lastID: SqlValue | undefined;
      try {
        rows = read(sql, Array.isArray(parameters) ? parameters.map(toSqlValue) : []);
        // The row id belongs to the connection's latest insert, so it is read at once; as
        // everything here is synchronous, no other statement can come between.
        if (/^INSERT/i.test(sql)) {
          lastID = tables.exec('SELECT last_insert_rowid()')[0].values[0][0];
        }
      } catch (error) {
        // Failures of SQL go to the callback, and the return keeps it from being called again with
        // rows. The call for success is outside the try, so an exception thrown by the callback
        // itself is not reported as a failure of SQL.
        callback.call({}, error as Error);
        return;
      }
      callback.call({ lastID }, null, rows);
    };
    // One function serves as both, since a statement without a result just yields no rows;
    // finalize is empty because read has freed the statement.
    return { all: run, run, finalize() {} };
  }
}

function read(sql: string, parameters: SqlValue[]): unknown[] {
  const statement = tables.prepare(sql, parameters);
  const rows: unknown[] = [];
  while (statement.step()) {
    rows.push(statement.getAsObject());
  }
  statement.free();
  return rows;
}

/**
 * Turns true into 1, false into 0 and undefined into null; 0 and empty strings stay as they are.
 */
function toSqlValue(value: unknown): SqlValue {
  return typeof value === 'boolean' ? Number(value) : ((value ?? null) as SqlValue);
}

/** What the server expects to find in the global object. */
Object.assign(globalThis, {
  openDatabase: true,
  sqLiteModule: { Database },
  SqlStatementBlocks: {
    beginGroup: '(',
    endGroup: ')',
    nameSeparator: '.',
    valueSeparator: ', ',
    select: 'SELECT ',
    where: ' WHERE ',
    from: ' FROM ',
    skip: ' OFFSET ',
    take: ' LIMIT ',
    parameter: '?',
    order: ' ORDER BY ',
    as: ' AS ',
    scalarFieldName: 'd',
    rowIdName: 'rowid$$',
    count: 'select count(*) cnt from (',
  },
});
const require = createRequire(import.meta.url);
// Loaded by require at this point, since a static import would run before the globals above are
// assigned. It leaves $data in the global object.
require('odata-server');
const { $data } = globalThis as any;

$data.Entity.extend('Shop.Category', {
  ID: { key: true, type: 'int', nullable: false, required: true },
  Name: { type: 'string' },
  Products: { type: 'Array', elementType: 'Shop.Product', inverseProperty: 'Category' },
});
$data.Entity.extend('Shop.Product', {
  ID: { key: true, type: 'int', nullable: false, required: true },
  Name: { type: 'string' },
  Price: { type: 'decimal' },
  Stock: { type: 'int' },
  Since: { type: 'datetime' },
  Category: { type: 'Shop.Category', inverseProperty: 'Products' },
});
const { Shop } = globalThis as any;
const Context = $data.EntityContext.extend('Shop.Context', {
  Categories: { type: $data.EntitySet, elementType: Shop.Category },
  Products: { type: $data.EntitySet, elementType: Shop.Product },
});

const provider = { name: 'sqLite', databaseName: 'shop', responseLimit: 1000 };
const context = new Context(provider);
// The tables can be filled only when the context is ready.
await new Promise<void>((resolve) => context.onReady(resolve));
const save = () =>
  new Promise((resolve, reject) => context.saveChanges({ success: resolve, error: reject }));

for (const [index, name] of ['Tools', 'Toys'].entries()) {
  context.Categories.add(new Shop.Category({ ID: index + 1, Name: name }));
}
await save();
const categories: unknown[] = await new Promise((resolve) => context.Categories.toArray(resolve));
for (let id = 1; id <= 25; id++) {
  // An odd id takes the second category that was read and an even one the first: 13 products and
  // 12.
  const category = categories[id % 2];
  context.attach(category);
  context.Products.add(
    new Shop.Product({
      ID: id,
      Name: `Product ${String(id).padStart(2, '0')}`,
      Price: `${id}.50`,
      Stock: id % 5,
      Since: new Date(Date.UTC(2024, 0, id)),
      Category: category,
    }),
  );
  await save();
}

const app = require('connect')();
app.use('/Shop.svc', $data.ODataServer({ type: Context, provider, database: 'shop' }));
/**
 * Port 0 lets the system choose a free one, which is known only once the server listens.
 */
const server = createServer(app).listen(0, '127.0.0.1', () => {
  const address = server.address();
  console.log(`listening ${typeof address === 'object' && address?.port}`);
});
