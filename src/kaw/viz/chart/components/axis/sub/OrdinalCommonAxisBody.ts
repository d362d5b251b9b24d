import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import Edges from '../../../layout/Edges.ts';
import metrics from '../../../layout/metrics.ts';
import type CategoryScale from '../../../scales/CategoryScale.ts';
import type { Interval, LayerBands, Point, Size } from '../../contracts.ts';
import AxisBodyUtil, { type AxisBindingField } from '../../util/AxisBodyUtil.ts';
import BuildLayerUtil from '../../util/BuildLayerUtil.ts';
import ClippathUtil from '../../util/ClippathUtil.ts';
import cellFields from '../../util/labelLayers/cellFields.ts';
import type { LabelLayer, LabelLayoutConfig, OtherSizes } from '../../util/labelLayers/types.ts';
import type { AxisSettings } from '../AxisSettings.ts';
import type AxisCanvas from '../renderer/AxisCanvas.ts';
import OrdinalCommonBodyRenderer from '../renderer/OrdinalCommonBodyRenderer.ts';
import AxisComponent, { type AxisPreferredSize } from './AxisComponent.ts';
import CategoryLayers from './CategoryLayers.ts';

const CLASS = Constants.CSS.CLASS.AXIS;

/** The line, ticks and labels of an axis of categories. Its data is the category scale. */
export class OrdinalCommonAxisBody extends AxisComponent<CategoryScale> {
  _bindingFields: AxisBindingField[] | null = null;
  _otherSize: OtherSizes | null = null;
  _tickGroupNode: Selection | null = null;
  _labelGroupNode: Selection | null = null;
  /** The layers of the last build that are to be drawn. */
  _layers: LabelLayer[] | null = null;
  /** Ticks stay although they are closer than looks good. */
  _forceTicks = false;
  /** The thickness that the layout has offered last. */
  _room = Infinity;
  private _hasNegativeValue = false;
  /** The thickness that a single layer has asked for, of the room that it was offered. */
  private _grantedBand = 0;
  private _offset: Point = { x: 0, y: 0 };
  private _bodyRenderer = new OrdinalCommonBodyRenderer();
  private readonly _builder = new CategoryLayers(this);

  setBodyRenderer(renderer: OrdinalCommonBodyRenderer): this {
    this._bodyRenderer = renderer;
    return this;
  }

  setBindingFields(fields: AxisBindingField[] | null | undefined): this {
    this._bindingFields = fields ?? null;
    return this;
  }

  setHasNegativeValue(hasNegativeValue: boolean): this {
    this._hasNegativeValue = hasNegativeValue;
    return this;
  }

  override setOffset(offset: Partial<Point>): void {
    const { x = 0, y = 0 } = offset;

    if (x !== this._offset.x || y !== this._offset.y) {
      this._offset = { x, y };
      this._update();
      AxisBodyUtil.setTransform(this, this._offset);
    }
  }

  /** Several layers share the room; a single one takes what it can get. */
  isFlexibleLayers(): boolean {
    return (this._layers?.length ?? 0) > 1;
  }

  /** The width of the component before the axis, under which leaning labels may reach. */
  getAdditionalWidth(): number {
    const { valueAxis, categoryAxis2, leftCallouts } = this._otherSize ?? {};
    return [valueAxis, categoryAxis2, leftCallouts].find((size) => size?.width)?.width ?? 0;
  }

  /** How far the first leaning label would like to reach beyond the axis' start. */
  getOverhang(): { start: number; end: number } {
    const [layer] = this._layers ?? [];
    const first = layer?.cells.find(({ isVisible }) => isVisible);
    const text = first?._preferredSize?.textSize;
    if (!text || !this._needExtened() || this._position !== 'bottom') {
      return { start: 0, end: 0 };
    }
    const angle = (layer.rotationAngle! * Math.PI) / 180;
    const length = Math.min(text.width, this._grantedBand / Math.sin(angle));
    const reach = length * Math.cos(angle) + text.height * Math.sin(angle);

    return { start: Math.min(reach - first.middle, this._leaningWidth()), end: 0 };
  }

  getAvailableLayersNumber(): number {
    return this._getAvailableLayers().length;
  }

  override getPreferredSize(hint?: Size): AxisPreferredSize {
    const { EMPTY_THICKNESS } = metrics.AXIS;
    const { length, thickness } = Edges.orientation(this._position);
    const room = (this._room = hint?.[thickness] ?? Infinity);

    this._layers = this._data && this.visible() ? this._buildLayers(this._data) : null;
    const along = this._layers ? (hint ?? this._size)[length] : 0;
    if (!this._layers?.length) {
      return this._preferredSize([along, along], [EMPTY_THICKNESS, EMPTY_THICKNESS]);
    }

    const [{ minLayerBand, layerBand }] = this._layers;
    if (this.isFlexibleLayers()) {
      const most = BuildLayerUtil.flexibleLayoutLayers(this._layers.map(bandsOf), true, room);
      return this._preferredSize([along, along], [minLayerBand, most], this._layers.map(bandsOf));
    }
    const spacings: Interval[] = [{ interval: minLayerBand, type: 'step' }];
    if (minLayerBand < layerBand) {
      spacings.push({ interval: layerBand - minLayerBand, type: 'range' });
    }
    const most = (this._grantedBand = minLayerBand <= room ? Math.min(layerBand, room) : 0);
    return this._preferredSize(
      [along, along],
      [minLayerBand, most],
      most > 0 ? spacings : undefined,
    );
  }

