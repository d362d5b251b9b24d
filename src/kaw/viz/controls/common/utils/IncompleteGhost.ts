import CrosstableDataset from '../../../api/data/CrosstableDataset.ts';
import type { CrosstableValue } from '../../../framework/chartmodel/datasetTypes.ts';
import FakeDataService from '../../services/FakeDataService.ts';
import ChartConst from '../constants/ChartConst.ts';
import ChartTypeUtil from './ChartTypeUtil.ts';
import chartManifest from './chartManifest.ts';

/** What the table view draws. */
export interface RawTable {
  isFake?: boolean;
  columns: string[];
  rows: unknown[][];
}

const MEMBERS = ['A', 'B', 'C', 'D', 'E'];
const SERIES = ['1', '2', '3'];

const dimension = (name: string, values: string[]) => ({ name, values, isFake: true });

/** Each measure has a shape of its own, so that the chart looks like one. */
const measure = (position: number, columns: number, rows: number) => ({
  name: `Measure ${position}`,
  isFake: true,
  values: Array.from({ length: rows }, (_, row) =>
    Array.from(
      { length: columns },
      (_cell, column) => 20 + ((column * 17 + row * 29 + position * 11) % 60),
    ),
  ),
});

const groups = (count: number, columns: number, rows: number) =>
  Array.from({ length: count }, (_, position) => ({
    index: position + 1,
    data: [measure(position + 1, columns, rows)],
  }));

/** Enough for every chart with up to two axes and four groups of measures. */
const _DATA_COMMON: CrosstableValue = {
  analysisAxis: [
    { index: 1, data: [dimension('Dimension 1', MEMBERS)] },
    { index: 2, data: [dimension('Dimension 2', SERIES)] },
  ],
  measureValuesGroup: groups(4, MEMBERS.length, SERIES.length),
};

/** Nodes that follow one another. */
const LINKED: CrosstableValue = {
  analysisAxis: [
    {
      index: 1,
      data: [
        dimension('Dimension 1', ['A', 'A', 'B', 'B', 'C']),
        dimension('Dimension 2', ['B', 'C', 'D', 'E', 'F']),
      ],
    },
  ],
  measureValuesGroup: [],
};

const [TIMES, ...SIZES] = groups(4, MEMBERS.length, SERIES.length);

/** The first measure says when something was: a day for each of its values. */
const TIMED: CrosstableValue = {
  ..._DATA_COMMON,
  measureValuesGroup: [
    {
      ...TIMES,
      data: TIMES.data.map((one) => ({
        ...one,
        values: one.values.map((row) => row.map((day) => Date.UTC(2026, 0, day))),
      })),
    },
    ...SIZES,
  ],
};

/** Several measures, to be compared with one another. */
const MATRIX: CrosstableValue = {
  ..._DATA_COMMON,
  measureValuesGroup: [
    {
      index: 1,
      data: [1, 2, 3].map((position) => measure(position, MEMBERS.length, SERIES.length)),
    },
  ],
};

const TABLE: RawTable = {
  isFake: true,
  columns: ['Dimension 1', 'Measure 1'],
  rows: MEMBERS.map((member, index) => [member, 20 + 10 * index]),
};

const _DATA_BY_TYPE: Readonly<Record<string, CrosstableValue | RawTable>> = {
  [ChartConst.TYPE_NETWORK]: LINKED,
  [ChartConst.TYPE_TREE]: LINKED,
  [ChartConst.TYPE_NUMBER]: { measureValuesGroup: groups(1, 1, 1) },
  [ChartConst.TYPE_SCATTER_MATRIX]: MATRIX,
  'viz/time_bubble': TIMED,
  [ChartConst.TYPE_TABLE]: TABLE,
  [ChartConst.TYPE_CROSSTAB]: TABLE,
};

const EXTENSIONS: readonly string[] = [ChartConst.TYPE_PC, ChartConst.TYPE_FUNNEL];

/** Placeholders for a chart that is not fed yet. */
const IncompleteGhost = {
  _DATA_COMMON,
  _DATA_BY_TYPE,

  /** A table gets plain data. A type that no engine draws gets a dataset without data. */
  getDataset(type: string): CrosstableDataset | RawTable {
    if (!chartManifest(type)) {
      return new CrosstableDataset();
    }
    const isStored =
      ChartTypeUtil.isBuildInType(type) || ChartTypeUtil.isTable(type) || EXTENSIONS.includes(type);
    const data = isStored
      ? (_DATA_BY_TYPE[type] ?? _DATA_COMMON)
      : new FakeDataService(type, {}, []).getVizDataset();
    if (ChartTypeUtil.isTable(type)) {
      return data as RawTable;
    }
    const dataset = new CrosstableDataset();
    dataset.data(data as CrosstableValue);
    return dataset;
  },
};

export default IncompleteGhost;
