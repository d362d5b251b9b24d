import type { Platform } from '../../platform/index.ts';
import type { Sample } from './sampleCards.ts';

/** Draws charts of the classic engine, which has no cards, in the page of the built runtime. */

export interface ClassicRequest {
  /** With "viz/". */
  type: string;
  sample: Sample;
  size: number[];
  properties: { plotArea?: object };
}

export interface Feed {
  id: string;
  type: 'Dimension' | 'Measure';
  min: number;
  // null when there is no limit, in JSON
  max: number | null;
  acceptMND?: number;
  minStackedDims?: number;
  maxStackedDims?: number;
}

const TEAMS = ['North', 'South'];
const MEASURES = ['Sales', 'Cost', 'Profit'];
const FURTHER_MEASURE = 'Target';
/** These are filled although they need not be. */
const OPTIONAL = ['secondaryValues', 'secondaryLabelAxis', 'bubbleWidth'];
const STILL = { animation: { dataLoading: false, dataUpdating: false } };

/** The chart as SVG. Rejects with what the engine refuses. */
export async function drawClassicChart(
  platform: Platform,
  { type, sample, size: [width, height], properties }: ClassicRequest,
): Promise<string> {
  platform.run(`kaw.ui.requireSync('kaw/viz/classic/startEngine')()`);
  const feeds = platform.run(
    `JSON.stringify(kaw.viz.api.manifest.Viz.get('${type}')[0].allFeeds())`,
  );
  const { data, feeding } = sampleTable(type, JSON.parse(String(feeds)), sample);
  const options = {
    ...{ type, feeding, size: { width, height } },
    properties: { ...properties, plotArea: { ...STILL, ...properties.plotArea } },
  };

  platform.run(`{
    const data = new kaw.viz.api.data.CrosstableDataset();
    const container = document.body.appendChild(document.createElement('div'));
    data.data(${JSON.stringify(data)});
    sheetChart = kaw.viz.core.createViz({ ...${JSON.stringify(options)}, data, container });
  }`);
  await platform.flush();
  const svg = String(platform.run('sheetChart.exportToSVGString()'));
  platform.run('sheetChart.destroy()');
  return svg;
}

/** A table that fills the feeds: up to two with dimensions, and one or two measures for each other. */
export function sampleTable(type: string, feeds: readonly Feed[], sample: Sample) {
  const { names, valueAt, firstMonth } = sample;
  const measureNames = [...(sample.measures ?? MEASURES), FURTHER_MEASURE];
  const start = firstMonth ?? new Date(Date.UTC(2024, 0));
  const dimensionFeeds = feeds.filter(({ type }) => type === 'Dimension');
  // a table whose dimensions are all optional has one all the same
  const firstFeed = dimensionFeeds.some(({ min }) => min > 0) ? undefined : dimensionFeeds[0];
  const filled = feeds.filter(
    (feed) => feed.min > 0 || OPTIONAL.includes(feed.id) || feed === firstFeed,
  );
  const [first, second] = filled.filter(({ type }) => type === 'Dimension');
  const rows = first ? names : [''];
  const isTimed = type.includes('time');
  const teams = second && names.length > 0 ? TEAMS : rows.slice(0, 1);
  const left = [...measureNames.keys()];
  const values = (measure: number) =>
    teams.map((_, team) =>
      rows.map((_name, row) =>
        isTimed && measure === 0
          ? Date.UTC(start.getUTCFullYear(), start.getUTCMonth() + row)
          : valueAt(row, measure + team),
      ),
    );
  const dimensions = [
    { name: 'Name', values: names },
    { name: 'Team', values: names.map((_, row) => TEAMS[row % 2]) },
  ];
  const halves = names.map((_, row) => (2 * row < names.length ? 'First half' : 'Second half'));
  // boxes sum up the members of one dimension within another
  const isBoxed =
    first?.id === 'axisLabels' && first.acceptMND === -1 && first.maxStackedDims !== 1;
  const firstAxis = isBoxed
    ? [{ name: 'Half', values: halves }, dimensions[0]]
    : dimensions.slice(0, first?.minStackedDims ?? 1);
  const measureValuesGroup = filled
    .filter(({ type }) => type === 'Measure')
    .map(({ id, max }, index) => {
      const measures = left.splice(0, id === 'primaryValues' && max !== 1 ? 2 : 1);
      const data = measures.map((measure) => ({
        name: measureNames[measure],
        values: values(measure),
      }));
      return { index: index + 1, data };
    });
  const analysisAxis = [
    ...(first ? [{ index: 1, data: firstAxis }] : []),
    ...(second ? [{ index: 2, data: [{ name: 'Team', values: teams }] }] : []),
  ];

  return { data: { analysisAxis, measureValuesGroup }, feeding: bind(filled, feeds) };
}

/** Several measures side by side are told apart by the colour of their names. */
function bind(filled: readonly Feed[], feeds: readonly Feed[]) {
  const counts = { Dimension: 0, Measure: 0 };
  const feeding = filled.map(({ id, type }) => ({
    feedId: id,
    binding: [
      {
        type: type === 'Dimension' ? 'analysisAxis' : 'measureValuesGroup',
        index: ++counts[type],
      },
    ] as object[],
  }));
  const taker = feeds.find((feed) => !filled.includes(feed) && (feed.acceptMND ?? -1) >= 0);

  return taker
    ? [...feeding, { feedId: taker.id, binding: [{ type: 'measureNamesDimension' }] }]
    : feeding;
}
