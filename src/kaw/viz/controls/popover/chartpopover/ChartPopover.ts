import type { PropertyTree } from '../../../framework/core/options.ts';
import { ChartPopover as ChartPopoverControl } from '../../../zt5/controls/chartpopover/ChartPopover.ts';

/** The popover that tells of the selected data points of a chart. */
const ChartPopover = {
  create: (id?: string, settings?: PropertyTree): ChartPopoverControl =>
    id ? new ChartPopoverControl(id, settings) : new ChartPopoverControl(settings),
};

export default ChartPopover;
