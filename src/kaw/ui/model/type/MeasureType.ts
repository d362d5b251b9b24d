/**
 * The base of the types for a number with its measure, each from a part of its own. Constraints:
 * minimum and maximum of the number.
 */
import { declareClass } from '../../base/declareClass.ts';
import type { NumberFormat } from '../../core/format/NumberFormat.ts';
import { CompositeType } from '../CompositeType.ts';
import { FormatException } from '../FormatException.ts';
import type { ModelData } from '../Model.ts';
import { ParseValueException } from '../ParseValueException.ts';
import type { ControlValue, TypeOptions } from '../SimpleType.ts';

type Measured = [number: ModelData, measure: string | null | undefined];

export abstract class MeasureType extends CompositeType {
  static {
    declareClass(this, 'kaw.ui.model.type.MeasureType', { metadata: { abstract: true } });
    // the format needs the numbers as they are, not as the types of the parts would show them
    this.prototype.bUseRawValues = true;
    this.prototype.bParseWithValues = true;
  }

  declare oOutputFormat: NumberFormat;

  abstract _createFormat(options: TypeOptions): NumberFormat;

  override setFormatOptions(formatOptions: TypeOptions): void {
    super.setFormatOptions(formatOptions);
    this.oOutputFormat = this._createFormat({ ...formatOptions });
  }

  override _handleLocalizationChange(): void {
    this.setFormatOptions(this.oFormatOptions);
  }

  override formatValue([number, measure]: Measured, internalType: string): string | null {
    if (number === null || number === undefined) {
      return null;
    }
    if (!['string', 'any'].includes(this.getPrimitiveType(internalType))) {
      throw new FormatException(`A number with its measure cannot be shown as ${internalType}`);
    }
    if (Number.isNaN(Number(number))) {
      throw new FormatException(`"${number}" is no number`);
    }
    return this.oOutputFormat.format(number, measure ?? undefined);
  }

  /**
   * Without a measure in the text, that of the model stays. An empty text clears the number. Where the measure is
   * fixed, as in a field for hours, "30 min" is refused.
   */
  override parseValue(
    value: ControlValue,
    internalType: string,
    current?: Measured,
    areWritten?: boolean[],
  ): Measured {
    if (value === null || value === '') {
      return [null, undefined];
    }
    const isText = this.getPrimitiveType(internalType) === 'string';
    const parsed: Measured | null = isText
      ? this.oOutputFormat.parse(value, current?.[1] || undefined)
      : null;
    const fixed = areWritten?.[1] === false && current?.[1];
    if (!parsed || (fixed && parsed[1] && parsed[1] !== this._readMeasure(fixed))) {
      throw new ParseValueException(this._getMessage('EnterNumber'));
    }
    const [number, measure] = parsed;
    const code = measure ?? current?.[1];
    if (!code) {
      // one that is yet to be picked may have more decimals than the text shows
      return [number, measure];
    }
    this._checkText(value, Number(number), code);
    return [this.oOutputFormat.roundAsShown(number, code), measure];
  }

  /** Refuses a text that reads as this number, but may mean another one. */
  _checkText(_text: string, _number: number, _measure: string): void {}

  /** What the field's own text says of its measure: that is "EUR" where a page has fixed "€". */
  _readMeasure(measure: string): string {
    return this.oOutputFormat.parse(this.oOutputFormat.format(0, measure))?.[1] ?? measure;
  }

  override validateValue([number]: Measured): void {
    const { minimum, maximum } = this.oConstraints;
    const messages: Record<string, string> = {};

    if (number !== null && Number(number) < minimum) {
      messages.minimum = this._getMessage('EnterNumberMin', String(minimum));
    }
    if (number !== null && Number(number) > maximum) {
      messages.maximum = this._getMessage('EnterNumberMax', String(maximum));
    }
    this._raiseViolations(messages);
  }
}
export default MeasureType;
