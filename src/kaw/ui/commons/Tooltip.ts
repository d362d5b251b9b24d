/*
 * Shows a text in a popup for a limited time. `openLater` starts the timer `open`, which runs
 * `_open`; that opens the popup and starts the timer `close`, which runs `close`. The pending
 * timers are thus also the record of whether the tooltip is waiting or open.
 */
import { Timers } from '../../base/util/Timers.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { Element as ControlElement } from '../core/Element.ts';
import { Popup } from '../core/Popup.ts';
import RenderState from '../core/rendering/RenderState.ts';
import { TooltipBase } from '../core/TooltipBase.ts';
import './library.ts';
import TooltipRenderer from './TooltipRenderer.ts';

/** A text that opens beside an element after a while, and closes by itself. */
export class Tooltip extends TooltipBase {
  static {
    declareClass(this, 'kaw.ui.commons.Tooltip', {
      metadata: { library: 'kaw.ui.commons' },
      renderer: TooltipRenderer,
    });
  }

  declare _popup: Popup | undefined;
  declare _timers: Timers;

  constructor(...args: Arguments<Tooltip>) {
    super(...args);
  }

  override init(): void {
    this._timers = new Timers();
  }

  override exit(): void {
    // A timer left running would open or close the popup of a tooltip that has been destroyed.
    this._timers.stopAll();
    this._popup?.destroy();
  }

  /** Both times are in milliseconds. A tooltip that opens already, or is open, goes on as it does. */
  openLater(opener: ControlElement, delay: number, duration: number): void {
    if (!this._timers.isPending('open') && !this._timers.isPending('close')) {
      this._timers.restart('open', () => this._open(opener, duration), delay);
    }
  }

  close(): void {
    // While the tooltip still waits, this alone calls the opening off; there is no open popup to
    // take away.
    this._timers.stopAll();
    if (this._popup?.isOpen()) {
      this._popup.close(0);
      this.getDomRef()?.remove();
      RenderState.leaveOut(this);
    }
  }

  private _open(opener: ControlElement, duration: number): void {
    // Made at the first opening and kept for later ones, so a tooltip that never opened has none.
    this._popup ??= new Popup(this, false, true);
    this._popup.open(0, 'begin center', 'end center', opener, '8 0', 'flipfit');
    this._timers.restart('close', () => this.close(), duration);
  }
}
export default Tooltip;
