/**
 * How nested popups talk to each other: each listens on the event bus to messages that are addressed
 * to it by its popup id. An answer is written into the data of the message.
 */
import EventBus from '../EventBus.ts';
import type { Popup } from '../Popup.ts';

interface Messages {
  /** Does the element lie inside you? */
  contains: { domRef: Element; contains?: boolean };
  /** Judge this event as if it were your own. */
  onFocusEvent: Event;
  /** May this focus info be applied without scrolling? */
  extendFocusInfo: { info: { preventScroll?: boolean }; element: Element; extended?: boolean };
  /** These ids count as part of you, or do so no longer. */
  addChildPopups: { ids: string[] };
  removeChildPopups: { ids: string[] };
  closePopup: undefined;
  increaseZIndex: { isFromParentPopup: boolean };
}

type MessageName = keyof Messages;

type Answers = { [Name in MessageName]: (popup: Popup, data: Messages[Name]) => void };

const CHANNEL = 'kaw.ui';

const answers: Answers = {
  contains(popup, data) {
    data.contains = popup._contains(data.domRef);
  },
  onFocusEvent(popup, event) {
    popup.onFocusEvent(CHANNEL, eventIdOf('onFocusEvent', popup._sPopupId), event);
  },
  extendFocusInfo(popup, data) {
    data.extended = popup._extendFocusInfo(data);
  },
  addChildPopups(popup, { ids }) {
    ids.forEach(popup.addChildPopup, popup);
  },
  removeChildPopups(popup, { ids }) {
    ids.forEach(popup.removeChildPopup, popup);
  },
  closePopup(popup) {
    popup.close();
  },
  increaseZIndex(popup, data) {
    popup._increaseMyZIndex(CHANNEL, eventIdOf('increaseZIndex', popup._sPopupId), data);
  },
};

const PopupMessages = {
  eventIdOf,

  /** Answers the data, with the reply if the popup is open and has given one. */
  send<Name extends MessageName>(
    name: Name,
    popupId: string,
    data?: Messages[Name],
  ): Messages[Name] {
    EventBus.getInstance().publish(CHANNEL, eventIdOf(name, popupId), data);
    return data!;
  },

  /** Answers the function that ends it. */
  listen(popup: Popup): () => void {
    const bus = EventBus.getInstance();
    const handlers = Object.entries(answers).map(([name, answer]) => ({
      eventId: eventIdOf(name as MessageName, popup._sPopupId),
      handler: (_channelId: string, _eventId: string, data: unknown) =>
        (answer as (popup: Popup, data: unknown) => void)(popup, data),
    }));
    for (const { eventId, handler } of handlers) {
      bus.subscribe(CHANNEL, eventId, handler);
    }
    return () => {
      for (const { eventId, handler } of handlers) {
        bus.unsubscribe(CHANNEL, eventId, handler);
      }
    };
  },
};

function eventIdOf(name: MessageName, popupId: string): string {
  return `kaw.ui.core.Popup.${name}-${popupId}`;
}

export default PopupMessages;
