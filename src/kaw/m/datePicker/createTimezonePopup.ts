import { Button } from '../Button.ts';
import { ResponsivePopover } from '../ResponsivePopover.ts';
import deviceKind from '../shared/deviceKind.ts';
import getText from '../shared/getText.ts';

/** Has the name of a time zone as its title, for which a field may have too little room. */
function createTimezonePopup(): ResponsivePopover {
  const popup = new ResponsivePopover({
    showArrow: false,
    placement: 'VerticalPreferredBottom',
    offsetY: 3,
    horizontalScrolling: false,
  });
  if (deviceKind.isPhone()) {
    const text = getText('SUGGESTIONSPOPOVER_CLOSE_BUTTON');
    popup.setEndButton(new Button({ text, type: 'Emphasized', press: () => popup.close() }));
  }
  return popup;
}

export default createTimezonePopup;
