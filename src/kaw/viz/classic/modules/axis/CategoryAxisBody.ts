import AxisFrame from '../../../chart/components/axis/renderer/AxisFrame.ts';
import Edges from '../../../chart/layout/Edges.ts';
import metrics from '../../../chart/layout/metrics.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import NumberUtils from '../../util/NumberUtils.ts';
import AxisDrawing from './AxisDrawing.ts';
import alignWithInner from './alignWithInner.ts';
import CategoryLevel, { type LabelBox } from './CategoryLevel.ts';
import type { AxisBodySize, AxisLevel, AxisLevels } from './contract.ts';
import drawLines, { type Tick } from './drawLines.ts';

/** A level with the stretch that it takes across the axis. */
interface Band {
  level: CategoryLevel;
  thickness: number;
  isLabelled: boolean;
}

const { TICK_LENGTH, TICK_DISTANCES } = metrics.AXIS;
/** Before and behind a label, across the axis. */
const PADDING = { ofOneLevel: 11, ofSeveral: 6 };
/** A multiple of the font size. */
const LINE_HEIGHT = 1.2;

/**
 * Measures and draws the line, the ticks and the labels of a category axis. Each dimension has a level
 * of labels, the innermost at the line. Where room is short, inner levels give way.
 */
export class CategoryAxisBody extends AxisDrawing<AxisLevels> {
  private _limit = Number.POSITIVE_INFINITY;
  private _color: string | undefined;
  private _forcesEnds = false;
  /** Worked out when they are first needed. */
  private _levels: CategoryLevel[] | null = null;
  private _group: NodeSelection | null = null;

  /** Without a limit, or with a negative one, the body is as thick as it likes. */
  sizeLimit(pixels?: number | null): this {
    const hasLimit = typeof pixels === 'number' && pixels >= 0;
    this._limit = hasLimit ? pixels : Number.POSITIVE_INFINITY;
    return this;
  }

  defaultColor(color: string): this {
    this._color = color;
    return this;
  }

  firstAndLast(isForced: boolean): this {
    this._forcesEnds = isForced;
    return this;
  }

  getPreferredSize(): AxisBodySize {
    const bands = this._bands();
    if (bands.length === 0) {
      return { width: 0, height: 0, spacings: [], minTruncateSize: 0, layerNumber: 0 };
    }
    const [start, end] = bands[0].level.extent();
    const fitting = this._fitting(bands);
    const length = NumberUtils.precise(end - start + this._lineWidth());

    return {
      ...Edges.size(this._position, length, sum(fitting) || this._shortThickness(bands[0])),
      spacings: bands.map(({ thickness }) => thickness),
      minTruncateSize:
        this._properties.isTruncateAvailable === false ? 0 : this._shortest(bands[0].level),
      layerNumber: fitting.length,
    };
  }

  render(group: NodeSelection): void {
    const body = new Selection(group.node()!).empty();
    const bands = this._bandsToDraw();
    const size = this.getPreferredSize();
    const frame = this._leaningFrame() ?? new AxisFrame(this._position, size);

    this._group = group;
    if (bands.length > 0) {
      this._drawLines(body, frame, bands);
      this._drawLabels(body, frame, bands);
    }
  }

  countLabels(): number {
    const labelled = this._bandsToDraw().filter(({ isLabelled }) => isLabelled);
    return labelled.reduce((count, { level }) => count + level.labelsToDraw.length, 0);
  }

  /** Forgets the levels, which it has been given for itself. */
  scaleAndDrawDestroy(): void {
    this._scale = null;
    this._levels = null;
  }

  destroy(): void {
    this.scaleAndDrawDestroy();
    this._group?.remove();
    this._group = null;
  }

  // Levels

