import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import type ChartApp from '../../framework/core/ChartApp.ts';
import ChartViewRegistry from '../../framework/core/ChartViewRegistry.ts';
import type {
  ChartDataset,
  ChartOptions,
  ExportOptions,
  SavedChart,
} from '../../framework/core/options.ts';
import MigrationTool from '../../migrate/MigrationTool.ts';
import CrosstableDataset from '../data/CrosstableDataset.ts';
import FlatTableDataset from '../data/FlatTableDataset.ts';
import VERSION from '../VERSION.ts';

const DATASETS = [
  { type: 'Crosstable', id: 'kaw.viz.data.CrosstableDataset', Dataset: CrosstableDataset },
  { type: 'FlatTable', id: 'kaw.viz.data.FlatTableDataset', Dataset: FlatTableDataset },
] as const;

/** The document in which a chart is stored. */
const savedCharts = {
  write(app: ChartApp, options?: ExportOptions): SavedChart {
    const customizations = app._customization.serialize();
    const bundleVersion = ChartViewRegistry.getBundleVersion(app._type);

    return {
      type: app._type,
      data: writeData(app._data, options),
      properties: app._settings.serializeProperties(),
      ...(customizations && { customizations }),
      bindings: ObjectUtils.clone(app._bindings),
      scales: app._settings.serializeScales(),
      size: app.size(),
      template: app.template(),
      ...(bundleVersion && { bundleVersion }),
      version: VERSION,
    };
  },

  /** The options from which the chart is made again. The document stays as it is. */
  read(saved: SavedChart, container: HTMLElement): ChartOptions {
    const chart: SavedChart = MigrationTool.migrate(JSON.parse(JSON.stringify(saved)));
    if (!chart?.data) {
      throw new Error('loadViz: the saved chart has no data');
    }
    const kind = DATASETS.find(({ type }) => type === chart.data.type);
    const form = { ...chart.data, data: chart.data.val };

    return {
      ...chart,
      container,
      data: kind ? kind.Dataset.fromJSON({ ...form, id: kind.id }) : form,
    };
  },
};

/** The raw data of an extension chart is written as it is. */
function writeData(data: ChartDataset, options?: ExportOptions): SavedChart['data'] {
  const form = typeof data?.toJSON === 'function' ? data.toJSON(options) : data;
  const kind = DATASETS.find(({ id }) => id === form?.id);

  return {
    ...(kind && { type: kind.type }),
    val: form?.data ?? form,
    ...(form?.info && { info: form.info }),
  };
}

export default savedCharts;
