/*
 * Exercises the detection of system and browser, the range sets for window widths, and the notices
 * of size and orientation. Device keeps its state in one shared object and in classes on the root
 * element, so tests set their own navigator or size and remove the range sets they add. A change
 * of size goes in by resizeTo and comes out only after timers have run, which is why
 * vi.runAllTimers stands before the results are read.
 */
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import Device from '../../../src/kaw/ui/Device.ts';
import { platform } from '../../support/platform.ts';

const root = document.documentElement;
Object.assign(window, { top: window });

const AGENTS = {
  iPad: 'Mozilla/5.0 (iPad; CPU OS 16_5_1 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/16.5 Mobile/15E148 Safari/604.1',
  iPhoneApp:
    'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
  androidPhone:
    'Mozilla/5.0 (Linux; Android 13; Pixel 7) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/114.0.0.0 Mobile Safari/537.36',
  androidTablet:
    'Mozilla/5.0 (Linux; Android 12; SM-X906C) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/80.0.3987.119 Safari/537.36',
  androidFirefox: 'Mozilla/5.0 (Android 13; Mobile; rv:109.0) Gecko/114.0 Firefox/114.0',
  // Only the NT version varies: 6.1 is Windows 7, 6.3 is 8.1, and 10.0 is sent by Windows 10 and
  // 11 alike.
  windows: (version: string) =>
    `Mozilla/5.0 (Windows NT ${version}; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/114.0.0.0 Safari/537.36`,
  mac: 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/16.5 Safari/605.1.15',
};

// the first look at the window comes on the next turn
beforeAll(() => platform.flush());

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'info').mockReturnValue();
});

afterEach(() => {
  vi.useRealTimers();
});

describe('detection', () => {
  // After the name come user agent, platform and touch, then the expected system, version, kind
  // and browser. The two Windows 10 rows differ only in touch, which turns desktop into combi. Of
  // the Android agents, those of the phones contain the word Mobile and that of the tablet does
  // not.
  it.each([
    ['iPad', AGENTS.iPad, '', true, 'iOS', '16.5.1', 'tablet', 'safari'],
    ['an app on an iPhone', AGENTS.iPhoneApp, '', true, 'iOS', '17.0', 'phone', 'safari'],
    ['Android phone', AGENTS.androidPhone, 'Linux', true, 'Android', '13', 'phone', 'chrome'],
    ['Android tablet', AGENTS.androidTablet, 'Linux', true, 'Android', '12', 'tablet', 'chrome'],
    ['Firefox on Android', AGENTS.androidFirefox, '', true, 'Android', '13', 'phone', 'firefox'],
    ['Windows 7', AGENTS.windows('6.1'), 'Win32', false, 'win', '7', 'desktop', 'chrome'],
    ['Windows 8.1', AGENTS.windows('6.3'), 'Win32', false, 'win', '8', 'desktop', 'chrome'],
    ['Windows 10', AGENTS.windows('10.0'), 'Win32', false, 'win', '10', 'desktop', 'chrome'],
    ['a touch laptop', AGENTS.windows('10.0'), 'Win32', true, 'win', '10', 'combi', 'chrome'],
    ['a Mac', AGENTS.mac, 'MacIntel', false, 'mac', '', 'desktop', 'safari'],
  ] as const)('knows %s', (_name, userAgent, platform, touch, os, version, type, browser) => {
    // Detection runs again within this call, so the results can be read at once.
    Device._setCustomNavigator({ userAgent, platform }, touch);

    // The number keeps no more than the first two places of the text: '16.5.1' becomes 16.5. An
    // empty version becomes -1.
    expect(Device.os).toMatchObject({
      name: os,
      versionStr: version,
      version: version ? Number.parseFloat(version) : -1,
    });
    expect(Device.browser[browser]).toBe(true);
    // A combi device counts as tablet and desktop together.
    const { tablet, phone, desktop, combi } = Device.system;
    expect({ tablet, phone, desktop, combi }).toEqual({
      tablet: type === 'tablet' || type === 'combi',
      phone: type === 'phone',
      desktop: type === 'desktop' || type === 'combi',
      combi: type === 'combi',
    });
    expect(root.classList.contains(`kaw-${type}`)).toBe(true);
    // Catches a class left over from the case before, since the root element outlives the cases.
    expect(root.classList.contains('kaw-phone')).toBe(type === 'phone');
  });

  it('says when the system is unknown', () => {
    Device._setCustomNavigator({ userAgent: 'none', platform: 'none' }, false);

    expect(Device.os).toMatchObject({ versionStr: '', version: -1 });
    expect(Device.os.name).toBeUndefined();
    // Desktop is the fallback when the agent matches nothing.
    expect(Device.system.desktop).toBe(true);
    expect(console.info).toHaveBeenCalledWith(
      expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d OS detection.* no result - DEVICE$/),
    );
  });

  it.each([
    ['Windows', '15.0.0', 'win', 11],
    ['Windows', '10.0.0', 'win', 10],
    ['Windows', '0.1.0', 'win', 10],
    ['Windows', '0', 'win', 7],
    ['macOS', '13.4', 'mac', 13.4],
    ['unheard of', '1', 'win', 7],
  ])('refines %s %s when asked', async (platform, platformVersion, name, version) => {
    // The agent string says Windows 7, and the platform data may overrule it: 15.0.0 means 11,
    // whereas '0' or a platform unheard of leaves 7.
    const getHighEntropyValues = vi.fn(async () => ({ platform, platformVersion }));
    Device._setCustomNavigator(
      {
        userAgent: AGENTS.windows('6.1'),
        platform: 'Win32',
        userAgentData: { platform, getHighEntropyValues },
      },
      false,
    );

    expect(await Device.os.getPlatformInfo()).toMatchObject({ name, version });
    // The second request is answered from what the first has stored, so the browser is asked once.
    await Device.os.getPlatformInfo();
    expect(Device.os).toMatchObject({ name, version });
    expect(getHighEntropyValues).toHaveBeenCalledTimes(1);
  });
});

