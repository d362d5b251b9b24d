import Log from '../base/Log.ts';
import isPlainObject from '../base/util/isPlainObject.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Element } from '../ui/core/Element.ts';
import './library.ts';

/** One line of an entry of selection details: a marker, a label, and a value with its unit. */
export class SelectionDetailsItemLine extends Element {
  static {
    declareClass(this, 'kaw.m.SelectionDetailsItemLine', {
      metadata: {
        library: 'kaw.m',
        properties: {
          label: { type: 'string', group: 'Data', defaultValue: '' },
          /** A text, a number, or a record with the texts `day` and `time`. */
          value: { type: 'any', group: 'Data', defaultValue: '' },
          /** Shown instead of the value. */
          displayValue: { type: 'string', group: 'Data', defaultValue: '' },
          unit: { type: 'string', group: 'Data', defaultValue: '' },
          /** Markup, which is shown only if it is plain SVG. */
          lineMarker: { type: 'string', group: 'Data', defaultValue: '' },
        },
      },
    });
  }

  constructor(...args: Arguments<SelectionDetailsItemLine>) {
    super(...args);
  }

  _getValueToRender(): string {
    const value: unknown = this.getValue();
    if (typeof value === 'string' || typeof value === 'number' || value instanceof String) {
      return String(value);
    }
    if (isPlainObject(value)) {
      return [value.time, value.day].filter(Boolean).join(' ');
    }
    Log.warning(
      `Value '${value}' is not supported. Expected type is a string, number or a plain object, ` +
        'including date and time properties of type string.',
      null,
      'kaw.m.SelectionDetailsItemLine',
    );
    return '';
  }
}

export default SelectionDetailsItemLine;
