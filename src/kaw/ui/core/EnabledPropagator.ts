/**
 * Gives a class of controls an `enabled` property whose getter also answers false inside a disabled
 * container. The control's own value stays as it is. Applied to the prototype of the class:
 * `EnabledPropagator.call(Button.prototype)`.
 */
import type { ManagedObject } from '../base/ManagedObject.ts';
import type { Control } from './Control.ts';
import type { Element as ControlElement } from './Element.ts';
import FocusMode from './FocusMode.ts';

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

function moveFocusAway(control: Control): void {
  if (control.getDomRef()?.contains(document.activeElement)) {
    const ElementClass = kaw.ui.require('kaw/ui/core/Element');
    ElementClass?.fireFocusFail.call(control, FocusMode.RENDERING_PENDING);
  }
}

export default EnabledPropagator;
