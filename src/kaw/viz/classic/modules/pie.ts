/*
 * Draws the first row of a chart's first measure as a flat pie or donut, and moves selected
 * sectors out of the circle. parseData keeps the cells, and at each drawing draw turns them into
 * sectors, using angles and radii from pieGeometry, and binds each sector to a path in a group of
 * its own. The path carries the outline and the group carries the shift of a selection, so the two
 * change independently. Highlighting, unhighlighting and clearing all end in _pull, which reads
 * the record bound to the path. Outlines go through shape, which also stores what is drawn, and
 * the next animation starts from there.
 */
import type { Sector } from '../../chart/components/plots/types.ts';
import sectorOutline from '../../chart/components/renderers/sectorOutline.ts';
import LangManager from '../../framework/common/lang/LangManager.ts';
import type { DrawnElement } from '../../framework/common/svg/Selection.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import type { FeedValueCell, MeasureColumn, NamedPoint, ValueCell } from '../data/types.ts';
import NodeSelection from '../svg/NodeSelection.ts';
import type Transition from '../svg/Transition.ts';
import TextUtils from '../util/TextUtils.ts';
import pieGeometry from './pie/pieGeometry.ts';
import BasePlot, { type RenderOptions } from './plot/BasePlot.ts';
import markStates, { type MarkLook } from './plot/markStates.ts';

/** What a sector is bound to. */
interface PieSectorDatum extends Pick<ValueCell, 'val' | 'ctx' | 'info'> {
  /** Its place among the members, some of which have no sector. */
  index: number;
  sector: Sector;
  r: number;
  /** In radians, clockwise from the top. */
  midAngle(): number;
  /** What moves together with it. */
  decoras: Element[];
  dimValueObjects: FeedValueCell[];
  measureLabel: MeasureColumn['col'];
}

const DURATION = 1000;
const TITLE_STYLE = {
  'font-family': "'Open Sans',Arial,Helvetica,sans-serif",
  'text-anchor': 'middle',
  'font-weight': 'bold',
  'font-size': '16px',
  fill: '#333',
  'dominant-baseline': 'middle',
};

/** A circle, or a ring around the name of the measure, with a sector for each member. */
export class Pie extends BasePlot {
  private _cells: readonly ValueCell[] = [];

  parseData(): void {
    const cells = this._measure()?.rows[0] ?? [];

    // Has to come before _cells is replaced. The flag is only ever raised here, since render
    // resets it, so a change of length survives several calls of data between two drawings.
    this._dataStructureChange ||= cells.length !== this._cells.length;
    this._dataValueChange = true;
    this._cells = [...cells];
  }

  /** Everything follows from the radius. */
  makeScales(): void {}

  draw(options: RenderOptions): Transition[] {
    const pie = this._datashapesgroup!.selectAll(':scope > .v-pie')
      .join('g', [null], { class: 'v-pie' })
      .attr('transform', `translate(${this._width! / 2},${this._height! / 2})`);
    const marks = this._joinSectors(pie);

    this._drawTitle(pie);
    // Angles and radius may be new while a sector stays selected, so its group is placed again at
    // each drawing.
    for (const mark of marks.nodes()) {
      this._pull(mark, markStates.isSelected(mark));
    }
    if (this.isAnimated(options)) {
      return [this._move(marks)];
    }
    marks.each(({ sector }, _index, _group, node) => shape(node, sector));
    return [];
  }

  fillOf(fillColor: string): string {
    const { drawingEffect } = this._props;
    const request = { drawingEffect, fillColor, direction: 'vertical', graphType: 'sector' };
    return this._effectManager.register({ ...request, radius: this._radius });
  }

  /** Room for the border of a selected sector. */
  override get overhang(): number {
    // Added on each side of the clip path: a plot 300 wide is clipped at 304, from -2.
    return 2;
  }

