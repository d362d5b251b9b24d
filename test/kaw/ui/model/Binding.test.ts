/*
 * Checks when models, contexts and bindings report something at once, when they wait for a timer,
 * and when they keep quiet. Timers are fake in all tests, so whatever is deferred happens only
 * when a test runs them. The tests of the binding share a property binding for "x" below "/a" and
 * a list of reports, both made anew for each test; the order of entries in that list is part of
 * what is checked.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { Message } from '../../../../src/kaw/ui/core/message/Message.ts';
import type { Binding } from '../../../../src/kaw/ui/model/Binding.ts';
import { Context } from '../../../../src/kaw/ui/model/Context.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

describe('Model', () => {
  it('updates its bindings once for many requests, and at once for a synchronous one', () => {
    const model = new JSONModel();
    const binding = model.bindProperty('/a');
    binding.attachChange(() => {});
    const checkUpdate = vi.spyOn(binding, 'checkUpdate').mockImplementation(() => {});

    // Three requests that may wait end in one update. The force of the second one survives the
    // unforced third, hence the single call with true.
    model.checkUpdate(false, true);
    model.checkUpdate(true, true);
    model.checkUpdate(false, true);
    expect(checkUpdate).not.toHaveBeenCalled();
    vi.runAllTimers();
    expect(checkUpdate.mock.calls).toEqual([[true]]);

    model.checkUpdate(true, true);
    // The synchronous request does not wait, and takes over the force of the one still pending.
    // Running the timers then adds no further call.
    model.checkUpdate(false);
    vi.runAllTimers();
    expect(checkUpdate.mock.calls).toEqual([[true], [true]]);

    model.checkUpdate(true, true);
    // A destroyed model must drop its pending update, so the count stays at 2.
    model.destroy();
    vi.runAllTimers();
    expect(checkUpdate).toHaveBeenCalledTimes(2);
  });
});

describe('Context', () => {
  it('may report a change of itself', () => {
    const model = new JSONModel();
    const context = model.getContext('/a');
    const restless = new Context(model, '/a');
    // An override on the instance makes even the comparison with itself count as a change, where
    // two equal references otherwise would not.
    restless.hasChanged = () => true;

    expect(Context.hasChanged(context, context)).toBe(false);
    expect(Context.hasChanged(restless, restless)).toBe(true);
    expect(Context.hasChanged(context, undefined)).toBe(true);
    expect(Context.hasChanged(undefined, undefined)).toBe(false);
  });

  it('passes parameters on when they are the only argument', () => {
    const model = new JSONModel();
    const getObject = vi.spyOn(model, 'getObject');
    const context = model.getContext('/Products/0');
    // An object in place of the path is taken as the parameters, so the model gets undefined as
    // path.
    context.getObject({ select: '*' });
    expect(getObject).toHaveBeenCalledWith(undefined, context, { select: '*' });
    expect(context.getPath('Name')).toBe('/Products/0/Name');
  });
});

describe('Binding', () => {
  const message = new Message({ message: 'wrong' });
  let model: JSONModel;
  let binding: Binding;
  let reports: string[];

  beforeEach(() => {
    model = new JSONModel({ a: { x: 1 }, b: { x: 1 } });
    binding = model.bindProperty('x', model.getContext('/a'));
    reports = [];
    binding.attachChange((event) => reports.push(event.getParameter('reason')));
  });

  it('reports another context, but not the same or none after none', () => {
    // This is the context already set, so nothing is reported. Moving to "/b" is reported although
    // "x" is 1 there as well, then null is, while undefined after null counts as no change.
    binding.setContext(model.getContext('/a'));
    binding.setContext(model.getContext('/b'), { detailedReason: 'moved' });
    binding.setContext(null);
    binding.setContext(undefined);
    expect(reports).toEqual(['Context', 'Context']);
  });

  it('reports its data state at once, and once more after a burst', () => {
    const states: unknown[] = [];
    binding.attachDataStateChange(() => reports.push('now'));
    binding.attachAggregatedDataStateChange((event) => {
      reports.push('later');
      states.push(event.getParameter('dataState').getMessages());
    });

    // Each call reports at once, but the two share one later report, which carries the final state
    // with a single message.
    model.setMessages({ '/a/x': [message, message] });
    model.setMessages({ '/a/x': [message] });
    expect(reports).toEqual(['now', 'now']);
    vi.runAllTimers();
    expect(reports).toEqual(['now', 'now', 'later']);
    expect(states).toEqual([[message]]);

    binding.destroy();
    // The first call reports the emptied state immediately, with no timer run in between; the
    // second adds nothing.
    binding.destroy();
    expect(reports.slice(3)).toEqual(['now', 'later']);
    expect(states[1]).toEqual([]);
    expect(binding.getDataState()).toBeNull();
  });

  it('waits for nobody without a listener, and ignores messages when told to', () => {
    // Asks for the data state first, so that it exists when the message arrives.
    binding.getDataState();
    model.setMessages({ '/a/x': [message] });
    expect(vi.getTimerCount()).toBe(0);
    expect(binding.getDataState()!.getMessages()).toEqual([message]);

    const ignoring = model.bindProperty('/a/x');
    ignoring.setIgnoreMessages(true);
    expect(ignoring.getDataState()!.getMessages()).toEqual([]);
  });

  it('holds still while suspended', () => {
    binding.suspend();
    // The change is not lost: resuming reports it once, with the reason of an ordinary change.
    model.setProperty('/a/x', 2);
    expect(reports).toEqual([]);
    binding.resume();
    expect(reports).toEqual(['Change']);
  });
});
