/** What a number format says that users can choose. */
export interface FormatItem {
  decimal: number;
  displayAsNumber: boolean;
  displayAsPercent: boolean;
  /** Between the thousands. */
  showSep: boolean;
  useAbbr: boolean;
  /** One of the units. */
  abbrOption?: string;
  prefix: string | null;
  suffix: string | null;
}

const PREFIX = '[ZARN#PFIX]';
const SUFFIX = '[ZARN#SFIX]';
/** Inside a format, a minus sign would begin the form of negative numbers. */
const MINUS = '#minus#';

/** Thousands, millions and so on; the first leaves the choice to the chart. */
const units = ['u', '[ZARN#UNIT]k', '[ZARN#UNIT]m', '[ZARN#UNIT]b', '[ZARN#UNIT]t'];

const formatStrings = {
  units,

  parse(format?: string | null): FormatItem {
    const [prefix, afterPrefix] = cutOut((format ?? '').replaceAll(MINUS, '-'), PREFIX, 'end');
    const [suffix, body] = cutOut(afterPrefix, SUFFIX, 'start');
    const displayAsPercent = body.endsWith('%');
    const abbrOption = displayAsPercent ? undefined : units.find((unit) => body.endsWith(unit));
    const core = body.slice(0, body.length - (displayAsPercent ? 1 : (abbrOption?.length ?? 0)));

    return {
      decimal: /\.(0*)/.exec(core)?.[1].length ?? 0,
      displayAsNumber: !displayAsPercent,
      displayAsPercent,
      showSep: !displayAsPercent && core.includes(','),
      useAbbr: abbrOption !== undefined,
      ...(abbrOption && { abbrOption }),
      prefix,
      suffix,
    };
  },

  compose(item: Partial<FormatItem>): string {
    const { decimal = 0, displayAsNumber, displayAsPercent, showSep, useAbbr } = item;
    const decimals = decimal > 0 ? `.${'0'.repeat(decimal)}` : '';
    let body = decimals;

    if (displayAsNumber) {
      const unit = useAbbr && units.includes(item.abbrOption ?? '') ? item.abbrOption : '';
      body = (showSep ? '#,##0' : '###0') + decimals + unit;
    } else if (displayAsPercent) {
      body = `0${decimals}%`;
    }
    return enclose(item.prefix, PREFIX) + body + enclose(item.suffix, SUFFIX);
  },
};

/** The text between two marks, and what is left of the format at that end of them. */
function cutOut(format: string, mark: string, rest: 'start' | 'end'): [string | null, string] {
  const [first, last] = [format.indexOf(mark), format.lastIndexOf(mark)];
  if (first === last) {
    return [null, format];
  }
  const left = rest === 'end' ? format.slice(last + mark.length) : format.slice(0, first);
  return [format.slice(first + mark.length, last), left];
}

function enclose(text: string | null | undefined, mark: string): string {
  return text ? mark + text.replaceAll('-', MINUS) + mark : '';
}

export default formatStrings;
