/*
 * Tests the adapter against a made-up world whose native functions are mocks. A test calls the
 * world as a script in it would, looks at what has reached the mocks, and then plays the native
 * side itself by calling back with a timer or result id. No timer runs out and no result arrives
 * by itself, so the order of these calls decides the outcome.
 */
import { expect, it, vi } from 'vitest';
import { type AndroidWorld, installAndroidAdapter } from '../../src/boot/adapter/android.ts';

/** The app's side, with every call written down. */
function startWorld() {
  const written: string[] = [];
  const write = (text: string) => written.push(text);
  // Held apart from the world, because the adapter puts its own getBusinessDataAsync in place of
  // the mock and a test still has to see the inner call.
  const native = {
    createTimer: vi.fn(),
    stopTimer: vi.fn(),
    getBusinessDataAsync: vi.fn(),
  };
  const world = {
    BridgedResource: { createTimer: native.createTimer, stopTimer: native.stopTimer },
    Integration: { getBusinessDataAsync: native.getBusinessDataAsync },
    console: { log: write, warn: write, error: write },
  } as unknown as AndroidWorld;
  installAndroidAdapter(world);
  return { world, native, written };
}

it('calls a one-shot timer once and an interval until it is cleared, with their arguments', () => {
  const { world, native } = startWorld();
  const calls: unknown[][] = [];
  const once = world.setTimeout((...args: unknown[]) => calls.push(args), 10.7, 1, 2);
  const often = world.setInterval((...args: unknown[]) => calls.push(args), 5, 'tick');
  // Ids cross over as strings, the delay of 10.7 as a whole 10, and the last value is true for the
  // timer that runs once.
  expect(native.createTimer.mock.calls).toEqual([
    [String(once), 10, true],
    [String(often), 5, false],
  ]);

  // Both ids come twice: the one-shot answers the first time and the interval both times, which
  // makes three calls.
  for (const id of [once, often, once, often]) {
    world.callTimeout(String(id));
  }
  expect(calls).toEqual([[1, 2], ['tick'], ['tick']]);

  world.clearInterval(often);
  world.callTimeout(String(often));
  expect(calls).toHaveLength(3);
  expect(native.stopTimer.mock.calls).toEqual([[String(often)]]);
});

it('reports a timer callback that throws, and still forgets the timer', () => {
  const { world, written } = startWorld();
  const id = world.setTimeout(() => {
    throw new Error('broken');
  }, 0);
  world.callTimeout(String(id));
  world.callTimeout(String(id));
  expect(written).toHaveLength(1);
  expect(written[0]).toContain(`callTimeout failed with error: <${id}> - Error: broken\nError: br`);
});

it('settles an asynchronous native call once, through its result id', async () => {
  const { world, native, written } = startWorld();
  const answer = world.Integration.getBusinessDataAsync('https://a.example/', null, undefined);
  const [url, method, headers, body, resultId] = native.getBusinessDataAsync.mock.calls[0];
  // A null method becomes GET, and headers or a body left out become null.
  expect([url, method, headers, body]).toEqual(['https://a.example/', 'GET', null, null]);

  const { returnResourceResult } = world.BridgedResource as any;
  returnResourceResult(resultId, 'text', [116], { etag: '1' }, 404, 'Not Found');
  // The first result has used up the id. This one finds no handler, and the promise keeps the 404,
  // which resolves it rather than rejecting it.
  returnResourceResult(resultId, 'late', [], {}, 200, 'OK');
  expect(await answer).toEqual({
    responseData: 'text',
    responseDataBytes: [116],
    responseHeaders: { etag: '1' },
    responseCode: 404,
    responseText: 'Not Found',
  });
  expect(written).toEqual([`No handler found for result ${resultId}`]);
});

it('makes no native call without a required argument', async () => {
  const { world, native } = startWorld();
  await expect(world.Integration.getBusinessDataAsync(null as any)).rejects.toThrow(
    'Missing required argument: getBusinessDataAsync',
  );
  expect(native.getBusinessDataAsync).not.toHaveBeenCalled();
});

it('joins console arguments without a separator, whatever they are', () => {
  const { world, written } = startWorld();
  // An object without a prototype has no toString, so plain string conversion would throw here.
  world.console.log('x=', 1, null, Object.create(null));
  world.console.assert(1 > 2, 'size of ', 'box');
  world.console.assert(true, 'fine');
  expect(written).toEqual(['x=1null[object Object]', 'Assertion failed: size of box']);
});

it('shows the stack of an error once, which nobody could see otherwise', () => {
  const { world, written } = startWorld();
  const error = new Error('broken');
  world.console!.error('Failed: ', error, 1);
  error.stack = 'load@cards.js:1:2'; // some engines leave the message out
  world.console!.error(error);

  // The line after the message must not repeat it, and the 1 at the end is the last argument,
  // joined straight to the stack.
  expect(written[0]).toMatch(/^Failed: Error: broken\n(?!.*Error: broken)[\s\S]* at .*1$/);
  expect(written[1]).toBe('Error: broken\nload@cards.js:1:2');
});
