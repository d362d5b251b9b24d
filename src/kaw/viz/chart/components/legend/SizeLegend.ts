/*
 * Draws a nest of reference bubbles that share one bottom point, with a line from the top of each
 * to its value, or else a single empty bubble beside the legend's name. `_isBrief` chooses between
 * the two forms, and the title size, the body size, the visibility and the drawing all ask it, so
 * they have to agree. Measuring and drawing share `_references` for the full form and
 * `_nameLayout` for the brief one. That keeps the room asked for in step with what is drawn.
 */
import type Selection from '../../../framework/common/svg/Selection.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import metrics from '../../layout/metrics.ts';
import type { ChartData } from '../../views/ChartData.ts';
import AxisText from '../axis/renderer/AxisText.ts';
import type { Size, SizeLimits } from '../contracts.ts';
import type { TextStyle } from '../util/StyleUtils.ts';
import BaseLegend from './BaseLegend.ts';
import formatLegendValue from './formatLegendValue.ts';

/** A bubble that stands for its size, with the size of its label. */
interface Reference extends Size {
  value: number;
  text: string;
  /**
   * From the scale of the bubble sizes. It is added to label widths and heights, so it must be in
   * the same units.
   */
  diameter: number;
}

const { LEGEND, SIZE_LEGEND } = metrics;
const { GUIDE_LINE, LABEL_GAP } = SIZE_LEGEND;
const CONTENT = 'v-content';
/** The height of the name's row, in font sizes. */
const NAME_ROW = 1.5;

/**
 * Explains the sizes of bubbles by a few that stand within each other, each with its value. A chart so narrow that
 * its legends have moved to the bottom has no room for these, and only names what the sizes show.
 */
export class SizeLegend extends BaseLegend {
  override setData(data: ChartData): this {
    this.setBindingFields(data.bubbleWidth?.metaData ?? []);
    return super.setData(data);
  }

  /**
   * Asks with 0 where `_references` passes the height of a label, so the answer does not depend on
   * the font. Missing data, missing sizes and an empty list all give false.
   */
  hasData(): boolean {
    return Boolean(this._data?.bubbleSizes?.referenceValues(0).length);
  }

  /**
   * In the brief form the name is all there is to see, so hiding the title hides the whole legend.
   */
  override visible(): boolean {
    return super.visible() && !(this._isBrief() && !this._properties.get('title.visible'));
  }

  getZonePrefix(): string {
    return 'sizeLegend';
  }

  override render(selection: Selection): void {
    super.render(selection);
    // Removed before the check below, so that a legend that is no longer shown leaves no old
    // drawing behind.
    selection.child(CONTENT)?.remove();
    if (!this._isShown()) {
      return;
    }
    const content = selection.append('g', { class: CONTENT });
    if (this._isBrief()) {
      this._drawName(content);
    } else {
      this._draw(content, this._references());
    }
  }

  /** The name takes the place of the body. */
  override _getTitlePreferredSize(room: { maxWidth: number }): SizeLimits {
    // The name is measured as part of the body in this form; a title size other than zero would
    // count it twice.
    return this._isBrief()
      ? { minWidth: 0, maxWidth: 0, minHeight: 0, maxHeight: 0 }
      : super._getTitlePreferredSize(room);
  }

  _getBodyPreferredSize(): SizeLimits {
    if (this._isBrief()) {
      const { size, row, textX } = this._nameLayout();
      const width = textX + AxisText.measure(this._getTitleText(), this._font()).width;
      // The least is the marker and two font sizes of text, but never more than the whole. With
      // `textX` 20 and a font size of 12, a long name may shrink to 44, while a name 15 wide asks
      // for 35 in both.
      const minWidth = Math.min(textX + 2 * size, width);
      return { minWidth, maxWidth: width, minHeight: row, maxHeight: row };
    }
    const references = this._references();
    // The first reference is the largest, so its diameter spans all the others. There must be at
    // least one.
    const [{ diameter, height: row }] = references;
    // One more label row of space, added across for a horizontal legend and below for a vertical
    // one. With a diameter of 40 and a row of 12, a vertical legend is 40 + 12 + 12 = 64 high and
    // a horizontal one 52.
    const spare = this._properties.get('inGeo') ? 0 : row;
    const labels = Math.max(...references.map((one) => one.width)) + GUIDE_LINE + LABEL_GAP;
    const width = diameter + labels + (this.isHorizontal() ? spare : 0);
    const height = diameter + row + (this.isHorizontal() ? 0 : spare);

    return { minWidth: width, maxWidth: width, minHeight: height, maxHeight: height };
  }

