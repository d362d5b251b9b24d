import future from '../../../base/future.ts';
import Localization from '../../../base/i18n/Localization.ts';
import Log from '../../../base/Log.ts';
import Device from '../../Device.ts';
import { Lib } from '../Lib.ts';
import Theming from '../Theming.ts';
import { ParameterStore } from './ParameterStore.ts';
import styleSheets from './styleSheets.ts';

/**
 * Keeps a link to the theme's style sheet for each library that has one, and tells when the theme is
 * in force: when all of them have settled. A custom theme may bring a further style sheet, and where
 * it fails for a library, the theme that it extends takes its place.
 */

const LINK_PREFIX = 'kaw-ui-theme-';
const CUSTOM_LINK = 'kaw-ui-core-customcss';
const CUSTOM_MARKER = /\.kawUiThemeDesignerCustomCss/i;
const MAX_CHECKS = 150;

/** The runtime has a light and a dark look; every standard theme is one of them. */
const LIGHT_THEME = 'kaw_pellam';
const DARK_THEME = 'kaw_pellam_dark';

interface Included {
  theme: string;
  /** The query of its URL. */
  query: string;
}

/** The libraries, and the custom style sheet while it is in use, by name. */
const included = new Map<string, Included>();

/** Libraries that show the base theme, with the custom theme that failed. Each falls back once. */
const failed = new Map<string, string>();
let baseTheme: string | undefined;

let hasCustomStyles = false;
/** The theme of the last successful check, or for which the custom style sheet was included. */
let checkedTheme: string | undefined;

let checks = 0;
let timer: number | undefined;

const ThemeManager = {
  /** Whether the current theme is in force. */
  themeLoaded: true,

  /** Includes the theme of every library, those that come later too, and follows its changes. */
  start(): void {
    Theming.attachChange(changeTheme);
    Lib.attachLibraryChanged(({ name, stereotype }) => {
      if (stereotype === 'library' && !Lib.get(name)?.noLibraryCSS) {
        ThemeManager.include(name);
      }
    });

    const names = Lib.getAllInstancesRequiringCss().map(({ name }) => name);
    for (const name of [...Lib._getPreloadedCss(), ...names]) {
      ThemeManager._includeLibraryThemeAndEnsureThemeRoot(name);
    }
    startChecks(true);
  },

  /** Includes the theme of a library, or of a family of controls that comes in a file of its own. */
  include(name: string): void {
    ThemeManager._includeLibraryThemeAndEnsureThemeRoot(name);
    startChecks(true);
  },

  /** Ends the checks that are under way. */
  reset(): void {
    clearTimeout(timer);
    timer = undefined;
    checks = 0;
  },

  fireThemeApplied(): void {
    Theming.fireApplied();
  },

  /** The folder of a library's theme. */
  _getThemePath(library: string, theme: string): string {
    const path = library.replaceAll('.', '/');
    const root = Theming.getThemeRoot(theme, library);
    return root
      ? `${root.replace(/\/$/, '')}/${path}/themes/${theme}/`
      : `${kaw.ui.require.toUrl(path)}/themes/${isStandard(theme) ? lookOf(theme) : theme}/`;
  },

  /** Links the style sheet of the current theme. One that the page has linked itself stays. */
  _includeLibraryThemeAndEnsureThemeRoot(library: string): void {
    const link = styleSheets.find(LINK_PREFIX + library);
    const current = Theming.getTheme();
    const theme = (failed.get(library) === current && baseTheme) || current;

    if (!link) {
      const direction = Localization.getRTL() ? '-RTL' : '';
      const url = `${ThemeManager._getThemePath(library, theme)}library${direction}.css`;
      register(library, theme, url);
      styleSheets.include(url, LINK_PREFIX + library);
    } else if (!included.has(library)) {
      register(library, theme, link.href);
    } else if (included.get(library)!.theme !== theme) {
      pointTo(link, theme, false);
    }
  },
};

function isStandard(theme: string): boolean {
  return theme.startsWith('kaw_') || theme === 'base';
}

function lookOf(theme: string): string {
  return /_(dark|hcb)$/.test(theme) ? DARK_THEME : LIGHT_THEME;
}

