import type { Reckoning } from './Reckoning.ts';

const ERA_DAYS = 146_097;
/** From 1 March of the year 0 to 1 January 1970. */
const EPOCH = 719_468;

/** The Gregorian calendar, also before it came into use. */
const gregorianReckoning: Reckoning = {
  // with years that begin in March, the leap day is the last of its year; 400 years have one length
  fromDays(days) {
    const shifted = days + EPOCH;
    const cycle = Math.floor(shifted / ERA_DAYS);
    const dayOfCycle = shifted - cycle * ERA_DAYS;
    const yearOfCycle = Math.floor(
      (dayOfCycle -
        Math.floor(dayOfCycle / 1460) +
        Math.floor(dayOfCycle / 36_524) -
        Math.floor(dayOfCycle / 146_096)) /
        365,
    );
    const dayOfYear = dayOfCycle - daysBeforeYear(yearOfCycle);
    const monthFromMarch = Math.floor((5 * dayOfYear + 2) / 153);
    const month = monthFromMarch < 10 ? monthFromMarch + 2 : monthFromMarch - 10;
    const year = cycle * 400 + yearOfCycle + (month < 2 ? 1 : 0);

    return {
      era: year > 0 ? 1 : 0,
      year,
      month,
      day: dayOfYear - Math.floor((153 * monthFromMarch + 2) / 5) + 1,
    };
  },

  toDays(year, month, day) {
    const months = year * 12 + month - 2;
    const yearFromMarch = Math.floor(months / 12);
    const monthFromMarch = months - yearFromMarch * 12;
    return (
      daysBeforeYear(yearFromMarch) + Math.floor((153 * monthFromMarch + 2) / 5) + day - 1 - EPOCH
    );
  },

  getEraStart(era) {
    return era === 1 ? gregorianReckoning.toDays(1, 0, 1) : gregorianReckoning.toDays(0, 0, 1);
  },
};

function daysBeforeYear(year: number): number {
  return 365 * year + Math.floor(year / 4) - Math.floor(year / 100) + Math.floor(year / 400);
}

export default gregorianReckoning;
