import CrosstableDataset from '../../api/data/CrosstableDataset.ts';
import FlatTableDataset from '../../api/data/FlatTableDataset.ts';
import serialization from '../../api/serialization.ts';
import type {
  CrosstableValue,
  FlatTableValue,
  InfoEntry,
} from '../../framework/chartmodel/datasetTypes.ts';
import DatasetType from '../common/constants/DatasetType.ts';
import type { Saved } from '../common/records.ts';

/** A dataset, whose value depends on its type. */
interface SavedData {
  type?: string;
  val?: unknown;
  info?: InfoEntry[];
}

const HIDDEN = { visible: false };
const UNTITLED = { title: HIDDEN };

/** Charts as the engine has saved them. */
const savedCharts = {
  /** Shows little more than the plot. */
  LEAN_LAYOUT: {
    title: HIDDEN,
    legend: HIDDEN,
    categoryAxis: UNTITLED,
    categoryAxis2: UNTITLED,
    valueAxis: UNTITLED,
    valueAxis2: UNTITLED,
  } as Saved,

  /** The chart in today's terms, with a dataset of the kind that it was saved with. */
  read(given: Saved): Saved {
    const saved: Saved = { ...serialization.migrate(given) };
    return {
      ...saved,
      data: datasetOf(saved.data),
      properties: saved.properties ?? {},
      // anything else would stay with the chart and make each later update fail
      css: typeof saved.css === 'string' ? saved.css : undefined,
    };
  },
};

export default savedCharts;

function datasetOf(saved?: SavedData | null): unknown {
  const { type, val, info } = saved ?? {};
  switch (type) {
    case undefined:
      return saved;
    case DatasetType.CrosstableDataset: {
      const dataset = new CrosstableDataset();
      const { infos: own } = val as { infos?: unknown };
      const infos = own ? [{ type: 'additionalData', info: own }] : info;
      dataset.data(val as CrosstableValue);
      if (infos) {
        dataset.info(infos);
      }
      return dataset;
    }
    case DatasetType.FlatTableDataset:
      return new FlatTableDataset(val as FlatTableValue);
    default:
      return val;
  }
}
