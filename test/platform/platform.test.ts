/*
 * Starts a new platform in each test and checks it from outside and from scripts run in its
 * window. The start function keeps the instance in a shared variable, from which it is closed
 * after the test. On both mobile systems a bundled boot script runs first, then test code is
 * passed in as text, and what it sends through Integration is read back from the platform's
 * events. The other tests cover publishing a window to Node.js, real font widths and endless
 * timers.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { createPlatform, type Platform, type PlatformOptions } from '../../platform/index.ts';
import { bundleBootUnit } from '../../tools/bootUnits.ts';

let platform: Platform;

/**
 * Time is controlled unless the options say otherwise. Call it once per test: a second call would
 * replace the variable, and the first platform would not be closed.
 */
function start(options: PlatformOptions = {}): Platform {
  platform = createPlatform({ time: 'controlled', ...options });
  return platform;
}

afterEach(() => platform.close());

describe.each(['android', 'ios'] as const)('the app on %s', (name) => {
  function startWithAdapter(options: PlatformOptions = {}): Platform {
    // The boot script has to run before any test code, which relies on the objects it sets up,
    // such as BridgedResource.
    const preboot = bundleBootUnit(`preboot-${name}.ts`);
    start({ platform: name, ...options }).run(preboot, `preboot-${name}.js`);
    return platform;
  }

  it('gives scripts a window and the native objects, and nothing of Node.js', () => {
    startWithAdapter();
    const names = ['process', 'require', 'module', 'Buffer', 'global', 'setImmediate'];
    expect(platform.run(`${JSON.stringify(names)}.filter((name) => name in globalThis)`)).toEqual(
      [],
    );
    expect(platform.run('window === globalThis && new Date() instanceof Date')).toBe(true);
  });

  it('runs timers in the order in which they fall due, each at its own time', async () => {
    startWithAdapter({ now: 1000 });
    platform.run(`
      const send = (name) => Integration.sendEvent(name, Date.now());
      setTimeout(() => send('late'), 30);
      const interval = setInterval(() => send('tick'), 10);
      setTimeout(() => { send('soon'); clearInterval(interval); }, 25);
      setTimeout(() => Promise.resolve().then(() => setTimeout(() => send('nested'), 0)), 0);
    `);
    // The flush runs timers without delay, including one started from a promise inside another,
    // while the clock stays at 1000.
    await platform.flush();
    expect(platform.events).toEqual([{ name: 'nested', payload: 1000 }]);
    await platform.clock.advance(100);
    // The clock goes to 1100 in one step, yet each callback sees its own due time. The interval is
    // cleared at 1025, so no tick follows at 1030.
    expect(platform.events.slice(1)).toEqual([
      { name: 'tick', payload: 1010 },
      { name: 'tick', payload: 1020 },
      { name: 'soon', payload: 1025 },
      { name: 'late', payload: 1030 },
    ]);
  });

  it('exchanges business data, calls exported operations and measures text', async () => {
    startWithAdapter({
      characterWidth: 7,
      answers: {
        'POST https://data.example/items': ({ body, headers }) => `${headers.etag} ${body}`,
      },
    });
    // The same request is sent both ways, without and with waiting, and both must give the status
    // and the payload built from header and body.
    platform.run(`
      const request = ['https://data.example/items', 'POST', { etag: '1' }, 'body'];
      const send = ({ responseCode, responseData }) =>
        Integration.sendEvent(responseCode, responseData);
      Integration.getBusinessDataAsync(...request).then(send);
      send(Integration.getBusinessData(...request));
      BridgedResource.double = BridgedResource.wrapper('double', (value) => value * 2);
    `);
    await platform.flush();
    expect(platform.events).toEqual([
      { name: 200, payload: '1 body' },
      { name: 200, payload: '1 body' },
    ]);
    expect(platform.call('double', 21)).toBe(42);
    // Four characters of 7 px are 28, whatever the font size.
    expect(platform.run(`Integration.getTextSize('card', '', '', '12px', '').width`)).toBe(28);
  });
});

it('lets Node.js share a window, and takes it back completely', () => {
  const scope = globalThis as any;
  // Takes a snapshot of the global object's own members by name and value, to compare before and
  // after.
  const members = () =>
    new Map(Object.getOwnPropertyNames(scope).map((name) => [name, scope[name]]));
  const before = members();
  const takeBack = start({ realm: 'shared' }).publish();
  const targets: unknown[] = [];
  scope.addEventListener('click', (event: MouseEvent) =>
    targets.push(event.view, event.currentTarget),
  );
  const view = scope.document.defaultView;
  scope.document.body.dispatchEvent(new scope.MouseEvent('click', { bubbles: true, view }));
  // The global object itself must serve as the window, both as the event's view and as the
  // listener's target.
  expect(targets).toEqual([scope, scope]);

  takeBack();
  const after = members();
  expect([...after.keys()].filter((name) => !before.has(name))).toEqual([]);
  // Object.is is needed because NaN is one of the global members and would differ from itself
  // under ===.
  expect(
    [...before.keys()].filter((name) => !Object.is(before.get(name), after.get(name))),
  ).toEqual([]);
});

it('measures text with a real font', () => {
  const { Integration } = start().window;
  const width = (text: string, weight: string, size: string) =>
    Integration.getTextSize(text, 'normal', weight, size, 'any').width;
  const regular = width('Quarterly', 'normal', '10px');
  // No fixed character width is given, so the font decides. The bounds expect an average of 4 to 6
  // px for the nine letters at size 10.
  expect(regular).toBeGreaterThan(9 * 4);
  expect(regular).toBeLessThan(9 * 6);
  expect(width('Quarterly', 'normal', '20px')).toBeCloseTo(2 * regular);
  // 0.625rem is 10px at a root size of 16px.
  expect(width('Quarterly', 'normal', '0.625rem')).toBeCloseTo(regular);
  expect(width('Quarterly', '700', '10px')).toBeGreaterThan(regular);
  expect(width('iiii', 'normal', '10px')).toBeLessThan(width('mmmm', 'normal', '10px'));
});

it('says so when timers without delay never end', async () => {
  start();
  // Each run starts the next one without delay, so the flush could never come to an end; it has to
  // reject instead of hanging.
  const again = () => platform.clock.start(0, true, again);
  again();
  await expect(platform.flush()).rejects.toThrow('keep starting new ones');
});
