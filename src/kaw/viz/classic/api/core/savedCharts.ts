/*
 * Turns a chart into a plain document and such a document back into chart options. Writing asks
 * the running chart for its current state and labels the data by the id in its serialised form;
 * reading migrates a copy, then uses that label to rebuild the dataset. Both directions rely on
 * the same table of dataset kinds.
 */
import type { Size } from '../../../../ui/dom/Geometry.ts';
import VERSION from '../../../api/VERSION.ts';
import type { DatasetJSON } from '../../../framework/chartmodel/datasetTypes.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import ChartViewRegistry from '../../../framework/core/ChartViewRegistry.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import MigrationTool from '../../migrate/MigrationTool.ts';
import CrosstableDataset from '../data/CrosstableDataset.ts';
import FlatTableDataset from '../data/FlatTableDataset.ts';
import type { Feeding } from './datasets.ts';
import type { ChartOptions, VizInstance } from './VizInstance.ts';

export interface SavedChart {
  type: string;
  bundleVersion?: string;
  /**
   * For the two table types, val and info come from the dataset's toJSON; for 'JSON', val is a
   * plain copy, or an empty object when values are left out.
   */
  data: { type: 'Crosstable' | 'FlatTable' | 'JSON'; val: unknown; info?: unknown };
  properties: PropertyTree;
  template: string | null;
  css: string;
  feeding: Feeding | null | undefined;
  size: Size;
  version?: string;
}

/**
 * Links the short type in the document with the id in the serialised dataset. Writing looks up by
 * id and reading by type, so each row must keep both unique.
 */
const DATASETS = [
  { type: 'Crosstable', id: 'kaw.viz.data.CrosstableDataset', Dataset: CrosstableDataset },
  { type: 'FlatTable', id: 'kaw.viz.data.FlatTableDataset', Dataset: FlatTableDataset },
] as const;

/** This type has raw data, and is saved without any rather than with empty data. */
const RAW_TABLE = 'viz/ext/crosstab';

/** The document in which a classic chart is stored. */
const savedCharts = {
  write(
    chart: VizInstance,
    options?: { emptyDataset?: boolean },
    withDefaultStyles?: boolean,
  ): SavedChart {
    const type = chart._usrOptions.type!;
    const bundleVersion = ChartViewRegistry.getBundleVersion(type);
    const data = writeData(chart.app!.getDataset(), type, options);
    // a flat table is saved as it is shown: as a cross table, with the feeding of that
    const isConverted = chart._withFakeFlatTable && data.type === 'Crosstable';

    // Feeding and data must describe the same table. For a converted flat table, chart.feeding()
    // would still name the fields of the flat one, so the application's own feeding is cloned
    // instead.
    return {
      type,
      ...(bundleVersion && { bundleVersion }),
      data,
      properties: chart.properties(),
      template: chart.template(),
      css: chart.css(withDefaultStyles),
      feeding: isConverted ? ObjectUtils.clone(chart.app!._vc_feeding) : chart.feeding(),
      size: chart.size(),
      version: VERSION,
    };
  },

  /** The options from which the chart is made again. Size and template are not among them. */
  read(saved: SavedChart, container: HTMLElement): ChartOptions {
    // Migration works on a clone, which keeps the caller's document as it was.
    const { type, properties, css, feeding, data } = MigrationTool.migrate(
      ObjectUtils.clone(saved),
    ) as SavedChart;
    // 'Crosstable' finds its row and is rebuilt through fromJSON; 'JSON' or missing data finds
    // none, and the bare value is passed on.
    const kind = DATASETS.find((candidate) => candidate.type === data?.type);

    return {
      ...{ type, container, properties, css, feeding },
      data: kind
        ? kind.Dataset.fromJSON({ id: kind.id, data: data.val, info: data.info })
        : data?.val,
    };
  },
};

function writeData(
  data: unknown,
  type: string,
  options?: { emptyDataset?: boolean },
): SavedChart['data'] {
  const dataset = data as Partial<CrosstableDataset> | null | undefined;
  const isDataset = type !== RAW_TABLE && typeof dataset?.toJSON === 'function';
  const form = isDataset ? (dataset!.toJSON!(options) as DatasetJSON<unknown>) : undefined;
  const kind = DATASETS.find(({ id }) => id === form?.id);

  // A form with an id outside the table is treated like raw data: the data itself is cloned, not
  // the form.
  return kind && form
    ? { type: kind.type, val: form.data, ...(form.info && { info: form.info }) }
    : { type: 'JSON', val: options?.emptyDataset ? {} : ObjectUtils.clone(data) };
}

export default savedCharts;
