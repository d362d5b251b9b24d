import type { EventDelegate } from '../../ui/core/Element.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { NavigationKey } from './coreItems.ts';

/** A delegate that gives the keys which move through a list to one handler. */
function onNavigationKeys(
  handle: (event: ControlEvent, key: NavigationKey) => void,
): EventDelegate {
  return {
    onkawdown: (event) => handle(event, 'kawdown'),
    onkawup: (event) => handle(event, 'kawup'),
    onkawhome: (event) => handle(event, 'kawhome'),
    onkawend: (event) => handle(event, 'kawend'),
    onkawpagedown: (event) => handle(event, 'kawpagedown'),
    onkawpageup: (event) => handle(event, 'kawpageup'),
  };
}

export default onNavigationKeys;
