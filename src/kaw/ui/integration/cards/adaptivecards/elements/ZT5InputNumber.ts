import decimals from '../../../../../m/shared/decimals.ts';
import type { NumberFormat } from '../../../../core/format/NumberFormat.ts';
import Device from '../../../../Device.ts';
import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';
import cardText from '../../../util/cardText.ts';
import overwrites from '../overwrites/inputsGeneralOverwrites.ts';

const STEPS = new Map([
  ['ArrowUp', 1],
  ['ArrowDown', -1],
]);

/** "Input.Number". Its user writes numbers as the page does. */
export class ZT5InputNumber extends AdaptiveCards.NumberInput {
  static {
    overwrites.install(this, 'accessible-name-ref');
  }

  private field?: HTMLElementTagNameMap['zt5-step-input'];
  private format?: NumberFormat;

  /** As it is typed. */
  get text(): string {
    return this.field?.value.trim() ?? '';
  }

  /** NaN for a text that is no number. */
  override get value(): number | undefined {
    return this.text ? Number(this.format!.parse(this.text)) : undefined;
  }

  override isValid(): boolean {
    return !Number.isNaN(this.value) && super.isValid();
  }

  protected override internalRender(): HTMLElement {
    const field = (this.field = document.createElement('zt5-step-input'));
    const formats = kaw.ui.requireSync('kaw/ui/core/format/NumberFormat');
    this.format = formats.getFloatInstance({ groupingEnabled: false });
    this.errorMessage ??= cardText('CARD_FORM_INVALID');

    field.placeholder = this.placeholder ?? '';
    this.show(this.defaultValue);
    field.min = this.min;
    field.max = this.max;
    // the pad of iPhones has no minus sign, and its separator may be another than the page's
    field.hasNumberPad = !Device.os.ios;
    field.style.width = '13.125rem';
    field.addEventListener('keydown', (event) => this.step(event));
    return overwrites.connect(this, field);
  }

  /** A text is what the user has typed before the card was drawn anew. */
  private show(value: number | string = ''): void {
    this.field!.value = typeof value === 'number' ? String(this.format!.format(value)) : value;
  }

  private step(event: KeyboardEvent): void {
    const { value = 0, min = -Infinity, max = Infinity } = this;
    const step = STEPS.get(event.key);
    if (step && !Number.isNaN(value)) {
      event.preventDefault();
      const next = decimals.round(value + step, decimals.countOf(value));
      this.show(Math.min(Math.max(next, min), max));
      this.valueChanged();
    }
  }
}

export default ZT5InputNumber;
