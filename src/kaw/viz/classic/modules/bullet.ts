import type { Box } from '../../chart/components/contracts.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import type { SelectionContext, ValueCell } from '../data/types.ts';
import type Transition from '../svg/Transition.ts';
import Scaler from '../util/Scaler.ts';
import BaseGesture from './BaseGesture.ts';
import directions, { type Direction } from './plot/directions.ts';
import markStates from './plot/markStates.ts';
import type { DataRange } from './plot/ValueAxis.ts';

/** A bar from one value to another, or the line at the target. */
interface Part {
  kind: 'reference' | 'primary' | 'target';
  from: number;
  to: number;
  /** Of its measure, among those of its kind. */
  place: number;
}

/** What a bullet is bound to: the values of all its measures. */
interface BulletDatum {
  val: (number | null)[];
  ctx: SelectionContext[];
  info: ValueCell['info'][];
  labelIndex: number;
  category: number;
  parts: Part[];
}

/** As shares of the band of a category. */
const THICKNESS = { primary: 0.42, reference: 0.63, target: 0.82 };
const CLASSES = { primary: 'v-effect', reference: 'v-reference', target: 'v-target' };
const TARGET_WIDTH = 2;
const LEAST_GAP = 5;

/** For each category a bar with a line at its target, in front of up to three values to compare with. */
export class Bullet extends BaseGesture {
  /** By group, measure and category. */
  private _cells: ValueCell[][][] = [];

  override get direction(): Direction {
    return directions.LYING;
  }

  countCategories(): number {
    return this._cells[0]?.[0]?.length ?? 0;
  }

  parseData(): void {
    const count = this.countCategories();

    this._cells = [0, 1, 2].map((group) =>
      (this._data!.getMeasureValuesGroupDataByIdx(group)?.values ?? []).map(({ rows }) => rows[0]),
    );
    this._dataStructureChange ||= count !== this.countCategories();
    this._dataValueChange = true;

    const ends = this._bullets().flatMap(({ parts }) => parts.map(({ to }) => to));
    this._valueAxis1.setDataEnds(
      ends.reduce((a, b) => Math.min(a, b), 0),
      ends.reduce((a, b) => Math.max(a, b), 0),
    );
  }

  /** Also the ends that the user has fixed are rounded to ticks. */
  override makeScales(): void {
    super.makeScales();
    if (this._valueAxis1.isFixed()) {
      Scaler.perfect(this._valueAxis1.scale);
    }
  }

  /** A range that is no longer fixed stays until there is new data. */
  override primaryDataRange(range?: DataRange | null): unknown {
    const [min, max] = this._valueAxis1.scale.domain();
    const isReleased = range === null && this._valueAxis1.isFixed();
    const result = super.primaryDataRange(range);

    return isReleased ? super.primaryDataRange({ min, max }) : result;
  }

  draw(): Transition[] {
    const bullets = this._bullets();
    const isThin = THICKNESS.primary * this._categoryScale.rangeBand() <= 1;
    const groups = this._datashapesgroup!.selectAll(':scope > .v-datapoint')
      .join('g', bullets, { class: 'v-datapoint' })
      .attr('shape-rendering', isThin ? null : 'crispEdges')
      .attr('fill', this.fillOf(this._props.colorPalette[0]));

    if (this.isNewDrawing()) {
      for (const [name, value] of Object.entries(markStates.plain(this.markLook))) {
        groups.attr(name, value);
      }
    }
    groups.each(({ category, parts }, _index, _group, node) => {
      const labelled = parts.find(({ kind }) => kind === 'primary');
      DataGraphics.setData(node, { box: labelled && this._boxOf(labelled, category) });
    });

    // bars have the border of their group, which shows its state, and the others none
    const rects = groups
      .selectAll('rect')
      .join('rect', ({ category, parts }: BulletDatum) =>
        parts.map((part) => ({ ...part, box: this._boxOf(part, category) })),
      )
      .attr('class', ({ kind }) => CLASSES[kind])
      .attr('stroke', ({ kind }) => (kind === 'primary' ? null : 'none'))
      .attr('fill', (part) => this._paintOf(part));
    for (const side of ['x', 'y', 'width', 'height'] as const) {
      rects.attr(side, ({ box }) => box[side]);
    }
    return [];
  }

  fillOf(fillColor: string): string {
    const { drawingEffect } = this._props;
    return this._effectManager.register({ drawingEffect, fillColor, direction: 'vertical' });
  }

  private _bullets(): BulletDatum[] {
    return Array.from({ length: this.countCategories() }, (_, category) => {
      const cells = this._cells.flat().map((ofMeasure) => ofMeasure[category]);
      return {
        val: cells.map(({ val }) => val),
        ctx: cells.map(({ ctx }) => ctx),
        info: cells.map(({ info }) => info),
        labelIndex: 0,
        category,
        parts: this._partsOf(category),
      };
    });
  }

  /** In the order of drawing. The second primary value continues the first. */
  private _partsOf(category: number): Part[] {
    const [primary, targets, references] = this._cells.map((measures, group) =>
      measures.flatMap((cells, place): Part[] => {
        const { val } = cells[category];
        const kind = (['primary', 'target', 'reference'] as const)[group];
        return val === null ? [] : [{ kind, place, from: 0, to: val }];
      }),
    );
    const [first, second] = primary;

    if (second) {
      second.from = first.to;
      second.to += first.to;
    }
    references.sort((a, b) => Math.abs(b.to) - Math.abs(a.to));
    return [...references, ...primary, ...targets];
  }

  private _boxOf({ kind, from, to }: Part, category: number): Box {
    const { scale } = this._valueAxis1;
    const [start, end] = [scale(Math.min(from, to)), scale(Math.max(from, to))];
    const band = this._categoryScale.rangeBand();
    const { barGap } = this._props;
    const isGapGiven = kind === 'reference' && barGap >= LEAST_GAP && barGap <= band;
    const height = isGapGiven ? band - barGap : band * THICKNESS[kind];
    const y = this._categoryScale(category) + (band - height) / 2;

    return kind === 'target'
      ? { x: scale(to) - TARGET_WIDTH / 2, y, width: TARGET_WIDTH, height }
      : { x: start, y, width: end - start, height };
  }

  private _paintOf({ kind, place }: Part): string {
    const { colorPalette, referenceValuesColorPalette } = this._props;

    if (kind === 'target') {
      return this._styleManager?.query('v-target')?.stroke ?? 'none';
    }
    const palette = kind === 'primary' ? colorPalette : referenceValuesColorPalette;
    return this.fillOf(palette[place % palette.length]);
  }
}

export default Bullet;
