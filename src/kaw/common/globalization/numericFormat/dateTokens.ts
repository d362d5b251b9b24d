import type { DateDisplayLocaleInfoImpl } from '../defaultFormat/DateDisplayLocaleInfoImpl.ts';
import numbers from '../GlobalizationNumericConstant.ts';
import type { FDate } from './FDate.ts';
import { FLocalization } from './FLocalization.ts';
import Helper from './Helper.ts';
import separatorTokens from './separatorTokens.ts';

/** The tokens by which date sections show the fields of a date. */

export interface DateToken {
  /** Reads the rest of the section's code, and answers how many characters it takes; 0 for none. */
  parse(section: FDate, text: string): number;
  display(section: FDate): string;
}

export type FieldTokenClass = new (displayInfo: DateDisplayLocaleInfoImpl) => DateToken;

const { runLength } = Helper;

/** A token that shows texts of the locale. */
abstract class NamingToken {
  readonly _displayLocInfo: DateDisplayLocaleInfoImpl;

  constructor(displayInfo: DateDisplayLocaleInfoImpl) {
    this._displayLocInfo = displayInfo;
  }
}

class FDateY implements DateToken {
  placeholders = 4;

  parse(_section: FDate, text: string): number {
    const length = runLength(text, 'yY');
    this.placeholders = length > 2 ? 4 : 2;
    return length;
  }

  /** The days of January that belong to the last week of the year before show that year. */
  display(section: FDate): string {
    const isLastWeek = section.getMonth() === 0 && (section.getWeek() ?? 0) >= 53;
    return pad(section.getYear() - (isLastWeek ? 1 : 0), 4).slice(4 - this.placeholders);
  }
}

/** The month; one or two letters are the minutes after an hour or before seconds. */
class FDateM extends NamingToken implements DateToken {
  bminute = false;
  /** Elapsed minutes, which stand in for the date's. */
  value?: number;
  private _letters = 0;

  parse(section: FDate, text: string): number {
    this.bminute = fieldsOf(section).at(-1) instanceof FDateH;
    return (this._letters = runLength(text, 'mM'));
  }

  display(section: FDate): string {
    const letters = this._letters;
    if (this.value !== undefined || (this.bminute && letters <= 2)) {
      return pad(this.value ?? section.getMin(), Math.min(letters, 2));
    }

    const month = section.getMonth() + 1;
    if (letters <= 2) {
      return pad(month, letters);
    }
    const list = letters === 3 ? 'IMSABBREVMONTHNAME' : 'IMSMONTHNAME';
    const ownName = section.getOwnMonthName(letters === 3 ? 'abbreviated' : 'wide');
    return ownName ?? this._displayLocInfo[`${list}${month}`]() ?? '';
  }
}

/** The day of the month, or from three letters on the name of the weekday. */
class FDateD extends NamingToken implements DateToken {
  private _letters = 0;

  parse(_section: FDate, text: string): number {
    return (this._letters = runLength(text, 'dD'));
  }

  display(section: FDate): string {
    if (this._letters <= 2) {
      return pad(section.getDate(), this._letters);
    }
    const day = section.getDay() || 7;

    return this._letters === 3
      ? this.abbreviation(this._displayLocInfo[`IMSABBREVDAYNAME${day}`]() ?? '')
      : (this._displayLocInfo[`IMSDAYNAME${day}`]() ?? '');
  }

  protected abbreviation(name: string): string {
    return name.split('.')[0];
  }
}

/** An abbreviation keeps its full stop. */
class FDefaultDateD extends FDateD {
  protected override abbreviation(name: string): string {
    return name;
  }
}

/** The last hour token of a section that has an AM/PM token goes by the 12-hour clock. */
class FDateH implements DateToken {
  /** Its place among the section's hour tokens, from 1. */
  number = 0;
  placeholders = 1;
  /** Elapsed hours, which stand in for the date's. */
  value?: number;

  parse(section: FDate, text: string): number {
    const length = runLength(text, 'hH');

    section.HBool = true;
    this.number = ++section.HNum;
    this.placeholders = Math.min(length, 2);
    return length;
  }

  display(section: FDate): string {
    const hours = this.value ?? section.getHrs();
    const isHalfDay = this.number === section.HNum && this.hasTwelveHours(section);
    return pad(isHalfDay ? (hours > 11 ? hours - 12 : hours) || 12 : hours, this.placeholders);
  }

  protected hasTwelveHours(section: FDate): boolean {
    return !section.miltime;
  }
}

/** On the 12-hour clock where its letters are small ones. */
class FDefaultDateH extends FDateH {
  _is12HourStyle = false;

