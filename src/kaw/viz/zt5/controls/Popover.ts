/*
 * Links a chart control, looked up by its id, to an inner chart popover that this control creates
 * in `init`. `connect` hands over handlers for showing, hiding and redrawing, and `_show` passes
 * the chart's type and tooltip format on before it opens the popover at the selected target. The
 * control's own element stays an empty div.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import { ChartPopover } from './chartpopover/ChartPopover.ts';
import type { ChartPopoverActionItem, ChartPopoverOptions } from './chartpopover/types.ts';
import connectToChart from './common/connectToChart.ts';
import type { VizFrame } from './VizFrame.ts';

/** Shows what the user selects in a chart control, in the format of that chart's tooltips. */
export class Popover extends Control {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.Popover', {
      metadata: {
        library: 'kaw.viz',
        events: {
          /** The popover is about to stand beside this data point. Not for one that has no node. */
          _pointShown: { parameters: { point: 'object' } },
        },
      },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, popover: Popover): void {
          rm.openStart('div', popover).openEnd().close('div');
        },
      },
    });
  }

  declare _chartPopover: ChartPopover;
  declare _disconnect: (() => void) | undefined;

  constructor(...args: Arguments<Popover>) {
    super(...args);
  }

  override init(): void {
    // Held in a plain field and not in a declared aggregation, so `exit` has to destroy it.
    this._chartPopover = new ChartPopover(this.getId('chartPopover'));
  }

  override exit(): void {
    this._disconnect?.();
    this._chartPopover.destroy();
  }

  /** A popover has one chart control, and that has one popover: the latest. */
  connect(vizUid: string): void {
    // Runs on a repeated call too, even for the same chart; closing as well keeps the popover from
    // staying at a point of the former chart.
    this._disconnect?.();
    this._chartPopover.close();
    this._disconnect = connectToChart(vizUid, 'Popover', {
      events: { show: 'showTooltip', hide: 'hideTooltip' },
      show: (options, chart) => this._show(options, chart),
      hide: () => this._chartPopover.close(),
      redrawn: () => this._chartPopover.followPoint(),
    });
  }

  setActionItems(items: ChartPopoverActionItem[]): this {
    this._chartPopover.setActionItems(items);
    return this;
  }

  _show(options: ChartPopoverOptions, chart: VizFrame): void {
    const point = DataGraphics.getContext(options.target);

    // Without a data point only the event is left out; the popover opens all the same.
    if (point) {
      this.fireEvent('_pointShown', { point });
    }
    // Type and format are read at each showing, so changes made to the chart after `connect`
    // count. Without a tooltip format, undefined is passed on.
    this._chartPopover
      .setChartType(chart._getCalculatedType())
      .setFormatString(chart.getVizProperties()?.tooltip?.formatString)
      .setOptions(options)
      .openBy(options.target);
  }
}

export default Popover;
