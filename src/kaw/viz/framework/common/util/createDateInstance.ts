import readDate from '../../../../ui/core/date/readDate.ts';
import type { DateFactory } from '../../core/globalSettings.ts';
import globalSettings from '../../core/globalSettings.ts';

/** A new date; it is read in the application's time zone once that has handed over its date class. */
function createDateInstance(value: Date | number | string): Date {
  const config = globalSettings.get('enableCanvgConfig') as { ZT5Date?: DateFactory } | undefined;
  const factory = (globalSettings.get('ZT5Date') as DateFactory | undefined) ?? config?.ZT5Date;
  return factory
    ? factory.getInstance(typeof value === 'string' ? readDate(value) : value)
    : new Date(value);
}

export default createDateInstance;
