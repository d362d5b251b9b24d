import type NodeSelection from '../../svg/NodeSelection.ts';
import LegendArea from './LegendArea.ts';
import type { AreaSize } from './types.ts';
import valueText from './valueText.ts';

/** A bubble that stands for its size. */
interface Reference {
  diameter: number;
  text: string;
  width: number;
  height: number;
}

/** From the largest bubble to the ends of the lines, and from there to the values. */
const GUIDE_LINE = 10;
const VALUE_GAP = 15;

/** Explains the sizes of bubbles by a few that stand within each other, each with its value. */
export class SizeLegendArea extends LegendArea {
  private _values: readonly number[] = [0, 0, 0];
  private _scale: ((value: number) => number) | null = null;

  /** The largest first. */
  data(values: readonly number[]): this {
    this._values = values;
    return this;
  }

  /** From a value to the width of its bubble. */
  scale(scale: ((value: number) => number) | null): this {
    this._scale = scale;
    return this;
  }

  getPreferredSize(): AreaSize {
    const references = this._references();
    if (references.length === 0) {
      return { minHeight: 0, minWidth: 0, height: 0, width: 0 };
    }

    const [{ diameter, width: first }] = references;
    const { height: line } = references.at(-1)!;
    const spare = this._isHorizontal() ? line : 0;
    const besides = diameter + GUIDE_LINE + VALUE_GAP + spare;
    const height = diameter + 2 * line - spare;

    return {
      minHeight: height,
      minWidth: besides + first,
      height,
      width: besides + Math.max(...references.map(({ width }) => width)),
    };
  }

  override render(wrap: NodeSelection): void {
    const content = this._ensureContent(wrap);
    const references = this._references();
    const widest = references[0]?.diameter ?? 0;
    const top = (references[0]?.height ?? 0) / 2;
    const topOf = ({ diameter }: Reference) => top + widest - diameter;
    const line = { fill: 'none', stroke: this._style().fill, 'stroke-opacity': 0.7 };

    content
      .selectAll('circle')
      .join('circle', references, line)
      .attr('cx', widest / 2)
      .attr('cy', (one) => topOf(one) + one.diameter / 2)
      .attr('r', ({ diameter }) => diameter / 2);

    const written = references.filter(isClear);
    content
      .selectAll('line')
      .join('line', written, line)
      .attr('x1', widest / 2)
      .attr('x2', widest + GUIDE_LINE)
      .attr('y1', topOf)
      .attr('y2', topOf);
    content
      .selectAll('text')
      .join('text', written)
      .attr('x', widest + GUIDE_LINE + VALUE_GAP)
      .attr('y', (one) => this._baseline(topOf(one)))
      .text(({ text }) => text);
  }

  /** Nobody selects by size. */
  override indicatorOf(): undefined {}

  private _references(): Reference[] {
    const scale = this._scale;

    return (scale ? this._values : []).map((value) => {
      const text = valueText(value, this._options.formatString);
      const { width, height } = this._measure(text);
      return { diameter: scale!(value), text, width, height };
    });
  }
}

/** Whether a value covers none that goes before it: the largest, and then the smallest. */
function isClear(one: Reference, index: number, all: readonly Reference[]): boolean {
  const last = all.at(-1)!;
  const clears = (a: Reference, b: Reference) => a.diameter - b.diameter >= a.height;

  return index === 0 || (clears(all[0], one) && (one === last || clears(one, last)));
}

export default SizeLegendArea;
