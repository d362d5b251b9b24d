import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import type { SelectionContext, ValueCell } from '../data/types.ts';
import type Transition from '../svg/Transition.ts';
import DrawUtil from '../util/DrawUtil.ts';
import pieGeometry from './pie/pieGeometry.ts';
import SolidSector, { type SolidView } from './pie/SolidSector.ts';
import BasePlot from './plot/BasePlot.ts';
import markStates from './plot/markStates.ts';

/** What a sector is bound to: its size, then its depth. */
interface DepthDatum {
  val: (number | null)[];
  ctx: SelectionContext[];
  info: ValueCell['info'][];
  /** The label shows the size, as that of a flat pie does. */
  labelIndex: 0;
  /** Its place among the members, some of which have no sector. */
  index: number;
  solid: SolidSector;
}

/** The height of the ellipse, and of the highest sector, as shares of its width. */
const SLANT = 0.5;
const DEPTH = 0.25;
/** Of the plot. */
const MARGIN = 0.04;
/** Sides are darker than the top. */
const SHADE = { factor: 0.8, constant: 0 };

/** A pie or donut that is seen from the side. A second measure gives each sector its height. */
export class PieWithDepth extends BasePlot {
  private _sizes: readonly ValueCell[] = [];
  private _depths: readonly ValueCell[] = [];
  /** The farthest first. */
  private _solids: readonly SolidSector[] = [];

  parseData(): void {
    const [sizes, depths] = [0, 1].map(
      (group) => this._data!.getMeasureValuesGroupDataByIdx(group)?.values[0]?.rows[0] ?? [],
    );
    this._dataStructureChange ||= sizes.length !== this._sizes.length;
    this._dataValueChange = true;
    this._sizes = sizes;
    this._depths = depths;
  }

  /** Everything follows from the size. */
  makeScales(): void {}

  draw(): Transition[] {
    const sectors = this._sectors().sort((a, b) => SolidSector.compare(a.solid, b.solid));
    this._solids = sectors.map(({ solid }) => solid);
    const groups = this._datashapesgroup!.selectAll(':scope > .v-datapoint')
      .join(
        'g',
        sectors,
        { class: 'v-datapoint', 'stroke-linejoin': 'round' },
        ({ index }) => index,
      )
      .attr('fill', ({ index }) => this.fillOf(this._colorOf(index)));

    if (this.isNewDrawing()) {
      for (const [name, value] of Object.entries(markStates.plain(this.markLook))) {
        groups.attr(name, value);
      }
    }
    groups
      .each(({ solid }, _index, _group, node) =>
        DataGraphics.setData(node, { box: solid.topBox() }),
      )
      .selectAll('path')
      .join('path', ({ index, solid }: DepthDatum) => {
        const color = this._colorOf(index);
        const fills = { top: this.fillOf(color), side: this._sideFillOf(color) };
        return solid.faces().map(({ kind, path }) => ({ path, fill: fills[kind] }));
      })
      .attr('fill', ({ fill }) => fill)
      .attr('d', ({ path }) => path);
    return [];
  }

  /** The value of a sector whose top is hidden would be read as that of the one in front of it. */
  labelShift({ solid }: DepthDatum): null | undefined {
    const { x, y, width, height } = solid.topBox();
    const middle = { x: x + width / 2, y: y + height / 2 };
    const nearer = this._solids.slice(this._solids.indexOf(solid) + 1);
    return nearer.some((one) => one.covers(middle)) ? null : undefined;
  }

  /** Of the top. */
  fillOf(fillColor: string): string {
    const { drawingEffect } = this._props;
    return this._effectManager.register({ drawingEffect, fillColor, graphType: '3dSector' });
  }

  /** For the legend: one for each member. */
  colorPalette(): string[] {
    return this._sizes.map((_, index) => this._colorOf(index));
  }

  shapePalette(): string[] {
    return ['squareWithRadius'];
  }

  private _sideFillOf(color: string): string {
    const { drawingEffect } = this._props;
    const fillColor = String(DrawUtil.colorLinerTransform(this._effectManager, SHADE, color));
    return this._effectManager.register({ drawingEffect, fillColor, graphType: 'sectorSide' });
  }

  private _colorOf(index: number): string {
    const { colorPalette } = this._props;
    return colorPalette[index % colorPalette.length];
  }

  /** A negative value has no sector, as in a flat pie, and gives none its height. */
  private _sectors(): DepthDatum[] {
    const [sizes, depths] = [this._sizes, this._depths].map((cells) =>
      cells.map(({ val }) => Math.max(val ?? 0, 0)),
    );
    const angles = pieGeometry.angles(sizes);
    const view = this._view();
    const highest = depths.reduce((a, b) => Math.max(a, b), 0);

    return this._sizes
      .map((size, index) => {
        // a cell of a trellis may have one of the measures alone
        const cells = [size, this._depths[index]].filter(Boolean);
        const height = highest > 0 ? (depths[index] / highest) * 2 * view.rx * DEPTH : 0;
        const [start, end] = [angles[index].startAngle, angles[index].endAngle].map(
          (angle) => angle - Math.PI / 2,
        );
        return {
          val: cells.map(({ val }) => val),
          ctx: cells.map(({ ctx }) => ctx),
          info: cells.map(({ info }) => info),
          labelIndex: 0 as const,
          index,
          solid: new SolidSector(start, end, height, view),
        };
      })
      .filter(({ index }) => sizes[index] > 0);
  }

  /** As large as there is room, in the middle. */
  private _view(): SolidView {
    const [width, height] = [this._width!, this._height!].map(
      (length) => length * (1 - 2 * MARGIN),
    );
    const rx = Math.min(width, height / (SLANT + DEPTH)) / 2;
    const top = (this._height! - 2 * rx * (SLANT + DEPTH)) / 2;

    return {
      x: this._width! / 2,
      y: top + 2 * rx * DEPTH + rx * SLANT,
      rx,
      ry: rx * SLANT,
      hole: this._props.isDonut ? pieGeometry.holeRadius(1) : 0,
    };
  }
}

export default PieWithDepth;
