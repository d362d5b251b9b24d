import type Selection from '../../../framework/common/svg/Selection.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import metrics from '../../layout/metrics.ts';
import AxisText from '../axis/renderer/AxisText.ts';
import type { Box, Edge, Size } from '../contracts.ts';
import StyleUtils from '../util/StyleUtils.ts';
import TextUtils from '../util/TextUtils.ts';
import type { ReferenceLineRequest } from './requests.ts';
import type { LabelStyle } from './types.ts';

export interface ReferenceLabel {
  /** The axis of its line, and the line's index among those of that axis. */
  axis: string;
  id: number;
  text: string;
  /** Its colours are ready to be painted. */
  style: LabelStyle;
  isHorizontal: boolean;
  /** Of its line: a y for a horizontal one, else an x. */
  position: number;
  /** The positions of all lines that run like it. */
  lines: readonly number[];
  /** The end of the line at which it stands. */
  edge: Edge;
}

const { LABEL_MARGIN, GROUND_OPACITY } = metrics.REFERENCE_LINE;

/** Draws the label of a line on a plate within the plot, clear of earlier ones and numbers where it can be. */
function drawReferenceLabel(
  parent: Selection,
  label: ReferenceLabel,
  { width, height, props, plotInstance }: ReferenceLineRequest,
): void {
  const { text, style, isHorizontal } = label;
  const { fontSize, fontWeight, fontFamily } = style;
  const { reverseDots } = props.ellipsisOptions;
  const css = StyleUtils.convertToCss(style);
  const shown = TextUtils.ellipsis(text, null, width - 2 * LABEL_MARGIN, css, { reverseDots });
  if (!shown) {
    return;
  }

  const box = TextUtils.fastMeasure(shown, fontSize, fontWeight, fontFamily);
  const plate = { width: box.width + 2 * LABEL_MARGIN, height: box.height + LABEL_MARGIN };
  const [first, candidateRect] = placesOf(label, plate, { width, height });
  const holder = plotInstance.getReferenceLines();
  const rect =
    holder?.smartLayoutReferenceLineLabel(first, {
      isHorizontal,
      plot: { width, height },
      candidateRect,
    }) ?? first;
  const group = parent.append('g', { class: 'v-referenceline-label' }).translate(rect.x, rect.y);

  DataGraphics.setData(group.node, { axis: label.axis, id: label.id });
  holder?.addReferenceLineItem(rect);
  group.append('rect', {
    ...plate,
    fill: style.background,
    // a column whose end lay behind a piece of the ground would seem to end at the line
    'fill-opacity': style.background === plotInstance._styles.background ? GROUND_OPACITY : null,
  });

  const textNode = group.append('text', {
    x: LABEL_MARGIN,
    y: LABEL_MARGIN / 2 - box.y,
    'text-anchor': props.textAnchor,
    ...AxisText.attributes(style, style.color ?? undefined),
  });
  textNode.text(shown);
  if (shown !== text) {
    textNode.append('title').text(text);
  }
}

/**
 * Above a flat line, else below it; to the right of an upright one, else to its left. Where another line is
 * near, the label keeps to the first side: between the two it would pass for that of the other.
 */
function placesOf(
  { isHorizontal, position, lines, edge }: ReferenceLabel,
  plate: Size,
  plot: Size,
): Box[] {
  const [start, side] = isHorizontal ? (['y', 'height'] as const) : (['x', 'width'] as const);
  const corner = {
    x: edge === 'right' ? plot.width - plate.width : 0,
    y: edge === 'bottom' ? plot.height - plate.height : 0,
  };
  const places = isHorizontal
    ? [position - plate.height, position]
    : [position, position - plate.width];
  const isBetween = lines.some((line) => {
    const distance = isHorizontal ? line - position : position - line;
    return distance > 0 && distance < 2 * plate[side];
  });
  const room = Math.max(plot[side] - plate[side], 0);
  const fitting = places.slice(0, isBetween ? 1 : 2).filter((place) => place >= 0 && place <= room);

  return (fitting.length > 0 ? fitting : [NumberUtils.valueInRange(places[0], [0, room])]).map(
    (place) => ({ ...corner, ...plate, [start]: place }),
  );
}

export default drawReferenceLabel;
