import TimezoneUtils from '../../../base/i18n/date/TimezoneUtils.ts';

/** The time-zone utilities under their older module name. */
export default TimezoneUtils;
