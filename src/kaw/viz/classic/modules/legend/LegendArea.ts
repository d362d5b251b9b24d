import type { Box } from '../../../../ui/dom/Geometry.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type Manager from '../../style/Manager.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type EffectManager from '../../util/EffectManager.ts';
import TextUtils from '../../util/TextUtils.ts';
import type { AreaSize, LegendAreaOptions } from './types.ts';

const ITEM = 'v-legend-item';
const INDICATOR = 'v-indicatedRect';
const SHADOW = 'v-hovershadow';
const PRESSED = '#808080';

const DEFAULT_STYLE = {
  fill: '#333333',
  'font-family': "'Open Sans', Arial, Helvetica, sans-serif",
  'font-size': '12px',
  'font-weight': 'normal',
};
const FONT = ['font-size', 'font-weight', 'font-family'] as const;

/**
 * What a legend shows below its title. The legend gives it options, data and the size that it has at
 * most, asks for the size that it wants, and then draws it into an element of its own.
 *
 * Items have the class "v-legend-item" and are bound to their labels.
 */
export abstract class LegendArea {
  static readonly ITEM = ITEM;
  static readonly DEFAULT_STYLE = DEFAULT_STYLE;

  protected _options: LegendAreaOptions = { position: 'right' };
  protected _width = 400;
  protected _height = 200;
  protected _colors: readonly string[] = [];
  protected _wrap: NodeSelection | null = null;
  protected readonly _styles: Manager | undefined;
  private readonly _effects: EffectManager | undefined;

  constructor(styles?: Manager, effects?: EffectManager) {
    this._styles = styles;
    this._effects = effects;
  }

  /** Nothing without data. */
  abstract getPreferredSize(): AreaSize | undefined;
  abstract render(wrap: NodeSelection): void;
  /** Where the look of the item under the pointer goes; nothing for what is no item. */
  // biome-ignore lint/suspicious/noExplicitAny: each kind of legend has items of its own
  abstract indicatorOf(datum: any): Box | undefined;

  properties(): LegendAreaOptions;
  properties(options: LegendAreaOptions): this;
  properties(options?: LegendAreaOptions): LegendAreaOptions | this {
    if (options === undefined) {
      return this._options;
    }
    ObjectUtils.extendByRepalceArray(true, this._options, options);
    return this;
  }

  width(width: number): this {
    this._width = width;
    return this;
  }

  height(height: number): this {
    this._height = height;
    return this;
  }

  /** In the order of the items. */
  colors(colors: readonly string[]): this {
    this._colors = colors;
    return this;
  }

  /** Shows that the pointer is on an item. */
  highlight(node: Element): void {
    const fill = this._styles?.queryDefault(SHADOW)?.fill ?? 'transparent';
    this._indicate(node, SHADOW, fill);
  }

  /** Shows that an item is pressed. */
  selected(node: Element): void {
    this._indicate(node, `${SHADOW}-mousedown`, PRESSED);
  }

  hideIndicator(): void {
    this._wrap?.select(`.${INDICATOR}`).attr('visibility', 'hidden');
  }

  destroy(): void {
    this._wrap?.remove();
    this._wrap = null;
  }

  protected _isHorizontal(): boolean {
    return this._options.position === 'top' || this._options.position === 'bottom';
  }

  protected _style(): typeof DEFAULT_STYLE {
    return { ...DEFAULT_STYLE, ...this._styles?.query('v-label') };
  }

  /** Lengths are multiples of it. */
  protected _textHeight(): number {
    return Number.parseInt(this._style()['font-size'], 10) || 12;
  }

  /** The box of a text, seen from its baseline. */
  protected _measure(text: string): Box {
    const style = this._style();
    return TextUtils.fastMeasure(
      text,
      style['font-size'],
      style['font-weight'],
      style['font-family'],
    );
  }

  /** The baseline of a text whose middle lies there. */
  protected _baseline(middle: number): number {
    const { y, height } = this._measure('Tag');
    return middle - y - height / 2;
  }

  /** As much of a text as has room. One that is known to fit costs less. */
  protected _write(node: Element, text: string, room: number, width = Number.POSITIVE_INFINITY) {
    if (width <= room) {
      node.textContent = text;
      return;
    }
    const style = this._style();
    const font = FONT.map((name) => `${name}:${style[name]}`).join(';');
    TextUtils.ellipsis(text, node, room, font);
  }

  protected _paint(fillColor: string, graphType: string): string {
    const { drawingEffect } = this._options;
    return this._effects?.register({ fillColor, drawingEffect, graphType }) ?? fillColor;
  }

  /** The group in which all of the area stands, with the indicator beneath the items. */
  protected _ensureContent(wrap: NodeSelection): NodeSelection {
    const content = wrap
      .selectAll(':scope > .v-legend-content')
      .join('g', [null], { class: 'v-legend-content v-label viz-legend-valueLabel' });

    for (const [name, value] of Object.entries(this._style())) {
      content.attr(name, value);
    }
    if (content.select(`.${INDICATOR}`).isEmpty()) {
      content.insert('rect', ':first-child', { class: INDICATOR });
    }
    this._wrap = wrap;
    this.hideIndicator();
    return content;
  }

  private _indicate(node: Element, name: string, fill: string): void {
    const box = this.indicatorOf(DataGraphics.getContext(node));
    const indicator = this._wrap?.select(`.${INDICATOR}`);

    if (box) {
      const look = { fill, visibility: 'visible', 'pointer-events': 'none' };
      for (const [key, value] of Object.entries({ ...box, ...look })) {
        indicator?.attr(key, value);
      }
      indicator?.attr('class', `${INDICATOR} ${ITEM} ${name}`);
    }
  }
}

export default LegendArea;
