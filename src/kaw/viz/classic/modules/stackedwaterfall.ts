/*
 * Draws a running sum as floating bars, with extra columns for totals. `arrange` turns the first
 * measure group into steps and labels and returns how far the values reach. Counting, labelling,
 * placing and motion all read these steps, so they depend on `arrange` having run. A category here
 * is therefore a column as drawn, totals included, and not a row of the data.
 */
import LangManager from '../../framework/common/lang/LangManager.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { SeriesGroups } from '../data/handler/splitMeasureValuesGroups.ts';
import type { LabelColumn, NamedPoint } from '../data/types.ts';
import type { Interval } from '../svg/continuousScale.ts';
import categoryRows, { type Rows } from './axis/categoryRows.ts';
import BaseHorizontalBar from './BaseHorizontalBar.ts';
import axisSeries from './plot/axisSeries.ts';
import barInBand from './plot/barInBand.ts';
import directions, { type Direction } from './plot/directions.ts';
import type { Bar, BarMotion } from './plot/drawBars.ts';
import waterfallColumns, {
  type WaterfallItem,
  type WaterfallStep,
} from './plot/waterfallColumns.ts';

/** Of its band, which a bar has. */
const SHARE = 2 / 3;
/** In milliseconds, for a new column. */
const LOADING_DURATION = 250;

/** Each column stands where the one before it has led. Others sum up all, or a group of them. */
export class StackedWaterfall extends BaseHorizontalBar {
  readonly look = { groupClass: 'v-waterfall', pointClass: () => 'v-datapoint' };
  private _steps: WaterfallStep[] = [];
  private _labels: LabelColumn[] = [];

  override get direction(): Direction {
    return this._props.isHorizontal === true ? directions.LYING : directions.STANDING;
  }

  /** Totals come and go with their columns. */
  override properties(values?: PropertyTree | null): unknown {
    // Taken before the inherited call, which may change the options that are compared.
    const before = this._wantedTotals();
    const result = super.properties(values);

    if (this._data && this._wantedTotals() !== before) {
      this.data(this._data);
    }
    return result;
  }

  override arrange(groups: SeriesGroups): [Interval, Interval] {
    const { isShowTotal, subtotal } = this._props;
    const columns = this._data!.getAnalysisAxisDataByIdx(0)?.values ?? [];
    const rows = categoryRows(columns, groups.MG1[0]?.length ?? 0);
    // Subtotals need a level inside the outermost one. With a single level each group would be one
    // column, so no members are handed on.
    const members = subtotal?.visible && rows.length > 1 ? rows[0].map(({ val }) => val) : null;
    const steps = waterfallColumns.steps(groups.MG1, members, Boolean(isShowTotal));

    // Totals can change the number of columns while the data stay the same. A flag that is already
    // set is kept.
    this._dataStructureChange ||= steps.length !== this._steps.length;
    this._steps = steps;
    // Reads `_steps`, so it has to follow their assignment.
    this._labels = this._labelsOf(columns, rows);

    // Both ends of a bar count, as it need not touch zero: one that falls from 10 to 6 adds 10 and
    // 6.
    const levels = steps.flatMap(({ column }) =>
      column.items.flatMap(({ before, after }) => [{ val: before }, { val: after }]),
    );
    // All bars are placed on value axis 0, so the second range stays empty.
    return [axisSeries.endsOf(levels), [0, 0]];
  }

  /** With totals. */
  override countCategories(): number {
    return this._steps.length;
  }

  /** With totals. */
  override categoryColumns(): LabelColumn[] {
    return this._labels;
  }

  /**
   * The outer index is the category that `laneOf` expects, totals included.
   */
  override placeBars(): Bar[][] {
    return this._steps.map(({ column }, category) =>
      column.items.map((item) => ({
        point: item,
        ...this.spanOf({ valueAxis: 0 }, item.before, item.after),
        ...this.laneOf(category),
      })),
    );
  }

  override laneOf(category: number): Pick<Bar, 'side' | 'thickness'> {
    const band = this.bandOf(category);
    const { side, thickness } = barInBand(band.thickness, SHARE, this._props.barGap);

    // The bar's offset is relative to its band, so the band's own is added.
    return { side: band.side + side, thickness };
  }

  /** New columns grow one after another; others move together. */
  override motion(): BarMotion {
    // The first column's number of items stands for that of all columns.
    const series = this._steps[0]?.column.items.length ?? 1;
    const interval = this.isNewDrawing() ? this._totalIntervalTime / this._steps.length : 0;

    return {
      // A new bar starts at its foot without any length.
      growthOf: (bar) => [{ ...bar, start: bar.start + bar.foot, length: 0 }],
      // Items of one column start together: with 2 items in each, positions 4 and 5 both wait two
      // intervals.
      delayOf: (position) => Math.floor(position / series) * interval,
      duration: this.isNewDrawing() ? LOADING_DURATION : this._totalIntervalTime,
    };
  }

  /** A total has the members that its values share. */
  override getDataOfDataPoint(node?: Element | null): NamedPoint | null | undefined {
    const { totalOf, ctx, val } = DataGraphics.getContext<Partial<WaterfallItem>>(node) ?? {};
    if (!totalOf) {
      return super.getDataOfDataPoint(node);
    }
    // `totalOf` serves as the path that the values of the total have in common. Dimensions without
    // a value on it are left out, and each measure gets the total's own value.
    const data = this._rawData?.ctx2ArrayData({ path: totalOf });
    return {
      dimension: data?.dimension?.filter(({ value }) => value !== undefined),
      measure: data?.measure?.map(({ key }) => ({ key, value: val })),
      context: ctx,
    };
  }

  override destroy(): void {
    this._steps = [];
    this._labels = [];
    super.destroy();
  }

  private _wantedTotals(): string {
    const { isShowTotal, subtotal } = this._props;
    // Converted first, so that a missing option and `false` compare as equal.
    return [Boolean(isShowTotal), Boolean(subtotal?.visible)].join();
  }

  /** The labels of the categories, and among them those of the totals at the outermost level. */
  private _labelsOf(columns: readonly LabelColumn[], rows: readonly Rows[]): LabelColumn[] {
    const [total, noValue] = ['IDS_SEMANTICTOTAL', 'IDS_ISNOVALUE'].map((key) =>
      LangManager.get(key),
    );

    return columns.map((column, level) => ({
      ...column,
      rows: this._steps.map(({ category, group }) => {
        // Compared with `undefined`, because 0 is a category too.
        if (category !== undefined) {
          return rows[level][category];
        }
        // An undefined group marks the total of everything, while a null one is a group whose
        // member has no value.
        const label = group === undefined ? total : `${group ?? noValue} - ${total}`;
        // Deeper levels stay blank, so a total is named only once.
        return { val: level === 0 ? label : '', ctx: axisSeries.GAP.ctx };
      }),
    }));
  }
}

export default StackedWaterfall;
