/**
 * Measures a bound list and a bound table at 100 and at 5,000 rows. Fails where a row costs more in the
 * long one, or where changing one row renders more than that row. Run it with `npm run bench:list`.
 */
import { createPlatform } from '../../platform/index.ts';
import type { ListBase } from '../../src/kaw/m/ListBase.ts';
import { startFromSources } from '../sourceRuntime.ts';

const SHORT = 100;
const LONG = 5000;
/** How many times the cost of a row in the short list one in the long list may have. */
const ALLOWED_RATIO = 2;
/** Microseconds a row below which a step is too cheap to be compared. */
const NOISE = 20;

const platform = createPlatform({
  realm: 'shared',
  url: 'https://cards.example/',
  files: { 'https://cards.example/resources/': 'src/' },
});
platform.publish();
startFromSources();

const Column = kaw.ui.requireSync('kaw/m/Column');
const ColumnListItem = kaw.ui.requireSync('kaw/m/ColumnListItem');
const JSONModel = kaw.ui.requireSync('kaw/ui/model/json/JSONModel');
const List = kaw.ui.requireSync('kaw/m/List');
const StandardListItem = kaw.ui.requireSync('kaw/m/StandardListItem');
const Table = kaw.ui.requireSync('kaw/m/Table');
const Text = kaw.ui.requireSync('kaw/m/Text');

const kinds: Record<string, () => ListBase> = {
  list() {
    const template = new StandardListItem({ title: '{name}', highlight: '{state}' });
    return new List({ items: { path: '/', template, templateShareable: false } });
  },

  table() {
    const template = new ColumnListItem({
      cells: new Text({ text: '{name}' }),
      highlight: '{state}',
    });
    return new Table({
      columns: new Column(),
      items: { path: '/', template, templateShareable: false },
    });
  },
};

/** Microseconds a row for each step. */
async function run(create: () => ListBase, length: number): Promise<Map<string, number>> {
  const times = new Map<string, number>();
  const measure = async (name: string, action: () => unknown) => {
    const start = performance.now();
    action();
    await platform.flush();
    times.set(name, ((performance.now() - start) / length) * 1000);
  };
  const entries = (prefix: string) =>
    Array.from({ length }, (_, index) => ({ name: `${prefix} ${index}` }));
  const model = new JSONModel(entries('Row'));
  model.setSizeLimit(length);
  const list = create();

  await measure('bind', () => list.setModel(model));
  await measure('render', () => list.placeAt('area'));
  await measure('new data', () => model.setData(entries('Other')));

  let rendered = 0;
  const counter = { onAfterRendering: () => void rendered++ };
  for (const control of [list, ...list.getItems()]) {
    control.addEventDelegate(counter);
  }
  await measure('change one row', () => model.setProperty(`/${length >> 1}/state`, 'Error'));
  if (rendered !== 1) {
    throw new Error(`Changing one row has rendered ${rendered} controls`);
  }
  await measure('destroy', () => list.destroy());
  return times;
}

document.body.innerHTML = '<div id="area"></div>';
const failures: string[] = [];
for (const [kind, create] of Object.entries(kinds)) {
  const runs: Map<string, number>[] = [];
  for (let round = 0; round < 15; round += 1) {
    runs.push(await run(create, SHORT));
  }
  for (const [step, long] of await run(create, LONG)) {
    const short = runs.map((times) => times.get(step) ?? 0).sort((a, b) => a - b)[runs.length >> 1];
    const name = `${kind}: ${step}`;
    console.log(
      `${name.padEnd(22)} ${short.toFixed(0).padStart(5)} µs a row of ${SHORT}, ${long.toFixed(0).padStart(5)} of ${LONG}`,
    );
    if (long > Math.max(NOISE, short * ALLOWED_RATIO)) {
      failures.push(name);
    }
  }
}
if (failures.length > 0) {
  throw new Error(`A row costs more in a long list: ${failures.join(', ')}`);
}
process.exit();
