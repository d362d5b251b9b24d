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
  diameter: number;
}

const { GUIDE_LINE, LABEL_GAP } = metrics.SIZE_LEGEND;
const CONTENT = 'v-content';

/** Explains the sizes of bubbles by a few that stand within each other, each with its value. */
export class SizeLegend extends BaseLegend {
  override setData(data: ChartData): this {
    this.setBindingFields(data.bubbleWidth?.metaData ?? []);
    return super.setData(data);
  }

  hasData(): boolean {
    return Boolean(this._data?.bubbleSizes?.referenceValues(0).length);
  }

  /** A chart so narrow that its legends have moved to the bottom has no room for it. */
  override visible(): boolean {
    const isAutomatic = this._properties.origin.get('legendGroup.layout.position') === 'auto';
    return !(isAutomatic && this.getPosition() === 'bottom') && super.visible();
  }

  getZonePrefix(): string {
    return 'sizeLegend';
  }

  override render(selection: Selection): void {
    super.render(selection);
    selection.child(CONTENT)?.remove();
    if (this._isShown()) {
      this._draw(selection.append('g', { class: CONTENT }), this._references());
    }
  }

  _getBodyPreferredSize(): SizeLimits {
    const references = this._references();
    const [{ diameter, height: row }] = references;
    const spare = this._properties.get('inGeo') ? 0 : row;
    const labels = Math.max(...references.map((one) => one.width)) + GUIDE_LINE + LABEL_GAP;
    const width = diameter + labels + (this.isHorizontal() ? spare : 0);
    const height = diameter + row + (this.isHorizontal() ? 0 : spare);

    return { minWidth: width, maxWidth: width, minHeight: height, maxHeight: height };
  }

  _getLabelValue(value: number | null): string {
    return formatLegendValue(this, value, 'sizeLegend');
  }

  /** The largest first. */
  private _references(): Reference[] {
    const sizes = this._data!.bubbleSizes!;
    const scale = sizes.scale();
    const font = this._font();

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

    content.translate(0, round(this._pos.y + height / 2));
    circles.datum(references.map(({ diameter }) => diameter));
    labels.datum(references.map(({ value }) => value));

    for (const { diameter, text } of references) {
      const [cx, top] = [round(widest / 2), round(widest - diameter)];

      circles.append('circle', { cx, cy: round(top + diameter / 2), r: round(diameter / 2) });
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
