import Geometry from '../../../../ui/dom/Geometry.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type { Box, Point } from '../contracts.ts';
import TextUtils from '../util/TextUtils.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type { LabelInfo, LabelStyle } from './types.ts';

const FONT = ['font-family', 'font-size', 'font-weight', 'font-style'] as const;
const BLANK_SHARE = 1 / 8;
const PLATE_MARGIN = 2;

/** One label. It is measured, placed and hidden as a record, and only what is left gets a node. */
export class Label {
  readonly dataPoint: DrawnPoint;
  readonly info: LabelInfo;
  readonly style: LabelStyle;
  text: string;
  fill: string;
  /** In the label's own coordinates. */
  box: Box;
  translation: Point = { x: 0, y: 0 };
  /** It has had to leave its usual place, so it gives way to labels in theirs. */
  isAside = false;
  /** Whether the axis has room for the name of its lying bar. */
  isNamed = false;
  /** How sharply the line of its marker turns there. */
  turn = 0;
  /** What a custom renderer draws in place of the text. */
  content: SVGElement | undefined;
  /** Set for the total of a stack, whose data point only represents it. */
  stackId: string | undefined;
  node: Selection | undefined;
  private readonly _wholeText: string;

  constructor(dataPoint: DrawnPoint, info: LabelInfo, text: string, style: LabelStyle) {
    this.dataPoint = dataPoint;
    this.info = info;
    this.style = style;
    this.fill = style.fill;
    this.text = this._wholeText = text;
    this.box = this.measure(text);
  }

  get value(): number {
    return Number(this.info.value);
  }

  /** What it covers in the plot. */
  get bounds(): Box {
    const { x, y, width, height } = this.box;
    return { x: x + this.translation.x, y: y + this.translation.y, width, height };
  }

  /** What its glyphs cover: the blank above and below them may lie on any ground. */
  get ink(): Box {
    const { x, y, width, height } = this.bounds;
    const blank = this.content ? 0 : height * BLANK_SHARE;
    return { x, y: y + blank, width, height: height - 2 * blank };
  }

  /** The box of a text in its font. */
  measure(text: string): Box {
    const {
      'font-family': family,
      'font-size': size,
      'font-weight': weight,
      'font-style': style,
    } = this.style;
    return TextUtils.fastMeasure(text, size, weight, family, null, style);
  }

  /** Shows another text; the first stays as its tooltip. It has to be placed again. */
  shorten(text: string): void {
    this.text = text;
    this.box = this.measure(text);
  }

  /** Foreign content can only be measured in the document, so it visits the group. */
  setContent(content: SVGElement, group: Selection): void {
    const holder = group.append('g');

    holder.node.appendChild(content);
    this.content = content;
    this.box = Geometry.svgBoxOf(holder.node);
    holder.remove();
  }

  /** The group has the font of the common style. The text has no fill, which would hide the node's. */
  draw(group: Selection, common: LabelStyle): void {
    const { x, y } = this.translation;
    const { DATALABEL, DATALABEL_TOTAL } = Constants.CSS.CLASS;
    const isTotal = this.stackId !== undefined;
    const node = group.append('g', {
      class: isTotal ? `${DATALABEL} ${DATALABEL_TOTAL}` : DATALABEL,
      [isTotal ? 'data-stack-id' : 'data-datapoint-id']: this.stackId ?? this.dataPoint.id,
      transform: `translate(${NumberUtils.preciseSimple(x)},${NumberUtils.preciseSimple(y)})`,
      fill: this.fill,
    });

    for (const name of FONT.filter((part) => this.style[part] !== common[part])) {
      node.attr(name, this.style[name]);
    }
    if (this.content) {
      node.node.appendChild(this.content);
    } else {
      const text = node.append('text').text(this.text);
      DataGraphics.setCustomizationInfo(text.node, { defaultRenderer: true });
      if (this.text !== this._wholeText) {
        text.append('title').text(this._wholeText);
      }
    }
    if (!isTotal) {
      DataGraphics.setData(node.node, { id: this.dataPoint.data.id, color: this.fill });
    }
    this.node = node;
  }

  /** The colour of a label suits that of its mark, so this lays the plain colour beneath all of it. */
  drawPlate(): void {
    const { node, box, dataPoint } = this;

    node?.insert('rect', node.node.firstChild, {
      ...box,
      x: box.x - PLATE_MARGIN,
      width: box.width + 2 * PLATE_MARGIN,
      rx: 2 * PLATE_MARGIN,
      fill: ColorUtils.safePaint(dataPoint.data.color),
    });
  }
}

export default Label;
