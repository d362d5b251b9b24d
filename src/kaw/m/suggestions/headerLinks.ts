/** The way of the keyboard into the links of the value state header, and out again. */
import type { EventDelegate } from '../../ui/core/Element.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { InputBase } from '../InputBase.ts';
import type { SuggestionsPopover } from '../SuggestionsPopover.ts';

const headerLinks = {
  /** Tab in the field, while the marker is on the header. */
  enter(popover: SuggestionsPopover, event: ControlEvent): void {
    const [first] = popover.getValueStateLinks();
    if (first && popover.getValueStateActiveState() && document.activeElement?.tagName !== 'A') {
      event.preventDefault();
      first.focus();
      popover._getValueStateHeader().removeStyleClass('kawMPseudoFocus');
    }
  },

  /** For the header, to which the keys of its links bubble. */
  createDelegate(popover: SuggestionsPopover, field: InputBase): EventDelegate {
    const backAndOn = (key: 'kawup' | 'kawdown') => (event: ControlEvent) => {
      field.focus();
      popover.handleListNavigation(event, key, false);
    };
    return {
      onkawup: backAndOn('kawup'),
      onkawdown: backAndOn('kawdown'),

      onkawtabnext(event) {
        if (event.target === popover.getValueStateLinks().at(-1)) {
          // the key goes on from the field
          field.focus();
          popover.close();
          field.onkawfocusleave(event);
          field.closeValueStateMessage();
        }
      },

      onkawtabprevious(event) {
        if (event.target === popover.getValueStateLinks()[0]) {
          event.preventDefault();
          field.focus();
          popover.updateFocus('header');
        }
      },
    };
  },
};

export default headerLinks;
