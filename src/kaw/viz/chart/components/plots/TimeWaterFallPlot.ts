import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import FiscalUtil from '../../../framework/common/util/FiscalUtil.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import TimeUtil from '../../../framework/common/util/TimeUtil.ts';
import metrics from '../../layout/metrics.ts';
import TimeScaleUtil from '../../scales/TimeScaleUtil.ts';
import type { ChartData } from '../../views/ChartData.ts';
import hasField from './hasField.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import TimePlotHelper from './TimePlotHelper.ts';
import type { NodeData, WrapperConfig } from './types.ts';
import WaterFallPlot from './WaterFallPlot.ts';
import LinkLines, { type LinkSegment } from './waterfall/LinkLines.ts';

const { RECAP_KEY } = Constants.RECAP;

/** A waterfall over time. It can show the total at the end of each period, the recap, by a marker and a label. */
export class TimeWaterFallPlot extends WaterFallPlot {
  /** By time: the last item of that period, whose total is the period's. */
  private _endOfPeriod = new Map<number, SeriesItem>();
  /** Those items after which the total goes on downwards, or after the last has come from above. */
  private _beforeFall = new Set<SeriesItem>();
  /** The key under which contexts get the recap; none where it is not shown or a field has that id. */
  private _recapKey: string | undefined;
  private _formerRecapKey: string | undefined;

  override setData(data: ChartData): this {
    const items = (data.series ?? [])
      .flat()
      .filter((item) => item !== undefined)
      .filter(({ ignore }) => !ignore)
      .sort((a, b) => TimeScaleUtil.timeOf(a) - TimeScaleUtil.timeOf(b));
    this._endOfPeriod = new Map(items.map((item) => [TimeScaleUtil.timeOf(item), item]));
    this._beforeFall = new Set(
      items.filter((item, index) => Number((items[index + 1] ?? item).valueAxis) < 0),
    );
    this._settleRecapKey(data);
    return super.setData(data);
  }

  override _completeConfig(config: WrapperConfig, point: DataPointInfo): void {
    const { ctx, additionCtx } = config;
    if (ctx && typeof ctx === 'object') {
      if (this._formerRecapKey !== undefined) {
        delete ctx[this._formerRecapKey];
      }
      if (this._recapKey !== undefined) {
        ctx[this._recapKey] = this._endOfPeriod.get(
          TimeScaleUtil.timeOf(point.getRawData()),
        )?.total;
      }
    }

    super._completeConfig(config, point);
    config.vbcContext = { color: this._semanticMgr.analyzeValueBasedColor(ctx, additionCtx) };
  }

  override _additionalExtraData(data: NodeData, point: DataPointInfo): void {
    data.recap = this._recapOf(point.getRawData());
  }

  /** Markers that lie close together would hide the bars, and are left out. */
  override _drawLine(group: Selection): void {
    super._drawLine(group);
    if (TimePlotHelper.isBigDensityMode(this._realSize.width, this._endOfPeriod.size)) {
      return;
    }

    const size = metrics.WATERFALL.RECAP_MARKER_SIZE;
    const fillColor = NameColorUtils.convertColor(this._properties.get<string>('linkline.color'));
    for (const recap of this._dataPointContext.flatMap(
      ({ rawData }) => this._recapOf(rawData!) ?? [],
    )) {
      group.append('rect', {
        class: 'v-recap-marker',
        x: NumberUtils.round(Math.min(recap.x - size / 2, this._realSize.width - size)),
        y: NumberUtils.round(recap.y - size / 2),
        width: size,
        height: size,
        fill: this._effectManager.register({ fillColor }),
      });
    }
  }

  /** The time of a period's marker: halfway from its bars to its end. */
  _getRecapDate(item: SeriesItem): number {
    const time = TimeScaleUtil.timeOf(item);
    const chart = this._properties.origin;
    const period = [
      time,
      TimePlotHelper.getMinTimeLevel(this),
      chart.get<boolean>('general.showAsUTC'),
      chart,
    ] as const;

    return FiscalUtil.hasFiscalLevel(chart)
      ? (time + Number(TimeUtil.nextDateByLevel(...period))) / 2
      : Math.ceil((time + Number(TimeUtil.ceil(...period))) / 2);
  }

  /** From each shown bar to the far edge of the next. */
  protected override _getLinkSegments(): LinkSegment[] {
    const bars = this._dataPointContext.toSorted((a, b) => a.position!.x - b.position!.x);
    return bars.slice(1).map(({ position }, index) => ({
      from: bars[index].position!.x,
      to: position!.x + position!.width,
      level: Number(bars[index].rawData!.total),
    }));
  }

  /** Only the last item of a period has one. */
  private _recapOf(item: SeriesItem) {
    const isLast = this._endOfPeriod.get(TimeScaleUtil.timeOf(item)) === item;
    if (!isLast || !this._properties.get('dataLabel.showRecap')) {
      return undefined;
    }

    const value = Number(item.total);
    const x = this._data!.timeAxis!.scale.scale(this._getRecapDate(item)) * this._realSize.width;
    return {
      value,
      x,
      y: LinkLines.pixelOf(this, value),
      isBeforeFall: this._beforeFall.has(item),
    };
  }

  /** Contexts may outlive the plot, so a status remembers the key that they were given last. */
  private _settleRecapKey(data: ChartData): void {
    const status = this._runtime.statusManager();
    const labels = this._properties.proxy('dataLabel');
    const free = (key: string | undefined) => (key && !hasField(data, key) ? key : undefined);
    const title = labels.get<string>('recapTitle') || LangManager.get('IDS_END_OF_PERIOD', 'en');

    if (!status.has(RECAP_KEY)) {
      status.add(RECAP_KEY, { serializable: false });
    }
    this._formerRecapKey = free(status.get(RECAP_KEY));
    this._recapKey = labels.get('showRecap') ? free(title) : undefined;
    status.set(RECAP_KEY, this._recapKey ?? this._formerRecapKey);
  }
}

export default TimeWaterFallPlot;
