import type { ChartBinding } from '../../framework/binding/types.ts';
import ContextUtils from '../../framework/common/util/ContextUtils.ts';
import type { ChartDataset } from '../../framework/core/options.ts';

/** `kaw.viz.extapi.utils.Data`. */
const Data = {
  /** The contexts of a public dataset's data points, of the bound fields only where bindings are given. */
  getDataContext(dataset: ChartDataset, bindings?: readonly ChartBinding[]) {
    switch (dataset?.type) {
      case 'kaw.viz.api.data.CrosstableDataset':
        return ContextUtils.crossTableContext(dataset, bindings);
      case 'kaw.viz.api.data.FlatTableDataset':
        return ContextUtils.flatTableContext(dataset, bindings);
      default:
        return undefined;
    }
  },
};

export default Data;
