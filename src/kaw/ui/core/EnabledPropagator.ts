/**
 * Gives a class of controls an `enabled` property whose getter also answers false inside a disabled
 * container. The control's own value stays as it is. Applied to the prototype of the class:
 * `EnabledPropagator.call(Button.prototype)`.
 */
import type { ManagedObject } from '../base/ManagedObject.ts';
import type { Control } from './Control.ts';
import type { Element as ControlElement } from './Element.ts';
import type { ControlFocusInfo } from './FocusHandler.ts';
import FocusMode from './FocusMode.ts';
import RenderingScheduler from './RenderingScheduler.ts';

/** What the classes have after the call. */
export interface PropagatesEnabled {
  getEnabled(): boolean;
  setEnabled(enabled: boolean): this;
  /** With false, the getter no longer asks the containers. */
  useEnabledPropagator(use: boolean): void;
}

interface Propagating extends Control, PropagatesEnabled {
  _bUseEnabledPropagator: boolean;
}

/** Some can be disabled. */
type Container = ManagedObject & { getEnabled?(): boolean };

// biome-ignore lint/suspicious/noExplicitAny: it runs on the prototype of any control
function EnabledPropagator(this: any, defaultValue: unknown = true, withLegacyProperty = false) {
  if (!this.isA?.('kaw.ui.core.Control')) {
    throw new Error('EnabledPropagator only supports subclasses of Control');
  }
  const metadata = this.getMetadata();
  const { getEnabled, setEnabled } = this;
  this._bUseEnabledPropagator = true;

  if (getEnabled) {
    this.getEnabled = function (this: Propagating, ...args: unknown[]) {
      return !isInDisabledContainer(this) && getEnabled.apply(this, args);
    };
  } else {
    const info = { type: 'boolean', group: 'Behavior', defaultValue: !!defaultValue };
    if (withLegacyProperty) {
      metadata.addProperty('Enabled', info);
    }
    metadata.addProperty('enabled', info);
    this.getEnabled = function (this: Propagating) {
      return !isInDisabledContainer(this) && this.getProperty('enabled');
    };
    metadata.addPublicMethods('getEnabled');
  }

  this.setEnabled = function (this: Propagating, enabled: boolean, ...args: unknown[]) {
    if (setEnabled) {
      setEnabled.call(this, enabled, ...args);
    } else {
      this.setProperty('enabled', enabled);
    }
    if (enabled === false) {
      moveFocusAway(this);
    } else if (lent?.by === this) {
      bringFocusBack(lent);
    }
    return this;
  };
  if (!setEnabled) {
    metadata.addPublicMethods('setEnabled');
  }

  this.useEnabledPropagator = function (this: Propagating, use: boolean) {
    this._bUseEnabledPropagator = use;
  };
  metadata.addPublicMethods('useEnabledPropagator');
}

/** Renders the controls again whose state has changed with that of a container. */
EnabledPropagator.updateDescendants = (element: ControlElement): void => {
  if (!element.isActive()) {
    return;
  }
  for (const descendant of element.findElements(true) as Propagating[]) {
    if (descendant._bUseEnabledPropagator && descendant.bOutput === true) {
      descendant.invalidate();
    }
  }
};

/** Only the nearest ancestor that can be disabled is asked; it asks those around it. */
function isInDisabledContainer(control: Propagating): boolean {
  if (!control._bUseEnabledPropagator) {
    return false;
  }
  let ancestor = control.getParent<Container>();
  while (ancestor && !ancestor.getEnabled && ancestor.getParent) {
    ancestor = ancestor.getParent<Container>();
  }
  return ancestor?.getEnabled?.() === false;
}

/** The focus that a control has lost when it was disabled, as a form is while it saves. */
interface LentFocus {
  by: Control;
  /** The control in there that had it. */
  from?: ControlFocusInfo | null;
  /** Who has it meanwhile; the body if nobody could take it. */
  to: Element | null;
}

let lent: LentFocus | undefined;

function moveFocusAway(control: Control): void {
  const { activeElement, body } = document;
  if (control.getDomRef()?.contains(activeElement)) {
    const from = kaw.ui.require('kaw/ui/core/FocusHandler')?.getControlFocusInfo();
    const loan: LentFocus = { by: control, from, to: body };
    lent = loan;
    // it is due before the focus is passed on, and on a busy machine the next click comes first
    RenderingScheduler.addPrerenderingTask(() => {
      if (![activeElement, body].includes(document.activeElement)) {
        delete loan.from;
      }
    });
    kaw.ui.require('kaw/ui/core/Element')?.fireFocusFail.call(control, FocusMode.RENDERING_PENDING);
    RenderingScheduler.addPrerenderingTask(() => {
      loan.to = document.activeElement === activeElement ? body : document.activeElement;
      keepWhereUsed(loan);
    });
  }
}

/** Who types in a field that has the focus meanwhile goes on there. The body and popups only pass it on. */
function keepWhereUsed(loan: LentFocus): void {
  const { to } = loan;
  if (to instanceof HTMLElement && to.tabIndex >= 0) {
    for (const use of ['keydown', 'mousedown', 'touchstart']) {
      to.addEventListener(use, () => delete loan.from, { once: true });
    }
  }
}

/** Once the control is rendered, unless the user has gone on to something else. */
function bringFocusBack(loan: LentFocus): void {
  lent = undefined;
  const bringBack = () => {
    if (document.activeElement === loan.to) {
      loan.from?.control?.applyFocusInfo({ preventScroll: true, ...loan.from.info });
    }
  };
  RenderingScheduler.addPrerenderingTask(() => Promise.resolve().then(bringBack));
}

export default EnabledPropagator;
