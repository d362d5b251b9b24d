import LangManager from '../../framework/common/lang/LangManager.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import splitMeasureValuesGroups, {
  type PlotPoint,
  type Series,
  type SeriesGroups,
} from '../data/handler/splitMeasureValuesGroups.ts';
import MultiAxesDataAdapter from '../data/MultiAxesDataAdapter.ts';
import type { LabelColumn, NamedPoint } from '../data/types.ts';
import type { Interval } from '../svg/continuousScale.ts';
import categoryRows from './axis/categoryRows.ts';
import BaseStackedBar from './BaseStackedBar.ts';
import axisSeries from './plot/axisSeries.ts';
import type { Extent } from './plot/directions.ts';
import mekkoWidths from './plot/mekkoWidths.ts';
import stackValues from './plot/stackValues.ts';

/** What a segment is bound to. Its lists are for the length and the width. */
interface MekkoPoint {
  val: (number | null)[];
  ctx: (PlotPoint['ctx'] | null)[];
  info: PlotPoint['info'][];
  /** What its length shows: a share of the stack, or the value itself. */
  percentage: number | null;
  /** Its length shows a share, and the value is below zero. */
  isNegative: boolean;
  fillColor?: string;
}

/** Pixels between stacks, where these are not too thin for it. */
const GAP = 1;

/** Stacks side by side. A second group of measures says how wide each is. */
export class Mekko extends BaseStackedBar {
  override readonly isReversed = false;
  /** By series, and then by category. */
  private _widths: Series[] = [];
  private _totals: (number | null)[] = [];
  private _totalsColumn: LabelColumn[] = [];

  /** Only the first group has colours, and values along the axis. */
  override readGroups(adapter: MultiAxesDataAdapter): SeriesGroups {
    const lengths = splitMeasureValuesGroups(groupOf(adapter, 0));
    const namesCategories = lengths.hasMND && !lengths.MNDOnColor;
    const widths = groupOf(adapter, 1, namesCategories ? lengths.MG1Number : undefined);

    this._widths = splitMeasureValuesGroups(widths).MG1;
    return lengths;
  }

  override arrange(groups: SeriesGroups): [Interval, Interval] {
    const [lengths] = super.arrange(groups);
    const widths = Array.from({ length: this.countCategories() }, (_, category) =>
      this._widths.map((series) => series[category]),
    );
    const tips = widths.flatMap((points) => stackValues(points).map(({ to }) => ({ val: to })));

    this._totals = widths.map(mekkoWidths.totalOf);
    this._totalsColumn = this._readTotals();
    return [lengths, axisSeries.endsOf(tips)];
  }

  /** The second axis has the widths. */
  override categoryColumns(axis: number): LabelColumn[] | null {
    return axis === 1 ? this._totalsColumn : null;
  }

  override makeScales(): void {
    super.makeScales();
    const extent = this._categoryScale.rangeExtent();

    this._categoryScale.range(mekkoWidths.boundsOf(this._totals, extent));
    Object.assign(this._categoryScale, { noEqual: true });
  }

  override bandOf(category: number): Pick<Extent, 'side' | 'thickness'> {
    const [side, end] = this._categoryScale.range().slice(category, category + 2);
    return { side, thickness: end - side };
  }

  /** A stack is as wide as its category. */
  override laneOf(category: number, place: number, count: number) {
    if (count > 1) {
      return super.laneOf(category, place, count);
    }
    const { side, thickness } = this.bandOf(category);
    return { side, thickness: thickness > 4 * GAP ? thickness - GAP : thickness };
  }

  /** A series can be without a width of its own. */
  override datumOf(length: PlotPoint, category: number, series: number): MekkoPoint {
    const width = this._widths[series]?.[category];

    return {
      val: [(length.value as number | undefined) ?? length.val, width?.val ?? null],
      ctx: [length.ctx, width?.ctx ?? null],
      info: [length.info, width?.info],
      percentage: length.val,
      isNegative: Boolean(length.isNegative),
    };
  }

  override getDataOfDataPoint(node?: Element | null): NamedPoint | null | undefined {
    const data = super.getDataOfDataPoint(node);
    const { percentage } = DataGraphics.getContext<MekkoPoint>(node) ?? {};

    if (percentage && data?.measure?.[0]) {
      data.measure[0].value = percentage;
    }
    return data;
  }

  private _readTotals(): LabelColumn[] {
    const [measure] = this._data!.getMeasureValuesGroupDataByIdx(1)?.values ?? [];
    const columns = this._data!.getAnalysisAxisDataByIdx(0)?.values ?? [];
    const members = categoryRows(columns, this._totals.length).at(-1);
    const rows = this._totals.map((total, category) => ({
      val: total ?? LangManager.get('IDS_ISNOVALUE'),
      isTotal: true,
      ctx: members?.[category]?.ctx ?? axisSeries.GAP.ctx,
    }));
    return measure ? [{ col: { val: measure.col }, rows }] : [];
  }
}

/** The data with one group of measures alone. The last measure stands in for those that are missing. */
function groupOf(
  adapter: MultiAxesDataAdapter,
  group: number,
  count?: number,
): MultiAxesDataAdapter {
  const own = new MultiAxesDataAdapter();
  const values = adapter.getMeasureValuesGroupDataByIdx(group)?.values ?? [];
  const measures = Array.from(
    { length: values.length > 0 ? (count ?? values.length) : 0 },
    (_, index) => values[index] ?? values.at(-1),
  );

  for (const axis of adapter.getAnalysisAxisDataByIdx()) {
    own.addAnalysisAxis(axis);
  }
  own.addMeasureValuesGroup({ index: 0, values: measures });
  return own;
}

export default Mekko;
