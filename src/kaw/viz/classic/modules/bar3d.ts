/*
 * Turns series of values into boxes that stand in a space with three axes. Parsing flattens the
 * series into points that carry their category and series index, and sets the domains of three
 * scales, which sizing then gives their ranges. Drawing hands the points to one shared cube
 * renderer, with a matrix that joins the place of a box to the matrix set from outside. That outer
 * matrix also decides the order of the boxes. Highlighting works on the drawn nodes alone and
 * swaps their class, border and style by state.
 */
import { Color } from '../../../base/color/Color.ts';
import ColorSpaces from '../../../base/color/ColorSpaces.ts';
import LangManager from '../../framework/common/lang/LangManager.ts';
import CSSUtils from '../base/utils/CSSUtils.ts';
import splitMeasureValuesGroups, {
  type PlotPoint,
} from '../data/handler/splitMeasureValuesGroups.ts';
import type { ContinuousScale } from '../svg/continuousScale.ts';
import NodeSelection from '../svg/NodeSelection.ts';
import type { OrdinalScale } from '../svg/ordinalScale.ts';
import scale from '../svg/scale.ts';
import Constants from '../util/Constants.ts';
import DrawUtil from '../util/DrawUtil.ts';
import NumberUtils from '../util/NumberUtils.ts';
import BasePlot, { type RenderOptions } from './plot/BasePlot.ts';
import cube from './threeD/cube.ts';
import dimensionRecord, { type DimensionRecord } from './threeD/dimensionRecord.ts';
import ProjectionMatrix from './threeD/ProjectionMatrix.ts';
import Vector3D from './threeD/Vector3D.ts';

/** One box. */
interface BarPoint {
  data: PlotPoint;
  /** The category, and the series. */
  aa1: number;
  aa2: number;
}

/** What an axis along an edge of the plot shows. */
export interface SpaceAxis {
  scale: ContinuousScale | OrdinalScale;
  /** Of an axis of values. */
  title?: string;
  /** Of an axis of categories or series. */
  labels?: DimensionRecord;
}

type State = 'normal' | 'selected' | 'deselected' | 'hovered';

const { DATAPOINT, MORPHABLEDATAPOINT, DATAPOINTDEFAULT, DATAPOINTSELECTED, DATAPOINTHOVER } =
  Constants.CSS.CLASS;
const SHAPE = 'v-datashape';
/** On each side of a box, as a share of its thickness. */
const GAP = 0.5;
/**
 * Factors for the lightness of a box's colour: a lightness of 0.5 becomes 0.53 on the light side
 * and 0.47 on the dark one.
 */
const [LIGHT, DARK] = [1.06, 0.94];
/** Of a border in comparison with its box. */
const SHADE = { factor: 0.7, constant: 0 };
const CLASSES = {
  normal: DATAPOINTDEFAULT,
  selected: DATAPOINTSELECTED,
  deselected: DATAPOINTDEFAULT,
  hovered: DATAPOINTHOVER,
};
const STYLES = {
  normal: '',
  selected: 'stroke-width:1',
  deselected: 'opacity:0.4',
  hovered: 'stroke-width:2',
};

/** Boxes in a space: categories side by side, and series one behind the other. */
export class Bar3D extends BasePlot {
  private _points: BarPoint[] = [];
  /** Of the categories and the series. */
  private _labels: DimensionRecord[] = [];
  private readonly _categoryScale = scale.ordinal();
  private readonly _seriesScale = scale.ordinal();
  private readonly _valueScale = scale.linear();
  private readonly _cube = cube();
  private _matrix = new ProjectionMatrix();

  // What the container asks for, and gives

  /** Series stand as far apart as categories. */
  depth(): number {
    // Three series with category bands of 40 give a depth of 120. The category scale needs its
    // range before this is asked.
    return this._seriesScale.domain().length * this._categoryScale.rangeBand();
  }

  matrix(matrix?: ProjectionMatrix): unknown {
    if (!matrix) {
      return this._matrix;
    }
    // Only stored here; the boxes follow it at the next drawing, which reads it for their places
    // and their order.
    this._matrix = matrix;
    return this;
  }

