import { DateParseLocaleInfoImpl } from './DateParseLocaleInfoImpl.ts';

/** The lists of names, and how many each has. Days count from Monday, months from January. */
const NAME_LISTS = { IMSMONTHNAME: 12, IMSABBREVMONTHNAME: 12, IMSDAYNAME: 7, IMSABBREVDAYNAME: 7 };

export type NameList = keyof typeof NAME_LISTS;

/**
 * The texts that dates show: separators, designators, era and names. Each name has an accessor that
 * is called after its list and its number, from `IMSDAYNAME1` to `IMSABBREVMONTHNAME12`.
 */
export class DateDisplayLocaleInfoImpl extends DateParseLocaleInfoImpl {
  [accessor: `${NameList}${number}`]: (value?: string | null) => string | null;

  static {
    for (const [list, count] of Object.entries(NAME_LISTS)) {
      for (let number = 1; number <= count; number++) {
        Object.assign(this.prototype, {
          [list + number](this: DateDisplayLocaleInfoImpl, value?: string | null) {
            return this.access(list + number, value);
          },
        });
      }
    }
  }

  IMAMTOKEN(value?: string | null): string | null {
    return this.access('IMAMTOKEN', value);
  }

  IMPMTOKEN(value?: string | null): string | null {
    return this.access('IMPMTOKEN', value);
  }

  IMEraToken(value?: string | null): string | null {
    return this.access('IMEraToken', value);
  }

  /** Sets the names of a list from its first on; without names it stays as it is. */
  setNames(list: NameList, names: readonly string[] | null | undefined): void {
    names?.forEach((name, index) => {
      this.access(list + (index + 1), name);
    });
  }
}

export default DateDisplayLocaleInfoImpl;
