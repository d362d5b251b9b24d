/**
 * Measures the built files beside their peers, on the same data, and prints the ratios.
 * `npm run bench` takes, behind "--":
 * - a regular expression, to measure only the rows that match it;
 * - `--runtime <folder>`, to run another build than that in dist/.
 */
import { join, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { NativeApp } from '../NativeApp.ts';
import { startBuilt } from '../startBuilt.ts';
import { boundRows, peerRows } from './cards/boundRows.ts';
import { chart, peerChart } from './cards/charts.ts';
import { compare, type Side } from './cards/compare.ts';
import { firstCard } from './cards/firstCard.ts';
import { listCard, peerListCard } from './cards/listCards.ts';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { runtime: { type: 'string', default: join(import.meta.dirname, '../../dist') } },
});
const dist = resolve(process.env.INIT_CWD ?? '.', values.runtime);

/** Turns. The engine still compiles after these, for us more than for the peers; that time counts. */
const WARM_UP = 15;

/** What is compared, the ratio to reach, and the two sides. */
const COMPARISONS: [string, number, (app: NativeApp) => [Side, Side]][] = [
  ['chart of 12 columns / echarts', 0.8, (app) => [chart(app, 12), peerChart(12)]],
  ['chart of 500 columns / echarts', 0.8, (app) => [chart(app, 500), peerChart(500)]],
  ['list card / adaptivecards', 0.5, (app) => [listCard(app, 20), peerListCard(app.platform, 20)]],
  ['first list card / adaptivecards', 1, () => [firstCard('own', dist), firstCard('peer', dist)]],
  ['1,000 bound rows / preact', 3, (app) => [boundRows(app, 1000), peerRows(app, 1000)]],
  ['list card of 200 rows / of 20', 12, (app) => [listCard(app, 200), listCard(app, 20)]],
  ['chart of 500 columns / of 50', 12, (app) => [chart(app, 500), chart(app, 50)]],
];

console.log('Processor time of a round, garbage collection included; waiting is not counted.');
for (const [name, goal, createSides] of COMPARISONS) {
  if (name.match(positionals[0] ?? '')) {
    const app = new NativeApp(startBuilt(dist, 'android'));
    await app.platform.flush();
    const { own, peer, ratio } = await compare(
      createSides(app),
      name.startsWith('first') ? 0 : WARM_UP,
    );
    app.platform.close();

    const times = [own, peer].map((time) => time.toFixed(1).padStart(6)).join(' /');
    const verdict = `${ratio <= goal ? 'within' : 'ABOVE'} ${goal}`;
    console.log(`${name.padEnd(32)}${times} ms = ${ratio.toFixed(2).padStart(5)}  ${verdict}`);
  }
}
