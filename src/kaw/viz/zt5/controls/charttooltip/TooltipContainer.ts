/*
 * Wraps the panel with a point's data in an element that has the role of a tooltip. The panel is
 * created with the container and stays for its whole life; new data replaces what is in it.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { ContentData } from '../chartpopover/types.ts';
import { ContentPanel } from './ContentPanel.ts';

/** The box of a chart control's tooltip. It looks like the one that a chart draws itself. */
export class TooltipContainer extends Control {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.charttooltip.TooltipContainer', {
      metadata: {
        library: 'kaw.viz',
        aggregations: {
          _panel: {
            type: 'kaw.viz.zt5.controls.charttooltip.ContentPanel',
            multiple: false,
            visibility: 'hidden',
          },
        },
      },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, container: TooltipContainer): void {
          rm.openStart('div', container).class('viz-controls-chartTooltip');
          rm.attr('role', 'tooltip').openEnd();
          rm.renderControl(container.getAggregation('_panel')).close('div');
        },
      },
    });
  }

  constructor(...args: Arguments<TooltipContainer>) {
    super(...args);
  }

  /**
   * The panel has to exist from the start, because setContent and the renderer both use it without
   * a check.
   */
  override init(): void {
    this.setAggregation('_panel', new ContentPanel());
  }

  /** The data has been formatted. */
  setContent(data: ContentData): void {
    // The panel replaces its lines first, and then the container asks to be rendered again, so the
    // rendering picks up the new content.
    this.getAggregation('_panel')!.setContent(data);
    this.invalidate();
  }
}

export default TooltipContainer;
