import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { FormattedText } from './FormattedText.ts';
import ValueStateHeaderRenderer from './ValueStateHeaderRenderer.ts';
import './library.ts';

/** Repeats the value state of a field at the top of its picker, which covers the field's message. */
export class ValueStateHeader extends Control {
  static {
    declareClass(this, 'kaw.m.ValueStateHeader', {
      metadata: {
        library: 'kaw.m',
        properties: {
          text: { type: 'string', defaultValue: '' },
          /** In the state None the header shows nothing. */
          valueState: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
        },
        aggregations: {
          /** Takes the place of the text. */
          formattedText: { type: 'kaw.m.FormattedText', multiple: false },
        },
      },
      renderer: ValueStateHeaderRenderer,
    });
  }

  constructor(...args: Arguments<ValueStateHeader>) {
    super(...args);
  }

  /** The formatted text of which the header holds a copy. */
  declare _original: FormattedText | undefined;

  /** A formatted text stays with its field: the header shows a copy. */
  showText(text: string | FormattedText): this {
    if (typeof text === 'string') {
      this._original = undefined;
      return this.destroyFormattedText().setText(text);
    }
    if (text !== this._original || text.getHtmlText() !== this.getFormattedText()?.getHtmlText()) {
      this._original = text;
      this.destroyFormattedText().setFormattedText(text.clone());
    }
    return this;
  }
}
export default ValueStateHeader;
