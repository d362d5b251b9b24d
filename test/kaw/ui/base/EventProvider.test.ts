/*
 * Specifies how EventProvider keeps listeners per event name and calls them when an event is
 * fired. A registration is identified by its handler together with its receiver, and firing works
 * on the list as it stood at that moment. If bubbling is asked for, the event goes on along
 * getEventingParent, which Node links by hand for the test. The return value of fireEvent tells
 * the caller whether to carry out its default action.
 */
import { expect, it, vi } from 'vitest';
import type { Event } from '../../../../src/kaw/ui/base/Event.ts';
import { EventProvider } from '../../../../src/kaw/ui/base/EventProvider.ts';

class Node extends EventProvider {
  declare parent: Node | undefined;

  override getEventingParent(): Node | null {
    return this.parent ?? null;
  }
}

it('calls the listeners in their order, with data and receiver', () => {
  const provider = new EventProvider();
  const listener = {};
  const calls: unknown[][] = [];
  provider.attachEvent('save', function (this: object, event: Event, data: unknown) {
    calls.push([this, event.getId(), event.getParameter('by'), data]);
  });
  // The data comes before the handler but reaches it as second argument; with a receiver given,
  // this is that object and not the provider.
  provider.attachEvent(
    'save',
    5,
    function (this: object, event: Event, data: unknown) {
      calls.push([this, event.getSource(), event.getParameters(), data]);
    },
    listener,
  );

  provider.fireEvent('save', { by: 'me' });
  expect(calls).toEqual([
    [provider, 'save', 'me', undefined],
    [listener, provider, { by: 'me' }, 5],
  ]);
});

it('leaves an event to the listeners that were there when it was fired', () => {
  const provider = new EventProvider();
  const calls: string[] = [];
  const last = () => calls.push('last');
  provider.attachEventOnce('go', () => {
    calls.push('once');
    // Both changes happen during the firing and count from the next one on: last is still called
    // although detached, and the new listener waits.
    provider.detachEvent('go', last).attachEvent('go', () => calls.push('new'));
  });
  provider.attachEvent('go', last);

  provider.fireEvent('go');
  expect(calls).toEqual(['once', 'last']);
  provider.fireEvent('go');
  expect(calls).toEqual(['once', 'last', 'new']);
});

it('detaches by handler and listener, and then has no entry left', () => {
  const provider = new EventProvider();
  const handler = vi.fn();
  const [one, two] = [{}, {}];
  provider.attachEvent('go', handler, one).attachEvent('go', handler, two);

  // Detaching without a receiver matches neither registration, so only the second call removes
  // something, and one stays attached.
  provider.detachEvent('go', handler).detachEvent('go', handler, two);
  provider.fireEvent('go');
  expect(handler.mock.contexts).toEqual([one]);
  provider.detachEvent('go', handler, one);
  expect(provider.hasListeners('go')).toBe(false);
  expect(provider.mEventRegistry).toEqual({});
});

it('tells whether a listener prevented the default, where that is allowed', () => {
  const provider = new EventProvider().attachEvent('close', (event) => event.preventDefault());
  // Without the third argument preventDefault has no effect, so the answer stays true.
  expect(provider.fireEvent('close')).toBe(true);
  expect(provider.fireEvent('close', {}, true)).toBe(false);
  expect(provider.fireEvent('open', {}, true)).toBe(true);
});

it('goes on to the parents until a listener cancels the bubbling', () => {
  const [leaf, middle, root] = [new Node(), new Node(), new Node()];
  leaf.parent = middle;
  middle.parent = root;
  const sources: unknown[] = [];
  middle.attachEvent('error', (event) => {
    sources.push(event.getSource());
    event.cancelBubble();
  });
  root.attachEvent('error', (event) => sources.push(event.getSource()));

  // The leaf has no listeners of its own; the fourth argument sends the event on to middle, which
  // still sees the leaf as source and stops it before root.
  leaf.fireEvent('error', {}, false, true);
  expect(sources).toEqual([leaf]);
  leaf.fireEvent('error');
  expect(sources).toHaveLength(1);
  root.fireEvent('error');
  expect(sources).toEqual([leaf, root]);
});

it('reports who starts and stops listening', () => {
  const provider = new EventProvider();
  const changes: unknown[] = [];
  provider.attachEvent('EventHandlerChange', (event) => {
    const { EventId, type, func } = event.getParameters();
    changes.push([EventId, type, func]);
  });
  const handler = () => {};
  // Drops what attaching the listener above may itself have reported.
  changes.length = 0;

  provider.attachEvent('go', handler).detachEvent('go', handler);
  expect(changes).toEqual([
    ['go', 'listenerAttached', handler],
    ['go', 'listenerDetached', handler],
  ]);
});
