import type { ChartDataset } from '../../../framework/chartmodel/datasetTypes.ts';
import CrosstableDataset from './CrosstableDataset.ts';
import FlatTableDataset from './FlatTableDataset.ts';

/**
 * A copy for a classic chart of a dataset that either chart engine has made. Their classes differ, so
 * the kinds are told apart by `type`; any other value gives nothing.
 */
function copyDataset(
  dataset: (ChartDataset & { toJSON?(): unknown }) | null | undefined,
): CrosstableDataset | FlatTableDataset | undefined {
  switch (dataset?.type) {
    case 'kaw.viz.api.data.CrosstableDataset':
      return CrosstableDataset.fromJSON(dataset.toJSON?.());
    case 'kaw.viz.api.data.FlatTableDataset':
      return FlatTableDataset.fromJSON(dataset.toJSON?.());
    default:
      return undefined;
  }
}

export default copyDataset;
