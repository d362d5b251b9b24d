import type AxisFrame from '../../../chart/components/axis/renderer/AxisFrame.ts';
import AxisText from '../../../chart/components/axis/renderer/AxisText.ts';
import type { Point } from '../../../chart/components/contracts.ts';
import type { TextStyle } from '../../../chart/components/util/StyleUtils.ts';
import Edges from '../../../chart/layout/Edges.ts';
import type { Values } from '../../../framework/common/svg/Selection.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import UADetector from '../../../framework/common/util/UADetector.ts';
import ElementStyle from '../../style/ElementStyle.ts';
import TextUtils from '../../util/TextUtils.ts';
import type { AxisStyle } from './contract.ts';

/** What a text takes of the picture. */
export interface TextBox {
  text: string;
  width: number;
  height: number;
  /** It reads upwards. */
  isTurned: boolean;
}

const WRITTEN = ['fill', 'font-size', 'font-weight', 'font-family'];

/** Measures the labels of an axis, and says how they are written. */
export class LabelPen {
  /** For the element of a label. Style sheets go over it. */
  readonly look: Values;
  private readonly _font: TextStyle;
  private readonly _css: string;

  constructor(style?: AxisStyle) {
    const { label } = style?.realStyle ?? { label: new ElementStyle() };
    const { label: written } = style?.defaultStyle ?? { label };

    this._css = String(label);
    this._font = {
      fontSize: label['font-size'],
      fontWeight: label['font-weight'],
      fontFamily: label['font-family'],
    };
    this.look = {
      class: 'v-label',
      ...Object.fromEntries(WRITTEN.map((name) => [name, written[name]])),
    };
  }

  get fontSize(): number {
    return Number.parseFloat(this._font.fontSize ?? '') || 0;
  }

  measure(text: string, isTurned = false): TextBox {
    const { width, height } = AxisText.measure(text, this._font);
    return isTurned
      ? { text, width: height, height: width, isTurned }
      : { text, width, height, isTurned };
  }

  /** As much of the text as fits, with dots where it is cut. */
  fit(text: string, length: number): string {
    return TextUtils.ellipsis(text, null, length, this._css);
  }

  /** Of a text whose middle is there along the axis, and whose near edge that far from its line. */
  place(box: TextBox, frame: AxisFrame, along: number, depth: number): Values {
    const baseline = (middle: number) => NumberUtils.round(AxisText.baseline(middle, this._font));

    // beside an upright axis, all begin or end at one line
    if (frame.isVertical && !box.isTurned) {
      const { x, y } = frame.point(along, depth);
      const anchor = Edges.isLeading(frame.position) ? 'end' : 'start';
      return { x, y: baseline(y), 'text-anchor': anchor };
    }

    const thickness = frame.isVertical ? box.width : box.height;
    const { x, y } = frame.point(along, depth + thickness / 2);
    return {
      x,
      y: baseline(y),
      'text-anchor': 'middle',
      'dominant-baseline': 'auto',
      transform: box.isTurned ? `rotate(-90 ${x} ${y})` : null,
    };
  }

  /** Of a text that leaves a point at an angle. It is never upside down. */
  leaningPlace({ x, y }: Point, degrees: number): Values {
    const isFlipped = Math.abs(degrees) > 90;
    const turn = isFlipped ? degrees - Math.sign(degrees) * 180 : degrees;
    // one browser does not know the middle line
    const baseline = UADetector.isIE()
      ? { y: y + this.fontSize / 2, 'dominant-baseline': 'auto' }
      : { y, 'dominant-baseline': 'middle' };

    return {
      x,
      ...baseline,
      'text-anchor': isFlipped ? 'end' : 'start',
      transform: `rotate( ${turn} ${x} ${y})`,
    };
  }
}

export default LabelPen;
