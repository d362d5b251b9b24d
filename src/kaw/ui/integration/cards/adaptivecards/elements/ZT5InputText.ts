import { BoundedPattern } from '../../../../../base/strings/BoundedPattern.ts';
import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';
import cardLog from '../../../util/cardLog.ts';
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
    field.placeholder = this.placeholder ?? '';
    field.value = this.defaultValue ?? '';
    field.maxlength = this.maxLength || undefined;
    return overwrites.connect(this, field);
  }

  /** Data may have named the pattern. What can't be checked doesn't pass, as in other forms. */
  override isValid(): boolean {
    try {
      return !this.value || !this.regex || new BoundedPattern(this.regex).test(this.value);
    } catch (error) {
      cardLog.error('The pattern of an input has failed', error);
      return false;
    }
  }
}

export default ZT5InputText;
