import type { Selection, Values } from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import metrics from '../../../layout/metrics.ts';
import type { ChartData, ValueItem } from '../../../views/ChartData.ts';
import type { Point, Size } from '../../contracts.ts';
import type BaseLinePlot from '../BaseLinePlot.ts';
import directionsOf from '../directionsOf.ts';

const { CLASS } = Constants.CSS;
const { MARKER_MARGIN, MAX_MARKER_REACH } = metrics.LINE;

/**
 * Lets markers at the ends of the value axis reach over the edge of their plot. The points are then
 * drawn into a group that lies above the category axis, and the clip rectangle is that much larger.
 */
export class Spill {
  /** What the points are drawn into meanwhile. */
  group: Selection | null = null;
  private readonly _plot: BaseLinePlot;
  private _isNeeded = false;

  constructor(plot: BaseLinePlot) {
    this._plot = plot;
  }

  /** Settles whether anything reaches over, and answers the attributes of the clip rectangle. */
  clipRectangle(size: Size, zoom: Point | null | undefined, data: ChartData | null): Values {
    const isHorizontal = this._plot.isHorizontal();
    const { key, side } = directionsOf(isHorizontal).value;
    const [atMin, atMax] = ([0, 1] as const).map((end) =>
      data && this._isAllowed() ? this._overhang(data, end, size[side]) : 0,
    );
    const box = { width: size.width + 1, height: size.height + 1 };
    const shift = { x: 0, y: 0 };

    this._isNeeded = atMin + atMax > 0;
    if ((zoom?.[key] ?? 1) === 1) {
      box[side] += atMin + atMax;
      shift[key] -= isHorizontal ? atMin : atMax;
    }
    return { y: -1, ...box, transform: `translate(${shift.x}, ${shift.y})` };
  }

  /** Removes what an earlier render has left there, and makes the group anew if it is needed. */
  rebuildGroup(root: Selection): Selection | null {
    const { clipPath, _notNeedClippath } = this._plot;
    const holder = root.parent()?.child(CLASS.DATAPOINTS_MODULE);

    holder?.empty();
    this.group = null;
    if (holder && this._isNeeded) {
      holder.attrs({
        transform: root.attr('transform'),
        'clip-path': clipPath && !_notNeedClippath ? `url(#${clipPath.id})` : null,
      });
      this.group = holder.append('g', { class: CLASS.DATAPOINTS_PLOT, role: 'list' });
    } else {
      holder?.attr('clip-path', null);
    }
    return this.group;
  }

  private _isAllowed(): boolean {
    const plot = this._plot;
    const isTopDown = plot._properties.origin.get('valueAxis.layout.direction') === 'topDown';
    return !plot.isBigDataMode() && !plot._isInTrellis && !isTopDown;
  }

  /** In pixels, beyond the minimum or the maximum. A fixed end cuts off what lies behind it. */
  private _overhang(data: ChartData, end: 0 | 1, length: number): number {
    const plot = this._plot;
    const reach = Math.min(plot._getMarkerSize() / 2 + MARKER_MARGIN, MAX_MARKER_REACH);
    const overhangs: number[] = [];

    for (const id of plot._getValueAxisIds()) {
      const scale = (data[id] as ValueItem | undefined)?.scale;
      if (!scale || scale.getDomainFixed()[end]) {
        return 0;
      }
      const share = scale.scale(this._rawRange(data, id)[end]);
      overhangs.push(NumberUtils.round(reach - Math.abs(share - end) * length));
    }
    return Math.max(0, ...overhangs.filter(Number.isFinite));
  }

  /** Of the values of an axis that are drawn as lines. */
  private _rawRange(data: ChartData, id: string): [min: number, max: number] {
    const ranges = (data[id] as ValueItem).lineRawRange ?? [];
    const colorFeed = id === 'valueAxis' ? 'color' : 'color2';
    let [min, max] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY];

    data.series?.forEach((series, index) => {
      const first = series?.find(Boolean);
      const own = first && id in first && ranges[first[colorFeed]?.mndIndex ?? 0];

      if (own && (this._plot._seriesType?.[index] ?? 'line') === 'line') {
        min = Math.min(min, own[0] ?? min);
        max = Math.max(max, own[1] ?? max);
      }
    });
    return [min, max];
  }
}

export default Spill;
