import DataPointNavigator from './DataPointNavigator.ts';
import type { Stop } from './types.ts';

const AXES = ['valueAxis', 'valueAxis2'] as const;

/** Moves along the series of stacked columns and bars, and through each stack. */
export class StackedColumnDataPointNavigator extends DataPointNavigator {
  /** A 100% chart shows negative values only where a category has no positive one on their axis. */
  protected override _withoutHidden(stops: Stop[]): Stop[] {
    if (!this._options.isPercentage) {
      return stops;
    }
    return AXES.reduce((shown, axis) => {
      const positives = shown.filter(({ item }) => Number(item[axis]) > 0);
      const hiding = new Set(positives.map(({ category }) => category));

      return shown.filter(
        ({ item, category }) => !(Number(item[axis]) < 0 && hiding.has(category)),
      );
    }, stops);
  }

  /** The first series lies on top of a stack, unless the settings have put the series into stacks. */
  protected override _orderColumn(column: readonly Stop[]): Stop[] {
    const { series, isCombination } = this._options;
    const isFlexible = !isCombination && series?.some((items) => items?.settings?.group);
    const order = this._isSupportNaturalUpDown() ? this._naturalOrder(column) : [...column];

    return isFlexible ? order : order.reverse();
  }

  /**
   * Stack by stack: the positive segments in the order of their series, then the negative ones against
   * it. A zero goes with the negatives only where nothing is positive.
   */
  private _naturalOrder(column: readonly Stop[]): Stop[] {
    const { series: all = [] } = this._options;
    const groups = [...new Set(all.flatMap((items) => items?.settings?.group ?? []))];
    const groupOf = ({ series }: Stop) =>
      Math.max(groups.indexOf(all[series]?.settings?.group ?? ''), 0);
    const hasPositive = column.some(({ item }) => Number(item.valueAxis) > 0);
    const isNegative = ({ item }: Stop) => !hasPositive || Number(item.valueAxis) < 0;

    return column.toSorted(
      (a, b) =>
        groupOf(a) - groupOf(b) ||
        Number(isNegative(a)) - Number(isNegative(b)) ||
        (isNegative(a) ? b.series - a.series : a.series - b.series),
    );
  }

  private _isSupportNaturalUpDown(): boolean {
    const { isVerticalRender, isPercentage, isDual, isTimeseries, isCombination } = this._options;
    return Boolean(isVerticalRender) && !(isPercentage || isDual || isTimeseries || isCombination);
  }
}

export default StackedColumnDataPointNavigator;
