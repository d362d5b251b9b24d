/**
 * Draws a card of each chart type on the built runtime, and a chart of each classic type, and puts the
 * images on one sheet to look at. `npm run sheet` takes, behind "--":
 * - a regular expression, to draw only the types that match it; classic ones begin with "viz/";
 * - `--size 800x500` for each image, and `--scheme dark`;
 * - `--data films`, or another of the samples in sheet/publicSamples.ts and sheet/sampleCards.ts;
 * - `--properties '{"plotArea":{"dataLabel":{"visible":true}}}'`, the chart properties of all cards;
 * - `--to <folder>` for where the sheet is written, as SVG and PNG;
 * - `--runtime <folder>`, to run another build than that in dist/.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import builtInTypes from '../src/kaw/viz/classic/manifests/builtInTypes.ts';
import Constants from '../src/kaw/viz/zt5/controls/common/utils/Constants.ts';
import { NativeApp } from './NativeApp.ts';
import { oneOf, toSize } from './run/options.ts';
import { drawClassicChart } from './sheet/classicCharts.ts';
import { paintInTheme } from './sheet/paintInTheme.ts';
import { PUBLIC_SAMPLES } from './sheet/publicSamples.ts';
import { SAMPLES, sampleCard } from './sheet/sampleCards.ts';
import { startBuilt } from './startBuilt.ts';
import { svgToPng } from './svgToPng.ts';

interface Tile {
  caption: string;
  svg: string;
}

type Options = ReturnType<typeof readOptions>;

const ALL_SAMPLES = { ...PUBLIC_SAMPLES, ...SAMPLES };
const CLASSIC = 'viz/';
const SHEET_WIDTH = 1700;
const GAP = 8;
const CAPTION_HEIGHT = 20;
const THEMES = { light: 'kaw_pellam', dark: 'kaw_pellam_dark' };
const PAINTS = {
  light: { ground: '#dfe3e8', text: '#1f2a35' },
  dark: { ground: '#0c1117', text: '#e9eef3' },
};

try {
  const options = readOptions();
  write(toSheet(await drawTiles(options), options), options);
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}

function readOptions() {
  const root = join(import.meta.dirname, '..');
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      size: { type: 'string', default: '320x180' },
      scheme: { type: 'string', default: 'light' },
      data: { type: 'string', default: 'countries' },
      properties: { type: 'string', default: '{}' },
      runtime: { type: 'string', default: join(root, 'dist') },
      to: { type: 'string', default: join(root, 'images') },
    },
  });
  const types = [
    ...Constants.CORE_CHART_TYPES.map((id) => id.replace('info/', '')),
    ...Object.keys(builtInTypes).map((type) => CLASSIC + type),
  ];

  return {
    types: types.filter((type) => type.match(positionals[0] ?? '')),
    size: toSize(values.size),
    scheme: oneOf('--scheme', values.scheme, ['light', 'dark']),
    data: oneOf('--data', values.data, Object.keys(ALL_SAMPLES) as (keyof typeof ALL_SAMPLES)[]),
    chartProperties: JSON.parse(values.properties),
    folder: resolve(process.env.INIT_CWD ?? '.', values.to),
    runtime: resolve(process.env.INIT_CWD ?? '.', values.runtime),
  };
}

/** A type that has no image says why in its caption. */
async function drawTiles(options: Options): Promise<Tile[]> {
  const { types, size, scheme, data, chartProperties, runtime } = options;
  const app = new NativeApp(startBuilt(runtime, 'android', { time: 'controlled' }));
  const tiles: Tile[] = [];

  const draw = async (type: string): Promise<string> => {
    const sample = ALL_SAMPLES[data];
    if (type.startsWith(CLASSIC)) {
      const properties = chartProperties;
      const svg = await drawClassicChart(app.platform, { type, sample, size, properties });
      return paintInTheme(app.platform, svg, THEMES[scheme]);
    }
    await app.call('refreshCard', type, sampleCard(type, sample, { chartProperties }));
    return app.imageOf(type, size, scheme);
  };

  await app.platform.flush();
  for (const type of types) {
    try {
      tiles.push({ caption: type, svg: await draw(type) });
    } catch (error) {
      tiles.push({ caption: `${type}: ${(error as Error).message ?? error}`, svg: '' });
      process.exitCode = 1;
    }
  }
  app.platform.close();
  return tiles;
}

function toSheet(tiles: Tile[], { size, scheme }: Options): string {
  const [width, height] = [size[0] + GAP, size[1] + CAPTION_HEIGHT + GAP];
  const columns = Math.max(Math.min(Math.floor(SHEET_WIDTH / width), tiles.length), 1);
  const rows = Math.ceil(tiles.length / columns);
  const { ground, text } = PAINTS[scheme];

  const groups = tiles.map(({ caption, svg }, index) => {
    const [x, y] = [(index % columns) * width, Math.floor(index / columns) * height];
    const escaped = caption.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
    return `<g transform="translate(${x + GAP} ${y + GAP + CAPTION_HEIGHT})">
      <text y="-5" font-family="sans-serif" font-size="13" fill="${text}">${escaped}</text>${svg}</g>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${columns * width + GAP}" height="${rows * height + GAP}">
    <rect width="100%" height="100%" fill="${ground}"/>${groups.join('\n')}</svg>`;
}

function write(sheet: string, { folder, data, size, scheme }: Options): void {
  const file = join(folder, `sheet-${data}-${size.join('x')}-${scheme}`);

  mkdirSync(folder, { recursive: true });
  writeFileSync(`${file}.svg`, sheet);
  writeFileSync(`${file}.png`, svgToPng(sheet, { zoom: 1 }));
  console.log(`${file}.svg and .png`);
}
