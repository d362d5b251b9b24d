import { declareClass } from '../../../base/declareClass.ts';
import { Element } from '../../../core/Element.ts';
import type { Card } from '../../widgets/Card.ts';
import { BaseAction } from './BaseAction.ts';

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
      const { _cardId: id } = parameters;
      host.onShowCard(
        id ? Element.getElementById<Card>(id)! : card._createChildCard(parameters),
        parameters,
      );
    } else if (card) {
      kaw.ui.requireSync('kaw/ui/integration/util/openCardDialog')(card, parameters);
    }
  }
}

export default ShowCardAction;
