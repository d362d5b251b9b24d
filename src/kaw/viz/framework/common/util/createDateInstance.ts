import type { DateFactory } from '../../core/globalSettings.ts';
import globalSettings from '../../core/globalSettings.ts';

/** A new date; it is read in the application's time zone once that has handed over its date class. */
function createDateInstance(value: Date | number | string): Date {
  const config = globalSettings.get('enableCanvgConfig') as { ZT5Date?: DateFactory } | undefined;
  return config?.ZT5Date ? config.ZT5Date.getInstance(value) : new Date(value);
}

export default createDateInstance;
