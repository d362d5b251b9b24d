import { Button } from '../../../m/Button.ts';
import type { Dialog } from '../../../m/Dialog.ts';
import type { ChildCardSettings } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import cardText from './cardText.ts';

/** Opens a child card in a dialog. Both are destroyed when it has closed, or with the opener. */
function openCardDialog(opener: Card, settings: ChildCardSettings): Dialog {
  const DialogClass = kaw.ui.requireSync('kaw/m/Dialog');
  const card = opener._createChildCard(settings);
  const dialog: Dialog = new DialogClass({
    showHeader: false,
    ariaLabelledBy: card.getAriaText().getId(),
    content: card,
    afterClose: () => dialog.destroy(),
  });
  card.attachEventOnce('_ready', () => {
    // a card that has failed to load has no footer, where the button is that closes it
    if (card._errors.getFailure() && !card.getCardFooter()) {
      const text = cardText('CARD_DIALOG_CLOSE_BUTTON');
      dialog.setEndButton(new Button({ text, type: 'Emphasized', press: () => dialog.close() }));
    }
  });

  opener.addDependent(dialog.addStyleClass('kawUiIntCardDialog'));
  dialog.open();
  return dialog;
}

export default openCardDialog;
