/*
 * Checks which style sheet links a theme change puts into the page and when listeners are told
 * that the theme is applied. The manager is started and the library calm registered once, so their
 * links live on from test to test. Fake timers drive the repeated checks of the manager, and
 * settle plays the load or error event of a link. Whether the manager waits for styles at all
 * depends on window.CSS, which one group of tests defines and afterEach deletes.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import GlobalConfigurationProvider from '../../../../../src/kaw/base/config/GlobalConfigurationProvider.ts';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import { Lib } from '../../../../../src/kaw/ui/core/Lib.ts';
import Theming from '../../../../../src/kaw/ui/core/Theming.ts';
import styleSheets from '../../../../../src/kaw/ui/core/theming/styleSheets.ts';
import ThemeManager from '../../../../../src/kaw/ui/core/theming/ThemeManager.ts';
import { platform } from '../../../../support/platform.ts';

const linkOf = (library: string) =>
  document.getElementById(`kaw-ui-theme-${library}`) as HTMLLinkElement;
const customLink = () => document.getElementById('kaw-ui-core-customcss');
const applied = vi.fn();

/** Lets a style sheet settle, as the document does when it applies styles. */
function settle(link: Element, type: 'load' | 'error' = 'load'): void {
  link.dispatchEvent(new Event(type));
}

// what the links load comes too late to matter
for (const url of [
  'https://cards.example/resources/calm/themes/kaw_pellam/library.css',
  'https://cards.example/resources/calm/themes/kaw_pellam_dark/library.css',
  'https://themes.example/~v=3(kaw_pellam_dark)/calm/themes/mine/library.css',
  'https://themes.example/~v=3(kaw_pellam_dark)/kaw/ui/core/themes/mine/custom.css',
]) {
  platform.network.answer(url, '');
}
ThemeManager.start();
Lib.init({ name: 'calm' });

beforeEach(() => {
  // The clock is replaced before the theme is set, so that checks started by the change run on the
  // time of the test.
  vi.useFakeTimers();
  Theming.setTheme(null);
  applied.mockClear();
});

afterEach(() => {
  // The same listener is used by several tests; a registration left behind would add calls to the
  // next one.
  Theming.detachApplied(applied);
  vi.useRealTimers();
  delete (window as any).CSS;
});

describe('where no styles are applied', () => {
  it('is in force from the start, for every library and at once after a change', () => {
    Lib.init({ name: 'bare', noLibraryCSS: true });
    expect(linkOf('calm').href).toMatch('/calm/themes/kaw_pellam/library.css');
    expect(linkOf('bare')).toBe(null);

    // Attaching calls the listener at once, as the theme is in force already. That is the first of
    // the two calls counted below.
    Theming.attachApplied(applied);
    expect(applied.mock.lastCall![0]).toMatchObject({ theme: 'kaw_pellam' });
    Theming.setTheme('kaw_pellam_hcb');
    expect(applied.mock.lastCall![0]).toMatchObject({ theme: 'kaw_pellam_hcb' });
    expect(applied).toHaveBeenCalledTimes(2);
    // The listeners hear of kaw_pellam_hcb, while the style sheet is taken from the folder of
    // kaw_pellam_dark.
    expect(linkOf('calm').href).toMatch('/calm/themes/kaw_pellam_dark/library.css');
  });
});