function register(library: string, theme: string, url: string): void {
  included.set(library, { theme, query: /[?#].*/.exec(url)?.[0] ?? '' });
}

function changeTheme(): void {
  for (const library of included.keys()) {
    const link = library !== CUSTOM_LINK && styleSheets.find(LINK_PREFIX + library);
    if (link) {
      pointTo(link, Theming.getTheme(), true);
    }
  }
  startChecks(false);
}

/** Has a link show another theme. With the mark, the styles before stay until the new ones are there. */
function pointTo(link: HTMLLinkElement, theme: string, keepFormer: boolean): void {
  const library = /^kaw-ui-theme-(.*)$/i.exec(link.id)?.[1] ?? link.id.slice(LINK_PREFIX.length);
  const [, path = '', query = ''] = /^([^?#]*)(.*)$/s.exec(link.href) ?? [];
  register(library, theme, link.href);

  const [, name = library, variant = ''] = /^(.*)-\[(.*)\]$/.exec(library) ?? [];
  const baseName = `library${variant}`;
  const fileName = path.slice(path.lastIndexOf('/') + 1);
  const isOwn = fileName === `${baseName}.css` || fileName === `${baseName}-RTL.css`;
  const file = isOwn ? `${baseName}${Localization.getRTL() ? '-RTL' : ''}.css` : fileName;

  const { href } = new URL(
    ThemeManager._getThemePath(name, theme) + file + query,
    document.baseURI,
  );
  if (href !== link.href) {
    if (keepFormer) {
      link.dataset.kawUiFoucmarker = link.id;
    }
    styleSheets.include(href, link.id);
  }
}

// checks

/** A quiet start tells nobody when the theme is in force at once, unless somebody waits already. */
function startChecks(isQuiet: boolean): void {
  const isAwaited = timer !== undefined;
  ThemeManager.reset();
  ThemeManager.themeLoaded = false;
  check(isQuiet && !isAwaited);
}

function check(isQuiet: boolean): void {
  checks += 1;
  const isExhausted = checks > MAX_CHECKS;

  if (!isApplied() && !isExhausted) {
    timer = window.setTimeout(() => check(false), checks <= 100 ? 2 : checks <= 110 ? 500 : 1000);
    return;
  }
  ThemeManager.reset();
  ThemeManager.themeLoaded = true;
  if (!isQuiet) {
    ThemeManager.fireThemeApplied();
  }
  if (isExhausted) {
    future.errorThrows('ThemeManager: max. check cycles reached.');
  }
}

function isApplied(): boolean {
  const theme = Theming.getTheme();
  if (hasCustomStyles && checkedTheme === theme) {
    included.set(CUSTOM_LINK, { theme, query: '' });
  }

  const failures: string[] = [];
  let isSettled = true;
  for (const library of included.keys()) {
    const isCustomLink = library === CUSTOM_LINK;
    const id = isCustomLink ? CUSTOM_LINK : LINK_PREFIX + library;
    const hasSettled = styleSheets.checkAndRemoveStyle({ id });
    isSettled &&= hasSettled;

    if (isSettled && checkedTheme !== theme) {
      if (!isStandard(theme) && wantsCustomStyles(library)) {
        includeCustomStyles(theme);
        isSettled = false;
        break;
      }
      removeCustomStyles();
    }
    if (
      hasSettled &&
      !isStandard(theme) &&
      !isCustomLink &&
      !failed.has(library) &&
      hasFailed(id)
    ) {
      failures.push(library);
    }
  }

  if (failures.length > 0 && fallBack(theme, failures)) {
    isSettled = false;
  }
  if (isSettled) {
    checkedTheme = theme;
  } else {
    Log.debug('ThemeManager: Theme not yet applied.');
  }
  return isSettled;
}

function hasFailed(id: string): boolean {
  const link = styleSheets.find(id);
  return link?.dataset.kawUiReady === 'false' && !styleSheets.hasSheetCssRules(link.sheet);
}

// the custom style sheet

function includeCustomStyles(theme: string): void {
  const url = `${ThemeManager._getThemePath('kaw.ui.core', theme)}custom.css`;
  styleSheets.include(url + (included.get('kaw.ui.core')?.query ?? ''), CUSTOM_LINK);
  hasCustomStyles = true;
  checkedTheme = theme;
  Log.debug('ThemeManager: delivered custom CSS needs to be loaded, Theme not yet applied');
}

function removeCustomStyles(): void {
  if (hasCustomStyles) {
    document.querySelector(`LINK[id='${CUSTOM_LINK}']`)?.remove();
    included.delete(CUSTOM_LINK);
    hasCustomStyles = false;
    Log.debug('ThemeManager: Custom CSS removed');
  }
}

/** The style sheet of a library says so in the content behind its link, or in one of its first rules. */
function wantsCustomStyles(library: string): boolean {
  const link = styleSheets.find(LINK_PREFIX + library);
  if (!link) {
    return false;
  }

  let content = contentBehind(link);
  if (!content && Device.browser.safari) {
    const { classList } = document.documentElement;
    classList.add('kawUiThemeDesignerCustomCss');
    content = contentBehind(document.documentElement);
    classList.remove('kawUiThemeDesignerCustomCss');
  }
  if (content && content !== 'none') {
    return content.replace(/^(["'])(.*)\1$/, '$2') === 'true';
  }

  const rules = styleSheets.safeAccessSheetCssRules(link.sheet);
  if (!rules?.length) {
    Log.warning(`Custom check: Failed retrieving a CSS rule from stylesheet ${library}`);
    return false;
  }
  return [rules[0], rules[1]].some((rule) =>
    CUSTOM_MARKER.test((rule as CSSStyleRule | undefined)?.selectorText ?? ''),
  );
}

function contentBehind(element: Element): string {
  return getComputedStyle(element, ':after').content;
}

// the theme that a custom one extends

/** Answers whether another theme takes the place of the one that failed. */
function fallBack(theme: string, libraries: string[]): boolean {
  baseTheme ??= findBaseTheme(theme);
  if (!baseTheme) {
    return false;
  }

  for (const library of libraries) {
    Log.warning(
      `ThemeManager: Custom theme '${theme}' could not be loaded for library '${library}'. ` +
        `Falling back to its base theme '${baseTheme}'.`,
    );
    pointTo(styleSheets.find(LINK_PREFIX + library)!, baseTheme, false);
    failed.set(library, theme);
    ParameterStore.getCurrent().readings.delete(library);
  }
  return true;
}

function findBaseTheme(theme: string): string | undefined {
  for (const library of included.keys()) {
    const metadata = styleSheets.getMetadata(LINK_PREFIX + library);
    const root = Theming.getThemeRoot(theme, library) ?? '';
    const name = metadata?.Extends?.[0] ?? /~v=[^/]*\((\w+)\)/.exec(root)?.[1];
    if (name) {
      return name;
    }
  }
  return undefined;
}

export default ThemeManager;
