/** Tells the chart's listeners what lies under the pointer when the user asks for a context menu. */
import type { DataContext } from '../../../framework/chartmodel/types.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import type { LogicalEvent } from '../../../framework/interaction/events.ts';
import type { InteractionService } from '../../../framework/interaction/InteractionService.ts';
import type { BehaviorDefinition, Names } from '../../../framework/interaction/types.ts';
import AxisLabels from './axis/AxisLabels.ts';
import BehaviorUtil from './BehaviorUtil.ts';
import DataPointNodes from './DataPointNodes.ts';
import SelectionUtil from './SelectionUtil.ts';
import TimeRange, { type DateTimeRange } from './selection/TimeRange.ts';
import PointRows from './tooltip/PointRows.ts';

type MenuEvent = LogicalEvent<'contextmenu'>;

/**
 * One data point of a report, with the node that shows it and a copy of its values.
 */
interface Entry {
  /** None in big-data mode. */
  target?: Element;
  data?: DataContext;
}

/**
 * What a row's function finds out; the handler in row adds the event's name and the pointer's
 * place.
 */
interface Report {
  type: (typeof AXES)[number] | 'axisLabel' | 'datapoint' | 'plot' | undefined;
  data: Entry[];
  dateTimeRange?: DateTimeRange;
}

const { AXIS, DATAPOINT } = Constants.CSS.CLASS;
/**
 * These names serve both as the type in a report and, through classOfAxis, as the class to match:
 * "timeAxis" is found by "v-m-timeAxis".
 */
const AXES = ['valueAxis', 'valueAxis2', 'categoryAxis', 'categoryAxis2', 'timeAxis'] as const;
const LABELS = [AXIS.ITEM, 'v-timeaxis-item', 'v-timeaxis-item-upperLevel'];

/**
 * The rows divide the chart by exclusion. An axis row leaves out the labels and the plot row
 * leaves out data points and labels, so that one click is not reported again for the larger part
 * around it.
 */
const ContextualDataConfig: BehaviorDefinition[] = [
  row('contextualDataOnAxis', ofAxis, AXES.map(classOfAxis), LABELS),
  row('contextualDataOnAxisLabel', ofAxisLabel, LABELS),
  row('contextualDataOnDataPoint', ofDataPoint, DATAPOINT),
  row('contextualDataOnRange', ofSelection, 'v-m-action-layerrange'),
  row('contextualDataOnPlot', ofPlot, 'v-m-plot', [DATAPOINT, ...LABELS]),
];

export default ContextualDataConfig;

function row(
  id: string,
  reportOf: (event: MenuEvent, service: InteractionService) => Report,
  targets: Names,
  excludeTargets?: Names,
): BehaviorDefinition {
  return {
    id,
    triggerEvent: { name: 'contextmenu', targets, excludeTargets },
    handler(event: MenuEvent, service) {
      const name = 'contextualData';
      service.fireExternalEvent(name, {
        name,
        ...reportOf(event, service),
        point: event.data.point,
      });
    },
  };
}

function classOfAxis(axis: string): string {
  return `v-m-${axis}`;
}

function ofAxis({ data: { currentTarget } }: MenuEvent): Report {
  // The type stays undefined if the element has none of the axis classes.
  const type = AXES.find((axis) => currentTarget?.classList.contains(classOfAxis(axis)));
  return { type, data: [] };
}

function ofAxisLabel({ data }: MenuEvent, service: InteractionService): Report {
  const label = data.currentTarget!;
  // A time label stands for a period; where periodOf gives nothing, the label's own context is the
  // filter.
  const filter = AxisLabels.periodOf(label, service) ?? AxisLabels.contextOf(label);
  const ids = SelectionUtil.getDataPointIds(filter, service);
  // Points have no nodes in big-data mode, so the ids themselves go on; entriesOf accepts either.
  const points = service.isBigDataMode() ? ids : DataPointNodes.getNodes(ids, service);

  return { type: 'axisLabel', data: entriesOf(points, service) };
}

function ofDataPoint({ data }: MenuEvent, service: InteractionService): Report {
  // While a range is selected, a single point is reported as the plot with no data.
  if (service.getStatus('rangeSelection')) {
    return { type: 'plot', data: [] };
  }
  const nodes = BehaviorUtil.getGroupOf(data.currentTarget!, service);
  return { type: 'datapoint', data: entriesOf(nodes, service) };
}

/**
 * Reports the selected points, not what is under the pointer. With nothing selected the data is
 * empty, and the key dateTimeRange is absent, not undefined, when there is no range.
 */
function ofSelection(_event: MenuEvent, service: InteractionService): Report {
  const nodes = DataPointNodes.getNodes(service.getStatus('selectedDataPoints') ?? [], service);
  const dateTimeRange = TimeRange.describe(service);

  return { type: 'plot', data: entriesOf(nodes, service), ...(dateTimeRange && { dateTimeRange }) };
}

/** In big-data mode points have no nodes that could take the event, so the plot is asked. */
function ofPlot(event: MenuEvent, service: InteractionService): Report {
  if (!service.isBigDataMode()) {
    return ofSelection(event, service);
  }
  const model = service.getDataModel();
  // No plot counts as no hits, which ends in an empty plot report below.
  const hits = service.getPlot()?.hitTest(BehaviorUtil.getPlotPoint(event.data, service)) ?? [];
  // The first hit that the model can resolve wins; any further hits are ignored.
  const context = hits
    .map(({ dataId }) => model?.getDataPoint(dataId))
    .find(Boolean)
    ?.context();
  if (!context) {
    return { type: 'plot', data: [] };
  }
  // Only fields bound to the chart are reported: of a context { a: 1, b: 2 } with just a bound, {
  // a: 1 } remains.
  const bound = new Set(PointRows.boundFields(model).map(({ id }) => id));
  const data = Object.fromEntries(Object.entries(context).filter(([key]) => bound.has(key)));

  return { type: 'datapoint', data: [{ target: undefined, data }] };
}

/**
 * Takes nodes and ids mixed. The spread gives listeners a shallow copy of each context, and an
 * empty object for a point that is not found.
 */
function entriesOf(points: readonly (Element | string)[], service: InteractionService): Entry[] {
  return points.map((point) => ({
    target: typeof point === 'string' ? undefined : point,
    data: { ...DataPointNodes.getDataPoint(point, service)?.context() },
  }));
}