describe('where styles are applied', () => {
  beforeEach(() => {
    (window as any).CSS = { supports: () => true };
    Theming.attachApplied(applied);
  });

  /** Changes the theme and answers the new links, each by its library. */
  function change(theme: string): HTMLLinkElement[] {
    // The call made on attaching is dropped, so that the tests count only what the theme change
    // causes.
    applied.mockClear();
    Theming.setTheme(theme);
    return [...document.querySelectorAll<HTMLLinkElement>('link[id^=kaw-ui-theme-]')];
  }

  it('keeps the former styles until the new ones are there, and tells then', () => {
    const links = change('kaw_pellam_dark');
    // Some checks have run by now, but no link has settled: the theme is not loaded, and there is
    // one marker for each new link.
    vi.advanceTimersByTime(10);
    expect(ThemeManager.themeLoaded).toBe(false);
    expect(document.querySelectorAll('[data-kaw-ui-foucmarker]')).toHaveLength(links.length);

    for (const link of links) {
      settle(link);
    }
    vi.advanceTimersByTime(2);
    expect(applied).toHaveBeenCalledOnce();
    expect(ThemeManager.themeLoaded).toBe(true);
    expect(document.querySelectorAll('[data-kaw-ui-foucmarker]')).toHaveLength(0);
  });

  it('gives up after a while', () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    change('kaw_pellam_dark');
    // a hundred checks, ten slower ones, forty still slower ones
    vi.advanceTimersByTime(100 * 2 + 10 * 500 + 40 * 1000 - 1);
    // The sum is 200 + 5000 + 40000 = 45200 ms. Nothing may happen after 45199 ms, and the last
    // millisecond brings the final check.
    expect(applied).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
    // Listeners are told even though no link has settled, so nobody waits forever for a style
    // sheet that never arrives.
    expect(applied).toHaveBeenCalledOnce();
    expect(error.mock.lastCall![0]).toMatch('max. check cycles reached');
  });

  it('shows the base theme where a custom theme fails, and its further styles where it has any', () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    // The root has the name kaw_pellam_dark in parentheses, the same name that the warning below
    // gives as the base theme.
    GlobalConfigurationProvider.set('kawUiThemeRoots', {
      mine: 'https://themes.example/~v=3(kaw_pellam_dark)',
    });
    // Makes the rules of every style sheet unreadable, so they cannot show that a sheet has
    // loaded.
    vi.spyOn(styleSheets, 'safeAccessSheetCssRules').mockReturnValue(null);
    const [first, ...others] = change('mine');
    expect(first!.href).toMatch('https://themes.example/~v=3(kaw_pellam_dark)/');

    settle(first!, 'error');
    vi.advanceTimersByTime(2);
    expect(warning.mock.lastCall![0]).toMatch(/'mine' could not be loaded .* 'kaw_pellam_dark'/);
    // The link is looked up again by its id, as the failed element may have been replaced. It now
    // points to resources/ instead of the custom root.
    const replaced = document.getElementById(first!.id) as HTMLLinkElement;
    expect(replaced.href).toMatch('resources/');

    // The computed content "true" stands for a theme that announces further styles; the link to
    // custom.css is expected after that.
    vi.spyOn(window, 'getComputedStyle').mockReturnValue({ content: '"true"' } as any);
    for (const link of [replaced, ...others]) {
      settle(link);
    }
    vi.advanceTimersByTime(2);
    expect(customLink()!.getAttribute('href')).toMatch('/kaw/ui/core/themes/mine/custom.css');
    settle(customLink()!);
    vi.advanceTimersByTime(2);
    expect(applied).toHaveBeenCalledOnce();

    // A standard theme has no further styles, so the link to custom.css has to go with the change.
    for (const link of change('kaw_pellam')) {
      settle(link);
    }
    vi.advanceTimersByTime(2);
    expect(customLink()).toBe(null);
  });
});

it('follows the writing direction, and variants of a library', () => {
  // The id holds the library x and its variant -ext in brackets. With the writing direction
  // reversed, library-ext.css becomes library-ext-RTL.css, and the query and fragment ?a#b stay at
  // the end.
  styleSheets.include('resources/x/themes/kaw_pellam/library-ext.css?a#b', 'kaw-ui-theme-x-[-ext]');
  ThemeManager._includeLibraryThemeAndEnsureThemeRoot('x-[-ext]');
  Localization.setRTL(true);
  Theming.setTheme('kaw_pellam_dark');
  Localization.setRTL(null);
  expect(linkOf('x-[-ext]').getAttribute('href')).toMatch(
    'x/themes/kaw_pellam_dark/library-ext-RTL.css?a#b',
  );
});

it('ignores settings that make no sense', () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  // Theme roots are expected as an object; a plain string is reported and then ignored.
  GlobalConfigurationProvider.set('kawUiThemeRoots', 'nowhere');
  expect(Theming.getThemeRoot('mine')).toBe(undefined);
  expect(error).toHaveBeenCalledOnce();
  GlobalConfigurationProvider.set('kawUiThemeRoots', undefined);

  const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
  // A theme name becomes part of URLs, so one with path segments is turned down with a warning and
  // the default stays.
  Theming.setTheme('../../other');
  expect(Theming.getTheme()).toBe('kaw_pellam');
  expect(warning).toHaveBeenCalled();
});
