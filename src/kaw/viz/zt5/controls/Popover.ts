import Log from '../../../base/Log.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { VizFrame as Frame } from '../../vizframe/api/VizFrame.ts';
import { ChartPopover } from './chartpopover/ChartPopover.ts';
import type { ChartPopoverActionItem, ChartPopoverOptions } from './chartpopover/types.ts';
import { VizFrame } from './VizFrame.ts';

const SHOW = 'showTooltip.popover';
const HIDE = 'hideTooltip.popover';

/** Shows what the user selects in a chart control, in the format of that chart's tooltips. */
export class Popover extends Control {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.Popover', {
      metadata: { library: 'kaw.viz' },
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
    this._chartPopover = new ChartPopover(this.getId('chartPopover'));
  }

  override exit(): void {
    this._disconnect?.();
    this._chartPopover.destroy();
  }

  /** A popover has one chart control, and that has one popover: the latest. */
  connect(vizUid: string): void {
    this._disconnect?.();
    this._disconnect = undefined;
    const chart = Control.getElementById(vizUid);
    if (!(chart instanceof VizFrame)) {
      Log.error(`Popover.connect: there is no chart control with the uid "${vizUid}"`);
      return;
    }

    const subscribe = () => chart._chart.frame && this._listen(chart._chart.frame, chart);
    chart._connectPopover = subscribe;
    subscribe();
    this._disconnect = () => {
      if (chart._connectPopover === subscribe) {
        chart._connectPopover = undefined;
        chart._chart.frame?.off(SHOW).off(HIDE);
      }
    };
  }

  setActionItems(items: ChartPopoverActionItem[]): this {
    this._chartPopover.setActionItems(items);
    return this;
  }

  _listen(frame: Frame, chart: VizFrame): void {
    const popover = this._chartPopover;

    frame.on(HIDE, () => popover.close());
    frame.on(SHOW, ({ data: options }: { data: ChartPopoverOptions }) => {
      popover.setChartType(chart._getCalculatedType());
      popover.setFormatString(chart.getVizProperties()?.tooltip?.formatString);
      popover.setOptions(options).openBy(options.target);
    });
  }
}

export default Popover;
