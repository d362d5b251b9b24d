/*
 * Measures a legend as a title above a body, and draws the title. For a layout, `getPreferredSize`
 * takes the title's height off the offer and asks the subclass for the body's size. For drawing,
 * `render` measures the title again at the final width, draws it and sets `_pos`, from which the
 * subclass goes on with the body. Both paths pass through `_getTitlePreferredSize`, which
 * refreshes the shared `_titleFont` and `_titleText`, so nothing may rely on these before it has
 * run.
 */
import type { FieldMetadata } from '../../../framework/chartmodel/types.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import PositionUtil from '../../../framework/common/util/PositionUtil.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import metrics from '../../layout/metrics.ts';
import type { ChartData } from '../../views/ChartData.ts';
import BaseComponent, { type ComponentOptions } from '../BaseComponent.ts';
import type { Edge, Point, Size, SizeLimits } from '../contracts.ts';
import StyleUtils, { type TextStyle } from '../util/StyleUtils.ts';
import TextUtils from '../util/TextUtils.ts';
import type { WrappedText } from '../util/text/wrapText.ts';
import type { Offer } from './types.ts';

export interface LegendOptions extends ComponentOptions {
  /** What the view of a chart type tells its legend. */
  options?: { noFillSupport?: boolean; [name: string]: unknown };
}

const { LEGEND } = metrics;
const NO_SIZE: SizeLimits = { minWidth: 0, maxWidth: 0, minHeight: 0, maxHeight: 0 };
const TITLE_CLASS = 'v-title viz-legend-title';

/** What all legends share: a title above a body, which the subclass measures and draws. */
export abstract class BaseLegend extends BaseComponent<ChartData, LegendOptions> {
  _titleFont: TextStyle = {};
  _titleText: WrappedText | null = null;
  /** The fields that the title names. */
  _bindingFields: readonly FieldMetadata[] = [];
  /** It is drawn outside the chart, also where its settings hide it. */
  _isDedicated = false;
  /** Where the body begins. */
  _pos: Point = { x: 0, y: 0 };
  /**
   * Null until `setPosition` is called. The edge decides whether the legend runs horizontally and
   * whether its texts may wrap.
   */
  private _position: Edge | null = null;

  constructor(runtime: Runtime, options?: LegendOptions) {
    super(runtime, options);
    // `getName` runs here before the fields of a subclass are initialised, so an override must not
    // depend on them.
    runtime.graphicModel().registerExposedModule(this.getName());
  }

  /** Whether there is anything to show. */
  abstract hasData(): boolean;

  /** The offer has the title's height taken off. */
  abstract _getBodyPreferredSize(offer: Required<Offer>): SizeLimits;

  override setPosition(position: Edge): this {
    this._position = position;
    return this;
  }

  override getPosition(): Edge | null {
    return this._position;
  }

  isHorizontal(): boolean {
    return PositionUtil.isHorizontal(this._position);
  }

  setBindingFields(fields: readonly FieldMetadata[]): void {
    this._bindingFields = fields;
  }

  override getPreferredSize(offer: Offer = this._size): Size & SizeLimits {
    this._pos = { x: 0, y: 0 };
    // Without data, or hidden and not dedicated, the legend takes no room: every size and limit is
    // 0, and neither title nor body is measured.
    if (!this.hasData() || !(this.visible() || this._isDedicated)) {
      return { width: 0, height: 0, ...NO_SIZE };
    }
    const limits = {
      width: offer.width,
      height: offer.height,
      maxWidth: offer.maxWidth ?? offer.width,
      maxHeight: offer.maxHeight ?? offer.height,
    };
    // The title has to be measured first, since the body is offered only the height that is left:
    // of 200 with a title of 30, it gets 170.
    const title = this._getTitlePreferredSize(limits);
    const body = this._getBodyPreferredSize({ ...limits, height: limits.height - title.maxHeight });
    // The parts are stacked, so widths compete and heights add up: a title of 80 by 30 over a body
    // of 120 by 100 needs 120 by 130.
    const width = Math.max(title.maxWidth, body.maxWidth);
    const height = title.maxHeight + body.maxHeight;

    // A dedicated legend takes the measured size as its own at once, so that a later `render`
    // finds it in `_size`.
    if (this._isDedicated) {
      this.setSize({ width, height });
    }
    return {
      width,
      height,
      maxWidth: width,
      maxHeight: height,
      minWidth: Math.max(title.minWidth, body.minWidth),
      minHeight: title.minHeight + body.minHeight,
    };
  }

  /**
   * The words are compared in upper case, so their spelling in the settings may vary. Mode NONE
   * rules selection out, SINGLE allows it only with the behavior SERIES, and an unset mode allows
   * it. Only an explicit false for `legendSelection` turns it off; leaving that unset does not.
   */
  isSelectable(): boolean {
    const setting = (name: string) =>
      this._properties.origin.get(`interaction.selectability.${name}`);
    const word = (name: string) => String(setting(name) ?? '').toUpperCase();

    return (
      word('mode') !== 'NONE' &&
      setting('legendSelection') !== false &&
      (word('mode') !== 'SINGLE' || word('behavior') === 'SERIES')
    );
  }

  /**
   * An override has to call this before it draws its body, because `_pos` is only right
   * afterwards.
   */
  override render(selection: Selection, ..._more: unknown[]): void {
    this._renderTitle(selection);
  }

