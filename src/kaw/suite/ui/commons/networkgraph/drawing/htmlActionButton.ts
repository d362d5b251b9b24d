/*
 * Writes the button as text, since draw.on answers markup when it gets no render manager, and
 * parses that text into an element. The outer div carries the id and title; the icon's div and the
 * focus circle lie side by side in it.
 */
import parseMarkup from '../../../../../ui/dom/parseMarkup.ts';
import type { SvgBase } from '../SvgBase.ts';
import draw from './draw.ts';

export interface HtmlActionButton {
  id?: string | undefined;
  title?: string | null | undefined;
  icon?: string | null | undefined;
  /** A class of the icon. */
  class?: string | undefined;
  enable?: boolean | undefined;
  click?: ((event: Event) => void) | undefined;
}

const BUTTON = 'kawSuiteUiCommonsNetworkGraphDivActionButton';

/** The element of an action button that stands in the page, not in the picture. */
function htmlActionButton(owner: SvgBase, options: HtmlActionButton): HTMLElement {
  const { id, title, icon, enable = true } = options;
  const markup = draw.on(null, (rm) => {
    const frame = { id, title, class: `${BUTTON}Background` };
    // A disabled button is still written, only hidden by its style, so its frame exists either
    // way.
    const inner = enable
      ? { class: BUTTON }
      : { class: `${BUTTON} ${BUTTON}Disabled`, style: 'display: none' };

    // Stays open until the last rm.close, which makes the next two divs its children.
    draw.element(rm, 'div', { attributes: frame, close: false });
    draw.element(rm, 'div', { attributes: inner, close: false });
    owner._renderHtmlIcon(icon, options.class, null, null, null, rm);
    rm.close('div');
    draw.element(rm, 'div', {
      attributes: { class: 'kawSuiteUiCommonsNetworkActionButtonFocusCircle' },
    });
    rm.close('div');
  });
  return parseMarkup(markup, document.body).firstElementChild as HTMLElement;
}

export default htmlActionButton;
