import type { Dialog } from '../../../../m/Dialog.ts';
import { declareClass } from '../../../base/declareClass.ts';
import { Element } from '../../../core/Element.ts';
import type { Card } from '../../widgets/Card.ts';
import { BaseAction } from './BaseAction.ts';
import isSecondTap from './isSecondTap.ts';

/** Opens another card: the host shows it, or else a dialog. */
export class ShowCardAction extends BaseAction {
  static {
    declareClass(this, 'kaw.ui.integration.cards.actions.ShowCardAction', {
      metadata: { library: 'kaw.ui.integration' },
    });
  }

  override execute(): void {
    const card = this.getCardInstance();
    const host = card?.getHostInstance();
    const parameters = this.getParameters() ?? {};

    if (card && host?.onShowCard) {
      // a second form of the same record would keep the former values
      if (isSecondTap(card)) {
        return;
      }
      host.onShowCard(
        findChild(card, parameters._cardId) ?? card._createChildCard(parameters),
        parameters,
      );
    } else if (card && !hasOpenDialog(card)) {
      kaw.ui.requireSync('kaw/ui/integration/util/openCardDialog')(card, parameters);
    }
  }
}

export default ShowCardAction;

/** A card that this one has opened before. The parameters can be data, which must not name those of others. */
function findChild(opener: Card, id: unknown): Card | undefined {
  const child = typeof id === 'string' ? Element.getElementById<Card>(id) : undefined;
  return child?.isA('kaw.ui.integration.widgets.Card') && child.getOpener() === opener
    ? child
    : undefined;
}

/** The second half of a double press can come before the dialog covers what was pressed. */
function hasOpenDialog(card: Card): boolean {
  return card
    .getDependents()
    .some((popup) => popup.isA('kaw.m.Dialog') && (popup as Dialog).oPopup._isShown());
}