  /** Those that can be read, outermost first. The first one stays in any case. */
  private _readableLevels(): CategoryLevel[] {
    const { noEqual = false } = this._scale ?? {};
    const sources = (this._scale ?? []).filter(({ range }) => range.length > 0);
    const settings = {
      pen: this._pen,
      properties: this._properties,
      isVertical: Edges.orientation(this._position).length === 'height',
      leaning: this._leaningFrame(),
      hasLevels: sources.length > 1,
      forcesEnds: this._forcesEnds,
      isUneven: noEqual,
    };
    const levels = sources
      .map((source, depth) => {
        const isDense = depth === sources.length - 1 && !noEqual;
        return new CategoryLevel(source, settings, isDense ? this._skipInterval(source) : 1);
      })
      .filter((level, depth) => depth === 0 || level.isReadable(noEqual));

    return this._properties.label?.hideSubLevels ? levels.slice(0, 1) : levels;
  }

  /** So that a line of text fits between two labels. */
  private _skipInterval({ range: [[start, end]] }: AxisLevel): number {
    const line = this._pen.fontSize * LINE_HEIGHT;
    const extent = this._leaningFrame()?.depthOf(line) ?? line;
    return Math.max(Math.ceil(extent / (end - start)), 1);
  }

  private _bands(): Band[] {
    this._levels ??= this._readableLevels();
    if (!this._showsLabels()) {
      const thickness = this._lineWidth() / 2;
      return this._levels.slice(-1).map((level) => ({ level, thickness, isLabelled: false }));
    }
    const bands = this._levels.map((level) => {
      const text = level.thickness();
      const thickness = text > 0 ? text + this._paddings() : 0;
      return { level, thickness, isLabelled: true };
    });
    return bands.length > 1 ? this._shareLimit(bands) : bands;
  }

  /** Long names are cut before they cost other levels their room, and those that ask for little stay whole. */
  private _shareLimit(bands: readonly Band[]): Band[] {
    const leasts = bands.map(({ level, thickness }) => {
      const shortest = this._shortest(level);
      return shortest > 0 ? Math.min(shortest, thickness) : thickness;
    });
    const room = this._limit - leasts.reduce((total, least) => total + least, 0);
    if (room < 0 || sum(bands) <= this._limit) {
      return [...bands];
    }
    const wishes = bands.map(({ thickness }, index) => thickness - leasts[index]);
    const shares = shareOut(room, wishes);

    return bands.map((band, index) => {
      if (shares[index] === wishes[index]) {
        return band;
      }
      // whole pixels, so that the sum stays within the limit
      const thickness = leasts[index] + Math.floor(shares[index]);
      band.level.truncate(thickness - this._paddings());
      return { ...band, thickness };
    });
  }

  /** The outer levels for which there is room. */
  private _fitting(bands: readonly Band[]): Band[] {
    let room = this._showsLabels() ? this._limit : Number.POSITIVE_INFINITY;
    const end = bands.findIndex(({ thickness }) => {
      room = NumberUtils.precise(room - thickness);
      return room < 0;
    });
    return bands.slice(0, end < 0 ? undefined : end);
  }

  /** Where no level fits, the labels of the outermost are cut, or only the line is left. */
  private _bandsToDraw(): Band[] {
    const bands = this._bands();
    const fitting = this._fitting(bands);
    if (fitting.length > 0 || bands.length === 0) {
      return fitting;
    }

    const [{ level }] = bands;
    const { minTruncateSize = 0 } = this.getPreferredSize();
    const isLabelled = minTruncateSize > 0 && this._limit >= minTruncateSize;
    if (isLabelled) {
      level.truncate(this._limit - this._paddings());
    }
    return [{ level, thickness: this._limit, isLabelled }];
  }

  /** Of an axis for none of whose levels there is room. */
  private _shortThickness({ level, thickness }: Band): number {
    const text = level.minTruncateSize();
    const canBeCut = text !== 0 && text + this._paddings() < this._limit;
    return canBeCut && this._limit < Number.POSITIVE_INFINITY ? this._limit : thickness;
  }

