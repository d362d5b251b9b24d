import Constants from '../../../../framework/interaction/Constants.ts';
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { Box, Point } from '../../../components/contracts.ts';
import BoundingBoxUtils from '../../../components/util/BoundingBoxUtils.ts';
import DataPointNodes from '../DataPointNodes.ts';

/** Each end holds its time under the id of the time dimension. */
export type DateTimeRange = Record<'start' | 'end', Record<string, number>>;

/** The group of the action layer that holds the band. */
const BAND = 'range';
/** An edge of the band is grabbed from this far. */
const EDGE_REACH = Constants.RANGE_SELECTION.OFFSET;

/** What the selection has to do with the band that marks a range of time. */
const TimeRange = {
  /** Of the first dimension of the time axis. */
  fieldId(service: InteractionService): string | undefined {
    return service.getDataModel()?._timeAxis?.metaData[0]?.id;
  },

  /** Null without a time axis or a range. */
  describe(service: InteractionService): DateTimeRange | null {
    const [field, domain] = [TimeRange.fieldId(service), service.getStatus('rangeDomain')];

    return field !== undefined && domain?.length === 2
      ? { start: { [field]: domain[0] }, end: { [field]: domain[1] } }
      : null;
  },

  /** Takes the band away; the points stay selected. */
  end(service: InteractionService): void {
    if (service.getStatus('rangeSelection')) {
      service._getActionLayer().clear(BAND);
    }
    service.setStatus('rangeSelection', false).setStatus('rangeDomain', null);
  },

  /** Ends a band together with its selection. The chart's listeners are not told. */
  clean(service: InteractionService): void {
    if (!service.getStatus('rangeSelection')) {
      return;
    }
    const targets = DataPointNodes.getNodes(service.getStatus('selectedDataPoints') ?? [], service);

    service
      .setStatus('selectedDataPoints', [])
      .fireEvent('clearPlot')
      .fireEvent('deselectDataPoint', { targets, isAnyOtherSelected: false });
    TimeRange.end(service);
  },

  /** Shows the detail of the range if the point lies on the band, and answers whether it does. */
  showDetailAt(point: Point | undefined, service: InteractionService): boolean {
    const band = bandOf(service);
    if (!band || !point || !BoundingBoxUtils.contains(band, point)) {
      return false;
    }
    service.fireEvent('showDetail', { mode: 'actionMode', point, bLassoEnd: true });
    return true;
  },

  /** A click that selects nothing. In the listed charts it ends the band, unless it is on that. */
  clickOnNonSelection(
    event: LogicalEvent<'click'>,
    service: InteractionService,
    chartIds: readonly string[],
  ): void {
    if (!service.getProperties().get('interaction.enableDeselectAll')) {
      return;
    }
    if (chartIds.includes(service._getChartType())) {
      if (TimeRange.showDetailAt(event.data.point, service)) {
        return;
      }
      TimeRange.end(service);
    }
    service.fireEvent(event, true);
  },

  /** What dragging from the point would do to the band. */
  cursorAt(point: Point | undefined, service: InteractionService): string {
    const band = service.getStatus('lassoStartPoint') ? null : bandOf(service);
    const plot = band && service.getBBox(service.BoxType.PLOT_BOUND_NODE);
    if (!point || !band || !plot || !BoundingBoxUtils.contains(plot, point)) {
      return 'default';
    }
    const [left, right] = [band.x, band.x + band.width];

    if ([left, right].some((edge) => Math.abs(point.x - edge) <= EDGE_REACH)) {
      return 'col-resize';
    }
    return point.x > left && point.x < right ? 'move' : 'default';
  },
};

function bandOf(service: InteractionService): Box | null | undefined {
  return service.getStatus('rangeSelection')
    ? service.getBBox(service.BoxType.RANGE_SELECTION)
    : null;
}

export default TimeRange;
