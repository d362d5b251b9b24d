import parseJSON from '../../../../base/util/parseJSON.ts';
import type { Dialog } from '../../../../m/Dialog.ts';
import MessageBox from '../../../../m/MessageBox.ts';
import { Fragment } from '../../../../ui/core/Fragment.ts';
import getText from '../util/getText.ts';
import type { ShareData } from './BaseHelperService.ts';
import CollaborationCardHelper, { type StoredCard } from './CollaborationCardHelper.ts';
import settings from './settings.ts';
import textModel from './textModel.ts';

/** Empty where no card was stored. */
export interface CardShareInfo {
  cardId?: string;
  version?: string;
}

const IS_STORED_ALREADY = 'OXU_UI_MSG/001';

let busy: { dialog: Dialog; timer: ReturnType<typeof setTimeout> } | undefined;

/** Stores a card, while a dialog asks the user to wait. */
const CardShare = {
  /** Answers nothing when the store does not take the card, which the user is told. */
  async store({ cardId = '', cardManifest = {} }: ShareData): Promise<CardShareInfo | undefined> {
    await CardShare.openBusyDialog();
    try {
      return read(cardId, await CollaborationCardHelper.postCard(cardId, cardManifest));
    } catch {
      CardShare.closeBusyDialog();
      MessageBox.error(getText('SAVE_CARD_ERROR'));
      return undefined;
    }
  },

  /** Closes by itself when storing takes too long. */
  async openBusyDialog(): Promise<void> {
    CardShare.closeBusyDialog();
    const name = 'kaw.suite.ui.commons.collaboration.CollaborationBusyDialog';
    const dialog = (await Fragment.load({ name, controller: CardShare })) as Dialog;
    CardShare.closeBusyDialog(); // of another share that has begun meanwhile
    dialog.setModel(textModel(), 'i18n');
    busy = { dialog, timer: setTimeout(CardShare.closeBusyDialog, settings.busyTimeLimit) };
    dialog.open();
  },

  closeBusyDialog(): void {
    if (busy) {
      clearTimeout(busy.timer);
      busy.dialog.close();
      busy.dialog.destroy();
      busy = undefined;
    }
  },
};

/** A card that is there already counts as stored. Anything but a card is a failure. */
function read(cardId: string, { card_id, version, error }: StoredCard): CardShareInfo {
  if (!error) {
    if (!card_id) {
      throw new Error('the store has answered without a card');
    }
    return { cardId: card_id, version };
  }
  if (error.code !== IS_STORED_ALREADY) {
    throw new Error(error.code);
  }
  return error.message ? { cardId, version: parseJSON(atob(error.message)).version } : { cardId };
}

export default CardShare;
