import { TooltipTimerHandler } from './TooltipTimerHandler.ts';

/** Where the application presents the selection, a click ends the tooltip that follows the pointer. */
export class TolvTooltipTimerHandler extends TooltipTimerHandler {
  protected override _selectedHandler(): void {
    this._hideHandler();
  }
}

export default TolvTooltipTimerHandler;
