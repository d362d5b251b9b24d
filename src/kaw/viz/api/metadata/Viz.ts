import metadata, { type ChartMetadata } from '../../chart/metadata/metadata.ts';

/** One chart type's feeds, properties and scales, or null; without an id, those of all types. */
function get(chartId: string): ChartMetadata | null;
function get(): ChartMetadata[];
function get(chartId?: string) {
  return chartId === undefined ? metadata.getAll() : metadata.get(chartId);
}

/** `kaw.viz.api.metadata.Viz` */
const Viz = { get };

export default Viz;
