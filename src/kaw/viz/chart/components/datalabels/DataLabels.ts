import type { FieldMetadata, MeasureResult } from '../../../framework/chartmodel/types.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import type { DynamicScale } from '../../../framework/scale/DynamicScaleProcessor.ts';
import metrics from '../../layout/metrics.ts';
import type ValueScale from '../../scales/ValueScale.ts';
import type { ChartData } from '../../views/ChartData.ts';
import BaseComponent from '../BaseComponent.ts';
import type { Box, Point, Size } from '../contracts.ts';
import type { LabelCell } from '../util/labelLayers/types.ts';
import BoxIndex from './BoxIndex.ts';
import buildDataLabelText, { type Wording } from './buildDataLabelText.ts';
import DrawnPoint from './DrawnPoint.ts';
import Label from './Label.ts';
import LabelPaints from './LabelPaints.ts';
import NearbyMarks from './NearbyMarks.ts';
import Placement from './Placement.ts';
import type {
  DataLabelOptions,
  DataLabelSettings,
  LabelInfo,
  LabelStyle,
  PointData,
} from './types.ts';

const MEASURE_FEEDS = ['valueAxis', 'valueAxis2', 'actualValues', 'size', 'weight', 'color'];

const plainValue: Wording = {
  getTypes: () => ['value'],
  mergeDataLabels: ([text = '']) => text,
};

/**
 * The labels of one plot. A pass words and places a label for each drawn data point, shortens and
 * thins them, and draws those that are left. The families of plots override single steps; here a label
 * shows the value and stands above its mark.
 */
export class DataLabels extends BaseComponent<ChartData, DataLabelOptions> {
  readonly _horizontal = Boolean(this._options.horizontal);
  readonly _wording: Wording = plainValue;
  /** Of a percentage without a format, where it is not to have the usual one. */
  _shareDecimals: number | undefined;
  /** A data point whose text is empty gets no label. */
  _ignoreEmptyDataLabel = false;

  /** Labels stand on all sides of their marks. */
  readonly _isScattered: boolean = false;

  /** From values to pixels; only plots with a zero line give it. */
  _gridlineScale: ValueScale | undefined;
  private _dataShapesGroupNode: Element | undefined;
  private _background: string | undefined;
  private _drawn: readonly Label[] = [];

  // Of the present pass
  _settings: DataLabelSettings = {};
  _paints!: LabelPaints;
  _marks!: NearbyMarks;
  /** The value axis runs downwards or to the left. */
  _isReversed = false;
  private _group!: Selection;
  private _measures = new Map<string | undefined, FieldMetadata>();
  private _dynamicScale: DynamicScale | undefined;

  get drawn(): readonly Label[] {
    return this._drawn;
  }

  /** The group of the data points, which lies in what is rendered into. */
  setDataShapesGroupNode(group: Element): void {
    this._dataShapesGroupNode = group;
  }

  setGridlineScale(scale: ValueScale): void {
    this._gridlineScale = scale;
  }

  /** The colour behind the marks. */
  setBackgroundColor(color: string): void {
    this._background = color;
  }

  /**
   * Labels all data points of the group, in place of the labels that are there. Those that a
   * scroll has added are no special case, since they may hide or uncover their neighbours' labels.
   */
  override render(selection: Selection): void {
    super.render(selection);
    selection.child(Constants.CSS.CLASS.DATALABEL_GROUP)?.remove();
    this._settings = this.properties<DataLabelSettings>();
    this._drawn = [];

    if (this._isVisible() || this._runtime.semanticManager().hasDataPointDataLabelStyle()) {
      const common = this._beginPass(selection);
      const group = this._dataShapesGroupNode ?? selection.node;
      const labels = this._layOut(
        DrawnPoint.allIn(group, selection.node, this._data?.rawData.dataModel),
      );

      this.updateColor(labels);
      for (const label of labels) {
        label.draw(this._group, common);
        if (label.dataPoint.data.patternFill && !this.isDataLabelOutOfDataPoint(label)) {
          label.drawPlate();
        }
      }
      this._afterRender(labels);
      this._drawn = labels;
    }
  }

  // The steps of a pass

  _isVisible(): boolean {
    return Boolean(this._settings.visible);
  }

