/*
 * Works out the statistics of the boxes in arrange and keeps them in one flat list, which scaling,
 * drawing and the lookup of data share. The list runs through the series of one category before
 * the next category, so a box's index is enough to find both. Since makeScales and draw read what
 * arrange has stored, arrange has to come first. Two scales cover the same extent: one with a band
 * for each box, to place it, and one with a band for each category, which the axes read.
 */
import type { SeriesGroups } from '../data/handler/splitMeasureValuesGroups.ts';
import type { LabelColumn, NamedPoint } from '../data/types.ts';
import type { Interval } from '../svg/continuousScale.ts';
import type { OrdinalScale } from '../svg/ordinalScale.ts';
import scale from '../svg/scale.ts';
import barInBand from './plot/barInBand.ts';
import boxCategories from './plot/boxCategories.ts';
import boxRecord from './plot/boxRecord.ts';
import boxStates from './plot/boxStates.ts';
import boxStatistics, { type BoxStatistics } from './plot/boxStatistics.ts';
import drawBox from './plot/drawBox.ts';
import type { StretchableScales } from './plot/PlotGestures.ts';
import SeriesPlot from './plot/SeriesPlot.ts';
import defaultSelectionUtil from './util/defaultSelectionUtil.ts';

type Nodes = Element | readonly Element[];

/** Of its band, which a box has. */
const SHARE = 1 / 2;
const OUTLIER = { color: '#000000', reach: 5 };

/**
 * Boxes that show how the members of the innermost dimension are spread: one for each member of the
 * others and each series. With a single dimension there is one box for each series.
 */
export abstract class BaseBoxplot extends SeriesPlot {
  /** A band for each category; `_categoryScale` has one for each box. */
  override _dimensionScale: OrdinalScale = scale.ordinal();
  /** By category, and then by series. */
  private _boxes: BoxStatistics[] = [];
  private _labels: LabelColumn[] = [];

  /**
   * Answers the reach of the values for the first value axis; the second gets [0, 0].
   */
  arrange({ MG1 }: SeriesGroups): [Interval, Interval] {
    const columns = this._data!.getAnalysisAxisDataByIdx(0)?.values ?? [];
    const { runs, labels } = boxCategories(columns, MG1[0]?.length ?? 0);

    this._labels = labels;
    // The end of a run is exclusive. Runs 0 to 3 and 3 to 5 with two series give four boxes: both
    // series of the first run, then both of the second.
    this._boxes = runs.flatMap(({ start, end }) =>
      MG1.map((series) => boxStatistics(series.slice(start, end))),
    );
    return [endsOf(this._boxes), [0, 0]];
  }

  override makeScales(): void {
    super.makeScales();
    // Without labels there are two bands, since 0 rows count as missing here.
    const count = this._labels[0]?.rows.length || 2;

    this._dimensionScale = scale
      .ordinal()
      .domain([...new Array(count).keys()])
      .rangeBands(this._categoryScale.rangeExtent());
  }

  /** For the bands of the boxes. */
  override countCategories(): number {
    // Three categories with two series make six.
    return this._boxes.length;
  }

  // What axes and legends read

  override categoryScale(given?: OrdinalScale): unknown {
    if (given === undefined) {
      return this._dimensionScale;
    }
    this._dimensionScale = given;
    return this;
  }

  override categoryColumns(): LabelColumn[] {
    return this._labels;
  }

  shapePalette(): string[] {
    return ['squareWithRadius'];
  }

  override stretchableScales(): StretchableScales {
    const { x, y } = super.stretchableScales();
    // The boxes have a scale apart from that of the categories, so it is added in the direction of
    // the categories; otherwise the boxes would not stretch along with their axis.
    const boxes = this._categoryScale;
    return this.direction.isLying ? { x, y: [...y, boxes] } : { x: [...x, boxes], y };
  }

  override getDataOfDataPoint(node?: Element | null): NamedPoint | null | undefined {
    // Relies on the marks being in the order of the boxes. With two series, index 5 is category 2
    // (5 / 2 rounded down) and series 1 (5 % 2). No node, or one that is not a mark, gives
    // undefined.
    const index = node ? this.marks().indexOf(node) : -1;
    const { MG1 } = this._groups;

    return index < 0
      ? undefined
      : boxRecord(this._boxes[index].values, {
          data: this._data!,
          categories: this._labels,
          category: Math.floor(index / MG1.length),
          point: MG1[index % MG1.length][0],
        });
  }

