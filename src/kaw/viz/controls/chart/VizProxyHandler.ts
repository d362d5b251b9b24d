/*
 * Answers requests from controls around a chart by passing them on to the chart, its current view
 * or the data point finder. A request names one of the methods here and gets the result written
 * back into it. Two things are kept here instead of in the chart: the property zones last handed
 * over, and the listeners to events of the control, which must be remembered so that they can be
 * removed by name. Where the chart has no view yet, the calls that need one do nothing or give an
 * empty area.
 */
import type FlatTableDataset from '../../api/data/FlatTableDataset.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { ChartData, DataPoint } from '../common/chartContents.ts';
import InfoChartUtil, { type Series } from '../common/utils/InfoChartUtil.ts';
import type { ChartRequest, ChartRequests } from '../runtime/chartRequests.ts';
import type { Chart } from './Chart.ts';
import ChartEvent from './views/ChartEvent.ts';
import DataPointFinder from './views/DataPointFinder.ts';
import InfoChartView from './views/InfoChartView.ts';
import type { Area } from './views/PropertyZone.ts';
import type { AxisZone, EngineListener, PropertyChange, PropertyRequest } from './views/types.ts';
import type ChartPart from './zones/ChartPart.ts';

/**
 * Events listed here go through the chart's own event listeners; other names are handed to vizOn
 * and vizOff.
 */
const OF_CONTROL: readonly string[] = [
  ChartEvent.SELECT_PROPERTY_ZONE,
  ChartEvent.PROPERTY_ZONES_CHANGED,
];
const MEASURE_NAMES = 'MeasureNamesDimension';

/** Answers what the controls around a chart ask of it. */
export class VizProxyHandler implements ChartRequests {
  private readonly _chart: Chart;
  private _zones: ChartPart[] = [];
  /** To events of the control, by name. The engine knows its own. */
  private readonly _listeners = new Map<string, EngineListener>();

  constructor(chart: Chart) {
    this._chart = chart;
  }

  response(request: ChartRequest): void {
    // The method is looked up by the request's name, so renaming a method here also changes what
    // requests must ask for. Taking it off the object loses its receiver, hence the apply below. A
    // method without a result leaves undefined as the answer.
    const operation = this[request.name] as (...given: unknown[]) => unknown;
    request.answer = operation.apply(this, request.given);
  }

  getType(): string {
    return this._chart.vizType() ?? '';
  }

  getSize(): { width: number; height: number } {
    return this._chart.size();
  }

  setSize(size: { width?: number; height?: number }): void {
    this._chart.size(size);
  }

  getDataset(): ChartData | null {
    return this._chart.vizData();
  }

  /** Draws the data without asking the host for any. */
  setDataset(data: ChartData): void {
    this._chart.vizUpdate({ data });
  }

  isFakeChart(): boolean {
    return this._chart.isFakeChart();
  }

  getTitleText(): string {
    return this._chart.vizTitle() ?? '';
  }

  setTitleText(text: string): void {
    this._chart.vizTitle(text);
  }

  getTitleMode(): string {
    return this._chart.vizTitleMode();
  }

  setTitleMode(mode: string): void {
    this._chart.vizTitleMode(mode);
  }

  getTitleZone(): Area {
    return this._chart.view()?.getTitleZone() ?? [];
  }

  getProperties(): PropertyTree | undefined {
    return this._chart.vizProperties();
  }

  setProperties(properties: PropertyTree): void {
    this._chart.vizProperties(properties);
  }

  queryProperties(request?: PropertyRequest): PropertyTree | null | undefined {
    return this._chart.queryProperties(request);
  }

  updateProperties(request: PropertyChange): void {
    this._chart.view()?.updateProperties(request);
  }

  getPropertyZones(): ChartPart[] {
    return this._zones;
  }

  /** Zones that other controls have made, or moved, do not know yet what the chart shows of them. */
  setPropertyZones(zones: ChartPart[]): void {
    // The array is kept as it is, not copied, and getPropertyZones hands out the same one.
    this._zones = zones;
    for (const zone of zones) {
      const members = zone.getDimensionContext();
      // A colour that is already known is kept, and zones without a dimension context are passed
      // over. If no colour is found, undefined is stored and the next call looks again.
      if (members && !zone.extraContext().color) {
        zone.addExtraContext({ color: this.getShownColor(members) });
      }
    }
  }

  /** The series are told apart as the engine does it. */
  getSeries(): Series | null {
    const type = this.getType();
    if (!InfoChartUtil.isInfoChart(type)) {
      return null;
    }
    // The feeding decides which ids tell the series apart, so it has to be adjusted before the
    // series are built from it.
    const feeding = InfoChartView.feedingOf(type, this._chart.chartModel().feedingItems());
    if (feeding.primaryValues?.length === 1) {
      // a single measure tells nothing apart
      feeding.regionColor = feeding.regionColor?.filter((id) => id !== MEASURE_NAMES);
    }
    const dataset = this.getDataset() as FlatTableDataset | null;
    const isMeasure = (name: string) => !!dataset?.measures().includes(name);
    const series = InfoChartUtil.buildInfoSeries(feeding, dataset?.table() ?? []) ?? {};
    // Both ways in which a measure can appear end up under measureNames. With Sales as a measure,
    // { MeasureNamesDimension: 'Sales' } and { Sales: 12 } both become { measureNames: 'Sales' },
    // the second losing its value, while { Region: 'North' } stays as it is.
    const renamed = Object.entries(series).map(([key, { name, seriesData }]) => {
      const members = Object.entries(seriesData).map(([id, member]) =>
        id === MEASURE_NAMES
          ? ['measureNames', member]
          : isMeasure(id)
            ? ['measureNames', id]
            : [id, member],
      );
      return [key, { name, seriesData: Object.fromEntries(members) }];
    });
    // No series at all is answered with null, as for charts that are not info charts.
    return renamed.length > 0 ? Object.fromEntries(renamed) : null;
  }

  getShownColor(members: Record<string, unknown>): string | undefined {
    return DataPointFinder.findShownColor(members, this._chart._dom ?? undefined);
  }

  setAxisScale(zone?: AxisZone): void {
    this._chart.view()?.setAxisScale(zone);
  }

  getSelection(): DataPoint[] {
    return this._chart.vizSelection() ?? [];
  }

  getDataPointsPosition(points: readonly DataPoint[]): DOMRect[] {
    return DataPointFinder.findDataPointsPosition(points, this._chart._dom ?? undefined);
  }

  on(name: string, listener: EngineListener): void {
    // Only the part before the first dot is the event; the rest tells listeners apart. The whole
    // name is the key, so off needs exactly the name given to on.
    const [type] = name.split('.');
    if (OF_CONTROL.includes(type)) {
      // A listener under the same name is taken off first. Otherwise the map would forget it while
      // the chart went on calling it.
      this.off(name);
      this._listeners.set(name, listener);
      this._chart.addEventListener(type, listener);
    } else {
      this._chart.vizOn(name, listener);
    }
  }

  off(name: string): void {
    // A name that is not in the map is taken to be the engine's, even if its event is one of the
    // control's.
    const listener = this._listeners.get(name);
    if (listener) {
      this._listeners.delete(name);
      this._chart.removeEventListener(name.split('.')[0], listener);
    } else {
      this._chart.vizOff(name);
    }
  }
}
export default VizProxyHandler;
