/*
 * Turns the domain of a colour scale into legend items, keeping labels and colours parallel by
 * index. Each range is first joined with its colour and its entry in domainInfo, then ordered, and
 * both lists are mapped from that one order. A last step rewrites the labels at the two ends,
 * where a bound may be open.
 */
import type { RangeColorScale } from '../../util/MeasureBasedColoring.ts';
import constants from './constants.ts';
import type { LegendLabel } from './types.ts';
import valueText from './valueText.ts';

export interface RangeItems {
  labels: LegendLabel[];
  colors: string[];
}

const { NO_VALUE } = constants;
/**
 * Stands for no bound: as an end it means open above, and negated as a start it means open below.
 */
const OPEN = Number.MAX_VALUE;

/** An item for each range of a colour scale, the highest first and that of missing values last. */
function readRanges(scale: RangeColorScale, formatString?: string | null): RangeItems {
  // The info is looked up by position in the domain, so it has to be attached before the order
  // changes. The sort is stable and moves only ranges without a start, which leaves the reversed
  // order of the others intact.
  const items = scale
    .domain()
    .map((range, index) => ({
      start: range[0] as number | undefined,
      end: range[1] as number | undefined,
      color: scale(range),
      info: scale.domainInfo[index],
    }))
    .reverse()
    .sort((a, b) => Number(a.start === undefined) - Number(b.start === undefined));
  const format = (value: number) => (formatString ? valueText(value, formatString) : value);

  const labels = items.map(({ start, end, info }): LegendLabel => {
    const { isLeftOpen, isRightOpen, isAscending: isAsending, dpPaths } = info;
    const isEmpty = start === undefined;
    const ranges = { startValue: start, endValue: end, isLeftOpen, isRightOpen, isAsending };

    return {
      val: isEmpty ? NO_VALUE : start === -OPEN ? undefined : format(start),
      ctx: { path: dpPaths ?? [], ranges: isEmpty ? {} : ranges },
    };
  });

  // what is open at an end is told beside the bound next to it
  const [highest] = items;
  const lowest = items.findLastIndex(({ start }) => start !== undefined);
  // With ranges up to 10, 10 to 20 and from 20, the middle item reads <10, the lowest has no val,
  // and the first gets >20 as val1.
  if (lowest > 0 && items[lowest].start === -OPEN) {
    labels[lowest - 1].val = `<${valueText(items[lowest - 1].start!, formatString)}`;
  }
  if (highest?.end !== undefined && highest.end !== OPEN) {
    labels[0].val1 = format(highest.end);
  } else if (highest?.start !== undefined && highest.start !== -OPEN) {
    labels[0].val1 = `>${valueText(highest.start, formatString)}`;
  }
  return { labels, colors: items.map(({ color }) => color) };
}

export default readRanges;
