/** The healthy cards from which the runs start: the examples, the full cards, and charts of many types. */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { SAMPLES, sampleCard } from '../sheet/sampleCards.ts';
import { fullCards, fullData } from './fullCards.ts';

export interface Specimen {
  /** The folder that it is served from. An example finds its other files there. */
  name: string;
  /** Its JSON files by their paths, "manifest.json" first. */
  files: Record<string, unknown>;
}

export const EXAMPLES = join(import.meta.dirname, '../../examples');

/** One of each way to lay a chart out. */
const CHART_TYPES = [
  'line',
  'pie',
  'bubble',
  'bullet',
  'heatmap',
  'treemap',
  'waterfall',
  'dual_stacked_combination',
  'timeseries_column',
];

export function allSpecimens(): Specimen[] {
  return [...examples(), ...fullSpecimens('Lorem'), ...CHART_TYPES.map(chartSpecimen)];
}

export function examples(): Specimen[] {
  return readdirSync(EXAMPLES).map((name) => {
    const paths = readdirSync(join(EXAMPLES, name), { recursive: true, encoding: 'utf8' });
    const files = ['manifest.json', ...paths.filter((path) => path.endsWith('.json')).sort()].map(
      (path) => [path, JSON.parse(readFileSync(join(EXAMPLES, name, path), 'utf8'))],
    );
    return { name, files: Object.fromEntries(files) };
  });
}

/** The full cards with that text in their data. The paths are those of `fullCards`. */
export function fullSpecimens(text: string, ...paths: string[]): Specimen[] {
  return Object.entries(fullCards(...paths)).map(([name, section]) => ({
    name: `full-${name}`,
    files: {
      'manifest.json': { 'kaw.app': { id: `full.${name}`, type: 'card' }, 'kaw.card': section },
      'data.json': fullData(text),
    },
  }));
}

function chartSpecimen(type: string): Specimen {
  const chartProperties = {
    title: { visible: true, text: 'Sales' },
    legend: { visible: true },
    plotArea: {
      dataLabel: { visible: true, formatString: '#,##0' },
      colorPalette: ['#147', 'red'],
    },
  };
  const manifest = sampleCard(type, SAMPLES.ordinary, { chartProperties });
  return { name: `chart-${type}`, files: { 'manifest.json': manifest } };
}
