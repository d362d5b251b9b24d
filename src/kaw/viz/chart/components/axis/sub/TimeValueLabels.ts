import shortTime from '../../../../framework/common/format/shortTime.ts';
import LangManager from '../../../../framework/common/lang/LangManager.ts';
import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import TypeUtils from '../../../../framework/common/util/TypeUtils.ts';
import type ValueScale from '../../../scales/ValueScale.ts';
import ValueAxisUtils, { type AxisLabel } from '../../util/ValueAxisUtils.ts';
import ValueAxisLabels from './ValueAxisLabels.ts';

interface FixedTick {
  value: unknown;
  text?: unknown;
}

/** The labels of a value axis of times. A fixed end need not lie on a whole unit, and is told exactly. */
export class TimeValueLabels extends ValueAxisLabels {
  /** A single label is shown; of several at least two that do not overlap, or none. */
  override shown(_ticks: readonly number[], scale: ValueScale): AxisLabel[] {
    const texts = this.textsOf(scale);
    const all = this.measured([...texts.keys()], scale, (time) => texts.get(time) ?? '');
    if (all.length < 2) {
      return all;
    }
    const kept = ValueAxisUtils.calculateLabelsToDrawHelper(all);
    return kept.length < 2 || ValueAxisUtils.isOverLapped(kept[0], kept[1]) ? [] : kept;
  }

  override formatTickValue(time: number): string {
    const scale = this._body.getData();
    return shortTime(time, scale?.getDomainFixed()[0] ? 'minute' : scale?.timeUnit?.precision);
  }

  /** By time: the ticks of the settings, or else those of the scale's plan. */
  textsOf(scale: ValueScale): Map<number, string> {
    const fixed = this._body._properties.get<FixedTick[] | null>('axisTick.fixedTicks');
    return new Map(fixed?.length ? fixedTexts(fixed, scale) : plannedTexts(scale));
  }
}

function fixedTexts(ticks: readonly FixedTick[], scale: ValueScale): [number, string][] {
  const [start, end] = scale.getDomain();

  return ticks
    .map(({ value, text }): [number, string] => [
      TimeUtil.toTime(value),
      TypeUtils.isNonEmptyString(text) ? String(text) : LangManager.get('IDS_ISNOVALUE'),
    ])
    .filter(([time]) => time >= start && time <= end);
}

function plannedTexts(scale: ValueScale): [number, string][] {
  const { tickNum = 0, timeUnit: unit, timeUnitGap = 1 } = scale;
  const [start, end] = scale.getDomain();
  const [isStartFixed, isEndFixed] = scale.getDomainFixed();
  const texts: [number, string][] = [];

  for (let index = 0; unit && index < tickNum; index++) {
    const date = TimeUtil.createDateInstance(start);

    date.setMinutes(0, 0, 0);
    unit.set(date, unit.get(date) + index * timeUnitGap);
    if (date.getTime() <= end) {
      const precision = index === 0 && isStartFixed ? 'minute' : unit.precision;
      texts.push([date.getTime(), shortTime(date.getTime(), precision)]);
    }
  }
  return isEndFixed ? [...texts, [end, shortTime(end)]] : texts;
}

export default TimeValueLabels;