  override get markLook(): MarkLook {
    return { ...super.markLook, border: this._styleManager?.query('v-sector')?.stroke };
  }

  /** For the legend: one for each member. */
  colorPalette(): string[] {
    return this._cells.map((_, index) => this._colorOf(index));
  }

  shapePalette(): string[] {
    return ['squareWithRadius'];
  }

  // A selected sector stands out from the circle

  override highlight(nodes: Element | readonly Element[], isHover = false): void {
    super.highlight(nodes, isHover);
    // The pointer changes only the look; the sector stays in its place.
    if (!isHover) {
      this._pullAll(nodes, true);
    }
  }

  override unhighlight(
    nodes: Element | readonly Element[],
    isStillSelected = false,
    isNoneSelected = false,
  ): void {
    super.unhighlight(nodes, isStillSelected, isNoneSelected);
    // Sectors that stay selected remain outside, the others go back.
    this._pullAll(nodes, isStillSelected);
  }

  override clear(isGray = false): void {
    super.clear(isGray);
    // All go back, even when the marks are only greyed out. Whoever wants some of them outside has
    // to highlight them afterwards, as BasePlot does with a default selection.
    this._pullAll(this.marks(), false);
  }

  /** Only of the sector that sums up small members: the dataset doesn't know it. */
  override getDataOfDataPoint(node?: Element | null): NamedPoint | null | undefined {
    const sector = DataGraphics.getContext<PieSectorDatum>(node);
    const others = sector?.dimValueObjects.find(({ dataTransformInfo }) => dataTransformInfo);

    return others
      ? {
          context: sector!.ctx,
          dimension: [{ key: others.val, value: '' }],
          measure: [{ key: sector!.measureLabel, value: sector!.val }],
        }
      : null;
  }

  /**
   * Leaves room for a selected sector: a plot of 216 by 216 has a padding of 8 and a radius of
   * 100, and a shift of 0.08 * 100 ends just at the edge.
   */
  private get _radius(): number {
    return pieGeometry.radius(this._width!, this._height!, this._props.maxRadius);
  }

  private _measure(): MeasureColumn | undefined {
    return this._data?.getMeasureValuesGroupDataByIdx(0)?.values[0];
  }

  /**
   * Colours repeat when the palette is shorter: with 3 colours, index 4 gets the second.
   */
  private _colorOf(index: number): string {
    const { colorPalette } = this._props;
    return colorPalette[index % colorPalette.length];
  }

  private _sectors(): PieSectorDatum[] {
    const outerRadius = this._radius;
    const innerRadius = this._props.isDonut ? pieGeometry.holeRadius(outerRadius) : 0;
    const dimensions = this._data!.getAnalysisAxisDataByIdx(0)?.values ?? [];
    const measureLabel = this._measure()?.col ?? null;
    const angles = pieGeometry.angles(this._cells.map(({ val }) => val));

    // Filtered last, so that index still counts all members. Values 1, 0 and 3 give a quarter,
    // nothing and three quarters, and the last sector keeps index 2 and with it its colour and
    // dimension cells.
    return this._cells
      .map(({ val, ctx, info }, index) => ({
        ...{ val, ctx, info, index, measureLabel },
        sector: { ...angles[index], innerRadius, outerRadius },
        r: outerRadius,
        midAngle: () => (angles[index].startAngle + angles[index].endAngle) / 2,
        decoras: [],
        dimValueObjects: dimensions.map(({ rows }) => rows[index]),
      }))
      .filter(({ sector }) => sector.endAngle > sector.startAngle);
  }

