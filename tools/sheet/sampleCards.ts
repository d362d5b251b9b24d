/** An analytical card for each chart type, over any of several sets of data. */

type Value = number | null;

export interface Sample {
  /** Of the categories; each has a month of its own, from January 2024. */
  names: string[];
  /** The value of a measure (0 to 2) in a row. */
  valueAt(row: number, measure: number): Value;
}

/** The columns on each feed. */
type Feeds = Record<string, string[]>;

const MONTHS = 'Jan Feb Mar Apr May Jun Jul Aug'.split(' ');
const MEASURES = ['Sales', 'Cost', 'Profit'];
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
  equal: { names: MONTHS.slice(0, 4), valueAt: () => 5 },
  none: { names: [], valueAt: wave },
} satisfies Record<string, Sample>;

/** The first row that matches a chart type says what it shows. */
const FEEDS: [RegExp, Feeds][] = [
  [/pie|donut/, { color: ['Name'], size: ['Sales'] }],
  [/treemap/, { title: ['Team', 'Name'], weight: ['Sales'], color: ['Cost'] }],
  [/heatmap/, { categoryAxis: ['Team'], categoryAxis2: ['Round'], color: ['Sales'] }],
  [/timeseries_scatter/, { timeAxis: ['Date'], valueAxis: ['Sales'], color: ['Team'] }],
  [/timeseries_bubble/, { timeAxis: ['Date'], valueAxis: ['Sales'], bubbleWidth: ['Profit'] }],
  [/time_bubble/, { valueAxis: ['Time'], valueAxis2: ['Sales'], bubbleWidth: ['Profit'] }],
  [/scatter/, { valueAxis: ['Sales'], valueAxis2: ['Cost'], color: ['Team'] }],
  [
    /bubble/,
    { valueAxis: ['Sales'], valueAxis2: ['Cost'], bubbleWidth: ['Profit'], color: ['Team'] },
  ],
  [/bullet/, { categoryAxis: ['Name'], actualValues: ['Sales'], targetValues: ['Cost'] }],
  [/stacked_waterfall/, { categoryAxis: ['Round'], color: ['Team'], valueAxis: ['Sales'] }],
  [/waterfall/, { categoryAxis: ['Name'], valueAxis: ['Sales'] }],
  [
    /dual.*stacked/,
    { categoryAxis: ['Name'], valueAxis: ['Sales', 'Cost'], valueAxis2: ['Profit'] },
  ],
  [/dual/, { categoryAxis: ['Name'], valueAxis: ['Sales'], valueAxis2: ['Profit'] }],
  [/stacked/, { categoryAxis: ['Name'], valueAxis: MEASURES }],
  [/./, { categoryAxis: ['Name'], valueAxis: ['Sales', 'Cost'] }],
];

const DIMENSIONS = [
  { name: 'Name', value: '{name}' },
  { name: 'Team', value: '{team}' },
  { name: 'Round', value: '{round}' },
  { name: 'Date', value: '{date}', dataType: 'date' },
];

/** A manifest with its data in it. `content` lies over its content section. */
export function sampleCard(chartType: string, sample: Sample, content: object = {}) {
  const feeds = feedsOf(chartType);
  const isFed = ({ name }: { name: string }) => feeds.some(({ values }) => values.includes(name));
  const measures = [...MEASURES, 'Time'].map((name) => ({ name, value: `{${name}}` }));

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
  const bindings = Object.fromEntries(feedsOf(type).map(({ uid, values }) => [uid, values]));
  if (/dual|combination|line|column|bar|area|radar/.test(type)) {
    bindings.color = ['measureNames'];
  }
  const rows = rowsOf(sample).map(({ name, team, round, date, ...measures }) => ({
    ...{ Name: name, Team: team, Round: round, Date: Date.parse(date) },
    ...measures,
  }));

  return { type, rows, bindings, fields: { Date: { dataType: 'Date' } } };
}

function feedsOf(chartType: string) {
  const [, columns] = FEEDS.find(([pattern]) => pattern.test(chartType))!;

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

function rowsOf({ names, valueAt }: Sample) {
  return names.map((name, row) => {
    const time = new Date(Date.UTC(2024, row, 1));
    return {
      name,
      team: ['North', 'South'][row % 2],
      round: `Round ${(row >> 1) + 1}`,
      date: time.toISOString().slice(0, 10),
      Time: time.getTime(),
      ...Object.fromEntries(MEASURES.map((measure, index) => [measure, valueAt(row, index)])),
    };
  });
}