  /** The names of the measures. */
  valueScaleTitle(): string;
  valueScaleTitle(title: unknown): this;
  valueScaleTitle(...given: [unknown?]): string | this {
    // Counts the arguments instead of testing the value, so even an explicit undefined is taken as
    // a title to set. A given title is ignored, since the text comes from the data.
    if (given.length > 0) {
      return this;
    }
    const measures = this._data?.getMeasureValuesGroupDataByIdx(0)?.values ?? [];
    return measures.map(({ col }) => col ?? LangManager.get('IDS_ISNOVALUE')).join(' & ');
  }

  /** By the direction in which they run. */
  axes(): Record<'x' | 'y' | 'z', SpaceAxis> {
    const [categories, series] = this._labels;
    const values = { scale: this._valueScale, title: this.valueScaleTitle() };
    const members = { scale: this._categoryScale, labels: categories };

    return {
      x: this._isVertical ? members : values,
      y: this._isVertical ? values : members,
      z: { scale: this._seriesScale, labels: series },
    };
  }

  colorPalette(): string[] {
    return this._props.colorPalette;
  }

  shapePalette(): string[] {
    return ['squareWithRadius'];
  }

  // What a plot is made of

  parseData(): void {
    const { MG1 } = splitMeasureValuesGroups(this._data!);
    const points = MG1.flatMap((series, aa2) => series.map((data, aa1) => ({ data, aa1, aa2 })));
    const values = points.flatMap(({ data: { val } }) => (NumberUtils.isNoValue(val) ? [] : val!));
    // Starting from zero on both sides keeps zero in the domain, where the boxes have their foot:
    // 5 and 8 give 0 to 8, and -3 alone gives -3 to 0. Points without a value have been dropped
    // before.
    const [low, high] = values.reduce(
      ([least, most], value) => [Math.min(least, value), Math.max(most, value)],
      [0, 0],
    );

    this._dataStructureChange ||= points.length !== this._points.length;
    this._dataValueChange = true;
    this._points = points;
    this._labels = [0, 1].map((index) =>
      dimensionRecord(this._data!.getAnalysisAxisDataByIdx(index)),
    );
    this._categoryScale.domain([...(MG1[0] ?? []).keys()]);
    this._seriesScale.domain([...MG1.keys()]);
    // With no values, or only zeros, both ends would be 0 and the scale would have no extent, so
    // the upper end becomes 1.
    this._valueScale.domain([low, low === high ? 1 : high]);
  }

  makeScales(): void {
    const [width, height] = [this._width!, this._height!];

    // Lying boxes count their categories upwards from the bottom, hence the reversed range. The
    // drawing order relies on this when it looks along negative y.
    this._categoryScale.rangeBands(this._isVertical ? [0, width] : [height, 0]);
    this._valueScale.range(this._isVertical ? [height, 0] : [0, width]);
    // Has to follow the category scale, because the depth is computed from its band.
    this._seriesScale.rangeBands([0, this.depth()]);
  }

  /** A flag in place of the options draws anew without telling of it. */
  override render(selection: NodeSelection, isRedraw?: boolean | RenderOptions): this {
    return super.render(selection, { isSilent: isRedraw === true });
  }

  /** The boxes may reach beyond the front of the plot. */
  override drawArea(): void {}

  draw(): [] {
    const { colorPalette, drawingEffect } = this._props;
    // With a gap of half a thickness on each side, a box takes half the band: a band of 40 gives a
    // box of 20 and two gaps of 10.
    const thickness = this._categoryScale.rangeBand() / (1 + 2 * GAP);
    const colorOf = ({ aa2 }: BarPoint): string => colorPalette[aa2 % colorPalette.length];
    // The distance in pixels is made positive, since a standing scale runs downwards and values
    // can be negative. A missing value gives length 0, and its depth is 0 as well.
    const lengthOf = ({ data: { val } }: BarPoint) =>
      NumberUtils.isNoValue(val) ? 0 : Math.abs(this._valueScale(val!) - this._valueScale(0));

    this._cube
      .width(this._isVertical ? thickness : lengthOf)
      .height(this._isVertical ? lengthOf : thickness)
      .depth(({ data }: BarPoint) => (NumberUtils.isNoValue(data.val) ? 0 : thickness))
      .matrix((point: BarPoint) => this._matrixOf(point, thickness))
      .color(colorOf)
      .originalcolor(colorOf)
      .colorlightC((point: BarPoint) => shade(colorOf(point), LIGHT))
      .colordarkC((point: BarPoint) => shade(colorOf(point), DARK))
      .effectManager(this._effectManager)
      .drawingEffect(drawingEffect);

    // The key is category and series, not the place in the list, because that place shifts when
    // the matrix turns. The data point is bound to its plain data only after the cube has run, as
    // the cube's accessors need the indices too.
    this._datashapesgroup!.selectAll(`:scope > .${SHAPE}`)
      .join('g', this._backToFront(), { class: SHAPE }, ({ aa1, aa2 }) => `${aa1} ${aa2}`)
      .call(this._cube)
      .select(`.${DATAPOINT}`)
      .each(({ data }, _index, _group, node) => NodeSelection.of(node).datum(data));
    this._show(this.marks(), 'normal');
    return [];
  }