  /** Each in a group of its own, which a selection moves. */
  private _joinSectors(pie: NodeSelection): NodeSelection<DrawnElement, PieSectorDatum> {
    const plain = { class: 'v-datapoint', ...markStates.plain(this.markLook) };
    // Bound by the place among the members, so a sector keeps its group when another one drops to
    // 0 and loses its own.
    const groups = pie
      .selectAll(':scope > .v-datashape')
      .data(this._sectors(), ({ index }) => String(index));

    groups.exit().remove();
    groups.enter().append('g', { class: 'v-datashape' }).append('path', plain);
    groups.order();

    const marks = groups.select('path');
    // Paths that were there already may now stand for other members, so they lose the look of an
    // earlier selection.
    if (this.isNewDrawing()) {
      for (const [name, value] of Object.entries(plain)) {
        marks.attr(name, value);
      }
    }
    return marks.attr('fill', ({ index }) => this.fillOf(this._colorOf(index)));
  }

  /** New sectors open from the top, others go there from where they were. */
  private _move(marks: NodeSelection<DrawnElement, PieSectorDatum>): Transition {
    // Read now and not in the tween, since render resets the flags on which it depends once draw
    // has returned.
    const isNew = this.isNewDrawing();

    return marks
      .transition()
      .duration(DURATION)
      .tween(({ node, datum: { sector } }) => {
        const closed = { ...sector, startAngle: 0, endAngle: 0 };
        // What shape stored last, even halfway through an interrupted movement, so nothing jumps.
        // A path without it opens from the closed sector, which already has the final radii.
        const from = (!isNew && DataGraphics.getData<Sector>(node)) || closed;
        return (progress) => shape(node, between(from, sector, progress));
      });
  }

  private _drawTitle(pie: NodeSelection): void {
    // A null is not above 0 either, so a ring without sectors has no title, and an earlier one is
    // removed.
    const hasTitle = this._props.isDonut && this._cells.some(({ val }) => val! > 0);
    const title = this._measure()?.col ?? LangManager.get('IDS_ISNOVALUE');

    pie
      .selectAll(':scope > text')
      .join('text', hasTitle ? [title] : [], TITLE_STYLE)
      .each((text, _index, _group, node) => {
        TextUtils.ellipsisInCircle(text, node, pieGeometry.holeRadius(this._radius), 0);
      });
  }

  private _pullAll(nodes: Element | readonly Element[], isOut: boolean): void {
    for (const node of [nodes].flat()) {
      this._pull(node, isOut);
    }
  }

  /** Out of the circle or back. The sector is there at once, and its label glides after it. */
  private _pull(mark: Element, isOut: boolean): void {
    const group = mark.parentElement!;
    const { midAngle, r, decoras } = DataGraphics.getContext<PieSectorDatum>(mark)!;
    // Members without a sector have no group and don't count. A single sector is the whole circle
    // and stays in the middle.
    const isAlone = group.parentElement!.querySelectorAll(':scope > .v-datashape').length < 2;
    const distance = isOut && !isAlone ? pieGeometry.OFFSET * r : 0;
    // Sine and negative cosine, because angles start at the top and y grows downwards: a middle
    // angle of half a π and a radius of 100 give a shift of 8 to the right.
    const [x, y] = [Math.sin(midAngle()), -Math.cos(midAngle())].map((part) => part * distance);
    const place = `translate(${x},${y})`;

    if (group.getAttribute('transform') !== place) {
      group.setAttribute('transform', place);
      NodeSelection.of(...(decoras as SVGElement[]))
        .transition()
        .attr('transform', place);
    }
  }
}

/** Labels read from the mark what it covers. */
function shape(mark: Element, sector: Sector): void {
  // Kept apart from the bound record, which holds the final sector, while this is the one drawn at
  // the present step.
  DataGraphics.setData(mark, sector);
  mark.setAttribute('d', sectorOutline(sector));
}

function between(from: Sector, to: Sector, progress: number): Sector {
  const mix = (name: keyof Sector) => from[name] + (to[name] - from[name]) * progress;

  return {
    startAngle: mix('startAngle'),
    endAngle: mix('endAngle'),
    innerRadius: mix('innerRadius'),
    outerRadius: mix('outerRadius'),
  };
}

export default Pie;