  /** Draws the title, and moves the body's origin below it. */
  _renderTitle(selection: Selection): void {
    super.render(selection);
    // The old title goes first, so that repeated rendering leaves a single one.
    selection.child(TITLE_CLASS)?.remove();

    const { width } = this._size;
    // A legend that is not shown, or whose title is switched off, gets the height 0: no title is
    // drawn and the body starts at the top.
    const height = this._isShown() ? this._getTitlePreferredSize({ maxWidth: width }).maxHeight : 0;
    this._pos = { x: 0, y: height };
    if (height > 0 && this._titleText) {
      const font = this._titleFont;
      const text = selection.insert('text', selection.node.firstChild, {
        class: TITLE_CLASS,
        fill: this._paint(font.color),
      });
      this._drawText(text, this._titleText, {
        font,
        width,
        lines: this._titleText.lines.length,
        lineHeight: this._titleFontSize(),
      });
    }
  }

  /** Removes what it has drawn. */
  clear(): void {
    this._parent?.empty();
  }

  override destroy(): void {
    this._titleText = null;
    this._bindingFields = [];
    super.destroy();
  }

  _isShown(): boolean {
    // Being dedicated overrules the visibility setting, but not a lack of data.
    return (this._isDedicated || this.isVisible()) && this.hasData();
  }

  /** Whether it is centred along the top or the bottom of the chart. */
  _isCentred(): boolean {
    return (
      this.isHorizontal() &&
      this._properties.origin.get('legendGroup.layout.alignment') === 'center'
    );
  }

  /**
   * A string in the settings wins over everything else. Otherwise the bound fields are named, and
   * without any field a general text in the current language is used.
   */
  _getTitleText(): string {
    const text = this._properties.get('title.text');
    if (typeof text === 'string') {
      return text;
    }
    return this._bindingFields.length > 0
      ? this._constructTitle(this._bindingFields)
      : LangManager.get('IDS_LEGEND_TITLE');
  }

  /** Beside other fields, the name of a single measure tells nothing apart. */
  _constructTitle(fields: readonly FieldMetadata[]): string {
    const isMeasureNames = ({ id }: FieldMetadata) => id === Constants.BINDING.MEASURE_NAMES;

    // A field Country beside the measure names gives "Country" when these hold one value, and both
    // names joined by a slash when they hold two. A measure names field without a name of its own
    // takes the language's default before its id.
    return fields
      .filter((field) => !field.hidden)
      .filter(
        (field) => !(fields.length > 1 && isMeasureNames(field) && field.values?.length === 1),
      )
      .map(
        (field) =>
          field.name || (isMeasureNames(field) && LangManager.find('IDS_DEFAULTMND')) || field.id,
      )
      .join(' / ');
  }

  _getTitlePreferredSize({ maxWidth }: { maxWidth: number }): SizeLimits {
    // This runs before the check for visibility because an override such as that of ColorLegend
    // also reads the label font here, which the body needs even without a title.
    this._setupThemeStyleDef();
    if (!this._properties.get('title.visible')) {
      return NO_SIZE;
    }
    const font = this._titleFont;
    const text = TextUtils.wrapText(
      this._getTitleText(),
      [' '],
      maxWidth,
      this._getWrapText(),
      font,
    );
    // The margin counts in font sizes, like the lines: at 16px, two lines and a margin of 0.5
    // would make 40.
    const height = this._titleFontSize() * (text.lines.length + LEGEND.TITLE_MARGIN_BOTTOM);

    // Kept for `_renderTitle`, which draws exactly the lines whose height was just measured.
    this._titleText = text;
    // At the least there must be room for one wide letter and an ellipsis.
    return {
      minWidth: TextUtils.getTextLength('M...', StyleUtils.convertToCss(font)),
      maxWidth: text.maxWidth,
      minHeight: height,
      maxHeight: height,
    };
  }

  _setupThemeStyleDef(): void {
    const style = this._properties.get<TextStyle | undefined>('title.style');

    for (const name of ['color', 'fontFamily', 'fontSize', 'fontWeight', 'fontStyle'] as const) {
      // A setting that is missing or empty leaves the earlier value of the font in place.
      this._titleFont[name] = style?.[name] || this._titleFont[name];
    }
  }

  /** How many lines a title or a label may have. Only at the side of the chart do they wrap. */
  _getWrapText(): number {
    // An unset value becomes NaN, which fails the comparison and gives one line. At the side, 2.7
    // gives 2 lines, and large numbers are cut to the maximum. Right-to-left texts stay on one
    // line.
    const lines = Number(this._properties.origin.get('legendGroup.linesOfWrap'));
    const wraps = !this._isRTL() && PositionUtil.isVertical(this._position) && lines >= 1;

    return wraps ? Math.min(Math.floor(lines), LEGEND.MAX_LINES_OF_WRAP) : 1;
  }

  /** The text's origin is the upper left corner of its first line. */
  _drawText(
    node: Selection,
    text: string | WrappedText,
    layout: { font: TextStyle; width: number; lines: number; lineHeight: number },
  ): void {
    const environment = this._runtime.envManager();
    const { font, width, lines, lineHeight } = layout;

    node.attr('text-anchor', environment.textAnchor());
    TextUtils.drawWrappedText(node, text, [' '], lines, width, lineHeight, font, {
      isRTL: this._isRTL(),
      ellipsisOptions: { reverseDots: environment.reverseDots() },
    });
    for (const line of node.children()) {
      // SVG places text by its baseline, so each line is shifted down by most of its height to
      // make the given origin its upper edge.
      if (line.node.localName === 'tspan') {
        line.attr('dy', '0.85em');
      }
    }
  }

  _paint(color: string | null | undefined): string {
    return this._runtime
      .effectManager()
      .register({ fillColor: NameColorUtils.convertColor(color) });
  }

  private _titleFontSize(): number {
    // "16px" gives 16. A missing or unreadable size counts as 0, which makes the title's height 0
    // and so keeps it from being drawn.
    return Number.parseInt(this._titleFont.fontSize ?? '', 10) || 0;
  }
}

export default BaseLegend;
