/**
 * The image of a column chart with title, legend and data labels: ours, and that of echarts. The classic
 * engine, which has no cards, draws a plain one.
 */
import { createRequire } from 'node:module';
import type { NativeApp } from '../../NativeApp.ts';
import { drawClassicChart } from '../../sheet/classicCharts.ts';
import { settleYoungObjects } from '../../steady/heap.ts';
import { type Side, timed } from './compare.ts';
import { expectTexts, manifestOf, type Row, rowSource } from './rows.ts';

const [WIDTH, HEIGHT] = [600, 400];
const CARDS = 25;
/** So many columns have room for every value. Of the names, either side may show some. */
const FULLY_LABELLED = 12;
/** How a column of ours begins. */
const COLUMN = /class="v-datapoint /g;

const CONTENT = {
  chartType: 'column',
  chartProperties: {
    title: { visible: true, text: 'Sales' },
    legend: { visible: true },
    plotArea: { dataLabel: { visible: true } },
  },
  dimensions: [{ name: 'Name', value: '{name}' }],
  measures: [{ name: 'Revenue', value: '{value}' }],
  feeds: [
    { uid: 'categoryAxis', type: 'Dimension', values: ['Name'] },
    { uid: 'valueAxis', type: 'Measure', values: ['Revenue'] },
  ],
};

/**
 * From `generateSvg` to its event. The cards are filled ahead, many at a time, so that images follow each
 * other as the peer's do, and don't pay for moving or collecting what that work has made.
 */
export function chart(app: NativeApp, columns: number): Side {
  const nextRows = rowSource(columns);
  const filled: { id: string; rows: Row[] }[] = [];

  const fillCards = async () => {
    while (filled.length < CARDS) {
      const card = { id: `chart${columns}-${filled.length}`, rows: nextRows() };
      await app.call('refreshCard', card.id, manifestOf('Analytical', card.rows, CONTENT));
      filled.push(card);
    }
    settleYoungObjects();
  };

  return async () => {
    if (filled.length === 0) {
      await fillCards();
    }
    const { id, rows } = filled.shift()!;

    app.platform.events.length = 0;
    const [time, svg] = await timed(() => app.imageOf(id, [WIDTH, HEIGHT]));
    expectChart(svg, rows, COLUMN);
    return time;
  };
}

/** From `refreshCard` to the event with its image. */
export function chartCard(app: NativeApp, columns: number): Side {
  const nextRows = rowSource(columns);

  return async () => {
    const rows = nextRows();
    const id = `card${columns}`;
    const manifest = manifestOf('Analytical', rows, CONTENT);

    const [time, svg] = await timed(async () => {
      await app.call('refreshCard', id, manifest);
      return app.imageOf(id, [WIDTH, HEIGHT]);
    });
    expectChart(svg, rows, COLUMN);
    app.platform.events.length = 0;
    return time;
  };
}

/** From the table of values to the text of the image. It has two measures side by side. */
export function classicChart({ platform }: NativeApp, columns: number): Side {
  const nextRows = rowSource(columns);

  return async () => {
    const rows = nextRows();
    const names = rows.map(({ name }) => name);
    const sample = { names, valueAt: (row: number) => rows[row].value };
    const request = { type: 'viz/column', sample, size: [WIDTH, HEIGHT], properties: {} };

    const [time, svg] = await timed(() => drawClassicChart(platform, request));
    expectColumns(svg, 2 * columns, /class="v-datapoint"/g);
    return time;
  };
}

/**
 * Drawn as its guide for servers has it: without a document and without animation. It lets labels
 * overlap, where ours thins them out: asked to do so too, it would take longer.
 */
export function peerChart(columns: number): Side {
  const echarts = createRequire(import.meta.url)('echarts');

  const draw = (rows: Row[]): string => {
    const peer = echarts.init(null, null, {
      renderer: 'svg',
      ssr: true,
      width: WIDTH,
      height: HEIGHT,
    });
    const data = rows.map(({ value }) => value);

    peer.setOption({
      animation: false,
      title: { text: 'Sales' },
      legend: {},
      xAxis: { type: 'category', data: rows.map(({ name }) => name) },
      yAxis: {},
      series: [{ type: 'bar', name: 'Revenue', label: { show: true, position: 'top' }, data }],
    });
    const svg = peer.renderToSVGString();
    peer.dispose();
    return svg;
  };

  const nextRows = rowSource(columns);
  return async () => {
    const rows = nextRows();
    const [time, svg] = await timed(() => draw(rows));
    expectChart(svg, rows, /<path [^>]*ecmeta_ssr_type="chart"/g);
    return time;
  };
}

function expectChart(svg: string, rows: Row[], column: RegExp): void {
  expectColumns(svg, rows.length, column);
  expectTexts(svg, ['Sales', 'Revenue', `>${rows[0].name.replace(/\d+$/, '')}`]);
  if (rows.length <= FULLY_LABELLED) {
    const labels = rows.map(({ value }) => `>${value}<`);
    expectTexts(svg.replaceAll(',', ''), labels);
  }
}

function expectColumns(svg: string, count: number, column: RegExp): void {
  const drawn = svg.match(column)?.length ?? 0;
  if (drawn !== count) {
    throw new Error(`The image has ${drawn} columns in place of ${count}`);
  }
}
