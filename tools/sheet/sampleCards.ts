/** An analytical card for each chart type, over any of several sets of data. */

type Value = number | null;

export interface Sample {
  /** Of the categories; each has a month of its own, from January 2024 or the first month. */
  names: string[];
  /** The value of a measure in a row. */
  valueAt(row: number, measure: number): Value;
  /** Names of three measures or more; sales, cost and profit unless given. */
  measures?: string[];
  /** The group that each row is in. */
  teams?: string[];
  firstMonth?: Date;
}

/** The columns on each feed. */
type Feeds = Record<string, string[]>;

const MONTHS = 'Jan Feb Mar Apr May Jun Jul Aug'.split(' ');
const MEASURES = ['Sales', 'Cost', 'Profit'];
const TEAMS = ['North', 'South'];
const TOPICS = ['Wholesale and distribution', 'Online shop, northern region', 'Outlet stores'];

const wave = (row: number, measure: number) =>
  Math.round((420 + 250 * Math.sin(1.1 * row + 2 * measure) + 20 * (row % 12)) / (1 + measure / 2));

export const SAMPLES = {
  ordinary: { names: MONTHS.slice(0, 6), valueAt: wave },
  long: {
    names: [...TOPICS, ...TOPICS.map((topic) => `Returns from ${topic.toLowerCase()}`)],
    valueAt: (row, measure) => wave(row, measure) * 12_345,
  },
  many: { names: Array.from({ length: 200 }, (_, row) => `Item ${row + 1}`), valueAt: wave },
  one: { names: ['Jan'], valueAt: wave },
  negative: { names: MONTHS, valueAt: (row, measure) => wave(row, measure) - 330 },
  missing: {
    names: MONTHS,
    valueAt: (row, measure) => ((row + measure) % 4 === 1 ? null : wave(row, measure)),
  },
  /** The second measure has a value in every third month. */
  quarterly: {
    names: Array.from({ length: 36 }, (_, row) => `Month ${row + 1}`),
    valueAt: (row, measure) => (measure === 1 && row % 3 > 0 ? null : wave(row, measure)),
  },
  equal: { names: MONTHS.slice(0, 4), valueAt: () => 5 },
  none: { names: [], valueAt: wave },
} satisfies Record<string, Sample>;

/** The first row that matches a chart type says what it shows. */
const feedTable = ([first, second, third, ...more]: string[]): [RegExp, Feeds][] => [
  [/pie|donut/, { color: ['Name'], size: [first] }],
  [/treemap/, { title: ['Team', 'Name'], weight: [first], color: [second] }],
  [/heatmap/, { categoryAxis: ['Team'], categoryAxis2: ['Round'], color: [first] }],
  [/timeseries_scatter/, { timeAxis: ['Date'], valueAxis: [first], color: ['Team'] }],
  [/timeseries_bubble/, { timeAxis: ['Date'], valueAxis: [first], bubbleWidth: [third] }],
  [/time_bubble/, { valueAxis: ['Time'], valueAxis2: [first], bubbleWidth: [third] }],
  [/scatter/, { valueAxis: [first], valueAxis2: [second], color: ['Team'] }],
  [/bubble/, { valueAxis: [first], valueAxis2: [second], bubbleWidth: [third], color: ['Team'] }],
  [/bullet/, { categoryAxis: ['Name'], actualValues: [first], targetValues: [second] }],
  [/stacked_waterfall/, { categoryAxis: ['Round'], color: ['Team'], valueAxis: [first] }],
  [/waterfall/, { categoryAxis: ['Name'], valueAxis: [first] }],
  [/dual.*stacked/, { categoryAxis: ['Name'], valueAxis: [first, second], valueAxis2: [third] }],
  [/dual/, { categoryAxis: ['Name'], valueAxis: [first], valueAxis2: [third] }],
  [/stacked/, { categoryAxis: ['Name'], valueAxis: [first, second, third, ...more] }],
  [/./, { categoryAxis: ['Name'], valueAxis: [first, second, ...more] }],
];

const DIMENSIONS = [
  { name: 'Name', value: '{name}' },
  { name: 'Team', value: '{team}' },
  { name: 'Round', value: '{round}' },
  { name: 'Date', value: '{date}', dataType: 'date' },
];

/** A manifest with its data in it. `content` lies over its content section. */
export function sampleCard(chartType: string, sample: Sample, content: object = {}) {
  const feeds = feedsOf(chartType, sample);
  const isFed = ({ name }: { name: string }) => feeds.some(({ values }) => values.includes(name));
  const measures = [...(sample.measures ?? MEASURES), 'Time'].map((name) => ({
    name,
    value: `{${name}}`,
  }));

  return {
    'kaw.app': { id: 'samples.chart', type: 'card' },
    'kaw.card': {
      type: 'Analytical',
      content: {
        chartType,
        data: { json: rowsOf(sample) },
        dimensions: DIMENSIONS.filter(isFed),
        measures: measures.filter(isFed),
        feeds,
        ...content,
      },
    },
  };
}

/** The same chart for the engine alone: rows by column name, and the columns on each feed. */
export function sampleChart(type: string, sample: Sample) {
  const bindings = Object.fromEntries(
    feedsOf(type, sample).map(({ uid, values }) => [uid, values]),
  );
  if (/dual|combination|line|column|bar|area|radar/.test(type)) {
    bindings.color = ['measureNames'];
  }
  const rows = rowsOf(sample).map(({ name, team, round, date, ...measures }) => ({
    ...{ Name: name, Team: team, Round: round, Date: Date.parse(date) },
    ...measures,
  }));

  return { type, rows, bindings, fields: { Date: { dataType: 'Date' } } };
}

function feedsOf(chartType: string, { measures = MEASURES }: Sample) {
  const [, columns] = feedTable(measures).find(([pattern]) => pattern.test(chartType))!;

  return Object.entries(columns).map(([uid, values]) =>
    uid === 'categoryAxis' && chartType.includes('timeseries')
      ? toFeed('timeAxis', ['Date'])
      : toFeed(uid, values),
  );
}

function toFeed(uid: string, values: string[]) {
  const type = DIMENSIONS.some(({ name }) => name === values[0]) ? 'Dimension' : 'Measure';
  return { uid, type, values };
}

function rowsOf({ names, valueAt, measures = MEASURES, teams = TEAMS, firstMonth }: Sample) {
  const start = firstMonth ?? new Date(Date.UTC(2024, 0));
  return names.map((name, row) => {
    const time = new Date(Date.UTC(start.getUTCFullYear(), start.getUTCMonth() + row));
    return {
      name,
      team: teams[row % teams.length],
      round: `Round ${(row >> 1) + 1}`,
      date: time.toISOString().slice(0, 10),
      Time: time.getTime(),
      ...Object.fromEntries(measures.map((measure, index) => [measure, valueAt(row, index)])),
    };
  });
}
