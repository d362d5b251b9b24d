import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { NumberFormat } from '../ui/core/format/NumberFormat.ts';
import opensKeyboard from '../ui/dom/opensKeyboard.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import Keys from '../ui/events/KeyCodeTable.ts';
import { Input } from './Input.ts';
import type { FieldFocusInfo } from './InputBase.ts';
import NumericInputRenderer from './NumericInputRenderer.ts';
import deviceKind from './shared/deviceKind.ts';

/** The field of a step input. On desktops it refuses the characters that can't lead to a number. */
export class NumericInput extends Input {
  static {
    declareClass(this, 'kaw.m.NumericInput', {
      metadata: { library: 'kaw.m' },
      renderer: NumericInputRenderer,
    });
  }

  constructor(...args: Arguments<NumericInput>) {
    super(...args);
  }

  declare _format: NumberFormat | undefined;

  override init(): void {
    super.init();
    this.setType().setWidth('100%');
  }

  onlocalizationChanged(): void {
    this._format = undefined;
  }

  override setType(): this {
    return this.setProperty('type', 'Number');
  }

  override setValue(value: string | null | undefined): this {
    super.setValue(value)._announceValue(this.getValue());
    return this;
  }

  /** A finger that has pressed a step wants no keyboard. */
  override applyFocusInfo(info?: Partial<FieldFocusInfo>): this {
    const isAtStep =
      opensKeyboard(this._getInner()) && !!this.getDomRef()?.contains(document.activeElement);
    return isAtStep ? this : super.applyFocusInfo(info);
  }

  override onkeydown(event: ControlEvent): void {
    super.onkeydown(event);
    const { key, which = 0, ctrlKey, metaKey } = event;
    if (
      !deviceKind.isDesktop() ||
      ctrlKey ||
      metaKey ||
      key?.length !== 1 ||
      !this._isChangeable()
    ) {
      return;
    }
    this._format ??= NumberFormat.getFloatInstance();

    const { selectionStart: start, selectionEnd: end } = this.getFocusInfo();
    const { decimalSeparator, groupingSeparator } = this._format.oFormatOptions;
    // the Swiss write "0.5", and many type "0,5": without its comma that would be 5
    const isComma =
      which === Keys.NUMPAD_COMMA ||
      (key === ',' && ![decimalSeparator, groupingSeparator].includes(key));
    const shown = this.getDOMValue();
    const text = shown.slice(0, start) + (isComma ? decimalSeparator : key) + shown.slice(end);
    // a sign or a separator is still waiting for its digit, or a group for the rest of its digits
    const digits = text.replace(/\s/g, '');
    const isNumber = ['', '0', `${decimalSeparator}0`].some(
      (rest) => !Number.isNaN(this._format?.parse(digits + rest)),
    );

    if (isComma || !isNumber || !isNumberKey(which)) {
      event.preventDefault();
    }
    if (isComma && isNumber) {
      this.updateDomValue(text).selectText(start + 1, start + 1);
    }
  }

  /** Screen readers prefer the text to the number, so the two go together. */
  _announceValue(value: number | string): void {
    const inner = this._getInner();
    inner?.setAttribute('aria-valuenow', String(value));
    if (inner?.hasAttribute('aria-valuetext')) {
      inner.setAttribute('aria-valuetext', inner.value);
    }
  }
}
export default NumericInput;

function isNumberKey(code: number): boolean {
  const isLetter = code >= Keys.A && code <= Keys.Z;
  const isBracket = code >= Keys.GREAT_ACCENT && code <= Keys.BACKSLASH;
  return !isLetter && !isBracket && Object.values<number>(Keys).includes(code);
}
