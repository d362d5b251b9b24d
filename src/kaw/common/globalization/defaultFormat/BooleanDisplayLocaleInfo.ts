import { TextRecord } from './TextRecord.ts';

/** The texts that are shown for true and false. */
export class BooleanDisplayLocaleInfo extends TextRecord {
  trueString(value?: string | null): string | null {
    return this.access('true', value);
  }

  falseString(value?: string | null): string | null {
    return this.access('false', value);
  }
}

export default BooleanDisplayLocaleInfo;
