/*
 * Holds a number with its scale, trend and icon, and works out what the renderer needs: the
 * character limit and font for the current language, the two halves of a formatted value, and the
 * icon controls. Those controls live in plain fields rather than aggregations, so they are
 * destroyed explicitly on exit. Once the DOM exists, the control measures its parts and hides the
 * icon if they don't fit.
 */
import Localization from '../base/i18n/Localization.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import { Icon } from '../ui/core/Icon.ts';
import Geometry from '../ui/dom/Geometry.ts';
import type { GenericTile } from './GenericTile.ts';
import type { Image } from './Image.ts';
import ImageHelper from './ImageHelper.ts';
import type { DeviationIndicator } from './library.ts';
import NumericContentRenderer from './NumericContentRenderer.ts';
import type { SlideTile } from './SlideTile.ts';
import getText from './shared/getText.ts';
import './library.ts';

/** Languages whose short numbers are longer than 4 characters. */
const MAX_DIGITS = new Map([
  ...['cs', 'de', 'el', 'es', 'fi', 'hu', 'it', 'ro', 'sl', 'sv', 'uk', 'vi'].map(
    (name) => [name, 8] as const,
  ),
  ...[
    'ar',
    'bg',
    'da',
    'et',
    'fr',
    'he',
    'hr',
    'ja',
    'ko',
    'lt',
    'lv',
    'nl',
    'no',
    'pl',
    'pt',
    'ru',
    'sk',
    'tr',
    'zh',
  ].map((name) => [name, 6] as const),
]);

/**
 * Keyed by the limits in `MAX_DIGITS`. A limit without an entry, such as the default of 4, gets
 * the large font.
 */
const FONT_CLASSES: Record<number, string> = {
  6: 'kawMNCMediumFontSize',
  8: 'kawMNCSmallFontSize',
};

/** A big number with its scale, its trend and an icon. */
export class NumericContent extends Control {
  static {
    declareClass(this, 'kaw.m.NumericContent', {
      metadata: {
        library: 'kaw.m',
        properties: {
          value: { type: 'string', defaultValue: '' },
          scale: { type: 'string', defaultValue: '' },
          /** The value is a formatted number that holds its scale. */
          formatterValue: { type: 'boolean', defaultValue: false },
          /** Shows "0" where there is no value. */
          nullifyValue: { type: 'boolean', defaultValue: true },
          /** The number of characters. By default decimals are left out where the language has no room for them. */
          truncateValueTo: { type: 'int', defaultValue: 0 },
          indicator: { type: 'kaw.m.DeviationIndicator', defaultValue: 'None' },
          valueColor: { type: 'kaw.m.ValueColor', defaultValue: 'Neutral' },
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          iconDescription: { type: 'string', defaultValue: '' },
          state: { type: 'kaw.m.LoadState', defaultValue: 'Loaded' },
          size: { type: 'kaw.m.Size', defaultValue: 'Auto' },
          adaptiveFontSize: { type: 'boolean', defaultValue: true },
          withMargin: { type: 'boolean', defaultValue: true },
          animateTextChange: { type: 'boolean', defaultValue: true },
        },
      },
      renderer: NumericContentRenderer,
    });
  }

  declare _oIndicatorIcon: Icon | undefined;
  declare _oIcon: Icon | Image | undefined;

  constructor(...args: Arguments<NumericContent>) {
    super(...args);
  }

  override exit(): void {
    this._oIndicatorIcon?.destroy('KeepDom');
    this._oIcon?.destroy('KeepDom');
  }

  /**
   * The icon control is created with the first real trend and reused from then on. Going back to
   * `None` only empties its source, so the field may be set while there is no trend. An empty or
   * missing trend counts as `None`.
   */
  setIndicator(trend: DeviationIndicator | '' | null | undefined): this {
    this.setProperty('indicator', trend || 'None');
    const src =
      this.getIndicator() === 'None' ? '' : `kaw-icon://${this.getIndicator().toLowerCase()}`;
    if (src) {
      this._oIndicatorIcon ??= new Icon(this.getId('icon-indicator'), { size: '0.875rem' })
        .addStyleClass('kawMNCIndIcon')
        .setParent(this, null, true);
    }
    this._oIndicatorIcon?.setSrc(src);
    return this;
  }

