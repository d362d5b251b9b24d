import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import metrics from '../../layout/metrics.ts';
import type BulletColorScale from '../../scales/BulletColorScale.ts';
import type { BulletKind } from '../../scales/BulletColorScale.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Box, Size } from '../contracts.ts';
import BulletDataLabels from '../datalabels/BulletDataLabels.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import valueLabelSize from '../datalabels/valueLabelSize.ts';
import HitTestBulletDecorator from '../decorator/HitTestBulletDecorator.ts';
import type { PlotOptions } from '../plotareas/Plot.ts';
import BulletRenderer, { type BulletMark } from '../renderers/BulletRenderer.ts';
import FillPatternUtils from '../util/FillPatternUtils.ts';
import type { TimeSpan } from '../util/HitTestUtils.ts';
import BaseColumnPlot from './BaseColumnPlot.ts';
import BulletSizing from './bullet/BulletSizing.ts';
import bulletParts, { type BulletPart } from './bullet/bulletParts.ts';
import BarShapes from './column/BarShapes.ts';
import directionsOf from './directionsOf.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import type { DataPointRenderer, NodeData, WrapperConfig } from './types.ts';

interface GapSettings {
  visible?: boolean;
  type?: string;
  positiveColor: string;
  negativeColor: string;
}

/** By kind: the class of the mark, and of a bar the key of its colour in rules and of its measure in the node's data. */
const PARTS: Record<BulletPart['kind'], { className: string; name?: string }> = {
  actualValues: { className: Constants.CSS.CLASS.BULLET.actualValues, name: 'actual' },
  additionalValues: { className: Constants.CSS.CLASS.BULLET.additionalValues, name: 'additional' },
  forecastValues: { className: Constants.CSS.CLASS.BULLET.forecastValues, name: 'forecast' },
  targetValues: { className: Constants.CSS.CLASS.BULLET.targetValues },
  positiveGap: { className: 'v-gap v-gap-positive' },
  negativeGap: { className: 'v-gap v-gap-negative' },
};

/** For each category and series a bullet: bars for the actual, additional and forecast values, and a line for the target. */
export class BulletPlot extends BaseColumnPlot {
  override readonly _sizing = new BulletSizing(this);
  override _dataPointRenderer: DataPointRenderer | null = BulletRenderer;
  override _flipNegativeShape = false;
  private _gap!: GapSettings;

  constructor(runtime: Runtime, options?: PlotOptions) {
    super(runtime, { ...options, valueAxisIndex: 'actualValues' });
    this._semanticMgr.setUseSemanticPattern(true);
  }

  getLabelSize(_data: ChartData, value: number, format: unknown): Size {
    return valueLabelSize(value, this._properties.origin, format);
  }

