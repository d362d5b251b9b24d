import splitMeasureValuesGroups, {
  type SeriesGroups,
} from '../../data/handler/splitMeasureValuesGroups.ts';
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { Interval } from '../../svg/continuousScale.ts';
import BaseGesture from '../BaseGesture.ts';
import axisSeries from './axisSeries.ts';
import seriesColors from './seriesColors.ts';
import type ValueAxis from './ValueAxis.ts';

/** The base of plots that show series in the colours of the legend, across categories. */
export abstract class SeriesPlot extends BaseGesture {
  _groups: SeriesGroups = axisSeries.NONE;

  /** Takes in the series, and answers how far those of each value axis reach from zero. */
  abstract arrange(groups: SeriesGroups): readonly [first: Interval, second: Interval];

  readGroups(adapter: MultiAxesDataAdapter): SeriesGroups {
    return splitMeasureValuesGroups(adapter);
  }

  parseData(): void {
    const groups = this.readGroups(this._data!);

    this._dataStructureChange ||= extentOf(groups) !== extentOf(this._groups);
    this._dataValueChange = true;
    this._groups = groups;
    this._isDualAxis = Boolean(groups.MG2 ?? groups.color);

    const [first, second] = this.arrange(groups);
    this._valueAxis1.setDataEnds(...first);
    this._valueAxis2.setDataEnds(...second);
  }

  axisOf({ valueAxis }: { valueAxis: 0 | 1 }): ValueAxis {
    return valueAxis === 0 ? this._valueAxis1 : this._valueAxis2;
  }

  countCategories(): number {
    const { MG1, MG2 = [] } = this._groups;
    return (MG1[0] ?? MG2[0] ?? []).length;
  }

  /** For the legend, in its order. */
  colorPalette(): string[] {
    return seriesColors.inLegendOrder(this.colors(), this._groups);
  }

  /** By the place of a series among those of both axes. One that is on both has one colour. */
  colorOf(place: number): string {
    const colors = this.colors();
    return colors[place % colors.length];
  }

  /** With two value axes each has the colour of its first series, which tells whose numbers it bears. */
  axisColor(axis: number): string | undefined {
    const { MG1, MG2 = [] } = this._groups;
    return MG2.length > 0 ? this.colors()[axis === 0 ? 0 : MG1.length] : undefined;
  }

  /** One for each series, first those of the first value axis. */
  colors(): string[] {
    return seriesColors.inDrawingOrder(this._groups, this._props);
  }
}

/** How many series there are on each axis, and how many categories. */
function extentOf({ MG1, MG2 = [], color }: SeriesGroups): string {
  return [MG1.length, MG2.length, (MG1[0] ?? MG2[0])?.length, Boolean(color)].join();
}

export default SeriesPlot;
