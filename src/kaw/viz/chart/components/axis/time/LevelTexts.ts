import FormatManager from '../../../../framework/common/format/FormatManager.ts';
import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import TimeAxisCommon from '../sub/TimeAxisCommon.ts';
import type { LabelItem, LevelText, TimeAxisContext } from './types.ts';

/** The texts of times, level by level: for the labels of the axis, and for tooltips. */

const SEPARATOR = ' ';
const TIMES_OF_DAY = ['second', 'minute', 'hour'];

/** The levels that a finer one writes too. */
const WRITTEN_BY = new Map([
  ['minute', ['second']],
  ['hour', ['second', 'minute']],
  ['month', ['day']],
]);

/** The levels that have a short form, with the level that this leaves out and their first number. */
const SHORT_FORMS = new Map<string, { field: 'second' | 'day'; parent: string; first: number }>([
  ['second', { field: 'second', parent: 'minute', first: 0 }],
  ['day', { field: 'day', parent: 'month', first: 1 }],
]);

/** The patterns that stand for two neighbouring levels. */
const COMBINED = [
  { pattern: 'YearMonthDay', finer: 'day' },
  { pattern: 'YearMonth', finer: 'month' },
  { pattern: 'YearQuarter', finer: 'quarter' },
];

/** The keys of "combinationConfig" for the full form of a level. */
const FULL_FORMS = new Map([
  ['day', 'monthday'],
  ['minute', 'hourminute'],
  ['second', 'hourminutesecond'],
]);

const LevelTexts = {
  /**
   * Nothing for a named pattern that no formatter knows; another unknown one is shown as it is. The code
   * is what the pattern means where the application has no formatter for it.
   */
  format(
    value: number,
    pattern: string,
    { texts, utc }: TimeAxisContext,
    code = pattern,
  ): string | undefined {
    const key = `${pattern} ${value}`;

    if (!texts.has(key)) {
      const date = TimeUtil.getUniversalDateInstance(Math.floor(value / 1000) * 1000);
      const answer = FormatManager.formatNamed(date, pattern, code, utc) ?? '';
      const text = typeof answer === 'object' ? pattern : String(answer);
      texts.set(key, text === FormatManager.DEFAULT_FORMATTED_VALUE ? undefined : text);
    }
    return texts.get(key);
  },

  /** Whether a label before it, which is in sight, has already told the month or the minute. */
  shouldUseShortFormat(item: LabelItem, context: TimeAxisContext): boolean {
    const { value, prevValue, levelName, isForcedFullFormat } = item;
    const form = SHORT_FORMS.get(levelName);
    const isVisible = isInSight(value, item.position, context);
    if (isForcedFullFormat || !form || prevValue === undefined) {
      return !isForcedFullFormat && !isVisible;
    }
    const parentStart = TimeUtil.truncate(value, form.parent, context.utc) ?? value;

    return (
      prevValue >= parentStart &&
      TimeUtil.getTimeTable(value, context.utc)[form.field] !== form.first &&
      (!isVisible || isInSight(prevValue, item.prevPosition, context))
    );
  },

  /** In the format of the settings, else in the level's own. A combined level may have neither. */
  formatLevelLabel(item: LabelItem, context: TimeAxisContext): LevelText | undefined {
    const { value, prevValue, levelName, labelLevels, isCombination } = item;
    const format = configuredFormat(item, context);
    const text =
      typeof format === 'function'
        ? format(value, prevValue, context.utc, [...labelLevels])
        : format && LevelTexts.format(value, format, context);

    if (text || text === 0) {
      return { text: String(text), format };
    }
    if (isCombination) {
      const named = LevelTexts.format(value, levelName, context);
      return named ? { text: named } : undefined;
    }
    return context.catalogue.levelDict.get(levelName)?.format(item, context);
  },

  /** One text for several levels, the finest first. */
  formatLevels(
    levels: readonly string[],
    item: Omit<LabelItem, 'levelName'>,
    context: TimeAxisContext,
  ): LevelText {
    const textOf = (levelName: string, isCombination = false) =>
      LevelTexts.formatLevelLabel({ ...item, levelName, isCombination }, context);
    const pattern = COMBINED.find(({ finer }) => finer === levels.at(-2))?.pattern;
    const combined = pattern && levels.at(-1) === 'year' ? textOf(pattern, true) : undefined;
    const parts = [
      ...(combined ? levels.slice(0, -2) : levels).map((name) => textOf(name)),
      combined,
    ];
    const written = parts.filter((part) => part !== undefined);
    const formats = written.map(({ format }) => format);

    return {
      text: written.map(({ text }) => text).join(SEPARATOR),
      format: formats.length === 1 ? formats[0] : formats.filter(isText).join(SEPARATOR),
    };
  },

  /** Without those that a finer one of them writes. */
  distinctLevels(levels: readonly string[]): string[] {
    return levels.filter((name) => !WRITTEN_BY.get(name)?.some((finer) => levels.includes(finer)));
  },

  /** The time is empty where no level is finer than a day. */
  formatTooltipValue(
    value: number,
    context: TimeAxisContext,
    labelLevel?: string,
  ): [date: string, time: string] {
    const dates = LevelTexts.distinctLevels(
      TimeUtil.normalizeLevels([...context.levels, labelLevel]),
    );
    const times = dates.splice(0, TIMES_OF_DAY.includes(dates[0]) ? 1 : 0);
    const textOf = (labelLevels: string[]) =>
      LevelTexts.formatLevels(
        labelLevels,
        { value, labelLevels, isForcedFullFormat: true },
        context,
      ).text;

    return [textOf(dates), textOf(times)];
  },
};

function isInSight(value: number, position: number | undefined, context: TimeAxisContext): boolean {
  return position === undefined
    ? TimeAxisCommon.isValueVisible(value, context)
    : position >= context.window[0] && position <= context.window[1];
}

function configuredFormat(item: LabelItem, context: TimeAxisContext) {
  const { levelName, isCombination } = item;
  const key = isCombination ? levelName.toLowerCase() : FULL_FORMS.get(levelName);
  const combined = key && context.combinationConfig.get(key)?.formatString;
  const isShort = () =>
    SHORT_FORMS.has(levelName) && LevelTexts.shouldUseShortFormat(item, context);

  return combined && !isShort() ? combined : context.config.get(levelName)?.formatString;
}

function isText(format: unknown): boolean {
  return typeof format === 'string';
}

export default LevelTexts;
