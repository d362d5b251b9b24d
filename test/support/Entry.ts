/*
 * Declares an input control for tests that renders its value and value state, and takes typed text
 * back into its `value` property when the field changes.
 */
import { declareClass } from '../../src/kaw/ui/base/declareClass.ts';
import { Control } from '../../src/kaw/ui/core/Control.ts';
import MessageMixin from '../../src/kaw/ui/core/message/MessageMixin.ts';
import type { RendererInterface } from '../../src/kaw/ui/core/rendering/RendererInterface.ts';

/** A field for a text, which takes what users enter and shows what is wrong with it. */
export class Entry extends Control {
  static {
    declareClass(this, 'test.Entry', {
      metadata: {
        library: 'test',
        properties: {
          value: { type: 'string', defaultValue: '' },
          valueState: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
          valueStateText: { type: 'string', defaultValue: '' },
        },
        associations: { ariaLabelledBy: { multiple: true, singularName: 'ariaLabelledBy' } },
      },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, entry: any) {
          rm.voidStart('input', entry).attr('value', entry.getValue());
          // Only the state `Error` marks the field as invalid; for other states null is passed
          // instead of false.
          rm.accessibilityState(entry, { invalid: entry.getValueState() === 'Error' || null });
          rm.attr('title', entry.getValueStateText()).voidEnd();
        },
      },
    });
    // Called with the prototype as `this`, so that the mixin applies to all instances.
    MessageMixin.call(this.prototype);
  }

  override onchange(): void {
    // Reads the rendered element, so the control must be in the DOM.
    (this as any).setValue((this.getDomRef() as HTMLInputElement).value);
  }
}