  getAltText(): string {
    const indicator = this.getIndicator();
    const color = this.getValueColor();
    // Entries that are empty or false are filtered out below. A value of "12" with the scale "M"
    // reads "12M"; with no value the scale is left out, and "0" stands in if `nullifyValue` is on.
    return [
      this.getIconDescription(),
      this.getValue() ? this.getValue() + this.getScale() : this.getNullifyValue() && '0',
      indicator !== 'None' && getText(`NUMERICCONTENT_DEVIATION_${indicator.toUpperCase()}`),
      color !== 'None' && getText(`SEMANTIC_COLOR_${color.toUpperCase()}`),
    ]
      .filter(Boolean)
      .join('\n');
  }

  override onAfterRendering(): void {
    this._checkIfIconFits();
  }

  _getIcon(): Icon | Image | undefined {
    const src = this.getIcon();
    if (src) {
      // The previous control is handed in and the result takes its place in the field, so the
      // field holds the control that exit must destroy.
      this._oIcon = ImageHelper.getImageControl(
        this.getId('icon-image'),
        this._oIcon,
        this,
        { src },
        ['kawMNCIconImage'],
      );
    }
    // When the source has been cleared, the old control stays in the field but is no longer given
    // to the renderer.
    return src ? this._oIcon : undefined;
  }

  _getMaxDigitsData(): { fontClass: string; maxLength: number } {
    const language = Localization.getLanguageTag().language.toLowerCase();
    // With adaptive font size on, German gives 8 and the small font, French 6 and the medium one.
    // English has no entry, so it falls back to 4 and the large font, as does each language when
    // the property is off.
    const maxLength = (this.getAdaptiveFontSize() && MAX_DIGITS.get(language)) || 4;
    return { fontClass: FONT_CLASSES[maxLength] ?? 'kawMNCLargeFontSize', maxLength };
  }

  /** The value ends at the last digit; what follows it, and any words before it, are the scale. */
  _parseFormattedValue(formatted: string): { value: string; scale: string } {
    const text = formatted.replace('\u200e', '').replace('\u200f', '');
    // The greedy match runs to the last digit, across line breaks too. Its empty alternative
    // matches when there is no digit, so the result is never null: "n/a" gives an empty value and
    // the scale "n/a".
    const [head] = /^.*\d|/s.exec(text)!;
    // "EUR 12 K" has the head "EUR 12": the value keeps "12", and the scale joins "EUR" from the
    // head with " K" from the rest, giving "EUR K".
    return {
      value: head.replace(/[^\d+,.'\u2019\u2212\s-]/g, '').trim(),
      scale: (head.replace(/[\d+,.'\u2019\u2212\s-]/g, '') + text.slice(head.length)).trim(),
    };
  }

  _checkIfIconFits(): void {
    // Climbs to the nearest enclosing tile, however deep the content sits, and has it set up its
    // resize handling. Outside a tile the loop runs out of parents and nothing is called.
    let tile = this.getParent<GenericTile | SlideTile>();
    while (tile && !tile.isA(['kaw.m.GenericTile', 'kaw.m.SlideTile'])) {
      tile = tile.getParent<GenericTile | SlideTile>();
    }
    tile?._setupResizeClassHandler();

    const icon = this.getDomRef('icon-image');
    // A part that wasn't rendered counts as 0, such as the indicator when there is neither trend
    // nor scale.
    const widthOf = (suffix: string) => {
      const element = this.getDomRef(suffix);
      return element ? Geometry.boxOf(element).width : 0;
    };
    // A width of 0 means that the value block has no layout to measure, for example inside a
    // hidden area, so the icon is left as it is.
    if (icon && widthOf('value') > 0) {
      const needed = widthOf('icon-image') + widthOf('value-inner') + widthOf('indicator');
      // An icon of 40, a number of 70 and an indicator of 30 need 140: in a block 120 wide the
      // icon is hidden, at 140 it stays.
      icon.style.display = needed > widthOf('value') ? 'none' : '';
    }
  }
}
export default NumericContent;
