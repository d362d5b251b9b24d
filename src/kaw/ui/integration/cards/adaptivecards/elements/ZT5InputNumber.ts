import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';
import overwrites from '../overwrites/inputsGeneralOverwrites.ts';

/** "Input.Number". */
export class ZT5InputNumber extends AdaptiveCards.NumberInput {
  static {
    overwrites.install(this, 'accessible-name-ref');
  }

  private field?: HTMLElementTagNameMap['zt5-step-input'];

  override get value(): number | undefined {
    return this.field?.value ? Number(this.field.value) : undefined;
  }

  protected override internalRender(): HTMLElement {
    const field = (this.field = document.createElement('zt5-step-input'));

    field.id = this.id ?? '';
    field.placeholder = this.placeholder ?? '';
    field.value = this.defaultValue ?? '';
    field.min = this.min;
    field.max = this.max;
    field.style.width = '13.125rem';
    return overwrites.connect(this, field);
  }
}

export default ZT5InputNumber;
