/**
 * Measures cards and chart images of the built files through the bridge, beside peers on the same
 * data. It counts processor time, not the waiting for timers; the sides take turns, and every round
 * has new data. Run it with `npm run bench`; an argument names another folder of built files.
 */
import { createRequire } from 'node:module';
import { resolve } from 'node:path';
import { NativeApp } from '../NativeApp.ts';
import { startBuilt } from '../startBuilt.ts';

type Row = { name: string; value: number };
/** Prepares a round, and returns the work to measure. That yields a text which shows the data. */
type Side = (round: number) => Promise<() => Promise<string>>;

const WARM_UP = 3;
const ROUNDS = 7;

const load = createRequire(import.meta.url);
const echarts = load('echarts');
const app = new NativeApp(startBuilt(resolve(process.argv[2] ?? 'dist'), 'android'));
await app.platform.flush();

console.log('Medians of processor time; waiting is not counted');
await compare('chart of 12 columns / echarts', 0.8, chart(12), peerChart(12));
await compare('chart of 500 columns / echarts', 0.8, chart(500), peerChart(500));
await compare('list card of 200 rows / of 20', 12, list(200), list(20));
await compare('chart of 120 columns / of 12', 12, chart(120), chart(12));
// last, since the charts' peer must not find a document
await compare('list card / adaptivecards', 0.5, list(20), peerList(20));
process.exit();

async function compare(name: string, goal: number, ...sides: [Side, Side]): Promise<void> {
  const times: number[][] = [[], []];
  for (let round = 0; round < WARM_UP + ROUNDS; round += 1) {
    for (const [index, side] of sides.entries()) {
      const work = await side(round);
      const start = process.cpuUsage();
      const result = await work();
      const { user, system } = process.cpuUsage(start);
      times[index].push((user + system) / 1000);
      if (!result.includes(`R${round}-`)) {
        throw new Error(`${name}: the result does not show the round's data`);
      }
    }
  }
  const [own, peer] = times.map((all) => all.slice(WARM_UP).sort((a, b) => a - b)[ROUNDS >> 1]);
  const figures = `${own.toFixed(1)} / ${peer.toFixed(1)} ms = ${(own / peer).toFixed(2)}`;
  console.log(`${name.padEnd(34)}${figures} (to reach: ${goal})`);
}

function rowsOf(length: number, round: number): Row[] {
  return Array.from({ length }, (_, index) => ({
    name: `R${round}-${index}`,
    value: 100 + ((index * 37 + round * 101) % 900),
  }));
}

function refresh(id: string, type: string, rows: Row[], content: object): Promise<unknown> {
  const card = { type, header: { title: 'Sales' }, content: { data: { json: rows }, ...content } };
  const manifest = { 'kaw.app': { id: 'bench.card', type: 'card' }, 'kaw.card': card };
  return app.call('refreshCard', id, JSON.stringify(manifest));
}

function list(length: number): Side {
  return async (round) => {
    const id = `list${length}`;
    const rows = rowsOf(length, round);
    return async () => {
      await refresh(id, 'List', rows, { item: { title: '{name}', description: '{value}' } });
      return app.received('updatedManifest').at(-1)?.manifest ?? '';
    };
  };
}

function chart(length: number): Side {
  return async (round) => {
    const id = `chart${length}`;
    await refresh(id, 'Analytical', rowsOf(length, round), {
      chartType: 'column',
      chartProperties: {
        title: { visible: true, text: 'Sales' },
        legend: { visible: true },
        plotArea: { dataLabel: { visible: true } },
      },
      dimensions: [{ name: 'Name', value: '{name}' }],
      measures: [{ name: 'Value', value: '{value}' }],
      feeds: [
        { uid: 'categoryAxis', type: 'Dimension', values: ['Name'] },
        { uid: 'valueAxis', type: 'Measure', values: ['Value'] },
      ],
    });
    return () => app.imageOf(id, [600, 400]);
  };
}

function peerChart(length: number): Side {
  return async (round) => {
    const rows = rowsOf(length, round);
    return async () => {
      const peer = echarts.init(null, null, {
        renderer: 'svg',
        ssr: true,
        width: 600,
        height: 400,
      });
      peer.setOption({
        animation: false,
        title: { text: 'Sales' },
        legend: {},
        xAxis: { type: 'category', data: rows.map(({ name }) => name) },
        yAxis: {},
        series: [
          {
            type: 'bar',
            name: 'Value',
            label: { show: true },
            data: rows.map(({ value }) => value),
          },
        ],
      });
      const svg = peer.renderToSVGString();
      peer.dispose();
      return svg;
    };
  };
}

function peerList(length: number): Side {
  const { window } = app.platform;
  const { document, HTMLElement } = window;
  Object.assign(globalThis, { window, self: window, document, HTMLElement });
  const { AdaptiveCard } = load('adaptivecards/dist/adaptivecards.js');
  const { Template } = load('adaptivecards-templating');
  AdaptiveCard.onProcessMarkdown = () => {};
  const text = (value: string) => ({ type: 'TextBlock', text: value });
  const row = {
    type: 'Container',
    $data: '${rows}',
    items: [text('${name}'), text('${string(value)}')],
  };
  const template = { type: 'AdaptiveCard', version: '1.5', body: [text('Sales'), row] };
  const area = document.body.appendChild(document.createElement('div'));

  return async (round) => {
    const rows = rowsOf(length, round);
    return async () => {
      const card = new AdaptiveCard();
      card.parse(new Template(template).expand({ $root: { rows } }));
      area.textContent = '';
      area.appendChild(card.render());
      return JSON.stringify(card.toJSON());
    };
  };
}
