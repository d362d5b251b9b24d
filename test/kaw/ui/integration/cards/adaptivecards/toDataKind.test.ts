/*
 * Checks that moving a moment to another day keeps its New York wall-clock time, and that the
 * result stays in the form the moment came in.
 */
import { expect, it } from 'vitest';
import Localization from '../../../../../../src/kaw/base/i18n/Localization.ts';
import toDataKind from '../../../../../../src/kaw/ui/integration/cards/adaptivecards/template/toDataKind.ts';

// 01:30Z on 6 March is 20:30 on 5 March in New York, so 8 March at 20:30 becomes 01:30Z on the
// 9th. With the writer given, the UTC time stays instead.
it.each([
  [new Date(Date.UTC(2027, 2, 6, 1, 30)), '2027-03-08', undefined, '2027-03-09T01:30:00.000Z'],
  ['2027-03-06T01:30:00Z', '2027-03-08', undefined, '2027-03-09T01:30:00Z'],
  // summer time has begun
  ['2027-03-06T01:30:00.000Z', '2027-03-15', undefined, '2027-03-16T00:30:00.000Z'],
  ['2027-03-05T20:30:00', '2027-03-08', undefined, '2027-03-08T20:30:00'],
  ['2027-03-06T01:30:00Z', '2027-03-08', 'formatDateTime', '2027-03-08T01:30:00Z'],
])('%s keeps its time in New York when its day becomes %s', (moment, day, writer, changed) => {
  Localization.setTimezone('America/New_York');
  expect(toDataKind(day, moment, { writer })).toBe(changed);
});
