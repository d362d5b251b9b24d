/*
 * Checks two models whose values arrive or are announced later, with fake timers in control of the
 * time. The context model asks its host for a path on the first read, gives null until the answer
 * is there, and then updates its bindings. The observable model gathers changes and fires a single
 * event from a timer. No test waits in real time, so each has to advance or run the timers itself.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import { Host } from '../../../../../src/kaw/ui/integration/Host.ts';
import { ContextModel } from '../../../../../src/kaw/ui/integration/model/ContextModel.ts';
import { ObservableModel } from '../../../../../src/kaw/ui/integration/model/ObservableModel.ts';

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('ContextModel', () => {
  // Only the answer differs between hosts, so it is set on the instance, over the method of the
  // class.
  const hostWith = (getContextValue: () => unknown) =>
    Object.assign(new Host(), { getContextValue });

  it('asks once for a path, and bindings follow the answer', async () => {
    const getContextValue = vi.fn(async () => 'Oslo');
    const model = new ContextModel();
    model.setHost(hostWith(getContextValue));
    const text = new Text({ models: model, text: '{/user/city}' });

    // The binding asks with a leading slash and this call without one. Both mean the same path,
    // which is why the host is asked once.
    expect(model.getProperty('user/city')).toBeNull();
    await model.waitForPendingProperties();

    expect(text.getText()).toBe('Oslo');
    expect(getContextValue).toHaveBeenCalledOnce();
  });

  // The three failures take different ways: a rejected promise, an exception thrown during the
  // call itself, and a promise that only a timeout can end.
  it.each([
    ['rejects', () => Promise.reject('denied')],
    ['throws', () => JSON.parse('{')],
    ['never answers', () => new Promise(() => {})],
  ])('keeps null where the host %s', async (_, ask) => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const getContextValue = vi.fn(ask);
    const model = new ContextModel();
    model.setHost(hostWith(getContextValue));

    model.getProperty('/a');
    // The wait and the clock have to run together. Awaiting the wait first would hang in the last
    // case, as nothing would move the timers on.
    await Promise.all([model.waitForPendingProperties(), vi.advanceTimersByTimeAsync(10_000)]);

    // The failed path is remembered as null, so this second read does not ask the host again.
    expect(model.getProperty('/a')).toBeNull();
    expect(getContextValue).toHaveBeenCalledOnce();
    expect(error.mock.calls).toMatchObject([{ 0: expect.stringContaining('Path /a could not') }]);
  });

  it('drops what a former host says late', async () => {
    const model = new ContextModel();
    // The third argument of setTimeout is passed to resolve, so this host answers 'old' after 50
    // milliseconds.
    model.setHost(hostWith(() => new Promise((resolve) => setTimeout(resolve, 50, 'old'))));
    model.getProperty('/a');

    // The second host answers at once with a plain value. Moving on by 100 milliseconds lets the
    // old answer arrive afterwards, and it must not overwrite 'new'.
    model.setHost(hostWith(() => 'new'));
    model.getProperty('/a');
    await vi.advanceTimersByTimeAsync(100);

    expect(model.getProperty('/a')).toBe('new');
  });
});

it('ObservableModel fires once a turn, also for a change in place, and not after its end', () => {
  const model = new ObservableModel();
  const change = vi.fn();
  model.attachEvent('change', change);

  model.setData({ a: 1 });
  model.setData({ a: 2 });
  // Two calls in one turn only schedule the event, so nothing has fired yet and the timers then
  // bring one event for both.
  expect(change).not.toHaveBeenCalled();
  vi.runAllTimers();
  expect(change).toHaveBeenCalledTimes(1);

  // Writing into the returned object tells the model nothing; updateBindings is what announces the
  // change.
  model.getData().a = 3;
  model.updateBindings();
  vi.runAllTimers();
  expect(change).toHaveBeenCalledTimes(2);

  // Leaves an event scheduled, and destroy has to cancel its timer so that no listener is called
  // afterwards.
  model.setData({});
  model.destroy();
  expect(vi.getTimerCount()).toBe(0);
});
