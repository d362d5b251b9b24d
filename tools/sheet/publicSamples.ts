/** Samples that nobody here has made up, from the package vega-datasets. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Sample } from './sampleCards.ts';

interface Country {
  year: number;
  country: string;
  cluster: number;
  pop: number;
  life_expect: number;
  fertility: number;
}

interface Unemployment {
  series: string;
  count: number;
  date: string;
}

interface Film {
  Title: string;
  'Worldwide Gross': number | null;
  'Production Budget': number | null;
  'US DVD Sales': number | null;
  'Major Genre': string | null;
}

/**
 * The cluster number of a country is the index into this list, so the order matters: cluster 1 is
 * Europe.
 */
const REGIONS = ['South Asia', 'Europe', 'Africa', 'America', 'East Asia', 'Middle East'];
const FOLDER = join(import.meta.dirname, '../../node_modules/vega-datasets/data');

/**
 * The samples are built while the module loads, so the data files are read on import, and the two
 * constants above must be initialised before this one.
 */
export const PUBLIC_SAMPLES = {
  /** Numbers from 2 to 1,300,000,000 side by side. */
  countries: countries(12),
  everyCountry: countries(Infinity),
  industries: industries(),
  films: films(),
} satisfies Record<string, Sample>;

/** The most populous ones in 2005. */
function countries(count: number): Sample {
  const columns = ['pop', 'fertility', 'life_expect'] as const;
  // Keeping a single year leaves one row per country. A count of Infinity makes slice keep them
  // all.
  const rows = read<Country>('gapminder')
    .filter(({ year }) => year === 2005)
    .sort((one, other) => other.pop - one.pop)
    .slice(0, count);

  return {
    names: rows.map(({ country }) => country),
    // A measure past the third has no column, so it gives null: index 3, which sampleTable can ask
    // for with its additional measure, becomes a gap.
    valueAt: (row, measure) => rows[row][columns[measure]] ?? null,
    measures: ['Population', 'Children per woman', 'Life expectancy'],
    teams: rows.map(({ cluster }) => REGIONS[cluster]),
  };
}

/** Unemployed people of fourteen industries over two years, in thousands. */
function industries(): Sample {
  const rows = read<Unemployment>('unemployment-across-industries');
  const measures = [...new Set(rows.map(({ series }) => series))];
  // The first 24 distinct dates in file order; nothing sorts them. Users of firstMonth count on
  // one month per row from the first, so the dates should be consecutive.
  const months = [...new Set(rows.map(({ date }) => date))].slice(0, 24);

  return {
    names: months.map((month) => month.slice(0, 7)),
    // Searches by series and date, so the order of the file's rows doesn't matter. A pair that
    // isn't found gives null, while a count of 0 stays 0.
    valueAt: (row, measure) =>
      rows.find(({ series, date }) => series === measures[measure] && date === months[row])
        ?.count ?? null,
    measures,
    firstMonth: new Date(months[0]),
  };
}

/** Long names, large sums, and gaps. */
function films(): Sample {
  const columns = ['Worldwide Gross', 'Production Budget', 'US DVD Sales'] as const;
  // Number(null) is 0, so a film without a budget drops out. The first 15 above 190 million stay,
  // in file order.
  const rows = read<Film>('movies')
    .filter((film) => Number(film['Production Budget']) > 1.9e8)
    .slice(0, 15);

  return {
    names: rows.map(({ Title }) => Title),
    valueAt: (row, measure) => rows[row][columns[measure]] ?? null,
    measures: [...columns],
    teams: rows.map((film) => film['Major Genre'] ?? 'Other'),
  };
}

/**
 * The row type is the caller's claim; the parsed JSON isn't checked against it.
 */
function read<Row>(name: string): Row[] {
  return JSON.parse(readFileSync(join(FOLDER, `${name}.json`), 'utf8'));
}
