import type { EffectManager } from '../../../framework/common/effect/EffectManager.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import type { TextStyle } from '../util/StyleUtils.ts';
import type { DataLabelSettings, LabelStyle, PointData } from './types.ts';

const BLACK = '#000000';

/** The styles and colours of the labels of one pass. */
export class LabelPaints {
  private readonly _effects: EffectManager;
  private readonly _style: NonNullable<DataLabelSettings['style']>;
  private readonly _contrasts = new Map<string, string>();
  private _last?: { markColor: string; fontWeight: unknown; style: LabelStyle };
  private readonly _background: string;

  constructor(
    effects: EffectManager,
    { style = {} }: DataLabelSettings,
    background = 'transparent',
  ) {
    this._effects = effects;
    this._style = style;
    this._background = ColorUtils.getMixedColor(background);
  }

  /** The labels of a series come in a row, and share one record. */
  styleFor(markColor = BLACK, fontWeight = this._style.fontWeight): LabelStyle {
    if (this._last?.markColor !== markColor || this._last.fontWeight !== fontWeight) {
      this._last = { markColor, fontWeight, style: this._createStyle(markColor, fontWeight) };
    }
    return this._last.style;
  }

  /** Whether the colour of the settings also holds for labels that lie on their marks. */
  isFixedEverywhere(): boolean {
    return Boolean(this._style.color) && this._style.colorRange !== 'outside';
  }

  /** Black or white, whichever reads on the mark. */
  fillOn({ color, pattern, fillOpacity }: PointData): string {
    if (pattern === 'noFill') {
      // the ground shows through, and the colour of the settings is the one that was chosen for it
      return this.styleFor(color).fill;
    }
    return this._contrastWith(
      color ? ColorUtils.getMixedColor(color, this._background, fillOpacity ?? 1) : BLACK,
    );
  }

  /** The colour of the settings may be a function of the mark's, such as "darken(20%)". */
  private _createStyle(markColor: string, fontWeight: TextStyle['fontWeight']): LabelStyle {
    const { color, fontFamily, fontSize, fontStyle } = this._style;
    const effects = this._effects;
    const fillColor = color && ColorUtils.getColorFromEffectManager(color, effects, markColor);
    const style = {
      fill: fillColor
        ? effects.register({ fillColor: NameColorUtils.convertColor(fillColor) })
        : this._contrastWith(this._background),
      'font-family': fontFamily,
      'font-size': fontSize,
      'font-weight': fontWeight,
      'font-style': fontStyle,
    };
    const declarations = Object.entries(style).map(([name, value]) => value && `${name}:${value};`);
    return Object.assign(style, { cssString: declarations.join('') });
  }

  private _contrastWith(ground: string): string {
    let fill = this._contrasts.get(ground);
    if (!fill) {
      const fillColor = ColorUtils.getDataLabelColor(ground);
      this._contrasts.set(ground, (fill = this._effects.register({ fillColor })));
    }
    return fill;
  }
}

export default LabelPaints;
