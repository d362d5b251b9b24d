/** Which popup a chart type has. */
import { AreaChartTooltip } from './tooltip/AreaChartTooltip.ts';
import { Tooltip } from './tooltip/Tooltip.ts';

const ANY_TYPE = '*';
const AREAS = ['area', 'horizontal_area', '100_area', '100_horizontal_area'];

const classes = new Map<string, typeof Tooltip>([
  [ANY_TYPE, Tooltip],
  ...AREAS.map((name) => [`info/${name}`, AreaChartTooltip] as const),
]);

const TooltipClassMap = {
  // Keys are stored as given, so callers pass the full type, such as 'info/area'. A later
  // registration replaces an earlier one, the defaults included.
  register(chartTypes: readonly string[], tooltipClass: typeof Tooltip): void {
    for (const chartType of chartTypes) {
      classes.set(chartType, tooltipClass);
    }
  },

  get(chartType: string): typeof Tooltip {
    // The assertion holds because the map starts with an entry for ANY_TYPE and nothing here
    // deletes entries.
    return classes.get(chartType) ?? classes.get(ANY_TYPE)!;
  },
};

export default TooltipClassMap;
