/*
 * Plays the native app for the object that `installIosAdapter` equips, and checks when callbacks
 * run. `startWorld` builds a world whose `bridgeCall` records calls and keeps timer callbacks and
 * promise settlers in local collections, then installs the adapter on it. A test fires a timer id,
 * settles a promise or calls a wrapped operation, and reads the resulting order from a log. The
 * arrivals during a native call come from the `meanwhile` function, which `getBusinessData` runs
 * before it returns.
 */
import { describe, expect, it } from 'vitest';
import { type IosWorld, installIosAdapter } from '../../src/boot/adapter/ios.ts';

/**
 * The app's side: timers fire and promises settle when a test says so. What arrives while scripts
 * wait for `getBusinessData` is up to it as well.
 */
function startWorld(meanwhile = () => {}) {
  const written: string[] = [];
  const calls: unknown[][] = [];
  // Filled in the order of the requests, so `settlements[0]` belongs to the first
  // `getBusinessDataAsync` call of a test.
  const settlements: { resolve(value: unknown): void; reject(reason: unknown): void }[] = [];
  const callbacks = new Map<string, (id: string) => void>();

  const world = {
    bridgeCall(name: string, ...args: any[]) {
      calls.push([name, ...args]);
      if (name === 'setTimeout' || name === 'setInterval') {
        // Entries are not removed from the map, so its size gives unused ids: `native-1` for the
        // first timer, `native-2` for the second.
        const id = `native-${callbacks.size + 1}`;
        callbacks.set(id, args[0]);
        return id;
      }
      return name === 'getBusinessDataAsync'
        ? new Promise((resolve, reject) => settlements.push({ resolve, reject }))
        : undefined;
    },
    BridgedResource: {},
    Integration: { getBusinessData: () => meanwhile() },
    console: { log: (text: string) => written.push(text) },
  } as unknown as IosWorld;
  installIosAdapter(world);

  // Leaves the callback in the map, so that a test can fire one id twice, or fire it after it has
  // been cleared.
  const fire = (id: string) => callbacks.get(id)!(id);
  return { world, calls, settlements, fire, written };
}

/**
 * Uses the timer of the test process, not that of the world. It fires in a later task, by which
 * time the promise jobs that were queued have run.
 */
const promiseJobs = () => new Promise((resolve) => setTimeout(resolve));

describe.each([
  ['tick', 'settlement', 'operation'],
  ['settlement', 'tick', 'operation'],
  ['operation', 'settlement', 'tick'],
])('while scripts wait in a native call, the arrivals %s, %s, %s', (...order) => {
  function startArrivals() {
    const log: string[] = [];
    // These functions use constants that are declared further down. That works because they are
    // called from `wait`, after `startArrivals` has run to its end.
    const arrivals: Record<string, () => void> = {
      tick: () => fire(timer),
      settlement: () => settlements[0].resolve({}),
      operation: () => operation('callback-2'),
    };
    const { world, settlements, fire } = startWorld(() => {
      for (const name of order) {
        arrivals[name]();
      }
    });
    const timer = world.setTimeout(() => log.push('tick'), 0);
    const operation = world.BridgedResource.wrapper('operation', () => {
      log.push('operation');
    });
    // The first request of this world, which the `settlement` arrival resolves. Its `then` must be
    // attached before `wait` runs, or nothing would be logged.
    world.Integration.getBusinessDataAsync('https://a.example/').then(() => log.push('settlement'));

    const wait = () => {
      world.Integration.getBusinessData('https://b.example/');
      // Logged after the native call has returned. With `end` in first place, no arrival can have
      // run inside the call.
      log.push('end');
    };
    return { world, log, wait };
  }

  it('run after an exported operation, in their order', async () => {
    const { world, log, wait } = startArrivals();
    // Called with a callback id alone: the last argument is the id and what precedes it goes to
    // the function, so `wait` gets nothing.
    world.BridgedResource.wrapper('first', wait)('callback-1');
    await promiseJobs();
    expect(log).toEqual(['end', ...order]);
  });

  it('run after a promise continuation, in their order', async () => {
    const { log, wait } = startArrivals();
    // Enters `wait` from a promise job, with no exported operation around it whose end could start
    // the waiting callbacks.
    await Promise.resolve().then(wait);
    await promiseJobs();
    expect(log).toEqual(['end', ...order]);
  });
});

it('holds callbacks while the app blocks the queue, and runs them when told to', () => {
  const { world, fire, written } = startWorld();
  const log: string[] = [];
  const timer = world.setTimeout(() => log.push('tick'));
  world.isBlocked = true;
  world.runNext(() => {
    // waits until this one has ended
    world.runNext(() => log.push('inner'));
    log.push('outer');
    throw new Error('broken');
  });
  fire(timer);
  // The two are the outer callback and the timer. `inner` is not counted yet, as it is handed over
  // only when the outer one runs.
  expect([log, world.queuedCallbacks, world.triggerRunNext]).toEqual([[], 2, true]);

  // Without an argument the call works off what waits. `inner` joins the queue behind `tick`, and
  // the error of the outer callback is written down without stopping the others.
  world.runNext();
  expect(log).toEqual(['outer', 'tick', 'inner']);
  expect(written).toEqual(['Exception occurred processing callback: Error: broken']);
  expect([world.isBlocked, world.triggerRunNext, world.runQueue]).toEqual([false, false, []]);
});

it('hands back a result only where there is one', () => {
  const { world, calls } = startWorld();
  const { wrapper } = world.BridgedResource;
  wrapper('resolveUrl', (url: string) => `${url}!`)('u', 'callback-1');
  wrapper('destroyCard', () => undefined)('card', 'callback-2');
  // The `undefined` of `destroyCard` leads to no `invokeCallback`, so the one call is that for
  // `u!`.
  expect(calls).toEqual([['invokeCallback', 'callback-1', 'u!']]);
});

it('keeps an interval until it is cleared, and goes on after a callback that throws', () => {
  const { world, calls, fire, written } = startWorld();
  const ticks: number[] = [];
  const once = world.setTimeout(() => {
    throw new Error('broken');
  });
  const often = world.setInterval(() => ticks.push(1), 20);
  // The second firing of `once` must do nothing, so its error is written a single time, while
  // `often` counts both of its firings.
  for (const id of [once, often, once, often]) {
    fire(id);
  }
  world.clearInterval(often);
  // A firing that was already on its way when the interval was cleared. The count stays at 2.
  fire(often);
  expect(ticks).toHaveLength(2);
  expect(written).toEqual(['Exception occurred processing callback: Error: broken']);
  expect(calls.at(-1)).toEqual(['clearInterval', often]);
});

it('makes an error of what a native promise rejects with', async () => {
  const { world, settlements } = startWorld();
  const answer = world.Integration.getBusinessDataAsync('https://a.example/');
  // The reason is a plain string, which scripts get as the message of an `Error`.
  settlements[0].reject('offline');
  await expect(answer).rejects.toEqual(new Error('offline'));
});
