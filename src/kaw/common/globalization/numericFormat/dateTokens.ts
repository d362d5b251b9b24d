import type { FDate } from './FDate.ts';
import { FLocalization } from './FLocalization.ts';
import type { Moment } from './Moment.ts';

/** The tokens of date sections. Each reader takes the rest of the code, which begins with its letter. */

export interface DateToken {
  /** How many characters of the code it takes. */
  readonly length: number;
  /** What the token shows, where its neighbours need to know. A month may yet become minutes. */
  field?: 'hour' | 'month' | 'minute' | 'separator';
  /** `amount` is an elapsed time, which stands in for the moment's own field. */
  display(moment: Moment, amount?: number): string;
}

/** Answers nothing where the text does not begin with its token. */
export type TokenReader = (section: FDate, text: string) => DateToken | undefined;

const dateTokens = {
  year(_section: FDate, text: string): DateToken {
    const length = runLength(text, 'yY');
    return {
      length,
      display(moment) {
        // the days of January that belong to the last week of the year before show that year
        const isLastWeek = moment.date.getMonth() === 0 && (moment.getWeek() ?? 0) >= 53;
        return pad(moment.date.getFullYear() - (isLastWeek ? 1 : 0), 4).slice(length > 2 ? 0 : 2);
      },
    };
  },

  /** One or two letters are minutes after an hour or before seconds. */
  monthOrMinute(section: FDate, text: string): DateToken {
    const length = runLength(text, 'mM');
    const followsHour = section.lastToken(({ field }) => field !== 'separator')?.field === 'hour';
    const token: DateToken = {
      length,
      field: followsHour ? 'minute' : 'month',
      display({ date }, minutes) {
        if (minutes !== undefined || (token.field === 'minute' && length <= 2)) {
          return pad(minutes ?? date.getMinutes(), Math.min(length, 2));
        }
        const month = date.getMonth() + 1;
        const list = length === 3 ? 'IMSABBREVMONTHNAME' : 'IMSMONTHNAME';
        return length <= 2
          ? pad(month, length)
          : (section._displayLocaleInfo[`${list}${month}`]() ?? '');
      },
    };
    return token;
  },

  /** The day of the month, or from three letters on the name of the weekday. */
  day(section: FDate, text: string): DateToken {
    const length = runLength(text, 'dD');
    const list = length === 3 ? 'IMSABBREVDAYNAME' : 'IMSDAYNAME';
    return {
      length,
      display: ({ date }) =>
        length <= 2
          ? pad(date.getDate(), length)
          : (section._displayLocaleInfo[`${list}${date.getDay() || 7}`]() ?? ''),
    };
  },

  /** As `day`, but an abbreviation ends before its full stop. */
  dayWithoutStop(section: FDate, text: string): DateToken {
    const { length, display } = dateTokens.day(section, text);
    return { length, display: length === 3 ? (moment) => display(moment).split('.')[0] : display };
  },

  /** On the 12-hour clock where the section has an AM/PM token. */
  hour(section: FDate, text: string): DateToken {
    return readHour(section, runLength(text, 'hH'), () => !section.miltime);
  },

  /** On the 12-hour clock where its letters are small ones. */
  hourByCase(section: FDate, text: string): DateToken {
    const length = runLength(text, 'hH');
    return readHour(section, length, () => runLength(text, 'h') === length);
  },

  /** The seconds, with the decimals that follow them in the code. */
  second(section: FDate, text: string): DateToken {
    const minutes = section.lastToken(({ field }) => field === 'month' || field === 'minute');
    if (minutes) {
      minutes.field = 'minute';
    }

    const letters = runLength(text, 'sS');
    const mark = FLocalization.getInstance().IMDecimalSeparator;
    const decimals = text[letters] === mark[0] ? runLength(text.slice(letters + 1), '0') : 0;
    section.ms = Math.max(section.ms, decimals);
    return {
      length: decimals > 0 ? letters + 1 + decimals : letters,
      display: ({ date }, seconds = date.getSeconds()) =>
        pad(seconds, Math.min(letters, 2)) +
        (decimals > 0
          ? mark + showFraction(date.getMilliseconds(), decimals, decimals === section.ms)
          : ''),
    };
  },

  amPm(section: FDate, text: string): DateToken | undefined {
    const length = /^(?:am\/pm|a\/p)/i.exec(text)?.[0].length;
    if (!length) {
      return undefined;
    }

    section.miltime = false;
    const info = section._displayLocaleInfo;
    const [am, pm] = length > 3 ? ['AM', 'PM'] : ['A', 'P'];
    return {
      length,
      display: ({ date }) =>
        date.getHours() < 12 ? info.IMAMTOKEN() || am : info.IMPMTOKEN() || pm,
    };
  },

  era(section: FDate, text: string): DateToken | undefined {
    const era = section._displayLocaleInfo.IMEraToken();
    return era ? { length: runLength(text, 'G'), display: () => era } : undefined;
  },

  /** Hours, minutes or seconds in brackets: all that have passed since the serial day 0. */
  elapsed(section: FDate, text: string): DateToken | undefined {
    const kind = ELAPSED.get(text.charAt(1).toLowerCase());
    const inner = kind?.read(section, text.slice(1));
    return (
      kind &&
      inner && {
        length: inner.length + 2,
        field: inner.field === 'month' ? 'minute' : inner.field,
        display: (moment) => inner.display(moment, kind.amount(moment)),
      }
    );
  },
};

const ELAPSED = new Map<string, { read: TokenReader; amount(moment: Moment): number }>([
  ['h', { read: dateTokens.hour, amount: ({ elapsed }) => Math.floor(elapsed / 3_600_000) }],
  ['m', { read: dateTokens.monthOrMinute, amount: ({ elapsed }) => Math.floor(elapsed / 60_000) }],
  [
    's',
    {
      read: dateTokens.second,
      amount: ({ serial }) => Math.floor(Math.round(serial * 86_400_000) / 1000),
    },
  ],
]);

function runLength(text: string, letters: string): number {
  let length = 0;
  while (length < text.length && letters.includes(text[length])) {
    length++;
  }
  return length;
}

function pad(number: number, digits: number): string {
  return String(number).padStart(digits, '0');
}

/** Only the last hour token of a section goes by the 12-hour clock. */
function readHour(section: FDate, length: number, hasTwelveHours: () => boolean): DateToken {
  const number = ++section.HNum;
  return {
    length,
    field: 'hour',
    display({ date }, hours = date.getHours()) {
      const isHalfDay = number === section.HNum && hasTwelveHours();
      return pad(isHalfDay ? (hours > 11 ? hours - 12 : hours) || 12 : hours, Math.min(length, 2));
    },
  };
}

/** Rounding never reaches the next second, which is shown already. */
function showFraction(milliseconds: number, decimals: number, rounds: boolean): string {
  const fraction = (milliseconds * 10 ** decimals) / 1000;
  return pad(
    Math.min(rounds ? Math.round(fraction) : Math.floor(fraction), 10 ** decimals - 1),
    decimals,
  );
}

export default dateTokens;
