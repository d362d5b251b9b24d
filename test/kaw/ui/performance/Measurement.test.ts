/*
 * Renders a control with statistics switched on and looks for its rendering among the browser's
 * performance measures.
 */
import { expect, it } from 'vitest';
import config from '../../../../src/kaw/base/config.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import Measurement from '../../../../src/kaw/ui/performance/Measurement.ts';
import { platform } from '../../../support/platform.ts';

const names = () => performance.getEntriesByType('measure').map(({ name }) => name);

it('fills the timeline only while statistics are switched on', async () => {
  localStorage.setItem('kaw-ui-statistics', 'X');
  // Makes the configuration read the setting just stored.
  config._.invalidate();
  const text = new Text('measured', { text: 'x' }).placeAt('content');
  text.addEventDelegate({ onAfterRendering() {} });
  await platform.flush();

  expect(names()).toContain('measured---AfterRendering');
  // Ending a measurement that was never started must leave no entry.
  Measurement.end('never started');
  expect(names()).not.toContain('never started');
});
