import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { InputBase } from './InputBase.ts';
import getText from './shared/getText.ts';
import { Text } from './Text.ts';
import TextAreaRenderer from './TextAreaRenderer.ts';

/** A field for several lines of text. The value is committed when the focus leaves. */
export class TextArea extends InputBase {
  static {
    declareClass(this, 'kaw.m.TextArea', {
      metadata: {
        library: 'kaw.m',
        properties: {
          rows: { type: 'int', defaultValue: 2 },
          cols: { type: 'int', defaultValue: 20 },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          wrapping: { type: 'kaw.ui.core.Wrapping', defaultValue: 'None' },
          /** The field grows with its text. */
          growing: { type: 'boolean', defaultValue: false },
          /** In characters; 0 stands for no limit. */
          maxLength: { type: 'int', defaultValue: 0 },
          /** The user may type beyond the limit, and a counter says how much is left or too much. */
          showExceededText: { type: 'boolean', defaultValue: false },
        },
        aggregations: { _counter: { type: 'kaw.m.Text', multiple: false, visibility: 'hidden' } },
      },
      renderer: TextAreaRenderer,
    });
  }

  constructor(...args: Arguments<TextArea>) {
    super(...args);
  }

  declare _isNewElement: boolean;

  /** With what the user has typed and not yet committed. */
  override getValue(): string {
    return this._getInner()?.value ?? super.getValue();
  }

  override setDOMValue(value: string): void {
    super.setDOMValue(value);
    this._followText();
  }

  override oninput(event: ControlEvent): void {
    super.oninput(event);
    if (!event.isMarked('invalid')) {
      const value = this.getValue();
      this._followText();
      this.fireLiveChange({ value, newValue: value });
    }
  }

  /** Enter begins a line, and is not for the controls around. */
  override onkawenter(event: ControlEvent): void {
    event.setMarked();
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    this._isNewElement = !this._getInner();
    if (!this.getShowExceededText() || !this.getMaxLength()) {
      this.destroyAggregation('_counter');
    } else if (!this.getAggregation('_counter')) {
      const counter = new Text(this.getId('counter')).addStyleClass('kawMTextAreaCounter');
      this.setAggregation('_counter', counter);
    }
    this._updateCounter();
  }

  override onAfterRendering(): void {
    // markup loses a line break at the start; what is being typed comes back by itself
    if (this._isNewElement && !this._bCheckDomValue) {
      this.setDOMValue(this.getProperty('value'));
    }
    super.onAfterRendering();
    this._followText();
  }

  _followText(): void {
    const mirror = this.getDomRef('hidden')?.firstChild as globalThis.Text | undefined;
    if (mirror) {
      // a last line that is empty takes room too. With another node, "Undo" would take back letter by letter
      mirror.data = `${this.getValue()}\u00a0`;
    }
    this._updateCounter();
  }

  _updateCounter(): void {
    const left = this.getMaxLength() - this.getValue().length;
    const key = left < 0 ? 'TEXTAREA_CHARACTERS_EXCEEDED' : 'TEXTAREA_CHARACTERS_LEFT';
    this.getAggregation('_counter')?.setText(getText(key, Math.abs(left)));
  }
}
export default TextArea;