function resizeTo(width: number, height = window.innerHeight): void {
  // The size is written before the event is sent, so that whoever reacts finds the new numbers.
  // Without a height the present one is kept.
  Object.assign(window, { innerWidth: width, innerHeight: height });
  window.dispatchEvent(new Event('resize'));
}

describe('media', () => {
  const { media } = Device;

  it('tells handlers when the window gets into another range', () => {
    const calls: unknown[] = [];
    const listener = { name: 'listener' };
    function handler(this: unknown, range: object) {
      // Records false in place of the range if the listener does not arrive as this.
      calls.push(this === listener && range);
    }
    resizeTo(300);
    // One border makes two ranges, 0 to 450 and from 450 on, and the border itself belongs to the
    // upper one: a width of 450 gives large. The widths 300 and 320 lie in the same range and
    // bring a single call between them.
    media.initRangeSet('Tile', [450], 'PX', ['small', 'large']);
    media.attachHandler(handler, listener, 'Tile');
    vi.runAllTimers();
    resizeTo(320);
    vi.runAllTimers();
    resizeTo(450);
    vi.runAllTimers();

    expect(calls).toEqual([
      { from: 0, to: 450, unit: 'px', name: 'small' },
      { from: 450, unit: 'px', name: 'large' },
    ]);
    expect(root.className).toContain('kawUiMedia-Tile-large');
    expect(root.className).not.toContain('kawUiMedia-Tile-small');

    // Detaching takes the same handler, listener and name as attaching. The resize that follows
    // would lead back to small, so a count of two shows that it is no longer followed.
    media.detachHandler(handler, listener, 'Tile');
    media.removeRangeSet('Tile');
    resizeTo(300);
    vi.runAllTimers();
    expect(calls).toHaveLength(2);
    expect(media.hasRangeSet('Tile')).toBe(false);
    expect(root.className).not.toContain('kawUiMedia-Tile');
  });

  it('marks the standard range from the start', () => {
    resizeTo(500);
    vi.runAllTimers();
    expect(root.className).toContain('kawUiMedia-Std-Phone');
    resizeTo(1400);
    vi.runAllTimers();
    expect(root.className).toContain('kawUiMedia-Std-Desktop');
  });

  it('gives no names to a set with the wrong number of them, and compares other units', () => {
    const calls: object[] = [];
    // With 16 pixels to the rem this is exactly 20rem, the border, so the upper range is expected.
    resizeTo(20 * 16);
    // Three names for two ranges are dropped as a whole: the range comes without a name, and no
    // class is set.
    media.initRangeSet('Rem', [20], 'rem', ['a', 'b', 'c']);
    media.attachHandler((range) => calls.push(range), null, 'Rem');
    vi.runAllTimers();

    expect(calls).toEqual([{ from: 20, unit: 'rem' }]);
    expect(root.className).not.toContain('kawUiMedia-Rem');
    media.removeRangeSet('Rem');
  });

  it('keeps sets that exist and those that are predefined', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    // Cuts off the time stamp, which takes 19 characters and a blank.
    const lines = (method: any) => method.mock.calls.map(([line]: string[]) => line.slice(20));

    // Without arguments the standard set is meant, which exists already. That is worth an info
    // only, as is removing an unknown set; removing a predefined one warns and leaves it in place.
    media.initRangeSet();
    media.removeRangeSet('None');
    media.removeRangeSet(media.RANGESETS.KAW_STANDARD);
    expect(lines(console.info)).toEqual([
      'Range set Std has already been initialized - DEVICE.MEDIA',
      'RangeSet None not found, thus could not be removed. - DEVICE.MEDIA',
    ]);
    expect(lines(warn)).toEqual([
      'Cannot remove default rangeset - no action taken. - DEVICE.MEDIA',
    ]);
    expect(media.hasRangeSet('Std')).toBe(true);
  });
});

