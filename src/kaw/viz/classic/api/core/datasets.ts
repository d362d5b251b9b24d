import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { ChartDataset } from '../../../framework/chartmodel/datasetTypes.ts';
import type { FeedingEntry } from '../../../framework/chartmodel/feed/feeder.ts';
import FunctionUtils from '../../../framework/common/util/FunctionUtils.ts';
import toCrosstable from '../../data/utils/TB2CTBConvertUtil.ts';
import type { FlatFeeding } from '../../data/utils/TF2CTFConvertUtil.ts';
import type { ChartType } from '../../manifests/Viz.ts';
import CrosstableDataset from '../data/CrosstableDataset.ts';
import copyDataset from '../data/copyDataset.ts';
import type FlatTableDataset from '../data/FlatTableDataset.ts';

/** The data of public charts, which charts keep a copy of. */

export type DataKind = 'crosstable' | 'flatTable' | 'json';

/** Of a cross table, what each feed shows; of a flat table, the fields of each feed. */
export type Feeding = readonly FeedingEntry[] | FlatFeeding;

const KINDS: Record<string, DataKind> = {
  'kaw.viz.api.data.CrosstableDataset': 'crosstable',
  'kaw.viz.api.data.FlatTableDataset': 'flatTable',
};

const datasets = {
  /** Either chart engine's datasets count, and any other value is plain JSON. Nothing has no kind. */
  kindOf(data: unknown): DataKind | undefined {
    return data ? (KINDS[String((data as { type?: unknown }).type)] ?? 'json') : undefined;
  },

  /** A copy of a dataset, which can be drawn also when it is empty. Other values stay as they are. */
  take(data: ChartDataset): unknown {
    const copy = copyDataset(data);
    return copy instanceof CrosstableDataset ? fillWhenEmpty(copy) : (copy ?? data);
  },

  /** As the caller sees it. */
  copy(data: CrosstableDataset | FlatTableDataset): CrosstableDataset | FlatTableDataset {
    const copy = copyDataset(data)!;

    if (data instanceof CrosstableDataset && data.emptyDataset()) {
      (copy as CrosstableDataset).emptyDataset(true);
    }
    return copy;
  },

  /** What the engine draws. */
  engineSideOf(data: unknown): unknown {
    return data instanceof CrosstableDataset ? data._crosstableDataset : data;
  },

  /** The cross table in which a flat table is shown, and its feeding. */
  toCrosstable(type: ChartType, table: FlatTableDataset, feeding: Feeding | null | undefined) {
    const converted = isPlainObject(feeding)
      ? toCrosstable(table._FlatTableD, type.allFeeds(true), feeding as FlatFeeding)
      : undefined;
    const { crosstableDataset, binding } = converted ?? FunctionUtils.error('Binding Not Match');
    const data = new CrosstableDataset();

    data.data(crosstableDataset);
    return { data: fillWhenEmpty(data), feeding: binding };
  },
};

function fillWhenEmpty(dataset: CrosstableDataset): CrosstableDataset {
  if (dataset.emptyDataset()) {
    dataset.data(dataset.fillEmptyDataset());
    dataset.emptyDataset(true);
  }
  return dataset;
}

export default datasets;
