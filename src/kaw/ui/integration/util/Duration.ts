/** Converts between durations in ISO 8601, as "PT1H5M", and the "1:05" of a time picker. */
import formatMessage from '../../../base/strings/formatMessage.ts';
import cardLog from './cardLog.ts';

const ISO_DURATION =
  /^P(?=.)((?:\d+Y)?(?:\d+M)?(?:\d+W)?(?:\d+D)?)(?:T(?=.)(?:(\d+)H)?(?:(\d+)M)?(\d+S)?)?$/;

const Duration = {
  _INVALID_DURATION: 'Invalid duration: {0}',
  _UNSUPPORTED_DATE: 'Duration {0} contains unsupported date part',
  _UNSUPPORTED_SECONDS: 'Duration {0} contains unsupported seconds part',
  _MINUTES_OUT_OF_RANGE: 'Minutes of duration {0} are out of supported range [0-59]',
  _HOURS_OUT_OF_RANGE: 'Hours of duration {0} are out of supported range [0-24]',

  /**
   * What a time picker can't show is logged, and gives the empty text. Services also write seconds that are
   * zero, as in "PT08H30M00S".
   */
  fromISO(duration: string | null | undefined): string {
    if (!duration) {
      return '';
    }
    const [whole, date, hours = '0', minutes = '0', seconds] = ISO_DURATION.exec(duration) ?? [];
    const problem =
      (!whole && Duration._INVALID_DURATION) ||
      (date && Duration._UNSUPPORTED_DATE) ||
      (seconds && !/[HM]0+S$/.test(duration) && Duration._UNSUPPORTED_SECONDS) ||
      (Number(hours) > 24 && Duration._HOURS_OUT_OF_RANGE) ||
      (Number(minutes) > 59 && Duration._MINUTES_OUT_OF_RANGE);

    if (problem) {
      cardLog.error(formatMessage(problem, [duration]));
      return '';
    }
    return `${Number(hours)}:${String(Number(minutes)).padStart(2, '0')}`;
  },

  /** No time at all gives "PT0S". */
  toISO(text: string): string {
    const [hours, minutes] = text.split(':').map((part) => Number.parseInt(part, 10));
    const parts = (hours ? `${hours}H` : '') + (minutes ? `${minutes}M` : '');
    return `PT${parts || '0S'}`;
  },
};

export default Duration;
