import { expect, it } from 'vitest';
import { type IosWorld, installIosAdapter } from '../../src/boot/adapter/ios.ts';

/** The app's side: timers fire and promises settle when a test says so. */
function startWorld() {
  const written: string[] = [];
  const calls: unknown[][] = [];
  const settlements: { resolve(value: unknown): void; reject(reason: unknown): void }[] = [];
  const callbacks = new Map<string, (id: string) => void>();

  const world = {
    bridgeCall(name: string, ...args: any[]) {
      calls.push([name, ...args]);
      if (name === 'setTimeout' || name === 'setInterval') {
        const id = `native-${callbacks.size + 1}`;
        callbacks.set(id, args[0]);
        return id;
      }
      return name === 'getBusinessDataAsync'
        ? new Promise((resolve, reject) => settlements.push({ resolve, reject }))
        : undefined;
    },
    BridgedResource: {},
    Integration: {},
    console: { log: (text: string) => written.push(text) },
  } as unknown as IosWorld;
  installIosAdapter(world);

  const fire = (id: string) => callbacks.get(id)!(id);
  return { world, calls, settlements, fire, written };
}

const promiseJobs = () => new Promise((resolve) => setTimeout(resolve));

it.each([
  ['tick', 'settlement', 'operation'],
  ['settlement', 'tick', 'operation'],
  ['operation', 'settlement', 'tick'],
])(
  'runs what arrives during an operation after it, in arrival order: %s, %s, %s',
  async (...order) => {
    const { world, settlements, fire } = startWorld();
    const log: string[] = [];
    const timer = world.setTimeout(() => log.push('tick'), 0);
    world.Integration.getBusinessDataAsync('https://a.example/').then(() => log.push('settlement'));
    const second = world.BridgedResource.wrapper('second', () => {
      log.push('operation');
    });
    const arrivals: Record<string, () => void> = {
      tick: () => fire(timer),
      settlement: () => settlements[0].resolve({}),
      operation: () => second('callback-2'),
    };

    const first = world.BridgedResource.wrapper('first', () => {
      // stands for a synchronous native call, during which the native side goes on
      for (const name of order) {
        arrivals[name]();
      }
      log.push('end of first');
    });
    first('callback-1');
    await promiseJobs();
    expect(log).toEqual(['end of first', ...order]);
  },
);

it('hands back a result only where there is one', () => {
  const { world, calls } = startWorld();
  const { wrapper } = world.BridgedResource;
  wrapper('resolveUrl', (url: string) => `${url}!`)('u', 'callback-1');
  wrapper('destroyCard', () => undefined)('card', 'callback-2');
  expect(calls).toEqual([['invokeCallback', 'callback-1', 'u!']]);
});

it('keeps an interval until it is cleared, and goes on after a callback that throws', () => {
  const { world, calls, fire, written } = startWorld();
  const ticks: number[] = [];
  const once = world.setTimeout(() => {
    throw new Error('broken');
  });
  const often = world.setInterval(() => ticks.push(1), 20);
  for (const id of [once, often, once, often]) {
    fire(id);
  }
  world.clearInterval(often);
  fire(often);
  expect(ticks).toHaveLength(2);
  expect(written).toEqual(['Exception occurred processing callback: Error: broken']);
  expect(calls.at(-1)).toEqual(['clearInterval', often]);
});

it('makes an error of what a native promise rejects with', async () => {
  const { world, settlements } = startWorld();
  const answer = world.Integration.getBusinessDataAsync('https://a.example/');
  settlements[0].reject('offline');
  await expect(answer).rejects.toEqual(new Error('offline'));
});
