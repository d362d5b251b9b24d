/*
 * Draws bands of colour for ranges of values, with the bounds written where the bands meet. The
 * texts are measured first; bandRow or bandColumn, depending on the orientation, then turns their
 * widths into places. Preferred size and drawing both go through these two, so they have to agree
 * on lengths and gaps. Labels and colours are matched by index and must be set before either is
 * asked for.
 */
import type { Box } from '../../../../ui/dom/Geometry.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import constants from './constants.ts';
import LegendArea from './LegendArea.ts';
import BAND from './ranges/band.ts';
import bandColumn from './ranges/bandColumn.ts';
import bandRow from './ranges/bandRow.ts';
import type { Bands, BandText, RangeTexts } from './ranges/types.ts';
import type { AreaSize, LegendLabel } from './types.ts';
import valueText from './valueText.ts';

const { NO_VALUE } = constants;

/** Explains colours that stand for ranges of values: a band for each, with the bounds beside them. */
export class MbcLegendArea extends LegendArea {
  private _labels: readonly LegendLabel[] = [];

  /** The highest range first. */
  data(labels: readonly LegendLabel[]): this {
    this._labels = labels;
    return this;
  }

  override getPreferredSize(): AreaSize | undefined {
    // Without ranges there is no size at all, which CommonLegend turns into no place for the
    // legend.
    if (this._labels.length === 0) {
      return undefined;
    }
    const texts = this._texts();
    const { longest, shortest, thickness, textGap } = BAND;

    if (this._isHorizontal()) {
      // Bands of 36 pixels give the preferred size and bands of 12 the least; _layOut later
      // settles on a length between them.
      const [wanted, least] = [bandRow(texts, longest), bandRow(texts, shortest)];
      return {
        width: wanted.width,
        height: wanted.height,
        minWidth: least.width,
        minHeight: least.height,
      };
    }
    const { upper, bounds, noValue = 0, height } = texts;
    const all = [Math.max(upper, bounds[0] ?? 0), ...bounds.slice(1), noValue];
    const outer = [all[0], noValue || (bounds.at(-1) ?? 0)];
    // Has to match the x that bandColumn gives its texts: with a text height of 14 they start at
    // 12 + 0.5 * 14 = 19.
    const start = thickness + textGap * height;
    return {
      width: start + Math.max(...all),
      height: bandColumn.heightOf(texts, longest),
      minWidth: start + Math.max(...outer),
      minHeight: bandColumn.heightOf(texts, shortest),
    };
  }

  override render(wrap: NodeSelection): void {
    const content = this._ensureContent(wrap);
    const { bands, upper, texts } = this._layOut();
    // The layouts put the band of missing values after all others, so its label has to come last
    // too, or labels would get the wrong bands.
    const items = this._labels.map(({ val, ctx }, index) => ({ val, ctx, ...bands[index] }));

    content
      .selectAll(`:scope > .v-legend-marker`)
      .join('rect', items, { class: `v-legend-marker ${LegendArea.ITEM}` })
      .attr('x', ({ x }) => x)
      .attr('y', ({ y }) => y)
      .attr('width', ({ width }) => width)
      .attr('height', ({ height }) => height)
      .attr('fill', (_item, index) => this._paint(this._colors[index], 'rectangle'));

    // One text more than there are labels, as the upper end of the first band leads. Open ends
    // have an empty text and are dropped along with those that the layout hides.
    const written = [
      { ...upper, text: this._upperText() },
      ...texts.map((text, index) => ({ ...text, text: this._textOf(this._labels[index]) })),
    ].filter(({ text, isVisible }) => text && isVisible);
    content
      .selectAll(':scope > text')
      .join('text', written)
      .attr('x', ({ x }) => x)
      .attr('y', ({ y }) => this._baseline(y))
      .each((text: BandText & { text: string }, _index, _group, node) => {
        this._write(node, text.text, this._width - text.x);
      });
  }

  /**
   * Grows by 1 pixel along the run of bands, as much as the gap between them, and by 2 across it:
   * in a row, a band of 36 by 12 at 0, 0 gets a box of 38 by 16 at -1, -2.
   */
  override indicatorOf({ x, y, width, height }: Partial<Box> = {}): Box | undefined {
    const [dx, dy] = this._isHorizontal() ? [1, 2] : [2, 1];

    return x === undefined || y === undefined
      ? undefined
      : { x: x - dx, y: y - dy, width: width! + 2 * dx, height: height! + 2 * dy };
  }

  /** With the longest bands for which there is room. */
  private _layOut(): Bands {
    const texts = this._texts();
    if (!this._isHorizontal()) {
      return bandColumn.layOut(texts, this._height);
    }
    // Tried pixel by pixel, since the length also decides which texts stay and thereby the width.
    // At 12 the search ends, even if the row is still too wide.
    let length = BAND.longest;
    while (length > BAND.shortest && bandRow(texts, length).width > this._width) {
      length -= 1;
    }
    return bandRow(texts, length);
  }

  private _texts(): RangeTexts {
    const widthOf = (text: string) => (text ? this._measure(text).width : 0);
    const isEmpty = ({ val }: LegendLabel) => val === NO_VALUE;
    const noValue = this._labels.find(isEmpty);

    // Without a label for missing values noValue stays undefined; any number, even 0, makes the
    // layouts add a band.
    return {
      upper: widthOf(this._upperText()),
      bounds: this._labels
        .filter((label) => !isEmpty(label))
        .map((label) => widthOf(this._textOf(label))),
      noValue: noValue && widthOf(this._textOf(noValue)),
      height: this._textHeight(),
    };
  }

  private _upperText(): string {
    // Only the first band needs its upper end written; further down, the start of one band serves
    // as the end of the next.
    return textOf(this._labels[0]?.val1);
  }

  private _textOf({ val }: LegendLabel): string {
    return val === NO_VALUE ? LangManager.get('IDS_ISNOVALUE') : textOf(val);
  }
}

function textOf(value: string | number | undefined): string {
  return typeof value === 'number' ? valueText(value) : (value ?? '');
}

export default MbcLegendArea;
