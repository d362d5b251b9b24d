import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import metrics from '../../../layout/metrics.ts';
import AxisText from '../renderer/AxisText.ts';
import highlightedParts from '../renderer/highlightedParts.ts';
import TimeAxisCommon from '../sub/TimeAxisCommon.ts';
import LevelTexts from './LevelTexts.ts';
import type { Layer, Level, LevelText, TimeAxisContext, TimeLabel } from './types.ts';

/** Builds the labels of a level and places them on their values. */

/** How many of the first labels may have been written for a predecessor that was cut since. */
const LEADING_LABELS = 5;

const TimeLabels = {
  /** The labels of a level as they stand on a continuous axis. */
  of(level: Level, context: TimeAxisContext, values?: readonly number[]): TimeLabel[] {
    return TimeLabels.layoutLabels(TimeLabels.getLabels(level, context, values), context);
  },

  /** Centred on their values. An upper row has its text on the first label and wherever it changes. */
  getLabels(
    level: Level,
    context: TimeAxisContext,
    values: readonly number[] = TimeAxisCommon.valuesOf(level, context),
    positions: readonly number[] = [],
  ): TimeLabel[] {
    const { labelLevels, rows } = assignLabelLayers(level, context);
    const [first, last] = context.forceToShowFirstLastData ? context.dataBound : [];
    const told: string[] = [];

    const labels = values.map((value, index) => {
      const center = context.scale.scale(value);
      const place = {
        value,
        prevValue: values[index - 1],
        position: positions[index],
        prevPosition: positions[index - 1],
      };
      const layers = rows.map((levels, row) => {
        const isForcedFullFormat = row > 0 || levels.length > 1;
        const item = { ...place, labelLevels, isForcedFullFormat };
        const written = LevelTexts.formatLevels(levels, item, context);
        const isKnown = row > 0 && told[row] === written.text;

        told[row] = written.text;
        return layerOf(isKnown ? { text: '' } : written, levels[0], center, context);
      });
      return { value, center, layers, isFirstData: value === first, isLastData: value === last };
    });
    if (level.step === 1) {
      clearCrowdedStart(labels);
    }
    return labels;
  },

  /** The level's values with the first and the last time of the data, each in the place of its period's. */
  valuesWithDataBounds(level: Level, context: TimeAxisContext): number[] {
    const bounds = TimeLabels.dataBoundsInSight(context);
    const periods = bounds.map((bound) => TimeAxisCommon.periodOf(bound, level.name, context).min);
    const others = TimeAxisCommon.valuesOf(level, context).filter((at) => !periods.includes(at));
    const shown = periods[0] === periods[1] ? bounds.slice(0, 1) : bounds;

    return [...new Set([...others, ...shown])].sort((a, b) => a - b);
  },

  dataBoundsInSight(context: TimeAxisContext): number[] {
    return context.dataBound.filter((bound) => TimeAxisCommon.isValueVisible(bound, context));
  },

  /**
   * Centres the labels on their values and pushes them into the axis. Of those pushed in from one end
   * only the innermost stays, unless the outer one is of the first or the last data.
   */
  layoutLabels(labels: readonly TimeLabel[], { scale, width }: TimeAxisContext): TimeLabel[] {
    let [first, last] = [0, labels.length - 1];

    labels.forEach((label, index) => {
      label.center = scale.scale(label.value);
      for (const layer of label.layers) {
        layer.left = label.center - layer.width / 2;
        if (layer.text && layer.left < 0) {
          layer.left = 0;
          first = index;
        }
        if (layer.text && layer.left + layer.width > width && layer.width <= width) {
          layer.left = width - layer.width;
          last = Math.min(last, index);
        }
      }
    });
    return TimeLabels.cut(labels, first, last, width);
  },

  /**
   * The labels from one index to the other, widened to those of the first and the last data. The first
   * takes over what the upper rows before it have told.
   */
  cut(labels: readonly TimeLabel[], from: number, to: number, width: number): TimeLabel[] {
    const firstData = labels.findIndex(({ isFirstData }) => isFirstData);
    const first = firstData < 0 ? from : Math.min(from, firstData);
    const last = Math.max(
      to,
      labels.findIndex(({ isLastData }) => isLastData),
    );
    const layers = labels[first]?.layers ?? [];

    for (let row = 1; row < layers.length; row++) {
      const told = labels.findLast((label, index) => index <= first && label.layers[row].text);
      if (told && told !== labels[first]) {
        layers[row] = movedTo({ ...told.layers[row] }, layers[row], width);
      }
    }
    return labels.slice(first, last + 1);
  },

  /**
   * Writes the first labels anew, in place, since each depends on where it and the one before it stand.
   * The first that can be read whole, also when it tells the month, is the one that tells it.
   */
  refreshLeadingLabels(labels: TimeLabel[], level: Level, context: TimeAxisContext): void {
    const leading = labels.slice(0, LEADING_LABELS);
    const values = leading.map(({ value }) => value);
    const longest = Math.max(0, ...leading.map(({ layers: [{ width }] }) => width));
    const positions = leading.map(({ layers: [{ left, width }] }) =>
      Math.max(0, left + (width - longest) / 2),
    );

    TimeLabels.getLabels(level, context, values, positions).forEach(({ layers }, index) => {
      const label = labels[index];
      label.layers = layers.map((layer, row) => movedTo(layer, label.layers[row], context.width));
    });
  },
};

/** The levels from the label level upwards, and those of each row. No row is empty. */
function assignLabelLayers({ name }: Level, { levels, config }: TimeAxisContext) {
  const all = TimeUtil.normalizeLevels([...levels, name]);
  const labelLevels = all.slice(all.indexOf(name));
  const rows: string[][] = [];

  for (const shown of LevelTexts.distinctLevels(labelLevels)) {
    const given = Math.floor(Number(config.get(shown)?.row));
    const row = given >= 1 ? Math.min(given, metrics.TIME_AXIS.ROWS) : shown === name ? 1 : 2;
    (rows[row - 1] ??= []).push(shown);
  }
  return { labelLevels, rows: rows.filter(Boolean) };
}

function layerOf(
  written: LevelText,
  levelName: string,
  center: number,
  context: TimeAxisContext,
): Layer {
  const shown =
    highlightedParts(written)
      ?.map(({ text }) => text)
      .join('') ?? written.text;
  const width = shown ? AxisText.measure(shown, context.style).width : 0;

  return { ...written, levelName, width, left: center - width / 2, isEmpty: !shown };
}

/**
 * Where hours begin just before midnight, two dates stand side by side. The first gives way, since it
 * holds for less of the axis, which would else have to do without its hours.
 */
function clearCrowdedStart([first, ...others]: readonly TimeLabel[]): void {
  for (const [row, layer] of (first?.layers ?? []).entries()) {
    const next = row > 0 && others.find(({ layers }) => layers[row].text)?.layers[row];
    const end = Math.max(0, layer.left) + layer.width + metrics.TIME_AXIS.LABEL_MARGIN;

    if (next && end > next.left) {
      Object.assign(layer, { text: '', width: 0, isEmpty: true });
    }
  }
}

/** Centres a layer on another, within an axis of this width. */
function movedTo(layer: Layer, { left, width }: Layer, axisWidth: number): Layer {
  layer.left = Math.max(0, Math.min(left + (width - layer.width) / 2, axisWidth - layer.width));
  return layer;
}

export default TimeLabels;
