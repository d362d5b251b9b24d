/*
 * Sizing and drawing follow the same rules, so that a label fits the room that was reserved for
 * it. `getPreferredSize` measures a label and picks the flat or the rotated form. `renderer`
 * creates an empty text and hands it to `update`, which can also be used again on an existing
 * element. `update` writes the lines flat and leaves a rotation only as data on the element.
 */
import Selection from '../../../../framework/common/svg/Selection.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import PositionUtil from '../../../../framework/common/util/PositionUtil.ts';
import metrics from '../../../layout/metrics.ts';
import StyleUtils, { type TextStyle } from '../../util/StyleUtils.ts';
import TextUtils from '../../util/TextUtils.ts';
import AxisText from './AxisText.ts';
import type { ExposedRenderer, LabelConfig, LabelSize, LabelSizeRequest } from './LabelRenderer.ts';

/** Draws the text of one category label, and tells how much room it needs, flat or rotated. */

/** A rotation by `r` degrees about a point; it is left on a rotated text for the label's group. */
export interface Rotation {
  r: string;
  x: number;
  y: number;
}

/**
 * The share of a text's width that lies before its point. With x at 100 and a width of 40, the
 * left end is at 100 for `start`, 80 for `middle` and 60 for `end`.
 */
const BEFORE_POINT = { start: 0, middle: 0.5, end: 1 } as const;

const expose: ExposedRenderer = {
  renderer(config) {
    const { node } = Selection.create('text');

    expose.update(node, config);
    DataGraphics.setCustomizationInfo(node, { defaultRenderer: true });
    return node;
  },

  update(element, config) {
    const text = new Selection(element).attrs(AxisText.attributes(config.styles, config.fill));

    writeLines(text.attr('text-anchor', config.textAnchor), config);
    if (config.rotated) {
      // The minus sign turns the text anticlockwise: an angle of 45 is stored as "-45".
      const rotation: Rotation = { r: `-${config.rotationAngle}`, x: config.x, y: config.y };
      DataGraphics.setData(element, rotation);
    } else {
      // Clears a rotation that an earlier drawing may have left on a reused element.
      text.attr('transform', 'translate(0,0)');
    }
  },

  getPreferredSize(request) {
    const { text, styles, rotationAngle, disableAutoRotation } = request;
    // Only a label that stays flat may wrap. The test is for exactly `false`, so a request that
    // leaves the option out can still wrap.
    const lines = disableAutoRotation === false || rotationAngle !== 0 ? 1 : (request.wrap ?? 1);
    const textSize = measureLabelText(text, styles, lines, request.size);
    // A text of one narrow letter can be slimmer than its shortened form with dots, hence the
    // smaller of the two widths.
    const shortest = request.noEllipsis
      ? textSize.width
      : Math.min(AxisText.measure(AxisText.shortest(text), styles).width, textSize.width);
    const size: LabelSize = PositionUtil.isVertical(request.position)
      ? { cellWidth: textSize.width, cellHeight: textSize.height, minCellWidth: shortest }
      : sizeOnLyingAxis(request, textSize, shortest);

    size.textSize = textSize;
    size.absoluteTextBaselineOffset = TextUtils.getAbsoluteTextBaselineOffset(styles);
    return size;
  },

  autoHide: () => true,
};

/**
 * Callable like a custom renderer, with the operations attached as properties.
 */
const DefaultCategoryLabelRenderer = Object.assign(
  (config: LabelConfig) => expose.renderer(config),
  {
    update: expose.update,
    getPreferredSize: expose.getPreferredSize,
    autoHide: expose.autoHide,
    expose,
  },
);

type TextSize = NonNullable<LabelSize['textSize']>;

function measureLabelText(text: string, style: TextStyle, lines: number, width: number): TextSize {
  if (lines <= 1) {
    return AxisText.measure(text, style);
  }
  const lineHeight = AxisText.measure('', style).height;
  const wrapped = TextUtils.wrapText(text, [' '], width, lines, style);

  // Height grows with the lines used: three lines of 14 give 42, with 14 as `minHeight`. If the
  // text goes beyond the permitted lines, the length of the last one counts, and `sizeOnLyingAxis`
  // compares it with the room.
  return {
    width: wrapped.beyond
      ? TextUtils.getTextLength(wrapped.lines.at(-1) ?? '', StyleUtils.convertToCss(style))
      : wrapped.maxWidth,
    height: wrapped.lines.length * lineHeight,
    minHeight: lineHeight,
  };
}

