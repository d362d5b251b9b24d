/** Writes and finds the timeline's classes. They share one prefix, which the names given here leave out. */
import { HtmlElement } from '../util/HtmlElement.ts';

const PREFIX = 'kawSuiteUiCommonsTimeline';

const marks = {
  of: (name: string): string => PREFIX + name,

  // Names that are false or undefined are skipped, so a caller can pass a condition joined to a
  // name.
  element(tag: string, ...names: (string | false | undefined)[]): HtmlElement {
    const element = new HtmlElement(tag);
    for (const name of names) {
      if (name) {
        element.addClass(PREFIX + name);
      }
    }
    return element;
  },

  div: (...names: (string | false | undefined)[]): HtmlElement => marks.element('div', ...names),

  hiddenIf: (isHidden: boolean, element: HtmlElement): HtmlElement =>
    isHidden ? element.addStyle('display', 'none') : element,

  /** The elements inside that have any of the classes. */
  findAll(root: Element | null | undefined, ...names: string[]): HTMLElement[] {
    // The joined names form a selector list, so an element with several of the classes is found
    // once, in document order. At least one name is needed: querySelectorAll throws on an empty
    // selector.
    const selector = names.map((name) => `.${PREFIX}${name}`).join();
    return root ? [...root.querySelectorAll<HTMLElement>(selector)] : [];
  },

  find: (root: Element | null | undefined, name: string): HTMLElement | null =>
    root?.querySelector<HTMLElement>(`.${PREFIX}${name}`) ?? null,

  has: (element: Element | null | undefined, name: string): boolean =>
    !!element?.classList.contains(PREFIX + name),

  // Sets each class to the given state instead of flipping it, so repeating a call changes
  // nothing. Classes not named stay as they are.
  toggle(element: Element | null | undefined, states: Record<string, boolean>): void {
    for (const [name, isOn] of Object.entries(states)) {
      element?.classList.toggle(PREFIX + name, isOn);
    }
  },

  show(element: HTMLElement | null | undefined, isShown: boolean): void {
    if (element) {
      // An empty value removes the inline style, and the style sheets decide on the display again.
      element.style.display = isShown ? '' : 'none';
    }
  },
};

export default marks;
