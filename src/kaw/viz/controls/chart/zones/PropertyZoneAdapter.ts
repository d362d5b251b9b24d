/*
 * Turns clicks on the chart's element into events that name the part that was hit. `_report` first
 * has `_marksAt` find the data points or the label concerned and `_dataPointOf` describe them; if
 * that yields nothing, `_zoneAt` compares the position with the bounds of the zones. Either way
 * one event goes out, with a list of at least one ChartPart. The adapter listens from its
 * construction until `destroy()`.
 */
import type FlatTableDataset from '../../../api/data/FlatTableDataset.ts';
import DataPointMarks from '../../../chart/components/util/DataPointMarks.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import EventDispatcher from '../../common/EventDispatcher.ts';
import ChartTypeUtil from '../../common/utils/ChartTypeUtil.ts';
import VizUtils from '../../common/utils/VizUtils.ts';
import ChartEvent from '../views/ChartEvent.ts';
import DataPointFinder from '../views/DataPointFinder.ts';
import type { Zone } from '../views/PropertyZone.ts';
import type { ChartCallbacks } from '../views/types.ts';
import ChartPart from './ChartPart.ts';

/** The kinds of the zones that the engine names. */
const KINDS: Readonly<Record<string, string>> = {
  title: ChartPart.CHART_TITLE,
  legend: ChartPart.LEGEND,
  plotArea: ChartPart.PLOT_AREA,
  categoryAxis: ChartPart.X_AXIS,
  valueAxis: ChartPart.Y_AXIS,
};

/** Tells which part of an info chart the user has clicked. */
export class PropertyZoneAdapter extends EventDispatcher {
  private readonly _chart: ChartCallbacks;
  private readonly _element: HTMLElement;
  private readonly _zones: () => Zone[];

  constructor(chart: ChartCallbacks, element: HTMLElement, zones: () => Zone[]) {
    super();
    this._chart = chart;
    this._element = element;
    this._zones = zones;
    element.addEventListener('click', this._report);
  }

  destroy(): void {
    this._element.removeEventListener('click', this._report);
    this.removeAllEventListeners();
  }

  /**
   * An arrow function in a field, so that `this` stays the adapter and `destroy()` can remove the
   * same function that the constructor added.
   */
  private readonly _report = (event: MouseEvent): void => {
    const parts = this._marksAt(event).flatMap((mark) => this._dataPointOf(mark) ?? []);
    const propertyZones = parts.length > 0 ? parts : [this._zoneAt(event)];
    this._dispatchEvent(new ChartEvent(ChartEvent.PROPERTY_ZONES_CHANGED, this, { propertyZones }));
  };

  /** A click on a data point can select it beside others, or leave the others selected. */
  private _marksAt({ target }: MouseEvent): Element[] {
    const mark = (target as Element).closest('.v-datapoint, .v-datalabel');
    const selected = this._element.querySelectorAll('.v-datapoint-selected');
    // With three points selected, a click on a point yields those three; a click on a label yields
    // that label alone, and one beside all marks an empty list.
    return mark?.classList.contains('v-datapoint') && selected.length > 0
      ? [...selected]
      : [mark ?? []].flat();
  }

  private _dataPointOf(mark: Element): ChartPart | undefined {
    const context = DataGraphics.getContext(mark) as PropertyTree | undefined;
    const data = this._chart.vizData() as FlatTableDataset | null;
    // Without a description the click counts as one on the zone below the mark.
    if (!context || VizUtils.hasFakeData(data)) {
      return undefined;
    }
    const isLabel = mark.classList.contains('v-datalabel');
    // The value of `measureNames` is itself a key: `{ Country: 'A', measureNames: 'Sales', Sales:
    // 5 }` leaves `{ Country: 'A' }` as members. With two or more measures `measureNames: 'Sales'`
    // joins the dimensions again, to tell the measures apart.
    const { [context.measureNames]: _value, measureNames, ...members } = context;
    const isOneOfSeveral = (data?.measures().length ?? 0) > 1;
    return new ChartPart(isLabel ? ChartPart.DATA_LABEL : ChartPart.DATA_POINT, {
      context: { ...context, _id: Number(DataPointMarks.getDataId(mark)) },
      dimensions: isOneOfSeveral ? { ...members, measureNames } : members,
      extra: { color: DataPointFinder.colorOf(mark) },
    });
  }

  private _zoneAt({ clientX, clientY }: MouseEvent): ChartPart {
    const { left, top } = this._element.getBoundingClientRect();
    const [x, y] = [clientX - left, clientY - top];
    // Bounds count from the element's upper left corner, edges included, and the first match wins.
    // With the element at (100, 50), a click at (130, 70) is tested as (30, 20).
    const zone = this._zones().find(({ bound }) =>
      bound.some(([start, , end]) => start[0] <= x && x <= end[0] && start[1] <= y && y <= end[1]),
    );
    const kind = (zone && KINDS[zone.name]) ?? ChartPart.CHART_AREA;
    const isLying = ChartTypeUtil.isLying(this._chart.vizType());
    // In lying charts the axes change places: a hit on `categoryAxis` is reported as the Y axis.
    const swapped: Record<string, string> = {
      [ChartPart.X_AXIS]: ChartPart.Y_AXIS,
      [ChartPart.Y_AXIS]: ChartPart.X_AXIS,
    };
    return new ChartPart(isLying ? (swapped[kind] ?? kind) : kind);
  }
}
export default PropertyZoneAdapter;
