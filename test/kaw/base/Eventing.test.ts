/*
 * Checks how `Eventing` hands events to its listeners, with a fresh instance for each test. One
 * event object goes to the listeners in turn and must survive what they do to it. The other tests
 * count calls to show which registration a detach removes, and which listeners a running event
 * still reaches.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import Event from '../../../src/kaw/base/Event.ts';
import Eventing from '../../../src/kaw/base/Eventing.ts';

let events: Eventing;

beforeEach(() => {
  events = new Eventing();
});

it('gives all listeners the same event, whose parameters they cannot change', () => {
  const seen: Event[] = [];
  events.attachEvent('change', (event) => {
    expect(() => ((event as any).theme = 'mine')).toThrow(TypeError);
    // Unlike the event, the parameters given out here can be written to, but the change must not
    // reach the event or the next caller.
    Event.getParameters(event).theme = 'mine';
    seen.push(event);
  });
  events.attachEvent('change', (event) => seen.push(event));
  events.fireEvent('change', { theme: 'dark' });

  expect(seen[0]).toBe(seen[1]);
  expect(seen[0]).toMatchObject({ type: 'change', theme: 'dark' });
  expect(Event.getParameters(seen[0])).toEqual({ theme: 'dark' });
  expect(Event.getParameters(new Event('empty'))).toEqual({});
});

it('removes one listener at a time, also one that was attached for one event', () => {
  const listener = vi.fn();
  events.attachEvent('a', listener);
  events.attachEvent('a', listener);
  events.attachEventOnce('a', listener);

  // Of three registrations one permanent one goes. The first firing then makes two calls and uses
  // up the single-use one, so the second firing adds just one, which makes three.
  events.detachEvent('a', listener);
  events.fireEvent('a');
  expect(listener).toHaveBeenCalledTimes(2);
  events.fireEvent('a');
  expect(listener).toHaveBeenCalledTimes(3);

  events.attachEventOnce('b', listener);
  events.detachEvent('b', listener);
  events.fireEvent('b');
  expect(listener).toHaveBeenCalledTimes(3);
});

it('calls those who listened when the event was fired', () => {
  const calls: string[] = [];
  const removed = () => calls.push('removed');
  events.attachEventOnce('a', () => {
    calls.push('once');
    events.detachEvent('a', removed);
    events.attachEvent('a', () => calls.push('added'));
    // The inner event finds only `added`, since the single-use listener is already gone and
    // `removed` is detached. The outer event then goes on with the list it started with, so it
    // still calls `removed` but not `added`.
    events.fireEvent('a');
  });
  events.attachEvent('a', removed);
  events.fireEvent('a');

  expect(calls).toEqual(['once', 'added', 'removed']);
});