  // Drawing

  override get overhang(): number {
    return OUTLIER.reach;
  }

  override isPart(): boolean {
    return super.isPart() || this._valueAxis1.leavesOut();
  }

  fillOf(fillColor: string): string {
    const { drawingEffect } = this._props;
    const direction = this.direction.isLying ? 'vertical' : 'horizontal';
    return this._effectManager.register({ drawingEffect, fillColor, direction });
  }

  draw(): [] {
    const colors = this.colors();

    // An element is bound to its box only while it is drawn; afterwards its datum is the list of
    // the box's points.
    this._datashapesgroup!.selectAll(':scope > .v-datapoint')
      .join('g', this._boxes, { class: 'v-datapoint' })
      .each((box, index, _group, node) => {
        const { side, thickness } = barInBand(this._categoryScale.rangeBand(), SHARE);

        drawBox(node, box, {
          direction: this.direction,
          scale: this._valueAxis1.scale,
          side: this._categoryScale(index) + side,
          thickness,
        });
        // Colours repeat by index, so a series keeps its colour across categories when there is
        // one colour for each series.
        this._color(node, colors[index % colors.length], OUTLIER.color);
        boxStates.fade(node, false);
      })
      .datum(({ points }) => points);
    return [];
  }

  override paint(nodes: readonly Element[], color: string): void {
    for (const node of nodes) {
      // Here the outliers take the new colour too, while draw gives them their own.
      this._color(node, color, this._effectManager.register({ fillColor: color }));
    }
  }

  // The looks of selected boxes and of the one under the pointer

  override highlight(nodes: Nodes, isHover = false): void {
    for (const node of [nodes].flat()) {
      boxStates.highlight(node, isHover, this._effectManager);
    }
    // Hovering changes only the look and leaves the selection info alone.
    if (!isHover) {
      defaultSelectionUtil.clearSelectionInfo(null, true, nodes);
    }
  }

  override unhighlight(nodes: Nodes, isStillSelected = false, isNoneSelected = false): void {
    // A box that remains selected gets its selected look back, for example when the pointer leaves
    // it.
    if (isStillSelected) {
      this.highlight(nodes);
      return;
    }
    for (const node of [nodes].flat()) {
      // The flag is true while other boxes are selected.
      boxStates.unhighlight(node, !isNoneSelected);
    }
    defaultSelectionUtil.clearSelectionInfo(null, false, nodes);
  }

  /** Borders stay as they are. */
  override clear(isGray = false): void {
    for (const node of this.marks()) {
      boxStates.fade(node, isGray);
    }
    if (!isGray) {
      defaultSelectionUtil.clearSelectionInfo(null, false, this.marks());
    }
  }

  override destroy(): void {
    this._boxes = [];
    this._labels = [];
    super.destroy();
  }

  private _color(node: Element, color: string, outlier: string): void {
    // The line gets the plain colour, without the drawing effect that fillOf applies.
    const line = this._effectManager.register({ fillColor: color });
    boxStates.paint(node, { fill: this.fillOf(color), line, outlier });
  }
}

/** How far the values reach. A single one is shown as seen from zero. */
function endsOf(boxes: readonly BoxStatistics[]): Interval {
  // Takes the first and last point as the extremes, so the points have to be sorted by value. A
  // box without points adds nothing.
  const ends = boxes.flatMap(({ points }) =>
    points.length > 0 ? [points[0], points.at(-1)!] : [],
  );
  const values = ends.map(({ val }) => val);
  const [lowest, highest] = values.length > 0 ? [Math.min(...values), Math.max(...values)] : [0, 0];

  // An interval without length is widened to include zero: only 7 gives [0, 7], only -3 gives [-3,
  // 0], and no values at all leave [0, 0].
  return lowest === highest ? [Math.min(lowest, 0), Math.max(highest, 0)] : [lowest, highest];
}

export default BaseBoxplot;
