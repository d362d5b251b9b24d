/*
 * Gathers the settings for one computation of the time axis from the component's properties and
 * options, the status manager and the scale. The levels of the data decide between fiscal and
 * calendar time, and `intervalOf` decides whether a configured interval still counts. Nothing is
 * stored, so each call reads the state afresh.
 */
import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import type TimeScale from '../../../scales/TimeScale.ts';
import ZoomUtil from '../../util/ZoomUtil.ts';
import type TimeAxisBody from '../sub/TimeAxisBody.ts';
import calendarLevels from './calendarLevels.ts';
import fiscalLevels from './fiscalLevels.ts';
import type { TimeAxisInput } from './types.ts';

type Settings = Omit<TimeAxisInput, 'width' | 'window' | 'findLevelMemory'>;

/** What the chart's settings, statuses and data say of its time axis now. */
function readTimeAxisInput(body: TimeAxisBody, scale: TimeScale): Settings {
  const { _properties: own, _options: options } = body;
  const levels = TimeUtil.normalizeLevels(body.runtime().statusManager().get('timeLevels'));

  // The first level alone decides. Where it is no fiscal unit, or there are no levels, the
  // calendar serves.
  return {
    catalogue: fiscalLevels.levelDict.has(levels[0]) ? fiscalLevels : calendarLevels,
    domain: scale.getDomain(),
    dataBound: scale.getDataBound(),
    levels,
    style: own.get('label.style'),
    config: own.get('levelConfig'),
    combinationConfig: own.get('combinationConfig'),
    interval: intervalOf(body, scale.getDomain()),
    utc: Boolean(own.origin.get('general.showAsUTC')),
    properties: own.origin,
    isColumnLike: options.isColumnLike,
    isMultiplySeriesColumn: options.isMultiplySeriesColumn,
    isKeepMinimalLevelContinuousTicks: options.isKeepMinimalLevelContinuousTicks,
    showFirstLastDataOnly: own.get('label.showFirstLastDataOnly'),
    forceToShowFirstLastData: own.get('label.forceToShowFirstLastData'),
  };
}

/** A zoom or a window decides the width itself; but a line with a window of one end needs an interval. */
function intervalOf(body: TimeAxisBody, domain: number[]): Settings['interval'] {
  // Without `allowInterval`, or with the unit "auto", `unit` stays undefined while the other given
  // settings can remain.
  const { allowInterval = true, isLineChart } = body._options;
  const given = body._properties.get<Settings['interval']>('interval');
  const unit = allowInterval && given?.unit !== 'auto' ? given?.unit : undefined;
  // A number of 2 with a step property of 3 makes 6. It serves only the "minlevel" fallback below.
  const step = Number(given?.number ?? 1) * body._properties.get<number>('step');
  const window = ZoomUtil.getZoomRange(body._properties.origin, domain);

  // Tested before the window, so that an ongoing zoom drops the interval for lines too.
  if (body.runtime().statusManager().get('zooming')) {
    return undefined;
  }
  if (!ZoomUtil.isZoomRangeValid(...window, domain)) {
    return { ...given, unit };
  }
  // A configured unit keeps its own number here; only without one does the finest level step in.
  return isLineChart && ZoomUtil.isRangeIncomplete(window)
    ? { ...given, ...(unit ? { unit } : { unit: 'minlevel', number: step }) }
    : undefined;
}

export default readTimeAxisInput;
