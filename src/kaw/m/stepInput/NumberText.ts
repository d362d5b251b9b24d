/** How a step input writes and reads its number: by the locale on desktops, elsewhere as a number field does. */
import { NumberFormat } from '../../ui/core/format/NumberFormat.ts';
import decimals from '../shared/decimals.ts';
import deviceKind from '../shared/deviceKind.ts';

export class NumberText {
  readonly precision: number;
  private readonly formatter: NumberFormat | undefined;

  constructor(precision: number) {
    this.precision = precision;
    if (deviceKind.isDesktop()) {
      this.formatter = NumberFormat.getFloatInstance({
        // a digit more or less would put the groups out of place, and the text would be no number
        groupingEnabled: false,
        minFractionDigits: precision,
        maxFractionDigits: precision,
      });
    }
  }

  get separator(): string {
    return this.formatter?.oFormatOptions.decimalSeparator ?? '.';
  }

  format(value: number): string {
    if (this.formatter) {
      return String(this.formatter.format(value));
    }
    const count = decimals.countOf(value);
    // padding, as more digits than the number has would show its binary residue
    const padding = count && count < this.precision ? '0'.repeat(this.precision - count) : '';
    return value.toFixed(padding ? count : this.precision) + padding;
  }

  /** Without decimals an exponent is cut off, and the number is rounded. */
  parse(given: string): number {
    const text = this.precision ? given : given.split(/e/i)[0];
    const value = Number(this.formatter ? this.formatter.parse(text) : text);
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
    // a number field can't end with its separator: there, the number is rounded later
    return this.precision || this.formatter
      ? whole + separator + fraction.slice(0, this.precision)
      : text;
  }
}

export default NumberText;