describe('resize and orientation', () => {
  // Runs after the outer beforeEach, so the clock is fake already. Running the timers uses up the
  // notice of this size, and the tests start in portrait at 400 by 800.
  beforeEach(() => {
    Device._setCustomNavigator({ userAgent: AGENTS.mac, platform: 'MacIntel' }, false);
    resizeTo(400, 800);
    vi.runAllTimers();
  });

  it('gives one notification for a burst of events', () => {
    const resized = vi.fn();
    const turned = vi.fn();
    Device.resize.attachHandler(resized);
    Device.orientation.attachHandler(turned);

    // Four events arrive before any timer runs, and only the last size is reported. The later
    // resize to the same 800 by 400 reports nothing.
    resizeTo(500, 800);
    resizeTo(700, 600);
    resizeTo(800, 400);
    window.dispatchEvent(new Event('orientationchange'));
    vi.runAllTimers();
    resizeTo(800, 400);
    vi.runAllTimers();

    expect(resized.mock.calls).toEqual([[{ width: 800, height: 400 }]]);
    expect(turned.mock.calls).toEqual([[{ landscape: true }]]);
    expect(Device.orientation).toMatchObject({ landscape: true, portrait: false });
    Device.resize.detachHandler(resized);
    Device.orientation.detachHandler(turned);
    resizeTo(400, 800);
    vi.runAllTimers();
    expect(resized).toHaveBeenCalledTimes(1);
  });

  it('does not take the keyboard of an Android device for a turn', () => {
    const scope = window as any;
    // Gives the test window the two properties of a device that can be turned. They are deleted at
    // the end, as the window is shared by the tests of this file.
    Object.assign(scope, { orientation: 0, onorientationchange: null });
    Device._setCustomNavigator({ userAgent: AGENTS.androidPhone }, true);

    vi.advanceTimersByTime(1000);
    // The width stays at 400 while the height shrinks from 800 to 350, as with an open keyboard.
    // By size alone this would be landscape, but only the orientation event below makes it so.
    resizeTo(400, 350);
    vi.runAllTimers();
    expect(Device.orientation.landscape).toBe(false);

    window.dispatchEvent(new Event('orientationchange'));
    vi.runAllTimers();
    expect(Device.orientation.landscape).toBe(true);
    delete scope.orientation;
    delete scope.onorientationchange;
  });
});
