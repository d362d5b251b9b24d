/*
 * Holds a number and its unit as finished strings and passes them on unchanged, to the renderer
 * and to screen readers. The state adds a colour, and _getStateText puts it into words for both of
 * them.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import ValueStateSupport from '../ui/core/ValueStateSupport.ts';
import ObjectNumberRenderer from './ObjectNumberRenderer.ts';
import './library.ts';

/** A number that is formatted already, with its unit, in the colour of its state. */
export class ObjectNumber extends Control {
  static {
    declareClass(this, 'kaw.m.ObjectNumber', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.ui.core.IFormContent'],
        properties: {
          number: { type: 'string', group: 'Data', defaultValue: '' },
          unit: { type: 'string', group: 'Data', defaultValue: '' },
          emphasized: { type: 'boolean', defaultValue: true },
          state: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
          textAlign: { type: 'kaw.ui.core.TextAlign', defaultValue: 'Begin' },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
        },
      },
      renderer: ObjectNumberRenderer,
    });
  }

  constructor(...args: Arguments<ObjectNumber>) {
    super(...args);
  }

  /**
   * Empty parts are dropped before joining, so no double blanks arise: the number "12", the unit
   * "kg" and a state without a text give "12 kg".
   */
  override getAccessibilityInfo(): AccessibilityInfo {
    return {
      description: [this.getNumber(), this.getUnit(), this._getStateText()]
        .filter(Boolean)
        .join(' '),
    };
  }

  /**
   * A state without a text gives an empty string, so callers need no check for null.
   */
  _getStateText(): string {
    return ValueStateSupport.getAdditionalText(this.getState()) ?? '';
  }
}

export default ObjectNumber;
