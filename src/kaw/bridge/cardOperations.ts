/** What the user does to a card in the native app. The outcome reaches the app as a new manifest. */
import deepEqual from '../base/util/deepEqual.ts';
import { CardActions } from '../ui/integration/cards/actions/CardActions.ts';
import type { CalendarContent } from '../ui/integration/cards/CalendarContent.ts';
import type { ObjectContent } from '../ui/integration/cards/ObjectContent.ts';
import BindingHelper from '../ui/integration/util/BindingHelper.ts';
import dataText from '../ui/integration/util/dataText.ts';
import Utils from '../ui/integration/util/Utils.ts';
import type { Card } from '../ui/integration/widgets/Card.ts';
import bridgeLog from './bridgeLog.ts';
import type { CardInfo } from './CardInfo.ts';
import cardRegistry from './cardRegistry.ts';
import type { FormInput } from './contract.ts';
import getActions from './getActions.ts';

/** What the bridge asks of the contents of some card types. */
interface Contents {
  Object: ObjectContent;
  Calendar: CalendarContent;
}

/** The cards that close once their forms are saved, unless their users type on meanwhile. */
const closing = new WeakSet<Card>();

const cardOperations = {
  /** `actionPath` leads to a place in the resolved manifest, as "/kaw.card/content/groups/0/items/2". */
  performAction(cardId: string, actionPath: string): void {
    const info = cardRegistry.lookUp(cardId, 'performAction');
    if (info && !actionPath) {
      bridgeLog.warning(`No action defined for card Id ${cardId} for performAction`);
      return;
    }

    const card = getCard(info, 'performAction');
    if (info && card && !isOutdated(card, 'performAction')) {
      try {
        fireActions(info, card, actionPath);
      } catch (error) {
        // the error may quote the action's data
        const reason = dataText.escape(Utils.messageOf(error));
        card.showMessage(`Unable to perform action: ${reason}`, 'Error');
      }
    }
  },

  hideMessage(cardId: string): void {
    const card = getCard(cardRegistry.lookUp(cardId, 'hideMessage'), 'hideMessage');
    card?.getBaseContent()?._unsentForms.onMessageClosed();
    card?.hideMessage();
  },

  setFilterValue(cardId: string, filterId: string, value: unknown): void {
    const info = cardRegistry.lookUp(cardId, 'setFilterValue');
    const card = getCard(info, 'setFilterValueAction');
    if (card && !isOutdated(card, 'setFilterValue')) {
      card.setFilterValue(filterId, value);
    }
  },

  /** No input leaves the field as it is. */
  updateForm(cardId: string, formId: string, input?: FormInput | null): void {
    const content = getContent(cardId, 'updateForm', 'Object');
    const card = content?.getCardInstance();
    if (content && card && !isOutdated(card, 'updateForm')) {
      const former = readForm(card);
      content.setFormFieldValue({ id: formId, key: input?.key, value: input?.value });
      if (!deepEqual(readForm(card), former)) {
        closing.delete(card);
      }
    }
  },

  setCalendarDate(cardId: string, given: Date | string): void {
    const content = getContent(cardId, 'setCalendarDate', 'Calendar');
    // its module has come with the content, and other cards do without
    const date = content && kaw.ui.requireSync('kaw/ui/integration/cards/calendar/toDate')(given);

    if (date) {
      content.changeDate(date);
    } else if (content) {
      bridgeLog.warning(`Invalid date for card Id ${cardId} for setCalendarDate`);
    }
  },
};

export default cardOperations;

function readForm(card: Card): unknown {
  return { ...card._models.internal.form.getData() };
}

function getCard(info: CardInfo | undefined, operation: string): Card | undefined {
  if (info && !info.card) {
    bridgeLog.warning(`No card defined for card Id ${info.cardId} for ${operation}`);
  }
  return info?.card ?? undefined;
}

/** What comes while the card waits for a new manifest, or for its app to show another record, is not meant for what follows. */
function isOutdated(card: Card, operation: string): boolean {
  const { _processing: processing } = card;
  const isForm = operation === 'updateForm';
  const isLate =
    processing.isManifestPending() ||
    !processing.isManifestReady() ||
    (isForm && !!card.getBaseContent()?.isFormUnread());
  if (isLate) {
    bridgeLog.warning(`${operation} has come while the card was loading, and is ignored`);
  }
  return isLate;
}

/** A card of another type shows an error. */
function getContent<Type extends keyof Contents>(
  cardId: string,
  operation: string,
  type: Type,
): Contents[Type] | undefined {
  const info = cardRegistry.lookUp(cardId, operation);
  const card = getCard(info, operation);

  if (card && info?.resolvedManifest?.['kaw.card'].type !== type) {
    card.showMessage('Missing or invalid manifest', 'Error');
    return undefined;
  }
  return card?.getBaseContent() as Contents[Type] | undefined;
}

function fireActions(info: CardInfo, card: Card, actionPath: string): void {
  const found = getActions(info, actionPath);
  if (!found) {
    card.showMessage('Unable to locate action', 'Error');
    return;
  }

  let hasSubmitted = false;
  for (const action of found.actions) {
    const fire = () =>
      CardActions.fireAction({
        card,
        host: card.getHostInstance(),
        // the action has been resolved: what looks like a binding in it is data
        action: { ...BindingHelper.asLiteral(action), type: action.type },
        parameters: action.parameters,
        source: found.control,
      });

    if (hasSubmitted && action.type === 'HideCard') {
      whenSaved(card, fire);
    } else {
      fire();
    }
    hasSubmitted ||= action.type === 'Submit';
  }
}

/**
 * "Save and close" leaves a card open whose form has faults or is refused, since it would be lost, as would one that was
 * refused before for another record. A second tap while the server takes its time closes nothing else.
 */
function whenSaved(card: Card, close: () => void): void {
  if (closing.has(card) || !card.validateControls() || card.getBaseContent()?.isFormHidden()) {
    return;
  }
  closing.add(card);
  card._outbox.whenEmpty(() => {
    const isKept =
      !closing.delete(card) ||
      card.isDestroyed() ||
      card._outbox.hasFailed ||
      card.getBaseContent()?._unsentForms.hold();
    return isKept || close();
  });
}
