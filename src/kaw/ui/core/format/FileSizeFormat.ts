import type { Locale } from '../Locale.ts';
import { NumberFormat, type NumberFormatOptions } from './NumberFormat.ts';
import rounding from './number/rounding.ts';

export interface FileSizeFormatOptions extends NumberFormatOptions {
  /** Counts 1024 bytes to the kilobyte; 1000 if false. */
  binaryFilesize?: boolean;
}

const units = ['byte', 'kilobyte', 'megabyte', 'gigabyte', 'terabyte', 'petabyte'];

/** Writes numbers of bytes in the unit that suits them: "1.5 MB". */
export class FileSizeFormat {
  private readonly numberFormat: NumberFormat;
  private readonly maxFractionDigits: number;
  private readonly step: number;
  /** From this size on, the next unit is taken. */
  private readonly limit: number;

  private constructor(options: FileSizeFormatOptions, locale?: Locale) {
    const {
      binaryFilesize = true,
      maxIntegerDigits = Infinity,
      maxFractionDigits = 1,
      ...others
    } = options;

    this.numberFormat = NumberFormat.getUnitInstance({ ...others, maxFractionDigits }, locale);
    this.maxFractionDigits = maxFractionDigits;
    this.step = binaryFilesize ? 1024 : 1000;
    this.limit = Math.min(this.step, 10 ** maxIntegerDigits);
  }

  static getInstance(options: FileSizeFormatOptions = {}, locale?: Locale): FileSizeFormat {
    return new FileSizeFormat(options, locale);
  }

  format(value: number | string): string {
    let size = Number(value);
    let unit = 0;

    // a size that is rounded up to the limit belongs to the next unit
    while (
      unit < units.length - 1 &&
      rounding.roundValue(Math.abs(size), this.maxFractionDigits) >= this.limit
    ) {
      size /= this.step;
      unit++;
    }

    return this.numberFormat.format(size, `digital-${units[unit]}`);
  }
}
export default FileSizeFormat;
