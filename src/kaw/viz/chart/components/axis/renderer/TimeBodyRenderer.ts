import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import metrics from '../../../layout/metrics.ts';
import type { TextStyle } from '../../util/StyleUtils.ts';
import TimeAxisCommon from '../sub/TimeAxisCommon.ts';
import type { Layer, Tick, TicksAndLabels, TimeLabel } from '../time/types.ts';
import type AxisCanvas from './AxisCanvas.ts';
import AxisText from './AxisText.ts';
import highlightedParts from './highlightedParts.ts';

/** Draws the ticks and the labels of a time axis. The offset is how far the axis is scrolled. */

export interface TimeLabelStyle extends TextStyle {
  /** Of the upper rows. */
  parentColor?: string | null;
}

/** The context of the item that stands for a labelled period. */
export interface PeriodContext {
  id: string;
  range: { min: number; max: number };
  /** Only of a label that stands for columns or spans its period. */
  rectX?: number;
}

const CLASS = Constants.CSS.CLASS.AXIS;
const { MINOR_TICK, MAJOR_TICK, LABEL_DEPTH, ITEM_PADDING } = metrics.TIME_AXIS;
const { round } = NumberUtils;
/** In pixels: by so little, a text may stand out of the axis. */
const ROUNDING = 1;

const TimeBodyRenderer = {
  /** Replaces the group's ticks by those in sight. */
  drawTicks(group: Selection, ticks: readonly Tick[], offset: number, canvas: AxisCanvas): void {
    const stroke = { class: `${CLASS.PERIMETER} ${CLASS.TICK}`, ...canvas.stroke() };

    group.empty();
    for (const { position, major } of ticks) {
      const at = position - offset;
      if (at > -1 && at < canvas.length + 1) {
        group.append('line', {
          ...stroke,
          ...canvas.line(at, 0, at, major ? MAJOR_TICK : MINOR_TICK),
        });
      }
    }
  },

  /**
   * Replaces the group's labels. The upper rows keep their text in sight at the left edge. What an edge
   * would cut is left out, since a 20 without its last digit reads as a 2.
   */
  drawLabels(group: Selection, labels: readonly TimeLabel[], offset: number, canvas: AxisCanvas) {
    const style: TimeLabelStyle = canvas.settings.label?.style ?? {};
    const paints = [style.color, style.parentColor ?? style.color].map((color) =>
      canvas.paint(color),
    );
    const attributes = { class: CLASS.LABEL, ...AxisText.attributes(style, paints[0]) };
    const shifts = lockedShifts(labels, offset);

    group.empty();
    for (const label of labels) {
      const item = group.append('g', attributes);

      label.layers.forEach((layer, row) => {
        const left = layer.left - offset + (shifts.get(layer) ?? 0);

        if (!layer.isEmpty && !isCut(left, left + layer.width, canvas.length)) {
          const text = item.append('text', {
            class: row === 0 ? 'v-label-baseLevel' : 'v-label-upperLevel',
            'text-anchor': canvas.textAnchor,
            x: round(layer.left - offset),
            y: round(AxisText.baseline(middleOf(row, canvas), style)),
            dx: shifts.get(layer),
            ...(row > 0 && {
              fill: paints[1],
              'timelabel-id': TimeBodyRenderer.idOf(label, layer),
            }),
          });
          DataGraphics.setDatum(text.node, label.value);
          renderHighlightedText(text, layer, paints[row === 0 ? 1 : 0]);
        }
      });
    }
  },

  /** Adds what the pointer and the keyboard find: one item for each labelled period. */
  drawItems(group: Selection, result: TicksAndLabels, offset: number, canvas: AxisCanvas): void {
    const { labels, context, displayMode } = result;
    const items = group.insert('g', group.node.firstChild, { class: 'v-label-interaction' });
    const { height } = AxisText.measure('1', context.style);
    const spansPeriod = context.isColumnLike || displayMode === 'CATEGORY';

    // the items lie beneath the texts, which let the pointer through
    group.attr('pointer-events', 'none');
    items.attr('pointer-events', 'all');
    for (const label of labels) {
      label.layers.forEach((layer, row) => {
        if (!layer.isEmpty) {
          const id = TimeBodyRenderer.idOf(label, layer);
          const range = TimeAxisCommon.periodOf(label.value, layer.levelName, context);
          const x = round(layer.left - offset - ITEM_PADDING);
          const name = row === 0 ? CLASS.TIME_ITEM : CLASS.TIME_ITEM_UPPERLEVEL;
          const item = items.append('g', { class: name, 'timelabel-id': id });
          const period: PeriodContext = spansPeriod ? { id, range, rectX: x } : { id, range };

          item.append('rect', {
            x,
            y: round(middleOf(row, canvas) - height / 2),
            width: round(layer.width + 2 * ITEM_PADDING),
            height,
            fill: 'transparent',
          });
          DataGraphics.setContext(item.node, period);
        }
      });
    }
  },

  idOf({ value }: TimeLabel, { levelName }: Layer): string {
    return `${levelName}_${value}`;
  },
};

/** Whether it is in sight, but not all of it. */
function isCut(left: number, right: number, length: number): boolean {
  const [start, end] = [-ROUNDING, length + ROUNDING];
  return (left < start && right > start) || (left < end && right > end);
}

function middleOf(row: number, canvas: AxisCanvas): number {
  const { height } = AxisText.measure('1', canvas.settings.label?.style ?? {});
  return canvas.point(0, LABEL_DEPTH + (row + 0.5) * height).y;
}

function renderHighlightedText(text: Selection, layer: Layer, highlight: string): void {
  const parts = highlightedParts(layer);

  if (!parts) {
    text.text(layer.text);
  }
  for (const part of parts ?? []) {
    text.append('tspan', { fill: part.isHighlighted ? highlight : null }).text(part.text);
  }
}

/** In each upper row, the text that holds at the left edge stays there until the next one pushes it out. */
function lockedShifts(labels: readonly TimeLabel[], offset: number): Map<Layer, number> {
  const shifts = new Map<Layer, number>();
  const first = labels.findIndex(({ layers: [base] }) => base.left + base.width > offset);

  for (let row = 1; row < (labels[first]?.layers.length ?? 0); row++) {
    const layers = labels.map((label) => label.layers[row]);
    const held = layers.findLast(({ isEmpty }, index) => index <= first && !isEmpty);
    const next = layers.find(({ isEmpty }, index) => index > first && !isEmpty);

    if (held && held.left < offset) {
      const furthest = next ? next.left - held.width - metrics.TIME_AXIS.LABEL_MARGIN : offset;
      shifts.set(held, round(Math.max(0, Math.min(offset, furthest) - held.left)));
    }
  }
  return shifts;
}

export default TimeBodyRenderer;