  override parse(section: FDate, text: string): number {
    const length = super.parse(section, text);
    this._is12HourStyle = runLength(text, 'h') === length;
    return length;
  }

  protected override hasTwelveHours(): boolean {
    return this._is12HourStyle;
  }
}

/** The seconds, with the decimals that follow them in the code. */
class FDateS implements DateToken {
  readonly IMDecimalSeparator = FLocalization.getInstance().IMDecimalSeparator;
  splaceholders = 1;
  msplaceholders = 0;
  /** Elapsed seconds, which stand in for the date's. */
  value?: number;

  parse(section: FDate, text: string): number {
    const minutes = fieldsOf(section).findLast((token) => token instanceof FDateM);
    if (minutes) {
      minutes.bminute = true;
    }

    const letters = runLength(text, 'sS');
    const hasMark = text[letters] === numbers.getParseDecimalSeparator();
    this.splaceholders = Math.min(letters, 2);
    this.msplaceholders = hasMark ? runLength(text.slice(letters + 1), '0') : 0;
    section.ms = Math.max(section.ms, this.msplaceholders);
    return this.msplaceholders > 0 ? letters + 1 + this.msplaceholders : letters;
  }

  /** The section's longest fraction is rounded, but never into the next second; others are cut. */
  display(section: FDate): string {
    const seconds = pad(this.value ?? section.getSec(), this.splaceholders);
    const decimals = this.msplaceholders;
    if (decimals === 0) {
      return seconds;
    }

    const exact = (section.getMS() * 10 ** decimals) / 1000;
    const fraction = decimals === section.ms ? Math.round(exact) : Math.floor(exact);
    return (
      seconds + this.IMDecimalSeparator + pad(Math.min(fraction, 10 ** decimals - 1), decimals)
    );
  }
}

/** "am/pm" or "a/p" */
class FDateA extends NamingToken implements DateToken {
  _full = true;

  parse(section: FDate, text: string): number {
    const length = /^(?:am\/pm|a\/p)/i.exec(text)?.[0].length ?? 0;

    this._full = length > 3;
    section.miltime &&= length === 0;
    return length;
  }

  display(section: FDate): string {
    const [am, pm] = this._full ? ['AM', 'PM'] : ['A', 'P'];
    const info = this._displayLocInfo;
    return section.getHrs() < 12 ? info.IMAMTOKEN() || am : info.IMPMTOKEN() || pm;
  }
}

/** The era; a token only in a locale that has one. */
class FDefaultDateG extends NamingToken implements DateToken {
  parse(_section: FDate, text: string): number {
    return this._displayLocInfo.IMEraToken() ? runLength(text, 'G') : 0;
  }

  display(): string {
    return this._displayLocInfo.IMEraToken() ?? '';
  }
}

const ELAPSED = new Map([
  ['h', { Token: FDateH, milliseconds: 3_600_000 }],
  ['m', { Token: FDateM, milliseconds: 60_000 }],
  ['s', { Token: FDateS, milliseconds: 1000 }],
]);

/** Hours, minutes or seconds in brackets: all that have passed since the serial day 0. */
class FDateB extends NamingToken implements DateToken {
  /** The token inside the brackets. */
  mask?: FDateH | FDateM | FDateS;
  private _unit = 1;

  parse(section: FDate, text: string): number {
    const kind = ELAPSED.get(text.charAt(1).toLowerCase());
    if (!kind) {
      return 0;
    }
    this.mask = new kind.Token(this._displayLocInfo);
    this._unit = kind.milliseconds;
    return this.mask.parse(section, text.slice(1)) + 2;
  }

  /** Hours and minutes are rounded along with the seconds shown beside them; seconds are cut. */
  display(section: FDate): string {
    const inner = this.mask!;

    inner.value = Math.floor(section.getElapsed(!(inner instanceof FDateS)) / this._unit);
    return inner.display(section);
  }
}

/** The tokens of the section so far, without separators and brackets. */
function fieldsOf({ mask }: FDate): DateToken[] {
  return mask
    .filter((entry) => typeof entry !== 'string')
    .filter((token) => !(token instanceof separatorTokens.Separator))
    .map((token) => (token instanceof FDateB ? token.mask! : token));
}

function pad(number: number, digits: number): string {
  return String(number).padStart(digits, '0');
}

export default {
  FDateY,
  FDateM,
  FDateD,
  FDateH,
  FDateS,
  FDateA,
  FDateB,
  FDefaultDateD,
  FDefaultDateH,
  FDefaultDateG,
};
