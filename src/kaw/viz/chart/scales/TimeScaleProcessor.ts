/*
 * Combines the times of the series with the feed's start and end into a scale with the range 0 to
 * 1. The default is added before the setting is read, so that the read can find it.
 */
import FiscalUtil from '../../framework/common/util/FiscalUtil.ts';
import ScaleUtil, { type TimeScaleSetting } from '../../framework/scale/ScaleUtil.ts';
import type { ProcessorArguments } from '../../framework/scale/types.ts';
import { TimeScale } from './TimeScale.ts';
import TimeScaleUtil from './TimeScaleUtil.ts';

/** Builds the scale of a feed of times. */
const TimeScaleProcessor = {
  createTimeScale(...[, name, settings, properties, options]: ProcessorArguments): TimeScale {
    if (!settings.getDefault(name)) {
      const defaultValue = { feed: name, start: 'auto', end: 'auto' };
      settings.add(name, { serializable: true, defaultValue });
    }
    const given = settings.get<TimeScaleSetting>(name);
    // Without series the data bound is [Infinity, -Infinity], and the domain becomes the same
    // unless the setting gives both ends.
    const { domain, domainFixed, dataBound } = TimeScaleUtil.getDomainInfo(
      options.series ?? [],
      options.allowEqual ? ScaleUtil.truncateScaleOption(options, given, properties) : given,
      properties.get('general.showAsUTC'),
      FiscalUtil.hasFiscalLevel(properties),
    );

    return new TimeScale(domain, [0, 1], domainFixed, { dataBound });
  },
};

export default TimeScaleProcessor;
