import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';
import overwrites from '../overwrites/inputsGeneralOverwrites.ts';

/** By the number of the input's style. */
const TYPES = ['Text', 'Tel', 'URL', 'Email'];

/** "Input.Text", of one line or of several. */
export class ZT5InputText extends AdaptiveCards.TextInput {
  static {
    overwrites.install(this, 'accessible-name-ref');
  }

  protected override internalRender(): HTMLElement {
    const isSecret = this.style === AdaptiveCards.InputTextStyle.Password;
    const field = document.createElement(
      this.isMultiline && !isSecret ? 'zt5-textarea' : 'zt5-input',
    );

    if ('type' in field) {
      field.type = isSecret ? 'Password' : (TYPES[this.style] ?? 'Text');
    }
    field.id = this.id ?? '';
    field.placeholder = this.placeholder ?? '';
    field.value = this.defaultValue ?? '';
    field.maxlength = this.maxLength || undefined;
    return overwrites.connect(this, field);
  }
}

export default ZT5InputText;
