/*
 * Measures, places and draws one line of text at the top or bottom edge, with a scaling unit after
 * it where one applies. The size found by getPreferredSize is kept in _textSize, and render later
 * uses it for both the horizontal and the vertical place. So the measuring has to come before the
 * drawing, and has to be repeated when text or style changes. Both take their text, postfix and
 * style from the same helpers, which keeps the measured and the drawn line alike.
 */
import type Selection from '../../../framework/common/svg/Selection.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import TitleUtil from '../../../framework/common/util/TitleUtil.ts';
import UADetector from '../../../framework/common/util/UADetector.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type { PropertyDefinition } from '../../../framework/property/PropertyManager.ts';
import metrics from '../../layout/metrics.ts';
import AxisText from '../axis/renderer/AxisText.ts';
import BaseComponent, { type ComponentOptions } from '../BaseComponent.ts';
import type {
  DisplayStyleRules,
  Docked,
  Edge,
  PreferredSize,
  RenderOptions,
  Size,
} from '../contracts.ts';
import BoundUtil from '../util/BoundUtil.ts';
import Scaling from '../util/Scaling.ts';
import StyleUtils, { type TextStyle } from '../util/StyleUtils.ts';
import TextUtils from '../util/TextUtils.ts';
import ZoneUtil from '../util/ZoneUtil.ts';

/** The share of the free width that lies before the text. */
const ALIGNMENTS = new Map([
  ['left', 0],
  ['right', 1],
]);

/** The chart's title: one line at the top or the bottom, shortened where it is too long. */
export class Title extends BaseComponent implements Docked {
  override supportFixedLayout = true;
  /**
   * Null leaves the choice to the settings.
   */
  private _position: Edge | null = null;
  /**
   * Size of the unshortened text, but no smaller than three dots. It stays zero until a visible
   * title is measured.
   */
  private _textSize: Size = { width: 0, height: 0 };
  private _wrapper: Selection | null = null;

  constructor(runtime: Runtime, options: ComponentOptions) {
    super(runtime, options);
    // A callback rather than the element itself, because render and clear replace the wrapper
    // during the title's life.
    ZoneUtil.register(runtime, 'title', () => (this.isVisible() ? this._wrapper : null));
    runtime.graphicModel().registerExposedModule(this.getName());
  }

  /** It goes before the position of the settings. */
  override setPosition(position: Edge): this {
    this._position = position;
    return this;
  }

  override getPosition(): Edge {
    const wanted = this._position ?? this._properties.get('layout.position');
    // The first candidate that is top or bottom wins. A position such as 'left' is passed over in
    // favour of the default, and 'top' is the last resort.
    const candidates = [wanted, this._properties.getDefault('layout.position')];
    return candidates.find((edge) => edge === 'top' || edge === 'bottom') ?? 'top';
  }

  override visible(): boolean {
    return this._properties.get('visible') === true;
  }

  override getPreferredSize(_available?: Size, options?: RenderOptions): PreferredSize {
    if (!this.visible()) {
      return { width: 0, height: 0, minWidth: 0, minHeight: 0, maxWidth: 0, maxHeight: 0 };
    }
    const { fontSize, fontWeight, fontFamily, letterSpacing } = this._style(
      options?._semanticDisplayStyleRules,
    );
    const measure = (text: string) =>
      TextUtils.fastMeasure(text, fontSize, fontWeight, fontFamily, letterSpacing);
    const whole = measure(this._text() + this._getPostfix());
    const dots = measure('...');

    // The dots set a lower limit: a text 8 wide with dots 12 wide is given 12.
    this._textSize = {
      width: Math.max(whole.width, dots.width),
      height: Math.max(whole.height, dots.height),
    };
    return {
      minWidth: dots.width,
      minHeight: dots.height,
      maxWidth: whole.width,
      maxHeight: whole.height,
      hideOversize: true,
      maxSizeConstant: metrics.TITLE.MAX_SHARE,
      ...this._textSize,
    };
  }

  override render(selection: Selection, rules?: DisplayStyleRules | null): void {
    super.render(selection);
    if (!this.isVisible()) {
      this.clear();
      return;
    }
    const { width, height } = this._size;
    const style = this._style(rules);
    const environment = this._runtime.envManager();
    const fill = this._runtime
      .effectManager()
      .register({ fillColor: NameColorUtils.convertColor(style.color) });
    // Zero where the text is wider than the title, so that a shortened line starts at x = 0 and
    // not left of it.
    const free = Math.max(width - this._textSize.width, 0);

    BoundUtil.drawBound(selection, width, height, null, true);
    this._wrapper = selection.ensure('text', 'v-title viz-title-label');
    this._wrapper.attrs(AxisText.attributes(style, fill)).attrs({
      'text-anchor': environment.textAnchor(),
      x: NumberUtils.round(free * (ALIGNMENTS.get(this._properties.get('alignment')) ?? 0.5)),
      ...this._verticalPlace(),
    });
    // The postfix is handed over apart from the text, though the two were measured as one string.
    TextUtils.ellipsis(
      this._text(),
      this._wrapper.node,
      width,
      StyleUtils.convertToCss(style),
      { reverseDots: environment.reverseDots() },
      this._getPostfix(),
    );
  }

  clear(): void {
    this._parent?.child('v-bound')?.remove();
    this._wrapper?.remove();
    this._wrapper = null;
  }

  override destroy(): void {
    super.destroy();
    this.clear();
  }

  override _addDefaultProperties(): void {
    this._properties.add('layout.height', {
      // Null is accepted and clears the height. A negative or unreadable value keeps the former
      // one, or null if there was none. Only the check parses: '20px' is stored as it is.
      set: (value, { value: former }) =>
        value === null || Number.parseFloat(value) >= 0 ? value : (former ?? null),
    } satisfies PropertyDefinition);
  }

  /** The unit of the scaling factor, where only the title is to name it. */
  _getPostfix(): string {
    const scaling = Scaling.of(this._runtime);
    return (scaling?.onlyChartTitle && scaling.postfix) || '';
  }

  private _text(): string {
    return TitleUtil.getTextShow(this._properties.get('text'));
  }

  /** Rules may change everything but the size. */
  private _style(rules?: DisplayStyleRules | null): TextStyle {
    const style = this._properties.get<TextStyle | undefined>('style') ?? {};
    // The size comes last so that it overrides one from the rules.
    return { ...StyleUtils.buildParentStyle(style, rules?.title), fontSize: style.fontSize };
  }

  /** One family of browsers knows no central base line. */
  private _verticalPlace() {
    const { height } = this._textSize;
    // The lower edge of the text. With a text 20 high in a title 50 high it is 20 at the top and
    // 50 at the bottom, so the central line lies at 10 or 40.
    const bottom = this.getPosition() === 'top' ? height : this._size.height;

    return UADetector.isIE()
      ? { y: bottom, 'dominant-baseline': 'auto' }
      : { y: NumberUtils.round(bottom - height / 2), 'dominant-baseline': 'central' };
  }
}

export default Title;
