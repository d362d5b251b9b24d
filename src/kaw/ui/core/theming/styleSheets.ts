import Log from '../../../base/Log.ts';

/**
 * The style sheets of themes, each in a link element with an id of its own. The documents in which the
 * runtime usually lives apply no styles: there a link only tells where the theme is, loads nothing, and
 * has settled at once.
 */

/** Tells of a link whether its style sheet was loaded ("true") or not ("false"). */
const READY = 'data-kaw-ui-ready';

export interface LinkId {
  id: string;
  prefix?: string;
}

/** What the theme's maker says of it; a custom theme names the one that it extends. */
export interface ThemeMetadata {
  Extends?: string[];
}

const styleSheets = {
  /**
   * Includes a style sheet in a link with the given id. It takes the place of an earlier one; where
   * that is marked as its forerunner, both are there until the new one has settled.
   */
  include(url: string, id: string): HTMLLinkElement {
    const link = document.createElement('link');
    link.id = id;
    if (appliesStyles()) {
      link.rel = 'stylesheet';
    }
    link.addEventListener('load', () => link.setAttribute(READY, 'true'));
    link.addEventListener('error', () => link.setAttribute(READY, 'false'));
    link.href = url;

    const former = styleSheets.find(id);
    if (former?.dataset.kawUiFoucmarker) {
      former.removeAttribute('id');
      former.after(link);
    } else if (former) {
      former.replaceWith(link);
    } else {
      document.head.append(link);
    }
    return link;
  },

  find(id: string): HTMLLinkElement | null {
    return document.getElementById(id) as HTMLLinkElement | null;
  },

  /** Whether the style sheet has been loaded, or has failed to. Then its forerunner goes. */
  checkAndRemoveStyle({ id, prefix = '' }: LinkId): boolean {
    const link = styleSheets.find(prefix + id);
    const isSettled =
      link?.rel !== 'stylesheet' ||
      link.hasAttribute(READY) ||
      styleSheets.hasSheetCssRules(link.sheet);

    if (link && isSettled) {
      for (const former of [...document.getElementsByTagName('link')]) {
        if (former !== link && former.dataset.kawUiFoucmarker === link.id) {
          former.remove();
        }
      }
    }
    return isSettled;
  },

  hasSheetCssRules(sheet: CSSStyleSheet | null): boolean {
    return !!styleSheets.safeAccessSheetCssRules(sheet)?.length;
  },

  /** Null where the rules must not be read, as those of other origins. */
  safeAccessSheetCssRules(sheet: CSSStyleSheet | null): CSSRuleList | null {
    try {
      return sheet?.cssRules ?? null;
    } catch {
      return null;
    }
  },

  /** A style sheet can bring the metadata along in a style variable of its link. */
  getMetadata(id: string): ThemeMetadata | undefined {
    const link = styleSheets.find(id);
    const text = link && getComputedStyle(link).getPropertyValue('--kawUiThemeMetadata').trim();
    if (!text) {
      return undefined;
    }
    try {
      return JSON.parse(text);
    } catch (error) {
      Log.warning(
        `The metadata of the style sheet '${id}' can't be read`,
        error,
        'kaw.ui.core.theming',
      );
      return undefined;
    }
  },
};

/** A document that applies styles can also tell which ones it supports. */
function appliesStyles(): boolean {
  return 'CSS' in window;
}

export default styleSheets;
