import metrics from '../../../layout/metrics.ts';
import type { Layer, TicksAndLabels, TimeAxisContext, TimeLabel } from './types.ts';

/** Finds the labels of a time axis that run into each other, and makes room. */

const { LABEL_MARGIN } = metrics.TIME_AXIS;
/** A label is compared with this many that follow it. */
const NEIGHBOURS = 2;
/** Texts that stay are at least this far apart. */
const LEAST_GAP = 1;

const LabelOverlaps = {
  /** In pixels: the first that is found, among direct neighbours first; 0 without any. */
  findOverlap(labels: readonly TimeLabel[]): number {
    for (let distance = 1; distance <= NEIGHBOURS; distance++) {
      for (let index = distance; index < labels.length; index++) {
        const overlap = labelOverlap(labels[index], labels[index - distance]);
        if (overlap > 0) {
          return overlap;
        }
      }
    }
    return 0;
  },

  /** Without the neighbours that crowd the labels of the first and the last data. */
  withoutCrowding(labels: readonly TimeLabel[]): TimeLabel[] {
    const isBound = (label?: TimeLabel) => label?.isFirstData || label?.isLastData;

    return labels.filter(
      (label, index) =>
        isBound(label) ||
        ![labels[index - 1], labels[index + 1]].some(
          (other) => isBound(other) && labelOverlap(label, other) > 0,
        ),
    );
  },

  /** Hides texts until none in sight overlaps another. The ends win, and else the longer text. */
  preventAnyOverlapping(result: TicksAndLabels): void {
    const { labels, context } = result;
    const last = labels.length - 1;

    for (let index = 0; index < last; index++) {
      for (let later = index + 1; later <= Math.min(index + NEIGHBOURS, last); later++) {
        const isFirstKept = index === 0 && !hasGivenWay(labels[0], labels[later]);
        const [a, b] = isFirstKept ? [index, later] : [later, index];
        resolveLayerOverlap(labels[a], labels[b], index === 0 || later === last, context);
      }
    }
    for (const row of labels[0]?.layers.keys() ?? []) {
      clearRow(labels.map(({ layers }) => layers[row]));
    }
    restoreTicks(result);
  },
};

function labelOverlap(a: TimeLabel, b: TimeLabel): number {
  for (const [row, layer] of a.layers.entries()) {
    const overlap = layerOverlap(layer, b.layers[row], LABEL_MARGIN);
    if (overlap > 0) {
      return overlap;
    }
  }
  return 0;
}

function layerOverlap(a: Layer, b: Layer, margin: number): number {
  const [left, right] = centerOf(a) < centerOf(b) ? [a, b] : [b, a];
  return a.isEmpty || b.isEmpty ? 0 : Math.max(0, left.left + left.width + margin - right.left);
}

function centerOf({ left, width }: Layer): number {
  return left + width / 2;
}

/** What the first label still tells would seem to belong to the other's date: "Dec 31" to the new year. */
function hasGivenWay(first: TimeLabel, other: TimeLabel): boolean {
  return first.layers.some(({ isEmpty }, row) => row > 0 && isEmpty && !other.layers[row].isEmpty);
}

function resolveLayerOverlap(
  a: TimeLabel,
  b: TimeLabel,
  keepsA: boolean,
  context: TimeAxisContext,
) {
  const [from, to] = context.window;

  a.layers.forEach((ofA, row) => {
    const ofB = b.layers[row];

    if (centerOf(ofB) >= from && centerOf(ofB) <= to && layerOverlap(ofA, ofB, LEAST_GAP) > 0) {
      const winsA = context.forceToShowFirstLastData
        ? a.isFirstData || a.isLastData
        : keepsA || ofA.text.length >= ofB.text.length;
      (winsA ? ofB : ofA).isEmpty = true;
    }
  });
}

/** A long text may reach one that is many labels away. It gives way, since it holds for less of the axis. */
function clearRow(row: readonly Layer[]): void {
  let next: Layer | undefined;

  for (const layer of row.toReversed()) {
    layer.isEmpty ||= next !== undefined && layerOverlap(layer, next, LEAST_GAP) > 0;
    next = layer.isEmpty ? next : layer;
  }
}

/** Columns need no ticks while each has its label; once some have none, ticks show whose the others are. */
function restoreTicks(result: TicksAndLabels): void {
  const { labels, ticks, originalTicks = [], displayMode } = result;
  const hidden = new Set(
    labels.filter(({ layers }) => layers.every(({ isEmpty }) => isEmpty)).map(({ value }) => value),
  );

  if (displayMode === 'CONTINUOUS' && ticks.length === 0 && hidden.size > 0) {
    result.ticks = originalTicks
      .filter(({ value }) => !hidden.has(value))
      .map((tick) => ({ ...tick, major: true }));
  }
}

export default LabelOverlaps;
