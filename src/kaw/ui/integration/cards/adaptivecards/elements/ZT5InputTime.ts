/*
 * Draws a time input as a time picker, which `value` and `isValid` then ask for its state. Before
 * rendering there is no value, and only the inherited check decides.
 */
import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';
import cardText from '../../../util/cardText.ts';
import overwrites from '../overwrites/inputsGeneralOverwrites.ts';

/** "Input.Time". */
export class ZT5InputTime extends AdaptiveCards.TimeInput {
  static {
    overwrites.install(this, 'aria-labelledby');
  }

  private field?: HTMLElementTagNameMap['zt5-time-picker'];

  override get value(): string | undefined {
    return this.field?.value;
  }

  override isValid(): boolean {
    return !this.field?.isIncomplete && super.isValid();
  }

  protected override internalRender(): HTMLElement {
    const field = (this.field = document.createElement('zt5-time-picker'));
    // A message from the card wins over this general one. `connect` reads it below, so it must be
    // set by then.
    this.errorMessage ??= cardText('CARD_FORM_INVALID');

    field.formatPattern = 'HH:mm';
    field.value = this.defaultValue ?? '';
    return overwrites.connect(this, field);
  }
}

export default ZT5InputTime;
