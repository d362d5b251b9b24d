/** The events that the selection sends to the behaviours of tooltips, axes, legends and the lasso. */

import type { Point } from '../../../../framework/interaction/events.ts';

export interface DetailRequest {
  target?: Element | string | number | null;
  mode?: 'infoMode' | 'actionMode';
  point?: Point;
  action?: 'select' | 'deselect' | 'hover' | 'interrupt';
  isAnchored?: boolean;
  forceStyle?: Record<string, string>;
  bLassoEnd?: boolean;
  type?: 'instantTooltip';
  originalEvent?: Event;
}

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionEvents {
    showDetail: DetailRequest;
    hideDetail: DetailRequest;
    showTooltipHoverOnPlot: DetailRequest;
    hideTooltipHoverOnPlot: DetailRequest;
    showTooltipClickBigData: DetailRequest;
    hideTooltipClickBigData: DetailRequest;

    cleanAxisHoverEffect: object;
    cleanLegendHoverEffect: object;
    cleanMBCHoverEffect: object;
    syncSelectedLegendItems: object;
    syncSelectedMBCLegendItems: object;
    rangeRecover: object;
  }

  interface InteractionStatuses {
    lassoStartPoint: Point | null;
  }
}
