/*
 * Writes the header as one div with the previous arrow, the visible text buttons in ascending
 * number, the next arrow and, if wanted, the current-date button. Two helpers write the buttons,
 * one for those with icons and one for those with texts. The id suffixes they set are what the
 * header's click handler uses to tell the buttons apart.
 */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import getText from '../getText.ts';
import type { ButtonNumber, Header } from './Header.ts';

/**
 * The keys serve as id suffixes as well, so renaming one here also means changing the header's
 * click handler.
 */
const ICON_BUTTONS = {
  prev: {
    styleClass: 'kawUiCalHeadPrev',
    icon: 'kaw-icon://slim-arrow-left',
    key: 'CALENDAR_BTN_PREV',
  },
  next: {
    styleClass: 'kawUiCalHeadNext',
    icon: 'kaw-icon://slim-arrow-right',
    key: 'CALENDAR_BTN_NEXT',
  },
  today: {
    styleClass: 'kawUiCalHeadToday',
    icon: 'kaw-icon://appointment-2',
    key: 'CALENDAR_BTN_TODAY',
  },
};

const HeaderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, header: Header): void {
    rm.openStart('div', header).class('kawUiCalHead').accessibilityState(header).openEnd();
    renderIconButton(rm, header, 'prev', header.getEnabledPrevious());
    for (const number of [0, 1, 2, 3, 4] as const) {
      renderTextButton(rm, header, number);
    }
    renderIconButton(rm, header, 'next', header.getEnabledNext());
    if (header.getVisibleCurrentDateButton()) {
      renderIconButton(rm, header, 'today', true);
    }
    rm.close('div');
  },
};

export default HeaderRenderer;

function renderIconButton(
  rm: RendererInterface,
  header: Header,
  suffix: keyof typeof ICON_BUTTONS,
  isEnabled: boolean,
): void {
  const { styleClass, icon, key } = ICON_BUTTONS[suffix];
  rm.openStart('button', header.getId(suffix)).class(styleClass).attr('type', 'button');
  // The arrows are left out of the tab order by -1, while the current-date button can be reached
  // with the Tab key.
  rm.attr('title', getText(key)).attr('tabindex', suffix === 'today' ? '0' : '-1');
  // Only a class and aria-disabled mark the state. The browser still sends clicks, which the
  // header's own handler then ignores.
  if (!isEnabled) {
    rm.class('kawUiCalDsbl').attr('aria-disabled', 'true');
  }
  rm.openEnd().icon(icon, null, { title: null }).close('button');
}

function renderTextButton(rm: RendererInterface, header: Header, number: ButtonNumber): void {
  const { visible, text, additionalText, ariaLabel } = header._getButton(number);
  if (!visible) {
    return;
  }
  rm.openStart('button', header.getId(`B${number}`)).attr('type', 'button');
  rm.class('kawUiCalHeadB').class(`kawUiCalHeadB${number}`);
  rm.accessibilityState({ label: ariaLabel }).openEnd();
  rm.openStart('span').class('kawUiCalHeadBText').openEnd().text(text).close('span');
  // An empty additional text gets no span at all, so the button then holds its main text alone.
  if (additionalText) {
    rm.openStart('span').class('kawUiCalHeadBAddText').openEnd().text(additionalText).close('span');
  }
  rm.close('button');
}