  /** How thick the axis must be to show cut labels. */
  private _shortest(level: CategoryLevel): number {
    const text = level.minTruncateSize();
    return text > 0 ? text + this._paddings() : text;
  }

  /** Before and behind a label. */
  private _paddings(): number {
    return this._labelDepth(this._padding()) + this._padding();
  }

  private _padding(): number {
    return (this._scale?.length ?? 0) > 1 ? PADDING.ofSeveral : PADDING.ofOneLevel;
  }

  // Drawing

  private _drawLines(body: Selection, frame: AxisFrame, bands: readonly Band[]): void {
    const { axisline, axisTick, customizedColor, color } = this._properties;
    const innermost = bands.at(-1)!.level;

    drawLines.gridlines(body, frame, boundariesOf(innermost), this._properties);
    drawLines.axis(body, frame, {
      name: 'v-categoryaxisline',
      ends: axisline?.visible === false ? null : innermost.extent(),
      ticks: axisTick?.visible === false ? [] : ticksOf(bands),
      color: customizedColor ? color : this._color,
      width: this._lineWidth(),
    });
  }

  private _drawLabels(body: Selection, frame: AxisFrame, bands: readonly Band[]): void {
    const labelled = bands.filter(({ isLabelled }) => isLabelled).toReversed();
    let depth = this._labelDepth(this._padding());

    for (const [index, { level, thickness }] of labelled.entries()) {
      if (index > 0 && this._position === 'left') {
        alignWithInner(level, labelled[index - 1].level);
      }
      for (const box of level.labelsToDraw) {
        this._drawLabel(body, frame, box, depth);
      }
      depth += thickness;
    }
  }

  /** The text knows which data points it stands for. */
  private _drawLabel(body: Selection, frame: AxisFrame, box: LabelBox, depth: number): void {
    const place =
      this._angle === 0
        ? this._pen.place(box, frame, box.middle, depth)
        : this._pen.leaningPlace(frame.point(box.middle, depth), this._tickAngle);
    const text = body.append('text', { ...this._pen.look, ...place }).text(box.text);

    text.classed('v-axis-item', true);
    Object.assign(text.node, { labelContexts: box.item.labelContexts });
    if (box.originalText) {
      text.append('title').text(box.originalText);
    }
  }
}

/** Short ones between the innermost labels, and between groups some that part their labels too. */
function ticksOf(bands: readonly Band[]): Tick[] {
  const depths = new Map<number, number>();
  let end = 0;

  for (const [index, { level, thickness }] of bands.toReversed().entries()) {
    const boundaries = boundariesOf(level);
    const isDense = boundaries[1] - boundaries[0] < TICK_DISTANCES[1];

    end += thickness;
    for (const along of index === 0 && isDense ? [] : boundaries) {
      depths.set(along, index === 0 ? Math.min(TICK_LENGTH, thickness) : end);
    }
  }
  return Array.from(depths, ([along, depth]) => ({ along, depth }));
}

/** Where the bands of the labels begin, and where the last one ends. */
function boundariesOf({ source: { range }, skipInterval }: CategoryLevel): number[] {
  const end = range.at(-1)![1];
  const starts = range
    .filter(([start], index) => index % skipInterval === 0 && end - start >= TICK_DISTANCES[1])
    .map(([start]) => start);

  return [...starts, end].map((at) => NumberUtils.precise(at));
}

/** Who wants little gets all of it, and the others get equal parts of what is left. */
function shareOut(room: number, wishes: readonly number[]): number[] {
  const shares = [...wishes];
  const order = [...wishes.keys()].sort((a, b) => wishes[a] - wishes[b]);
  let left = room;

  for (const [place, index] of order.entries()) {
    shares[index] = Math.min(wishes[index], left / (order.length - place));
    left -= shares[index];
  }
  return shares;
}

function sum(bands: readonly Band[]): number {
  return bands.reduce((total, { thickness }) => total + thickness, 0);
}

export default CategoryAxisBody;
