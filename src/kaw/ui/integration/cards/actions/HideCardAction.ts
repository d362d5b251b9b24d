import type { Dialog } from '../../../../m/Dialog.ts';
import { declareClass } from '../../../base/declareClass.ts';
import { BaseAction } from './BaseAction.ts';

/** Closes the card, or leaves that to a host that wants to decide. */
export class HideCardAction extends BaseAction {
  static {
    declareClass(this, 'kaw.ui.integration.cards.actions.HideCardAction', {
      metadata: { library: 'kaw.ui.integration' },
    });
  }

  override execute(): void {
    const card = this.getCardInstance();
    const host = card?.getHostInstance();
    const parent = card?.getParent<Dialog>();
    const opener = card?.getOpener();
    // "Show More" opens it in a dialog of its own, also where the host has another place for child cards
    const isCopy = !!opener && card?._opening === opener._opening;

    if (card && host?.onHideCard && !isCopy) {
      host.onHideCard(card);
    } else if (parent?.isA('kaw.m.Dialog')) {
      parent.attachEventOnce('afterClose', () => card?.destroy()).close();
    } else {
      card?.destroy();
    }
  }
}

export default HideCardAction;
