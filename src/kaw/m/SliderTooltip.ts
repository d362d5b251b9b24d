/*
 * Shows the number of a slider in an input and reports what the user types, without setting its
 * own value. Enter and the loss of focus both read the field, fire "change" for a number that
 * differs from the present value, and then write the present value back. The input can be of type
 * number or text, and _readTyped reads it accordingly.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { NumberFormat } from '../ui/core/format/NumberFormat.ts';
import { TypedNumber } from './input/TypedNumber.ts';
import { SliderTooltipBase } from './SliderTooltipBase.ts';
import SliderTooltipRenderer from './SliderTooltipRenderer.ts';

/** The tooltip that a slider has by default: a field with the number. */
export class SliderTooltip extends SliderTooltipBase {
  static {
    declareClass(this, 'kaw.m.SliderTooltip', {
      metadata: {
        library: 'kaw.m',
        properties: {
          editable: { type: 'boolean', defaultValue: false },
          step: { type: 'float', defaultValue: 1 },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
        },
        events: {
          /** The user has typed a number; the slider decides what comes of it. */
          change: { parameters: { value: { type: 'float' } } },
        },
      },
      renderer: SliderTooltipRenderer,
    });
  }

  constructor(...args: Arguments<SliderTooltip>) {
    super(...args);
  }

  declare _typedNumber: TypedNumber;

  override init(): void {
    this._typedNumber = new TypedNumber();
  }

  override onAfterRendering(): void {
    // A rendering can bring a new input element, so the watching is set up again each time.
    this._typedNumber.watch(this.getFocusDomRef()!);
  }

  override sliderValueChanged(value: number): void {
    const input = this.getFocusDomRef();
    if (input) {
      // The type goes back to number before the value is written, since String gives a decimal
      // point and a text field would be read by the rules of the user's language.
      input.type = 'number';
      input.value = String(value);
    }
  }

  override getFocusDomRef(): HTMLInputElement | null {
    return this.getDomRef('input') as HTMLInputElement | null;
  }

  override oninput(): void {
    const input = this.getFocusDomRef();
    if (input?.type === 'number') {
      this._typedNumber.showAll(input);
    }
  }

  override onkawenter(): void {
    const value = this._readTyped();
    // An empty or unreadable number field gives NaN, which is not finite and so fires nothing.
    if (this.getEditable() && Number.isFinite(value) && value !== this.getValue()) {
      this.fireChange({ value });
    }
    // Runs after the handlers of "change", so the field ends with what getValue returns by then
    // and not with what was typed.
    this.onkawescape();
  }

  override onfocusout(): void {
    // After an Enter the field holds the present value again, so leaving it then fires no second
    // event.
    this.onkawenter();
  }

  override onkawescape(): void {
    this.sliderValueChanged(this.getValue());
  }

  /** What an element for numbers can't hold is a text in the user's language. */
  _readTyped(): number {
    const input = this.getFocusDomRef();
    // A text such as "1.234,5" in German has to be parsed by the language's format; parseFloat
    // would stop at the comma and give 1.234.
    return input?.type === 'text'
      ? Number(NumberFormat.getFloatInstance().parse(input.value))
      : Number.parseFloat(input?.value ?? '');
  }
}
export default SliderTooltip;