  override hitTestForRangeSelection(range: TimeSpan): string[] | null {
    return HitTestBulletDecorator.hitTestForRangeSelection(this, range);
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels | null {
    return new BulletDataLabels(runtime, { name, horizontal: this.isHorizontal() });
  }

  /** The pattern of the negative gap must be there also where no legend makes it. */
  override _drawDatapoints(parent: Selection): void {
    this._gap = this._properties.get('gap');
    if (this._gap.visible) {
      FillPatternUtils.patternize(
        NameColorUtils.convertColor(this._gap.negativeColor),
        parent.node,
      );
    }
    super._drawDatapoints(parent);
  }

  /** What the bars cover, zero included. An item without any value has no bullet. */
  override _getPosition(seriesIndex: number, itemIndex: number, raw: SeriesItem): Box | null {
    const parts = bulletParts(raw);
    const ends = parts.flatMap(({ kind, to }) => (kind === 'targetValues' ? [] : to));
    const slot =
      parts.length > 0 && super._getPosition(seriesIndex, itemIndex, { ...raw, actualValues: 0 });
    return slot ? this._between(slot, Math.min(0, ...ends), Math.max(0, ...ends)) : null;
  }

  override _adjustPosition(_position: Box): void {}

  /** Each mark has a colour of its own. */
  override _getColor(): null {
    return null;
  }

  /** Patterns are for the actual value's bar, which the renderer draws as any other. */
  override _completeConfig(config: WrapperConfig, point: DataPointInfo): void {
    const raw = point.getRawData();
    const position = point.getPosition()!;
    const rule = this._semanticMgr.analyzeDataPoint(
      'barColors',
      config.ctx,
      false,
      config.additionCtx,
    );
    const ruled: Record<string, string | undefined> = {
      ...Object(rule?.barColors),
      actualColor: config.graphic.fill,
    };

    config.marks = bulletParts(raw, this._gap.visible ? this._gap.type : undefined).map(
      (part): BulletMark => {
        const { className, name } = PARTS[part.kind];
        const box = this._boxOf(part, position);
        const fill = NameColorUtils.convertColor(
          ruled[`${name}Color`] || this._fillOf(part, point),
        );
        return {
          ...box,
          x: box.x - position.x,
          y: box.y - position.y,
          className,
          fill,
          isNegative: part.to < part.from,
        };
      },
    );
  }

  /** The box takes in the target, so that a label keeps clear of it. */
  override _additionalExtraData(data: NodeData, point: DataPointInfo): void {
    const { actualValues, targetValues } = point.getRawData();
    const parts = bulletParts(point.getRawData());
    const ends = parts.map(({ to }) => to);
    const bars = point.getPosition()!;
    const whole = this._between(bars, Math.min(0, ...ends), Math.max(0, ...ends));
    data.box = whole;

    const own = parts.find(({ kind }) => kind === 'actualValues');
    if (own) {
      const bar = this._boxOf(own, bars);
      const { side } = directionsOf(this.isHorizontal()).value;
      const isTowardsTarget = Number(actualValues) < 0 === Number(targetValues) < 0;
      const targetDistance = isTowardsTarget ? whole[side] - bars[side] : 0;
      data.actualBar = { ...bar, x: bar.x - whole.x, y: bar.y - whole.y };
      data.targetDistance = targetDistance;
      data.isContinued =
        (this._gap.visible && targetDistance > 0) ||
        parts.some((part) => part.kind !== 'targetValues' && isBeyond(part, own));
    }

    for (const { kind } of parts) {
      const { className, name } = PARTS[kind];
      if (name) {
        data[name] = this._measureOf(kind as BulletKind, point);
        data[className] = point
          .getConfig()
          ?.marks?.find((mark) => mark.className === className)?.fill;
      }
    }
    data.color = data[PARTS.actualValues.className] as string | undefined;
  }

  /** The forecast and the target have the whole thickness, and show beside the other bars. */
  private _boxOf({ kind, from, to }: BulletPart, slot: Box): Box {
    const { category, value } = directionsOf(this.isHorizontal());
    const { BAR_SHARE, TARGET_WIDTH } = metrics.BULLET;
    const box = this._between(slot, from, to);

    if (kind === 'targetValues') {
      const last = this._realSize[value.side] - TARGET_WIDTH;
      const start = box[value.key] - TARGET_WIDTH / 2;
      // on an edge of the plot it moves in, so as not to be cut
      box[value.key] =
        start < -TARGET_WIDTH || start > last + TARGET_WIDTH
          ? start
          : Math.max(Math.min(start, last), 0);
      box[value.side] = TARGET_WIDTH;
    } else if (kind !== 'forecastValues') {
      box[category.key] += (box[category.side] * (1 - BAR_SHARE)) / 2;
      box[category.side] *= BAR_SHARE;
    }
    return box;
  }

  /** The part of the slot between two values, long enough to be seen unless they are equal. */
  private _between(slot: Box, from: number, to: number): Box {
    const { scale } = this._data!.actualValues!;
    const { width, height } = this._realSize;
    const [start, end] = [scale.scale(from), scale.scale(to)];
    const box = this.isHorizontal()
      ? { ...slot, x: start * width, width: (end - start) * width }
      : { ...slot, y: (1 - end) * height, height: (end - start) * height };
    BarShapes.normalize(box, this.isHorizontal());
    return box;
  }

  private _fillOf({ kind }: BulletPart, point: DataPointInfo): string {
    if (kind === 'positiveGap') {
      return this._gap.positiveColor;
    }
    if (kind === 'negativeGap') {
      return FillPatternUtils.getPatternId(NameColorUtils.convertColor(this._gap.negativeColor));
    }

    const row = [...(point.getRawData().color ?? []), this._measureOf(kind, point)];
    return (this._data!.color!.scale as BulletColorScale).scale(row, kind);
  }

  /** Of each feed a series shows the measure at the position of its actual measure. */
  private _measureOf(kind: BulletKind, point: DataPointInfo): string | undefined {
    const position = this._data?.series?.[point.getSeriesIndex()].spec?.mndIdx ?? 0;
    return this._data?.[kind]?.metaData[position]?.id;
  }
}

/** Whether the first ends further from zero on the side to which the other runs. */
function isBeyond({ to }: BulletPart, other: BulletPart): boolean {
  return other.to < 0 ? to < other.to : to > other.to;
}

export default BulletPlot;
