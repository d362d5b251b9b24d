/*
 * Turns the data of a chart's event into options for the popover. Data that already has a target
 * passes through unchanged. Otherwise the target is the data point found at the given point, and
 * without one the result is undefined.
 */
import type { TooltipEventData } from '../../chart/behavior/config/handler/TooltipBehaviorHandler.ts';
import type { ChartPopoverOptions } from '../../zt5/controls/chartpopover/types.ts';

/** What the popover shows for a chart's event. The engines tell of rows and a point, and name no element. */
function tooltipOptions(
  data?: Partial<TooltipEventData & ChartPopoverOptions> | null,
): ChartPopoverOptions | undefined {
  if (data?.target) {
    return data as ChartPopoverOptions;
  }
  const { body = [], footer = [], point, selectedValues = 1 } = data ?? {};
  const target = point && pointAt(point);
  const dimensions = footer.map(({ label, value }) => ({
    type: 'Dimension',
    name: label.val,
    value: value.val,
  }));
  // Only the first value of a measure is taken, and the measures follow the dimensions.
  const measures = body.map(({ name, val }) => ({ type: 'Measure', name, value: val[0]?.value }));

  return target
    ? { target, selectedValues, data: { val: [...dimensions, ...measures] } }
    : undefined;
}

function pointAt({ x, y }: { x: number; y: number }): Element | null {
  return document.elementFromPoint(x, y)?.closest('.v-datapoint') ?? null;
}

export default tooltipOptions;