  fillOf(fillColor: string): string {
    return this._effectManager.register({ fillColor, drawingEffect: this._props.drawingEffect });
  }

  override highlight(nodes: Element | readonly Element[], isHover = false): void {
    this._show([nodes].flat(), isHover ? 'hovered' : 'selected');
  }

  override unhighlight(
    nodes: Element | readonly Element[],
    isStillSelected = false,
    isNoneSelected = false,
  ): void {
    // Being still selected wins over an empty selection; a node is dimmed only if neither holds.
    this._show(
      [nodes].flat(),
      isStillSelected ? 'selected' : isNoneSelected ? 'normal' : 'deselected',
    );
  }

  override clear(isGray?: unknown): void {
    // Only null and undefined bring back the normal look. Any other argument, even false, dims the
    // boxes.
    this._show(this.marks(), (isGray ?? null) === null ? 'normal' : 'deselected');
  }

  override destroy(): void {
    this._points = [];
    super.destroy();
  }

  private get _isVertical(): boolean {
    return this._props.direction !== 'horizontal';
  }

  /** Puts a box into its place, and leads from there to the screen. */
  private _matrixOf({ data, aa1, aa2 }: BarPoint, thickness: number): ProjectionMatrix {
    const gap = thickness * GAP;
    const value = NumberUtils.isNoValue(data.val) ? 0 : data.val!;
    const [across, foot] = [this._categoryScale(aa1) + gap, this._valueScale(0)];
    // The smaller pixel is the start, whichever way the value points. On a standing plot 100 high
    // with a domain of 0 to 10, the value 4 lies at 60 and the foot at 100, so the box starts at
    // 60 and is 40 long.
    const start = Math.min(this._valueScale(value), foot);
    const [x, y] = this._isVertical ? [across, start] : [start, across];

    return new ProjectionMatrix()
      .translate(x, y, this._seriesScale(aa2) + gap)
      .transform(this._matrix);
  }

  /** Those in front are drawn over those behind. */
  private _backToFront(): BarPoint[] {
    const awayAlong = (x: number, y: number, z: number) =>
      Math.sign(new Vector3D(x, y, z).transform(this._matrix).value(2));
    const categories = this._isVertical ? awayAlong(1, 0, 0) : awayAlong(0, -1, 0);
    const series = awayAlong(0, 0, 1);

    // A positive sign puts higher indices first, and so behind; a negative one reverses that. If
    // the series sign is 0, the first term is 0 and the categories decide.
    return this._points.toSorted(
      (a, b) => series * (b.aa2 - a.aa2) || categories * (b.aa1 - a.aa1),
    );
  }

  private _show(nodes: readonly Element[], state: State): void {
    for (const node of nodes) {
      const hasBorder = state === 'selected' || state === 'hovered';
      const color = hasBorder && DrawUtil.getColorString(node.querySelector('rect')!);
      const border = color && DrawUtil.colorLinerTransform(this._effectManager, SHADE, color);

      // Replaces the whole class attribute, so a class that was added to the node elsewhere is
      // lost with each change of state.
      node.setAttribute('class', `v-cube ${DATAPOINT} ${MORPHABLEDATAPOINT} ${CLASSES[state]}`);
      node.setAttribute('stroke', border ? DrawUtil.rgb2Hex(border) : 'none');
      CSSUtils.setDOMStyle(node, STYLES[state]);
    }
  }
}

function shade(color: string, factor: number): string {
  const { r, g, b } = Color.parse(color);
  const [hue, saturation, lightness] = ColorSpaces.rgbToHsl(r, g, b);
  // Lightness is capped at 1, so a very light colour turns white at most: 0.96 times 1.06 would
  // otherwise exceed the range.
  return new Color(ColorSpaces.hslToRgb(hue, saturation, Math.min(lightness * factor, 1))).toHex();
}

export default Bar3D;
