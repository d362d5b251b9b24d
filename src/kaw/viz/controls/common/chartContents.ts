/** What the controls hand to a chart and get from it: its data, what is fed with them, and its selection. */

import type CrosstableDataset from '../../api/data/CrosstableDataset.ts';
import type FlatTableDataset from '../../api/data/FlatTableDataset.ts';
import type { CrosstablePath } from '../../framework/chartmodel/datasetTypes.ts';
import type { LayerBinding } from '../chart/views/map/geoLibrary.ts';
import type { EngineFeed } from './feeds/engineFeeding.ts';
import type { RawTable } from './utils/IncompleteGhost.ts';
import type { InfoFeeding } from './utils/InfoChartUtil.ts';

/** Classic charts take cross tables, info charts and the layers of maps flat ones. */
export type ChartDataset = CrosstableDataset | FlatTableDataset;

/** Tables take plain rows, and maps a dataset for each layer. One without an entry stays as it is. */
export type ChartData = ChartDataset | RawTable | readonly (ChartDataset | null | undefined)[];

/** Classic charts bind by the entries of a cross table, all others by the ids of fields. */
export type ChartFeeding = readonly EngineFeed[] | InfoFeeding | readonly LayerBinding[];

/** Where a data point stands in a cross table. Saved ones have just the path. */
export type PointContext = Partial<CrosstablePath> & { path?: Partial<CrosstablePath> };

/** A selected data point. */
export interface DataPoint {
  /** Of classic charts. */
  ctx?: PointContext | PointContext[];
  /** The members and values of other charts, by the ids of their fields. */
  data?: Record<string, unknown>;
  /** Of maps. */
  layerIndex?: number;
}

/** How a selection is read. */
export interface SelectionOptions {
  /** Whether classic charts add the context of each data point. */
  withDataCtx?: boolean;
  length?: never;
}

/** Selects the data points, or reads where there are none. */
export type SelectionArguments =
  [options?: SelectionOptions] | [points: readonly DataPoint[], options?: object];