function sizeOnLyingAxis(request: LabelSizeRequest, text: TextSize, shortest: number): LabelSize {
  const isTooLong = text.width > request.size;

  if (request.rotated || (isTooLong && !request.disableAutoRotation)) {
    return rotatedSize(request, text, shortest);
  }
  // `rotated` is false only for a label that is cut to its room, and undefined for one that fits.
  return {
    cellWidth: isTooLong ? request.size : text.width,
    cellHeight: text.height,
    rotated: isTooLong ? false : undefined,
    minCellHeight: text.minHeight ?? text.height,
    noLabelSpace: request.size < shortest || undefined,
  };
}

/** A leaning label is only as long as it can be without reaching beyond the chart's edge. */
function rotatedSize(request: LabelSizeRequest, text: TextSize, shortest: number): LabelSize {
  // An upright label just swaps width and height; the chart's edge does not limit it.
  if (request.rotationAngle === 90) {
    return {
      cellWidth: text.height,
      cellHeight: text.width,
      rotated: true,
      minCellHeight: shortest,
    };
  }
  const angle = (request.rotationAngle * Math.PI) / 180;
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
  // The distance from the middle of the cell back to the edge. Dividing it by the cosine gives the
  // longest text that fits along the slant. With a reach of 130 at 45 degrees that is about 184,
  // so a text 250 wide and 14 high needs a height of 130 + 6.9, and one 100 wide needs 70.7 + 6.9.
  const reach = request.cellWidth / 2 + request.cellStart + (request.additionalWidth ?? 0);
  const shift = text.height * cos * 0.7;

  return {
    cellWidth: Math.max(text.height, (text.height / sin) * 0.9),
    cellHeight: Math.min(reach / cos, text.width) * sin + shift,
    rotated: true,
    minCellHeight: shortest * sin + 2 * shift - 2 * metrics.AXIS.LABEL_GAP + 1,
  };
}

/** Every line is placed by its left end, which is where the anchor is in either writing direction. */
function writeLines(text: Selection, config: LabelConfig): void {
  const { styles, maxLength, wrap } = config;
  const lines =
    wrap > 1
      ? TextUtils.wrapText(config.text, [' '], maxLength, wrap, styles).lines
      : [config.text];
  const firstBaseline = AxisText.baseline(config.y, styles);

  // Old lines and titles must go first, since `update` may get an element that already has some.
  text.empty();
  lines.forEach((line, index) => {
    const holder = lines.length > 1 ? text.append('tspan') : text;
    // Measures what is really shown, so that a shortened line is still centred or right-aligned
    // correctly. Blanks left at the end of a wrapped line would shift it as well.
    const { width, height } = AxisText.measure(
      writeWithin(holder, wrap > 1 ? line.trimEnd() : line, config),
      styles,
    );

    holder.attrs({
      x: NumberUtils.round(config.x - width * BEFORE_POINT[config.align]),
      y: NumberUtils.round(firstBaseline + index * height),
    });
  });
}

/** Answers the text that is shown: at least its shortest form, which the layout has left room for. */
function writeWithin(holder: Selection, line: string, config: LabelConfig): string {
  const { styles, maxLength, reverseDots } = config;

  if (AxisText.measure(line, styles).width <= maxLength) {
    holder.text(line);
    return line;
  }
  const css = StyleUtils.convertToCss(styles);
  // An empty answer means that no shortened text came back. The shortest form is then written even
  // if it is wider than `maxLength`, with the full line as its title.
  const cut = TextUtils.ellipsis(line, holder.node, maxLength, css, { reverseDots });
  if (cut) {
    return cut;
  }
  const shortest = AxisText.shortest(line);
  holder.text(shortest).append('title').text(line);
  return shortest;
}

export default DefaultCategoryLabelRenderer;
