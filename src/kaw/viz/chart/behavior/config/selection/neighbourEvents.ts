/** The events that the selection sends to the behaviours of axes, legends and the lasso. */

import type { Point } from '../../../../framework/interaction/events.ts';

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionEvents {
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
