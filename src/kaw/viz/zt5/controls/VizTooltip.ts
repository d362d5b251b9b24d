import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import { Popup } from '../../../ui/core/Popup.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import jQuery from '../../../ui/dom/jQuery.ts';
import display from '../../chart/behavior/config/tooltip/displaySettings.ts';
import type { ChartPopoverOptions } from './chartpopover/types.ts';
import { TooltipContainer } from './charttooltip/TooltipContainer.ts';
import connectToChart from './common/connectToChart.ts';
import FormatDataUtil from './common/utils/FormatDataUtil.ts';
import type { VizFrame } from './VizFrame.ts';

/** Shows the values of the data point that the pointer is over, for a chart control that draws no tooltips. */
export class VizTooltip extends Control {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.VizTooltip', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          /** One format for all measures, or one for each by its id. By default the chart's for tooltips. */
          formatString: { type: 'any' },
        },
      },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, tooltip: VizTooltip): void {
          rm.openStart('div', tooltip).openEnd().close('div');
        },
      },
    });
  }

  declare _container: TooltipContainer;
  declare _popup: Popup;
  declare _disconnect: (() => void) | undefined;

  constructor(...args: Arguments<VizTooltip>) {
    super(...args);
  }

  override init(): void {
    this._container = new TooltipContainer(this.getId('container'));
    this._popup = new Popup(this._container, false, false, false);
  }

  override exit(): void {
    this._disconnect?.();
    this._popup.destroy();
    this._container.destroy();
  }

  /** A tooltip has one chart control, and that has one tooltip: the latest. */
  connect(vizUid: string): void {
    this._disconnect?.();
    this._popup.close(0);
    this._disconnect = connectToChart(vizUid, 'VizTooltip', {
      events: { show: 'showInstantTooltip', hide: 'hideInstantTooltip' },
      show: (options, chart) => this._show(options, chart),
      hide: () => this._popup.close(0),
    });
  }

  /** Above the pointer, or below it where there is no room. */
  _show(options: ChartPopoverOptions, chart: VizFrame): void {
    const { point } = options;
    const formatString = this.getFormatString() ?? chart.getVizProperties()?.tooltip?.formatString;
    const chartType = chart._getCalculatedType();

    this._popup.close(0);
    if (point && options.data.val?.length) {
      const page = { pageX: point.x + window.scrollX, pageY: point.y + window.scrollY };
      const pointer = new jQuery.Event('mousemove', page);
      const offset = `0 ${-display.mouseMarginBottom}`;

      this._container.setContent(FormatDataUtil.formatData(options, { formatString, chartType }));
      this._popup.open(0, 'center bottom', 'center top', pointer, offset, 'fit flip');
    }
  }
}

export default VizTooltip;
