import config from '../../base/config.ts';
import { Event as BaseEvent, type EventWith } from '../../base/Event.ts';
import Eventing from '../../base/Eventing.ts';
import Log from '../../base/Log.ts';
import isPlainObject from '../../base/util/isPlainObject.ts';
import type { Element } from './Element.ts';

/** The theme of the user interface: its name, where its files are, and when it is in force. */

interface ThemingEvents {
  /** All style sheets of the theme have settled. */
  applied: { theme: string };
  change: { theme: string };
  /** Another part of the theme counts for an element. */
  themeScopingChanged: { element: Element; scopes: string[]; isAdded: boolean };
}
type Listener<T extends keyof ThemingEvents> = (event: EventWith<ThemingEvents[T]>) => void;

/** The URL of the folder with the resources of the theme, or one for each library ("" for all others). */
type ThemeRoots = Record<string, string | Record<string, string>>;

const DEFAULT_THEME = 'kaw_pellam';
const COMPONENT = 'kaw.ui.core.Theming';

const settings = config.getWritableInstance();
const eventing = new Eventing<ThemingEvents>();

const Theming = {
  getTheme(): string {
    return settings.get({ name: 'kawUiTheme', type: toThemeName, external: true }) ?? DEFAULT_THEME;
  },

  /** Without a name, the configured theme is back in force. */
  setTheme(theme?: string | null): void {
    const before = Theming.getTheme();
    settings.set('kawUiTheme', theme || undefined);
    const now = Theming.getTheme();
    if (now !== before) {
      eventing.fireEvent('change', { theme: now });
    }
  },

  /** Undefined for a theme that lies with the libraries. */
  getThemeRoot(theme: string, library = ''): string | undefined {
    const roots = settings.get({ name: 'kawUiThemeRoots', type: toRoots }) ?? {};
    const root = Object.hasOwn(roots, theme) ? roots[theme] : undefined;
    return typeof root === 'object' ? (root[library] ?? root['']) : root;
  },

  /** Calls the listener at once when the theme is in force already, and after every change of it. */
  attachApplied(listener: Listener<'applied'>): void {
    eventing.attachEvent('applied', listener);

    // nothing has to settle while nobody has asked for a style sheet
    const manager = kaw.ui.require('kaw/ui/core/theming/ThemeManager');
    if (manager?.themeLoaded ?? true) {
      listener(new BaseEvent('applied', { theme: Theming.getTheme() }) as never);
    }
  },

  detachApplied(listener: Listener<'applied'>): void {
    eventing.detachEvent('applied', listener);
  },

  /** For the theme manager, which knows when that is so. */
  fireApplied(): void {
    eventing.fireEvent('applied', { theme: Theming.getTheme() });
  },

  attachChange(listener: Listener<'change'>): void {
    eventing.attachEvent('change', listener);
  },

  detachChange(listener: Listener<'change'>): void {
    eventing.detachEvent('change', listener);
  },

  attachThemeScopingChanged(listener: Listener<'themeScopingChanged'>): void {
    eventing.attachEvent('themeScopingChanged', listener);
  },

  detachThemeScopingChanged(listener: Listener<'themeScopingChanged'>): void {
    eventing.detachEvent('themeScopingChanged', listener);
  },

  fireThemeScopingChanged(change: ThemingEvents['themeScopingChanged']): void {
    eventing.fireEvent('themeScopingChanged', change);
  },
};

/** The name becomes part of URLs, and anybody can write it into the URL of the page. */
function toThemeName(value: unknown): string | undefined {
  const name = String(value);
  if (/^[\w-]+$/.test(name)) {
    return name;
  }
  Log.warning(`'${name}' can't be the name of a theme and is ignored`, null, COMPONENT);
  return undefined;
}

function toRoots(value: unknown): ThemeRoots | undefined {
  try {
    return isPlainObject(value) ? value : JSON.parse(String(value));
  } catch (error) {
    Log.error("The setting 'themeRoots' can't be read and is ignored", error, COMPONENT);
    return undefined;
  }
}

export default Theming;
