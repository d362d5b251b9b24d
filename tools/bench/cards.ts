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
import { chart, chartCard, classicChart, peerChart } from './cards/charts.ts';
import { compare, type Side } from './cards/compare.ts';
import { firstCard } from './cards/firstCard.ts';
import type { FirstCard } from './cards/firstCardProcess.ts';
import { graph } from './cards/graph.ts';
import { listCard, peerListCard } from './cards/listCards.ts';
import { changedRow, serviceList } from './cards/serviceLists.ts';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { runtime: { type: 'string', default: join(import.meta.dirname, '../../dist') } },
});
const dist = resolve(process.env.INIT_CWD ?? '.', values.runtime);

/** Turns. The engine still compiles after these, for us more than for the peers; that time counts. */
const WARM_UP = 15;

type Sides = (app: NativeApp) => [Side, Side];

const first = (own: FirstCard, peer: FirstCard): Sides => {
  return () => [firstCard(own, dist), firstCard(peer, dist)];
};
const tenTimes = (size: number, work: (app: NativeApp, size: number) => Side): Sides => {
  return (app) => [work(app, 10 * size), work(app, size)];
};

/** What is compared, the ratio to reach, and the two sides. */
const COMPARISONS: [string, number, Sides][] = [
  // beside a peer
  ['chart image of 12 columns / echarts', 0.8, (app) => [chart(app, 12), peerChart(12)]],
  ['chart image of 500 columns / echarts', 0.8, (app) => [chart(app, 500), peerChart(500)]],
  ['chart card of 12 columns / echarts', 1.5, (app) => [chartCard(app, 12), peerChart(12)]],
  ['chart card of 500 columns / echarts', 0.8, (app) => [chartCard(app, 500), peerChart(500)]],
  ['first chart card / echarts', 2.5, first('chart', 'peerChart')],
  ['list card / adaptivecards', 0.5, (app) => [listCard(app, 20), peerListCard(app.platform, 20)]],
  ['first list card / adaptivecards', 0.6, first('list', 'peerList')],
  ['1,000 bound rows / preact', 3, (app) => [boundRows(app, 1000), peerRows(app, 1000)]],

  // beside a tenth of the data
  ['list card of 200 rows / of 20', 12, tenTimes(20, listCard)],
  ['chart image of 500 columns / of 50', 12, tenTimes(50, chart)],
  ['classic chart of 500 columns / of 50', 12, tenTimes(50, classicChart)],
  ['graph of 300 nodes / of 30', 12, tenTimes(30, graph)],
  ['V2 list of 1,000 rows / of 100', 12, tenTimes(100, serviceList('v2'))],
  ['V4 list of 1,000 rows / of 100', 12, tenTimes(100, serviceList('v4'))],
  ['one of 1,000 V2 rows changed / of 100', 3, tenTimes(100, changedRow('v2'))],
  ['one of 1,000 V4 rows changed / of 100', 3, tenTimes(100, changedRow('v4'))],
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
    console.log(`${name.padEnd(38)}${times} ms = ${ratio.toFixed(2).padStart(5)}  ${verdict}`);
  }
}