  /** The labels to draw. */
  _layOut(points: DrawnPoint[]): Label[] {
    this._marks = new NearbyMarks(points, {
      axis: this._isScattered ? undefined : this._horizontal ? 'x' : 'y',
      isMarker: (point) => this._isMarker(point),
      isTurned: ({ value }) => this._directionOf(Number(value)) < 0,
      mayCrossBars: (point) => this.allowIntersectionCheck(point),
    });
    const labels = this._beforeRender(points).flatMap((point) => this._placedLabel(point) ?? []);

    this.truncateText(labels);
    return this._settings.hideWhenOverlap
      ? this.hideConditional(
          labels.filter((label) => !this._seemsOthers(label)),
          points,
        )
      : labels;
  }

  /** The data points that get labels. A semantic rule goes before the setting. */
  _beforeRender(points: DrawnPoint[]): DrawnPoint[] {
    const semantics = this._runtime.semanticManager();
    const { visible } = this._settings;

    if (!semantics.hasDataPointDataLabelStyle()) {
      return visible ? points : [];
    }
    return points.filter(({ context, addition }) => {
      const rule = semantics.analyzeDataPointDataLabel(context, addition)?.dataLabel;
      if (rule === undefined) {
        return visible;
      }
      return rule && typeof rule === 'object' && 'visible' in rule ? rule.visible : rule;
    });
  }

  _getDataLabelInfo(point: DrawnPoint): LabelInfo {
    return this._infoOf(point.context.measureNames, point.value);
  }

  drawZero(_point: DrawnPoint): boolean {
    return true;
  }

  _getColorText(_info: LabelInfo, _point: DrawnPoint): string | undefined {
    return undefined;
  }

  _getStyle(point: DrawnPoint): LabelStyle {
    return this._paints.styleFor(point.data.color);
  }

  /** Nothing for a label that is not to be shown. */
  _computeDataLabelTranslate(label: Label): Point | undefined {
    const position = this._computeDataLabelPosition(label);
    return position && this._forceInner(position, label);
  }

  /** Where the label belongs, whatever the edges of the plot. */
  _computeDataLabelPosition({ dataPoint, box }: Label): Point | undefined {
    return Placement.at('up', dataPoint.box, box);
  }

  truncateText(_labels: Label[]): void {}

  /** The labels that stay. Families drop their own cases and hand the rest on. */
  hideConditional(labels: Label[], _points: DrawnPoint[]): Label[] {
    return this.detectAndRemoveOverlappedDataLabel(labels);
  }

  /** Whether a reader would take the label for that of another mark, or its own marker hides a digit. */
  _seemsOthers({ ink, dataPoint }: Label): boolean {
    return this._marks.claim(ink, dataPoint);
  }

  /** Whether the mark is not a bar, but a sign at its value. */
  _isMarker({ data }: DrawnPoint): boolean {
    return data.type === 'line';
  }

  /** Whether the label of this data point may lie on bars that don't end there. */
  allowIntersectionCheck(_point: DrawnPoint): boolean {
    return false;
  }

  isDataLabelOutOfDataPoint(label: Label): boolean {
    return !Placement.contains(label.dataPoint.box, label.ink);
  }

  /** Labels on their marks stand out against them; the others keep the fill of their style. */
  updateColor(labels: Label[]): void {
    if (!this._paints.isFixedEverywhere()) {
      for (const label of labels.filter((one) => !this.isDataLabelOutOfDataPoint(one))) {
        label.fill = this._paints.fillOn(this._groundOf(label.dataPoint));
      }
    }
  }

  /** The paint beneath a label that lies on this data point. */
  _groundOf(point: DrawnPoint): PointData {
    return point.data;
  }

  /** The labels have their nodes. */
  _afterRender(_labels: Label[]): void {}

  // What the families build on

  /** All of the plot, also what is scrolled out of sight. */
  _getPlotSize(): Size {
    return {
      width: this._realSize.width || this._size.width,
      height: this._realSize.height || this._size.height,
    };
  }

  /** 1 where the mark of this value grows upwards or to the right, -1 the other way, 0 for none. */
  _directionOf(value: number): number {
    return Math.sign(this._isReversed ? -value : value);
  }

  _forceInner(position: Point, { box }: Label): Point {
    return Placement.forceInner(position, box, this._getPlotSize());
  }

  _infoOf(key: string | undefined, value: unknown): LabelInfo {
    const { name, unit } = this._measures.get(key) ?? {};
    return { key, name, value: value ?? null, unit, dynamicScale: this._dynamicScale };
  }

  _buildDataLabelText(info: LabelInfo, point: DrawnPoint): string {
    const { type, formatString, unitFormatType } = this._settings;

    return buildDataLabelText(info, {
      wording: this._wording,
      type,
      format: formatString,
      measureFormat: this._measures.get(info.key)?.formatString,
      unitFormatType,
      shareDecimals: this._shareDecimals,
      colorText: this._getColorText(info, point),
    });
  }

