/*
 * Checks that setting the log level also switches the trace tool through the query of the page,
 * and that a dumped trace is split into lines of limited length.
 */
import { afterEach, expect, it, vi } from 'vitest';
import Log from '../../../src/kaw/base/Log.ts';
import diagnostics from '../../../src/kaw/bridge/diagnostics.ts';

afterEach(() => diagnostics.setLogLevel('ERROR'));

it('switches the trace tool on and off with the level', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // 'verbose' is unknown, so it only causes a warning and leaves both the level and the query as
  // TRACE set them.
  const states = ['TRACE', 'verbose', 'WARN'].map((name) => {
    diagnostics.setLogLevel(name);
    return [Log.getLevel(), location.search];
  });

  expect(states).toEqual([
    [Log.Level.TRACE, '?enableMOLTR=true'],
    [Log.Level.TRACE, '?enableMOLTR=true'],
    [Log.Level.WARNING, ''],
  ]);
  expect(warn).toHaveBeenCalledExactlyOnceWith('Unknown log level verbose');
});

it("writes a trace in lines that the app's console takes", () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const info = vi.spyOn(console, 'info').mockImplementation(() => {});
  kaw.moltr = { print: () => console.info('x'.repeat(7000)) };

  diagnostics.dumpMOLTR('quiet');
  diagnostics.setLogLevel('DEBUG');
  diagnostics.dumpMOLTR('widget');

  // The 7000 characters printed through console.info arrive at console.log in pieces of at most
  // 3000. The 'quiet' dump adds none, as it came before the level was changed to DEBUG.
  expect(log.mock.calls.map(([line]) => line.length)).toEqual([3000, 3000, 1000]);
  expect(info.mock.calls.join()).toMatch(
    /Start of MOLTR Logs for widget.*End of MOLTR Logs for widget/s,
  );
});
