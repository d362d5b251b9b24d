/**
 * The layers over a control: the busy indicator, which appears after a delay, and the layer of a
 * blocked control. Both may cover the same part of the control and then share one layer. They go
 * when the control is rendered and come back afterwards.
 */
import Log from '../../base/Log.ts';
import Focusable from '../dom/Focusable.ts';
import BlockLayerUtils, { type BlockState } from './BlockLayerUtils.ts';
import type { Control } from './Control.ts';
import { Element as ControlElement } from './Element.ts';

const BUSY_CLASS = 'kawUiLocalBusy';

const BusyIndicatorUtils = {
  /** After this time a layer that has to wait tries again, in milliseconds. */
  RETRY_TIME: 500,

  /** Delegate of busy and of blocked controls; it runs with the control as its receiver. */
  delegate: {
    onBeforeRendering(this: Control): void {
      this._bBusyIndicatorShown = !!this._oBusyBlockState;
      returnFocus(this, this._oBusyBlockState);
      returnFocus(this, this._oBlockState);
      removeLayers(this);
    },

    onAfterRendering(this: Control): void {
      if (this.getBlocked()) {
        BusyIndicatorUtils.showBlockLayer(this, true);
      }
      if (this.getBusy()) {
        BusyIndicatorUtils.showAfterDelay(this, this._bBusyIndicatorShown);
      }
    },
  },

  /** Shows the indicator when the control's delay has passed, or at once if it was there before. */
  showAfterDelay(control: Control, wasShown = false): void {
    const delay = control.getBusyIndicatorDelay();
    if (wasShown || delay <= 0) {
      BusyIndicatorUtils.show(control, wasShown);
    } else {
      control._busyIndicatorDelayedCallId ??= window.setTimeout(
        () => BusyIndicatorUtils.show(control),
        delay,
      );
    }
  },

  /** With `deferFocus` the layer takes the focus only after the current task. */
  show(control: Control, deferFocus = false): void {
    if (!control.getBusy()) {
      return;
    }
    BusyIndicatorUtils.cancelDelay(control);
    if (control._putsOffBusyLayer?.()) {
      control._busyIndicatorDelayedCallId = window.setTimeout(
        () => BusyIndicatorUtils.show(control),
        BusyIndicatorUtils.RETRY_TIME,
      );
      return;
    }

    const section = getSection(control, control._sBusySection);
    if (!section) {
      Log.warning(
        'BusyIndicator could not be rendered. The outer control instance is not valid anymore.',
      );
      return;
    }
    if (control._sBusySection === control._sBlockSection && control._oBlockState) {
      control._oBusyBlockState = control._oBlockState;
    } else {
      control._oBusyBlockState ??= BlockLayerUtils.block(
        section,
        `${control.getId()}-busyIndicator`,
      );
      section.classList.add(BUSY_CLASS);
      section.setAttribute('aria-busy', 'true');
    }
    BlockLayerUtils.addBusyIndicator(control._oBusyBlockState, control.getBusyIndicatorSize());
    BlockLayerUtils.toggleAnimationStyle(control._oBusyBlockState, true);
    captureFocus(control._oBusyBlockState, section, deferFocus);
  },

  hide(control: Control): void {
    const state = control._oBusyBlockState;
    if (state && state === control._oBlockState) {
      // the control is still blocked: its layer stays, and keeps the focus
      unmark(control);
      BlockLayerUtils.toggleAnimationStyle(state, false);
      control._oBusyBlockState = undefined;
    } else {
      returnFocus(control, state);
      unmark(control);
      forgetBusyLayer(control);
    }
  },

  showBlockLayer(control: Control, deferFocus = false): void {
    const section = getSection(control, control._sBlockSection);
    const isShared = control._sBusySection === control._sBlockSection;
    if (section) {
      control._oBlockState ??=
        (isShared && control._oBusyBlockState) ||
        BlockLayerUtils.block(section, `${control.getId()}-blockedLayer`);
      captureFocus(control._oBlockState, section, deferFocus);
    }
  },

  hideBlockLayer(control: Control): void {
    // While the control is busy, the layer still serves the indicator.
    if (control._oBlockState !== control._oBusyBlockState) {
      returnFocus(control, control._oBlockState);
      BlockLayerUtils.unblock(control._oBlockState);
    }
    control._oBlockState = undefined;
  },

  cancelDelay(control: Control): void {
    clearTimeout(control._busyIndicatorDelayedCallId);
    control._busyIndicatorDelayedCallId = undefined;
  },

  /** Takes everything away that the control has shown or was going to show. */
  cleanup(control: Control): void {
    BusyIndicatorUtils.cancelDelay(control);
    removeLayers(control);
  },
};

function getSection(control: Control, suffix: string | undefined): HTMLElement | null {
  return control.getDomRef(suffix);
}

function captureFocus(state: BlockState, section: HTMLElement, isDeferred: boolean): void {
  if (isDeferred) {
    setTimeout(() => captureFocus(state, section, false), 0);
    return;
  }
  const focused = document.activeElement as HTMLElement | null;
  const layer = state.$blockLayer[0];
  if (focused && focused !== layer && layer.isConnected && section.contains(focused)) {
    BlockLayerUtils.takeFocus(state, focused);
  }
}

/** Gives the focus back that a layer has taken. */
function returnFocus(control: Control, state: BlockState | undefined): void {
  if (!state || state.$blockLayer[0] !== document.activeElement) {
    return;
  }
  const { lastFocusPosition } = state;
  if (lastFocusPosition && Focusable.isFocusable(lastFocusPosition)) {
    lastFocusPosition.focus();
    if (state.isReplacing) {
      // what covered the field may have brought it another text
      (lastFocusPosition as HTMLInputElement).select();
      BlockLayerUtils.dropRest(state, lastFocusPosition);
    }
  } else {
    const closest = lastFocusPosition && ControlElement.closestTo(lastFocusPosition);
    (closest || control).focus();
  }
}

function unmark(control: Control): void {
  const section = getSection(control, control._sBusySection);
  section?.classList.remove(BUSY_CLASS);
  section?.removeAttribute('aria-busy');
}

function forgetBusyLayer(control: Control): void {
  BlockLayerUtils.unblock(control._oBusyBlockState);
  control._oBusyBlockState = undefined;
}

function removeLayers(control: Control): void {
  if (control._oBusyBlockState) {
    unmark(control);
  }
  BlockLayerUtils.unblock(control._oBlockState);
  control._oBlockState = undefined;
  forgetBusyLayer(control);
}

export default BusyIndicatorUtils;