  _getLabelValue(value: number | null): string {
    return formatLegendValue(this, value, 'sizeLegend');
  }

  /**
   * Needs both the setting 'auto' and the bottom as the position in effect. A legend that was put
   * at the bottom by its setting is still drawn in full.
   */
  private _isBrief(): boolean {
    const isAutomatic = this._properties.origin.get('legendGroup.layout.position') === 'auto';
    return isAutomatic && this.getPosition() === 'bottom';
  }

  /** As an item of the legend beside it. */
  private _nameLayout() {
    // The size may carry a unit: '12px' gives 12. The other lengths here are multiples of it, so
    // the marker grows with the text.
    const size = Number.parseFloat(String(this._font().fontSize));
    const radius = (LEGEND.MARKER_SIZE * size) / 2;
    const textX = 2 * radius + LEGEND.MARKER_MARGIN_RIGHT * size;
    return { size, row: NAME_ROW * size, radius, textX };
  }

  /** Behind an empty bubble. */
  private _drawName(content: Selection): void {
    const { size, row, radius, textX } = this._nameLayout();
    const font = this._font();
    const paint = this._paint(font.color);

    content.append('circle', {
      ...{ cx: radius, cy: row / 2, r: radius },
      ...{ fill: 'none', stroke: paint, 'stroke-opacity': 0.7 },
    });
    // With a font size of 12 the row is 18 high, so the text moves down by (18 - 12) / 2 = 3 to
    // stand in its middle.
    const text = content.append('text', {
      ...AxisText.attributes(font, paint),
      transform: `translate(${textX}, ${(row - size) / 2})`,
    });
    // The legend may have got less than its full width, so the text has to fit into what the
    // marker leaves.
    this._drawText(text, this._getTitleText(), {
      font,
      width: this.width() - textX,
      lines: 1,
      lineHeight: size,
    });
  }

  /** The largest first. */
  private _references(): Reference[] {
    const sizes = this._data!.bubbleSizes!;
    const scale = sizes.scale();
    const font = this._font();

    // The height of a label goes in with the request, and the values that come back are kept in
    // their order.
    return sizes.referenceValues(AxisText.measure('', font).height).map((value) => {
      const text = this._getLabelValue(value);
      return { value, text, diameter: scale(value), ...AxisText.measure(text, font) };
    });
  }

  private _draw(content: Selection, references: Reference[]): void {
    const { round } = NumberUtils;
    const font = this._font();
    const paint = this._paint(font.color);
    const [{ diameter: widest, height }] = references;
    const outline = { fill: 'none', stroke: paint, 'stroke-width': 1, 'stroke-opacity': 0.7 };
    const circles = content.append('g', { class: 'v-size-legend-circles', ...outline });
    const labels = content.append('g', {
      class: 'v-label viz-legend-valueLabel',
      'text-anchor': this._runtime.envManager().textAnchor(),
      ...AxisText.attributes(font, paint),
    });

    // The label of the largest bubble is centred on its top edge, so half of it needs room above.
    content.translate(0, round(this._pos.y + height / 2));
    circles.datum(references.map(({ diameter }) => diameter));
    labels.datum(references.map(({ value }) => value));

    for (const { diameter, text } of references) {
      // Puts the bottoms of all bubbles at `widest`. With a widest of 40, a bubble of 10 has its
      // top at 30, its centre at 35 and its radius 5, so it ends at 40 like the largest.
      const [cx, top] = [round(widest / 2), round(widest - diameter)];

      circles.append('circle', { cx, cy: round(top + diameter / 2), r: round(diameter / 2) });
      // Runs from the top of the bubble past the right edge of the widest one, so that the labels
      // form one column whatever the bubble's size.
      circles.append('line', { x1: cx, y1: top, x2: round(widest + GUIDE_LINE), y2: top });
      labels
        .append('text', {
          x: round(widest + GUIDE_LINE + LABEL_GAP),
          y: round(AxisText.baseline(top, font)),
        })
        .text(text);
    }
  }

  private _font(): TextStyle {
    return this._properties.get<TextStyle>('label.style');
  }
}

export default SizeLegend;