  /** The offset that brings the category of this context to the end of the visible part. */
  getLabelOffsetByCtx(context: DataContext): Partial<Point> | null {
    const { along, length } = Edges.orientation(this._position);
    const { band } = cellFields(this._isVertical());

    this._layers ??= this._data && this._buildLayers(this._data);
    const cell = this._layers
      ?.at(-1)
      ?.cells.findLast(({ ctx }) => Object.keys(ctx).every((key) => ctx[key] === context[key]));
    return cell ? { [along]: this._size[length] - cell.cellStart - cell[band] } : null;
  }

  override render(selection: Selection): void {
    super.render(selection);
    for (const name of [CLASS.LINE_GROUP, CLASS.TICK_GROUP, CLASS.LABEL_GROUP]) {
      selection.child(name)?.remove();
    }
    this._tickGroupNode = this._labelGroupNode = null;
    this._clip(selection);
    if (!this._data || !this.visible() || !this._isSpaceEnough()) {
      return;
    }

    const canvas = this._canvas();
    const { axisTick, axisLine, label } = canvas.settings;
    if (axisTick?.visible || axisTick?.shortTickVisible) {
      this._tickGroupNode = selection.append('g', { class: CLASS.TICK_GROUP });
    }
    if (axisLine?.visible) {
      const group = selection.append('g', { class: CLASS.LINE_GROUP });
      this._bodyRenderer.drawLines(group, this._canvas(this._lineSettings(canvas.settings)));
    }
    if (label?.visible) {
      this._labelGroupNode = selection.append('g', { class: CLASS.LABEL_GROUP });
    }
    this._draw(canvas);

    if (this._offset.x || this._offset.y) {
      AxisBodyUtil.setTransform(this, this._offset);
    }
  }

  override destroy(): void {
    super.destroy();
    this._layers = this._bindingFields = this._otherSize = null;
    this._tickGroupNode = this._labelGroupNode = null;
  }

  _buildLayers(scale: CategoryScale): LabelLayer[] {
    return this._builder.build(scale);
  }

  /** A subclass answers a changed copy where its labels are measured otherwise than the settings say. */
  _adaptLayoutConfig(config: LabelLayoutConfig): LabelLayoutConfig {
    return config;
  }

  /** Draws ticks and labels anew into the groups of the last render. */
  _update(rebuild = false): void {
    if (!(this._tickGroupNode || this._labelGroupNode) || !this._data || !this.visible()) {
      return;
    }
    if (rebuild) {
      this._layers = this._buildLayers(this._data);
    }
    if (this._isSpaceEnough()) {
      this._draw(this._canvas());
    }
  }

  /** The layers that fit the thickness which the layout has given. */
  _getAvailableLayers(): LabelLayer[] {
    const layers = this._layers ?? [];
    const room = NumberUtils.round(this._realSize[Edges.orientation(this._position).thickness]);

    if (!this.isFlexibleLayers()) {
      return layers.filter(({ minLayerBand }) => minLayerBand <= room);
    }
    const isEmptyAllowed = this._builder.isAllowEmptySegement();
    BuildLayerUtil.flexibleLayoutLayers(layers, this._isVertical(), room, isEmptyAllowed);
    return layers.filter(({ isVisible, layerBand }) => isVisible && layerBand > 0);
  }

  /** Whether the labels lean, and so reach beyond the axis' start. */
  _needExtened(): boolean {
    const [first] = this._layers ?? [];
    return Boolean(first?.rotated) && first.rotationAngle !== 90;
  }

  /** For each layer the boundaries of its cells. They are rounded, so that layers share them. */
  _getTicks(layers: readonly LabelLayer[]): number[][] {
    return layers.map(({ cells }) => [
      0,
      ...cells.map(({ cellEnd }) => NumberUtils.round(cellEnd)),
    ]);
  }

  private _leaningWidth(): number {
    return this._needExtened()
      ? this.getAdditionalWidth() + (this._otherSize?.free?.width ?? 0)
      : 0;
  }

  private _clip(selection: Selection): void {
    const { width, height } = this._size;
    const isVertical = this._isVertical();
    const first = this._layers?.[0]?.cells.find(({ isVisible }) => isVisible)?.start ?? 0;
    const left = 1 + Math.max(this._leaningWidth(), isVertical ? 0 : -first);
    const above = isVertical ? metrics.AXIS.LABEL_OVERHANG.letters : 1;
    const id = ClippathUtil.drawClippath(
      selection,
      left + width + 1,
      height + 2 * above,
      -left,
      -above,
    );
    selection.attr('clip-path', `url(#${id})`);
  }

  /** Where the zero line runs through the plot, the axis line may step back behind it. */
  private _lineSettings(settings: AxisSettings): AxisSettings {
    const gridline = this._properties.origin.proxy('plotArea.gridline');
    return this._hasNegativeValue && gridline.get('zeroLine.unhighlightAxis')
      ? { ...settings, color: gridline.get<string>('color') }
      : settings;
  }

  private _draw(canvas: AxisCanvas): void {
    const layers = this._getAvailableLayers();
    const frame = {
      offset: this._offset,
      windowSize: this._windowSize,
      positionInWindow: this._positionInWindow,
    };

    if (this._tickGroupNode) {
      const ticks = this._getTicks(layers);
      this._bodyRenderer.drawTicks(
        this._tickGroupNode,
        layers,
        ticks,
        frame,
        canvas,
        this._forceTicks,
      );
    }
    if (this._labelGroupNode) {
      this._bodyRenderer.drawLabels(this._labelGroupNode, layers, frame, canvas, {
        additionalWidth: this._leaningWidth(),
        hasHiddenInnerLayers: layers.at(-1)?.cells[0]?.children !== undefined,
      });
    }
  }
}

function bandsOf({ minLayerBand, niceLayerBand, maxLayerBand }: LabelLayer): LayerBands {
  return { minLayerBand, niceLayerBand, maxLayerBand };
}

export default OrdinalCommonAxisBody;
