import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import Edges from '../../../layout/Edges.ts';
import metrics from '../../../layout/metrics.ts';
import type { Box, Point } from '../../contracts.ts';
import TrellisUtil from '../../util/TrellisUtil.ts';
import type { AxisLabel } from '../../util/ValueAxisUtils.ts';
import type AxisCanvas from './AxisCanvas.ts';
import AxisText from './AxisText.ts';

/** Draws the line, the ticks and the labels of a value axis; other axes share the first two. */

export interface LabelPlacement {
  /** The axis belongs to a cell of a trellis, whose base label keeps inside the cell. */
  isTrellis?: boolean;
  /** The last label of a lying axis ends at its tick. */
  adjustLastLabel?: boolean;
  /** The colour of what lies beneath the chart, where marks may lie beneath the labels. */
  ground?: string;
}

const { AXIS } = metrics;
const CLASS = Constants.CSS.CLASS.AXIS;
/** A mark is still seen through it, and the label on it can be read. */
const VEIL = 0.7;
const LABEL_DEPTH = AXIS.TICK_LENGTH + AXIS.LABEL_GAP;

const ValueBodyRenderer = {
  /** The line on the edge that faces the plot. */
  drawLines(group: Selection, range: readonly number[], canvas: AxisCanvas): Selection {
    const half = canvas.lineWidth() / 2;

    return group.ensure('line', `${CLASS.PERIMETER} ${CLASS.LINE}`).attrs({
      'pointer-events': 'none',
      ...canvas.stroke(),
      ...canvas.line(Math.min(range[0], range[1]) - half, 0, canvas.length + half, 0),
    });
  },

  /** Replaces the group's ticks. Those too close to tell apart are left out. */
  drawTicks(group: Selection, positions: readonly number[], canvas: AxisCanvas, keepClose = false) {
    const [always, unlessKept] = AXIS.TICK_DISTANCES;
    const distinct = thin(positions, always);
    const stroke = { class: `${CLASS.PERIMETER} ${CLASS.TICK}`, ...canvas.stroke() };

    group.empty();
    for (const at of keepClose ? distinct : thin(distinct, unlessKept)) {
      group.append('line', { ...stroke, ...canvas.line(at, 0, at, AXIS.TICK_LENGTH) });
    }
  },

  /** The index of the label on which the bars of a trellis cell rest. */
  getTrellisBaseValueIndex(labels: readonly Pick<AxisLabel, 'value'>[]): number {
    const end = TrellisUtil.getTrellisBaseValueIndex(labels[0]?.value, labels.at(-1)?.value ?? 0);
    return end === 1 ? labels.length - 1 : end;
  },

  /** Replaces the group's labels. */
  drawLabels(
    group: Selection,
    scale: { scale(value: number): number },
    labels: readonly AxisLabel[],
    canvas: AxisCanvas,
    { isTrellis, adjustLastLabel, ground }: LabelPlacement = {},
  ): void {
    const style = canvas.settings.label?.style ?? {};
    const attributes = {
      class: `${CLASS.LABEL} ${CLASS.MORPHABLE_LABEL} ${CLASS.LABEL_BACKWORD}`,
      ...AxisText.attributes(style, canvas.paint(style.color)),
    };
    const base = isTrellis ? ValueBodyRenderer.getTrellisBaseValueIndex(labels) : -1;

    group.empty();
    labels.forEach((label, index) => {
      const endsAtTick = adjustLastLabel && index === labels.length - 1;
      const corner = cornerOf(label, scale.scale(label.value), canvas, index === base, endsAtTick);
      const item = group.append('g', attributes);

      if (ground) {
        item.append('rect', { ...inkOf(label, corner), fill: ground, 'fill-opacity': VEIL });
      }
      item
        .append('text', {
          'text-anchor': canvas.textAnchor,
          x: NumberUtils.round(corner.x),
          y: NumberUtils.round(AxisText.baseline(corner.y + label.height / 2, style)),
        })
        .text(label.text);
      DataGraphics.setContext(item.node, label);
    });
  },
};

/** Digits cover the middle of their line. */
function inkOf({ width, height }: AxisLabel, { x, y }: Point): Box {
  return { x, y: y + height / 5, width, height: (height * 3) / 5 };
}

/** Keeps both ends, and between them no two positions that are closer than the gap. */
function thin(positions: readonly number[], gap: number): readonly number[] {
  const isClose = (a: number, b: number) => Math.abs(a - b) < gap;

  if (positions.length <= 2) {
    return positions;
  }
  const kept = [positions.at(-1)!];
  if (positions.some((at, index) => index > 0 && !isClose(at, positions[index - 1]))) {
    for (let index = positions.length - 2; index > 0; index--) {
      if (!isClose(positions[index], kept.at(-1)!)) {
        kept.push(positions[index]);
      }
    }
    if (kept.length > 1 && isClose(positions[0], kept.at(-1)!)) {
      kept.pop();
    }
  }
  return [positions[0], ...kept.reverse()];
}

/** The upper left corner of a label whose tick lies at `at`. */
function cornerOf(
  { width, height }: AxisLabel,
  at: number,
  canvas: AxisCanvas,
  isBase: boolean,
  endsAtTick?: boolean,
) {
  const { x, y } = canvas.point(at, LABEL_DEPTH);
  const isLeading = Edges.isLeading(canvas.position);

  if (canvas.isVertical) {
    return {
      x: isLeading ? x - width : x,
      y: isBase ? y - height - AXIS.TRELLIS_LABEL_OFFSET : y - height / 2,
    };
  }
  const centred = isBase ? x + AXIS.TRELLIS_LABEL_OFFSET : x - width / 2;
  return { x: endsAtTick ? x - width : centred, y: isLeading ? y - height : y };
}

export default ValueBodyRenderer;
