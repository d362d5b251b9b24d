/** How a step input writes and reads its number. */
import { NumberFormat } from '../../ui/core/format/NumberFormat.ts';

export class NumberText {
  readonly precision: number;
  private readonly formatter: NumberFormat;

  constructor(precision: number) {
    this.precision = precision;
    this.formatter = NumberFormat.getFloatInstance({
      // a digit more or less would put the groups out of place, and the text would be no number
      groupingEnabled: false,
      minFractionDigits: precision,
      maxFractionDigits: precision,
    });
  }

  get separator(): string {
    return this.formatter.oFormatOptions.decimalSeparator ?? '.';
  }

  format(value: number): string {
    return String(this.formatter.format(value));
  }

  /** Without decimals an exponent is cut off, and the number is rounded. */
  parse(given: string): number {
    const text = this.precision ? given : given.split(/e/i)[0];
    const value = Number(this.formatter.parse(text));
    return this.precision ? value : Math.round(value);
  }

  /**
   * The text without the decimals that are too many. What is no number must not become one by the cut.
   * The separator stays, or the next digits would belong to the whole number: "2.50" would become 20.
   */
  restrict(text: string): string {
    const { separator } = this;
    const [whole, fraction = ''] = text.split(separator);
    if (!whole || fraction.length <= this.precision || Number.isNaN(this.parse(text))) {
      return text;
    }
    return whole + separator + fraction.slice(0, this.precision);
  }
}

export default NumberText;
