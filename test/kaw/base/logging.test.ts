/*
 * Checks the three ways in which the code reports trouble: the log with its levels, assertions,
 * and the future reports, which warn today and throw or reject once future mode is active. Console
 * methods are replaced by mocks, so a test can see what is written. Log level and future mode are
 * shared state, which is set back after each test.
 */
import { afterEach, beforeEach, describe, expect, it, type Mock, vi } from 'vitest';
import assert from '../../../src/kaw/base/assert.ts';
import future from '../../../src/kaw/base/future.ts';
import Log from '../../../src/kaw/base/Log.ts';

let output: Mock;

beforeEach(() => {
  output = vi.fn();
  // All four console methods share one mock, so the order and number of entries can be checked
  // whatever their level.
  for (const level of ['error', 'warn', 'info', 'debug'] as const) {
    vi.spyOn(console, level).mockImplementation(output);
  }
});

// A level or mode left behind would change what later tests log or throw.
afterEach(() => {
  Log.setLevel(Log.Level.ERROR);
  future.active = null;
});

describe('Log', () => {
  it('writes what the level of the component lets through', () => {
    // The level is raised for one component only. The default stays at ERROR, which is why the
    // warning without a component is dropped.
    Log.setLevel(Log.Level.DEBUG, 'kaw.ui.Loud');

    Log.warning('not written');
    Log.getLogger('kaw.ui.Loud').debug('written', { some: 'details' });

    expect(output.mock.calls).toEqual([
      [expect.stringMatching(/DEBUG written \(kaw.ui.Loud\): $/), { some: 'details' }],
    ]);
    expect(Log.isLoggable()).toBe(false);
    expect(Log.isLoggable(undefined, 'kaw.ui.Loud')).toBe(true);
  });
});

describe('assert', () => {
  it('writes the message of a false condition, which is built only then', () => {
    const write = vi.spyOn(console, 'assert').mockReturnValue();
    const message = vi.fn(() => 'built');

    assert(true, message);
    expect(message).not.toHaveBeenCalled();
    assert(false, message);
    expect(write).toHaveBeenCalledWith(false, 'built');
  });
});

describe('future', () => {
  const cause = new Error('cause');

  // An object with a suffix is taken apart: the suffix joins the text and the cause becomes a
  // detail of its own. Other objects, errors and strings are passed on as they are.
  it.each([
    [[], ['[FUTURE FATAL] text']],
    [
      [{ suffix: 'now', cause }, 'more'],
      ['[FUTURE FATAL] text now', cause, 'more'],
    ],
    [
      [{ other: 1 }, 'more'],
      ['[FUTURE FATAL] text', { other: 1 }, 'more'],
    ],
    [[new Error('detail', { cause })], ['[FUTURE FATAL] text', new Error('detail', { cause })]],
    [
      ['detail', 'component'],
      ['[FUTURE FATAL] text', 'detail', 'component'],
    ],
  ])('logs today with the details %j', (details, expected) => {
    const log = vi.spyOn(Log, 'warning').mockReturnValue();
    future.warningThrows('text', ...details);
    expect(log).toHaveBeenCalledWith(...expected);
  });

  it('throws in future mode, with the cause and without the suffix', () => {
    future.active = true;
    // Gives undefined when the action does not throw, so the expectations on the result then fail.
    const thrown = (action: () => void) => {
      try {
        action();
      } catch (error) {
        return error as Error;
      }
    };

    const error = thrown(() => future.errorThrows('text', { suffix: 'now', cause }));
    expect(error).toMatchObject({ message: 'text', cause });
    expect(thrown(() => future.assertThrows(false, () => 'built'))?.message).toBe('built');
  });

  it('rejects in future mode, and resolves before it warns otherwise', () => {
    const calls: unknown[] = [];
    vi.spyOn(Log, 'warning').mockImplementation((message) => void calls.push(message));
    const report = () =>
      future.warningRejects(
        () => calls.push('resolved'),
        (error) => calls.push(error.message),
        'text',
      );

    report();
    future.active = true;
    report();
    // The first report resolves and then warns. The second only hands over an error with the bare
    // text, without resolving or logging.
    expect(calls).toEqual(['resolved', '[FUTURE FATAL] text', 'text']);
  });
});
