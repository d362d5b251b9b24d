import type { DetailRequest, TooltipMode } from '../tooltip/types.ts';

/** Long enough for the pointer to cross a point, or the gap to the next, without a flicker. */
const DELAY = 100;

type Timer = ReturnType<typeof setTimeout>;

/**
 * Decides when a tooltip follows what the user does: a click at once, the moving pointer after a short
 * delay. An action works with the functions and the mode that were set last.
 */
export class TooltipTimerHandler {
  protected _showHandler = () => {};
  protected _hideHandler = () => {};

  private _mode: TooltipMode = 'infoMode';
  private _pendingShow?: { timer: Timer; target: unknown; mode: TooltipMode; run: () => void };
  private readonly _pendingHides = new Map<TooltipMode, Timer>();

  setShowTooltipHandler(show: () => void): this {
    this._showHandler = show;
    return this;
  }

  setHideTooltipHandler(hide: () => void): this {
    this._hideHandler = hide;
    return this;
  }

  setMode(mode: TooltipMode = 'infoMode'): this {
    this._mode = mode;
    return this;
  }

  select(): void {
    this.cancel();
    this._selectedHandler();
  }

  deselect(): void {
    this._cancelShow();
    this._hideHandler();
  }

  /** Moving on within one point doesn't put its tooltip off. */
  hover(target?: DetailRequest['target']): void {
    const pending = this._pendingShow;
    const latest = { target, mode: this._mode, run: this._showHandler };

    this._cancelHide();
    if (pending && pending.target === target) {
      Object.assign(pending, latest);
      return;
    }
    this._cancelShow();
    const timer = setTimeout(() => {
      const { run } = this._pendingShow!;
      this._pendingShow = undefined;
      run();
    }, DELAY);
    this._pendingShow = { ...latest, timer };
  }

  interrupt(): void {
    const { _mode: mode, _hideHandler: hide } = this;

    this._cancelShow();
    if (!this._pendingHides.has(mode)) {
      const timer = setTimeout(() => {
        this._pendingHides.delete(mode);
        hide();
      }, DELAY);
      this._pendingHides.set(mode, timer);
    }
  }

  /** What was asked for earlier must not undo this. */
  showNow(): void {
    this._cancelShow();
    this._cancelHide();
    this._showHandler();
  }

  hideNow(): void {
    if (this._pendingShow?.mode === this._mode) {
      this._cancelShow();
    }
    this._hideHandler();
  }

  cancel(): void {
    this._cancelShow();
    for (const timer of this._pendingHides.values()) {
      clearTimeout(timer);
    }
    this._pendingHides.clear();
  }

  protected _selectedHandler(): void {
    this._showHandler();
  }

  private _cancelShow(): void {
    clearTimeout(this._pendingShow?.timer);
    this._pendingShow = undefined;
  }

  private _cancelHide(): void {
    clearTimeout(this._pendingHides.get(this._mode));
    this._pendingHides.delete(this._mode);
  }
}

export default TooltipTimerHandler;
