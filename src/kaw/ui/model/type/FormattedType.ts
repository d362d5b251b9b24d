/** The base of types whose formats follow the language of the user. */
import { declareClass } from '../../base/declareClass.ts';
import { SimpleType, type TypeOptions } from '../SimpleType.ts';

export abstract class FormattedType extends SimpleType {
  static {
    declareClass(this, 'kaw.ui.model.type.FormattedType', { metadata: { abstract: true } });
  }

  /** Makes the formats from the format options. */
  abstract _createFormats(): void;

  override setFormatOptions(formatOptions: TypeOptions): void {
    super.setFormatOptions(formatOptions);
    this._createFormats();
  }

  override _handleLocalizationChange(): void {
    this._createFormats();
  }
}
export default FormattedType;
