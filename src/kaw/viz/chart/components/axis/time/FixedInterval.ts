import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import metrics from '../../../layout/metrics.ts';
import TimeAxisCommon from '../sub/TimeAxisCommon.ts';
import LabelOverlaps from './LabelOverlaps.ts';
import TimeLabels from './TimeLabels.ts';
import type { Level, LevelChoice, TimeAxisContext } from './types.ts';

const { FIXED_SPACING, TICK_DISTANCE } = metrics.TIME_AXIS;
/** An overlap that changes by less is one that no width removes. */
const LEAST_PROGRESS = 0.01;
const MOST_WIDENINGS = 50;

/** Labels at an interval that the settings name. The axis grows until they have room. */
const FixedInterval = {
  /** Nothing where the settings name no unit. Without a key label the first time of the data is one. */
  levelOf({ interval, levels, catalogue, dataBound }: TimeAxisContext): Level | undefined {
    const unit = TimeUtil.normalizeLevelName(interval?.unit);
    const name = unit === 'minlevel' ? levels[0] : unit;
    if (!name || !catalogue.levelDict.has(name)) {
      return undefined;
    }
    const number = Math.floor(Number(interval?.number));
    const step = number >= 1 && Number.isFinite(number) ? number : 1;
    const keyLabel = TimeUtil.timeGiven(interval?.keyLabel);

    return { id: 'fixed', name, step, pivot: Number.isNaN(keyLabel) ? dataBound[0] : keyLabel };
  },

  /** Sets the width of the context. */
  choose(labelLevel: Level, context: TimeAxisContext): LevelChoice {
    context.intervalUnit = labelLevel.name;
    widen(labelLevel, context);

    const { name, step, pivot } = labelLevel;
    const finer = context.catalogue.levelStore.find(
      (level) =>
        level.name === name &&
        step % level.step === 0 &&
        TimeAxisCommon.pixelsOf(level, context) >= TICK_DISTANCE,
    );
    const tickLevel = finer ? { ...finer, pivot } : labelLevel;

    return { labelLevel, tickLevel, labels: TimeLabels.of(labelLevel, context) };
  },
};

function widen(level: Level, context: TimeAxisContext): void {
  const { width: least, dataBound } = context;
  const intervals = (dataBound[1] - dataBound[0]) / TimeAxisCommon.lengthOf(level);
  const spaceBy = (spacing: number) =>
    TimeAxisCommon.setWidth(context, Math.max(least, Math.ceil(intervals * spacing)), level);

  spaceBy(FIXED_SPACING);
  const labels = TimeLabels.getLabels(level, context);
  // an axis that was wider than the spacing asks for goes on from the spacing that it has
  let spacing = Math.max(FIXED_SPACING, intervals > 0 ? context.width / intervals : 0);
  let before = 0;

  for (let turn = 0; turn < MOST_WIDENINGS; turn++) {
    const overlap = LabelOverlaps.findOverlap(TimeLabels.layoutLabels(labels, context));
    if (overlap < LEAST_PROGRESS || Math.abs(overlap - before) < LEAST_PROGRESS) {
      return;
    }
    spacing += overlap;
    before = overlap;
    spaceBy(spacing);
  }
}

export default FixedInterval;
