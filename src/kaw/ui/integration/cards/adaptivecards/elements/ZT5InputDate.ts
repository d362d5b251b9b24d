/*
 * Draws a date input as a date picker and takes its value and part of its validity from there.
 * `internalRender` has to run first: until then the value is undefined.
 */
import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';
import cardText from '../../../util/cardText.ts';
import overwrites from '../overwrites/inputsGeneralOverwrites.ts';

/** "Input.Date". */
export class ZT5InputDate extends AdaptiveCards.DateInput {
  static {
    overwrites.install(this, 'accessible-name-ref');
  }

  private field?: HTMLElementTagNameMap['zt5-date-picker'];

  override get value(): string | undefined {
    return this.field?.value;
  }

  override isValid(): boolean {
    // who types "27" means no year of the first century, as the browser has it; data may begin with one
    const isShortYear = this.isDirty() && !!this.value?.startsWith('0');
    // The year is questioned only once the input is dirty, so an unchanged default such as
    // "0027-05-01" is not refused for it.
    return !isShortYear && !this.field?.isIncomplete && super.isValid();
  }

  protected override internalRender(): HTMLElement {
    const field = (this.field = document.createElement('zt5-date-picker'));
    // Has to precede `connect`, which builds the message element from this text.
    this.errorMessage ??= cardText('CARD_FORM_INVALID');

    field.placeholder = this.placeholder;
    field.formatPattern = 'yyyy-MM-dd';
    field.value = this.defaultValue ?? '';
    field.minDate = this.min ?? '';
    field.maxDate = this.max ?? '';
    return overwrites.connect(this, field);
  }
}

export default ZT5InputDate;
