/*
 * Renders a control that is only associated, not owned, so its owner keeps it. The association
 * holds an id, which is looked up anew at each rendering and each style change. The proxy writes
 * no element of its own.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import type { ManagedObject } from '../../../ui/base/ManagedObject.ts';
import { Control } from '../../../ui/core/Control.ts';
import { Element } from '../../../ui/core/Element.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import './library.ts';

const ControlProxyRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, proxy: ControlProxy): void {
    const control = proxy._getControl();
    // Without an association, or with an id that no control has, nothing is written.
    if (control) {
      rm.renderControl(control);
    }
  },
};

/**
 * Shows a control in another place than its owner's. Style classes that are added to the proxy reach
 * that control, and stay there when the proxy loses them.
 */
export class ControlProxy extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.ControlProxy', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        associations: { control: { type: 'kaw.ui.core.Control', multiple: false } },
      },
      renderer: ControlProxyRenderer,
    });
  }

  constructor(...args: Arguments<ControlProxy>) {
    super(...args);
  }

  override setAssociation(
    name: string,
    target: string | ManagedObject | null,
    suppressInvalidate?: boolean,
  ): this {
    super.setAssociation(name, target, suppressInvalidate);
    // Classes may have been added before there was a target, so a new target gets all those
    // collected so far.
    if (this.aCustomStyleClasses?.length) {
      this._getControl()?.addStyleClass(this.aCustomStyleClasses.join(' '));
    }
    return this;
  }

  override addStyleClass(names: string): this {
    super.addStyleClass(names);
    this._getControl()?.addStyleClass(names);
    return this;
  }

  /** Concerns the proxy alone. */
  override toggleStyleClass(names: string, add?: boolean): this {
    for (const name of names.split(/\s+/).filter(Boolean)) {
      if (add ?? !this.hasStyleClass(name)) {
        // The inherited method is called because the override above would pass the class on to the
        // control.
        super.addStyleClass(name);
      } else {
        this.removeStyleClass(name);
      }
    }
    return this;
  }

  _getControl(): Control | undefined {
    return Element.getElementById<Control>(this.getControl());
  }
}
export default ControlProxy;
