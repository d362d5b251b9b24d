/**
 * Measures the binding core: 1,000 rows with four texts each are bound, one value is changed, then
 * all. Run it with `npm run bench:binding`.
 */
import { createPlatform } from '../../platform/index.ts';
import type { ManagedObject as ManagedObjectClass } from '../../src/kaw/ui/base/ManagedObject.ts';
import type { JSONModel as JSONModelClass } from '../../src/kaw/ui/model/json/JSONModel.ts';
import { startFromSources } from '../sourceRuntime.ts';

const ROWS = 1000;
const ROUNDS = 20;

// The order counts: the runtime starts on the published platform, and the calls of requireSync
// below need the started runtime.
createPlatform({ realm: 'shared' }).publish();
startFromSources();

const ManagedObject = kaw.ui.requireSync<typeof ManagedObjectClass>('kaw/ui/base/ManagedObject');
const JSONModel = kaw.ui.requireSync<typeof JSONModelClass>('kaw/ui/model/json/JSONModel');
// The template's settings hold bindings as text, so the parser has to be in place before the first
// Row is created.
ManagedObject.bindingParser = kaw.ui.requireSync('kaw/ui/base/BindingParser').complexParser;

/**
 * Its aggregation takes rows of the same class, so one class serves as the list, the template and
 * the entries.
 */
const Row: any = ManagedObject.extend('bench.Row', {
  metadata: {
    properties: { title: 'string', amount: 'string', state: 'string', info: 'string' },
    aggregations: { rows: { type: 'bench.Row', bindable: true } },
  },
});

const times: Record<string, number[]> = {};

/**
 * Adds the duration to the list of that name, in the order of the rounds, and hands on the
 * action's result. The action must be synchronous, as a promise would not be awaited.
 */
function measure<T>(name: string, action: () => T): T {
  const start = performance.now();
  const result = action();
  (times[name] ??= []).push(performance.now() - start);
  return result;
}

/**
 * The amount depends on the round, so a new set of rows changes each amount but that of row 0. Row
 * 500 has 500 in round 1 and 1000 in the next set.
 */
function makeRows(round: number): object[] {
  return Array.from({ length: ROWS }, (_, index) => ({
    name: `Row ${index}`,
    amount: index * round,
    unit: 'EUR',
    open: index % 2 === 0,
  }));
}

/**
 * Makes sure that the timed work has really reached the controls. The lists are compared as text,
 * joined by commas.
 */
function expectTexts(row: any, texts: string[]): void {
  const found = [row.getAmount(), row.getState()];
  if (String(found) !== String(texts)) {
    throw new Error(`A row shows "${found}" in place of "${texts}"`);
  }
}

for (let round = 1; round <= ROUNDS; round += 1) {
  const model = new JSONModel({ rows: makeRows(round) });
  const list = new Row({ models: model });
  const template = new Row({
    title: '{name}',
    amount: '{amount} {unit}',
    state: "{= ${open} ? 'open' : 'paid' }",
    info: "{path: 'amount'}",
  });

  measure('bind 1,000 rows', () => list.bindRows({ path: '/rows', template }));
  // A negative amount differs from the 500 * round that is there, so the model has a real change
  // to pass on.
  measure('change one value', () => model.setProperty('/rows/500/amount', -round));
  measure('change all values', () => model.setProperty('/rows', makeRows(round + 1)));
  // In round 1 the rows are now those of makeRows(2), so row 500 shows "1000 EUR", and "open"
  // because its index is even.
  expectTexts(list.getRows()[500], [`${500 * (round + 1)} EUR`, 'open']);
  measure('destroy', () => list.destroy());

  // A destroyed list must have released its bindings; if the model still has some, the benchmark
  // stops.
  const left = model.getBindings().length;
  if (left) {
    throw new Error(`${left} bindings are left behind`);
  }
}

for (const [name, values] of Object.entries(times)) {
  // Of 20 sorted values this takes the one at index 10, the upper of the two in the middle. The
  // first round is printed apart, since the engine has compiled little of the code by then.
  const median = values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];
  console.log(
    `${name.padEnd(20)} first ${values[0].toFixed(1)} ms, median ${median.toFixed(1)} ms`,
  );
}
