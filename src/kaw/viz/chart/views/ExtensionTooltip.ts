import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import Tooltip from '../behavior/config/tooltip/Tooltip.ts';
import type { TooltipMode, TooltipRecord } from '../behavior/config/tooltip/types.ts';
import type ExtensionChartView from './ExtensionChartView.ts';

/** Without a container, the tooltip goes where those of the built-in charts do. */
type ShowRequest = Partial<Pick<TooltipRecord, 'container' | 'mode' | 'position' | 'data'>>;
type HideRequest = TooltipMode | { mode?: TooltipMode } | null | undefined;

/** The engine's tooltip, shown and hidden as an extension chart asks. */
export class ExtensionTooltip {
  private readonly _view: ExtensionChartView;
  private readonly _tooltip: Tooltip;

  /** The view passes the requests on to its listeners where it has declared their events. */
  constructor(view: ExtensionChartView) {
    this._view = view;
    this._tooltip = new Tooltip(view._properties.origin);
    this._answer('showTooltip', (request?: ShowRequest) => this._show(request ?? {}));
    this._answer('hideTooltip', (request: HideRequest) =>
      this._tooltip.hideTooltip(typeof request === 'string' ? request : request?.mode),
    );
  }

  destroy(): void {
    this._tooltip.hideTooltip();
  }

  private _answer<Request>(type: string, act: (request: Request) => void): void {
    const view = this._view;

    view._runtime.eventDispatcher().on(`${type}.extensionChartView`, (request: Request) => {
      if (!view.isAtDesignTime()) {
        act(request);
        view.getDispatch().fire(type, request);
      }
    });
  }

  /** The rows are formatted in place, so the tooltip gets a copy. */
  private _show({ container, mode, position, data }: ShowRequest): void {
    container ??= this._view._runtime._interaction?.service.getTooltipContainer();
    if (container) {
      this._tooltip.showTooltip({ container, mode, position, data: ObjectUtils.clone(data) });
    }
  }
}

export default ExtensionTooltip;
