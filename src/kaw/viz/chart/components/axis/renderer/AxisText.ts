import type { Values } from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import type { Size } from '../../contracts.ts';
import type { TextStyle } from '../../util/StyleUtils.ts';
import TextUtils from '../../util/TextUtils.ts';

/** Measures and styles the texts of axes and titles. */
const AxisText = {
  measure(text: string, { fontSize, fontWeight, fontFamily, letterSpacing }: TextStyle): Size {
    const size = TextUtils.canvasMeasure(text, fontSize, fontWeight, fontFamily, letterSpacing);
    return {
      width: NumberUtils.round(size.width),
      height: NumberUtils.round(size.height),
    };
  },

  /** The shortest form in which a text is still shown: its first character and the dots. */
  shortest(text: string): string {
    const [first = Constants.AXIS.FIRST_LETTER] = text;
    return first + Constants.AXIS.FIRST_LETTER;
  },

  /** The base line of a line of text whose middle lies at `y`. */
  baseline(y: number, style: TextStyle): number {
    return y + AxisText.measure('', style).height / 2 - TextUtils.getTextBaselineOffset(style);
  },

  attributes(style: TextStyle, fill: string | undefined): Values {
    return {
      fill,
      'font-family': style.fontFamily,
      'font-size': style.fontSize,
      'font-weight': style.fontWeight,
      'font-style': style.fontStyle,
      'letter-spacing': style.letterSpacing,
    };
  },
};

export default AxisText;