  /** A label that is measured, but not placed yet. */
  _createLabel(point: DrawnPoint, info: LabelInfo, styles = this._getStyle(point)): Label {
    const label = new Label(point, info, this._buildDataLabelText(info, point), styles);
    const { renderer } = this._settings;
    const content =
      typeof renderer === 'function' &&
      renderer({
        dataLabelInfo: info,
        val: info.value,
        text: label.text,
        ctx: point.context,
        styles: { ...styles },
        horizontal: this._horizontal,
        plotSize: this._getPlotSize(),
        dataPointWidth: point.box.width,
        dataPointHeight: point.box.height,
      });

    if (content) {
      label.setContent(content, this._group);
    }
    return label;
  }

  /**
   * Which of two labels stays where they overlap: the greater, or else the later. Beside lying bars, the
   * number of one that has no name is read as that of the next name.
   */
  _compare(a: Label, b: Label): number {
    return Number(a.isNamed) - Number(b.isNamed);
  }

  /** By the lengths of their bars. Those of small values are all equally long, so their values decide. */
  _compareLengths(a: Label, b: Label): number {
    const length = this._horizontal ? 'width' : 'height';
    return (
      a.dataPoint.box[length] - b.dataPoint.box[length] || Math.abs(a.value) - Math.abs(b.value)
    );
  }

  /** Leaves out labels that overlap greater or later ones. A hidden one hides no other. */
  detectAndRemoveOverlappedDataLabel(labels: Label[]): Label[] {
    if (this._horizontal) {
      this._noteNames(labels);
    }
    const taken = new BoxIndex<Label>();
    const isFree = (label: Label) => {
      const hasRoom = !taken.overlaps(this._roomFor(label));
      if (hasRoom) {
        taken.add(label.bounds, label);
      }
      return hasRoom;
    };
    const greatestFirst = [...labels]
      .reverse()
      .sort((a, b) => Number(a.isAside) - Number(b.isAside) || this._compare(b, a));
    const shown = new Set(greatestFirst.filter(isFree));

    return labels.filter((label) => shown.has(label));
  }

  /** What other labels have to leave free: beside each other without a gap, two numbers look like one. */
  private _roomFor({ bounds }: Label): Box {
    const fontSize = Number.parseFloat(String(this._settings.style?.fontSize)) || 0;
    const gap = fontSize * metrics.DATALABEL.HORIZONTAL_OVERLAPPING_PADDING;

    return { ...bounds, x: bounds.x - gap, width: bounds.width + 2 * gap };
  }

  /** Answers the style that the new group of labels has. */
  private _beginPass(selection: Selection): LabelStyle {
    const fields = MEASURE_FEEDS.flatMap(
      (feed) => (this._data?.[feed] as MeasureResult | undefined)?.metaData ?? [],
    );
    const [start = 0, end = 1] = this._data?.valueAxis?.scale?.getRange?.() ?? [];

    this._isReversed = start > end;
    this._measures = new Map(fields.reverse().map((field) => [field.id, field]));
    this._dynamicScale = this._runtime.statusManager().get<DynamicScale>('dynamicScale');
    this._paints = new LabelPaints(this._runtime.effectManager(), this._settings, this._background);

    const common = this._paints.styleFor();
    const { cssString, ...attributes } = common;
    this._group = selection.append('g', {
      class: Constants.CSS.CLASS.DATALABEL_GROUP,
      ...attributes,
      'text-anchor': this._runtime.envManager().textAnchor(),
      // a custom interaction may listen on the labels
      'pointer-events': this._runtime.statusManager().get('hasCustomization') ? null : 'none',
    });
    return common;
  }

  private _noteNames(labels: readonly Label[]): void {
    const names = this._runtime.statusManager().get<LabelCell[] | undefined>('plot.names') ?? [];

    for (const label of labels) {
      const { y, height } = label.dataPoint.box;
      const middle = y + height / 2;
      label.isNamed = names.some(
        ({ cellStart, cellEnd }) => cellStart < middle && middle < cellEnd,
      );
    }
  }

  private _placedLabel(point: DrawnPoint): Label | undefined {
    const info = this._getDataLabelInfo(point);
    if (info.value === 0 && !this.drawZero(point)) {
      return undefined;
    }
    const label = this._createLabel(point, info);
    const translation =
      (label.text || !this._ignoreEmptyDataLabel) && this._computeDataLabelTranslate(label);

    return translation ? Object.assign(label, { translation }) : undefined;
  }
}

export default DataLabels;
