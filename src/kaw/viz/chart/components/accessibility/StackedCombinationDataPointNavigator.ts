/*
 * Splits a combination chart between two inner navigators, one that sees only the bars and one
 * that sees only the lines. A key goes to the navigator of the current series first, and where
 * that finds nothing, a move along the values may cross to the other type. The three share series
 * indexes and are started and destroyed together.
 */
import ChartConstants from '../util/ChartConstants.ts';
import DataPointNavigator from './DataPointNavigator.ts';
import directions from './directions.ts';
import LineDataPointNavigator from './LineDataPointNavigator.ts';
import StackedColumnDataPointNavigator from './StackedColumnDataPointNavigator.ts';
import type { Direction, NavigatorOptions, Stop } from './types.ts';

type SeriesType = 'bar' | 'line';

/**
 * Moves through bars and lines, each by their own rules. Within a category the lines come above the
 * bars, whatever their values.
 */
export class StackedCombinationDataPointNavigator extends DataPointNavigator {
  private readonly _bars =
    this._options.renderType === ChartConstants.COLUMN_COMBINATION
      ? new DataPointNavigator(this._optionsFor('bar'))
      : new StackedColumnDataPointNavigator(this._optionsFor('bar'));
  private readonly _lines = new LineDataPointNavigator(this._optionsFor('line'));

  override init(): void {
    super.init();
    this._bars.init();
    this._lines.init();
  }

  override destroy(): void {
    super.destroy();
    this._bars.destroy();
    this._lines.destroy();
  }

  protected override _follow(from: Stop, direction: Direction): Stop | undefined {
    const isBar = this._getSeriesType(from.series) === 'bar';
    const [own, other] = isBar ? [this._bars, this._lines] : [this._lines, this._bars];
    // Growing values lead from bars to lines, falling ones from lines to bars. With upright bars,
    // up from the last bar reaches a line, while down from the lowest bar ends there.
    const leadsToOther =
      !this._isAlongSeries(direction) && directions.valueStep(direction) === (isBar ? 1 : -1);
    const next = own[direction](from.point.id);

    if (next || !leadsToOther) {
      return this._stopOf(next);
    }
    // The order may lack points, such as the zeros of a dual chart's lines, so the plain column
    // serves as fallback.
    const lowestLine = isBar ? other.getOrderInCategory(from.category)[0] : undefined;
    return this._stopOf((lowestLine ?? other.getColumn(from.category)[0])?.point);
  }

  /** The series of the other type stay as gaps, so that all keep their indexes. */
  private _optionsFor(type: SeriesType): NavigatorOptions {
    const series = this._options.series?.map((items, index) =>
      this._getSeriesType(index) === type ? items : null,
    );
    return { ...this._options, series, isCombination: true };
  }

  private _getSeriesType(index: number): SeriesType {
    return this._options.seriesTypes?.[index] === 'line' ? 'line' : 'bar';
  }
}

export default StackedCombinationDataPointNavigator;
