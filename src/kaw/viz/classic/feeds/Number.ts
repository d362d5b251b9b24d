/*
 * Builds the feeds for number charts: a single measure and no dimension.
 */
import define from './define.ts';

const { measure, set } = define;

export default set(
  'number',
  measure('value', 'IDS_NUMBERCHART_VALUE', { min: 1, max: 1, mgIndex: 1 }),
);
