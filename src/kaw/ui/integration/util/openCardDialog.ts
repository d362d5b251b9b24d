import type { Dialog } from '../../../m/Dialog.ts';
import type { ChildCardSettings } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import cardText from './cardText.ts';

/** Opens a child card in a dialog. Both are destroyed when it has closed, or with the opener. */
function openCardDialog(opener: Card, settings: ChildCardSettings): Dialog {
  const DialogClass = kaw.ui.requireSync('kaw/m/Dialog');
  const Button = kaw.ui.requireSync('kaw/m/Button');
  const card = opener._createChildCard(settings);
  const dialog: Dialog = new DialogClass({
    showHeader: false,
    ariaLabelledBy: card.getAriaText().getId(),
    content: card,
    afterOpen: () => offerClosing(),
    afterClose: () => dialog.destroy(),
  });
  // the card's footer has a button that closes it, but comes late on a slow link, and never where the card fails
  const offerClosing = () => {
    const isClosable = card.getCardFooter() || (card.isReady() && !card._errors.getFailure());
    if (isClosable) {
      dialog.destroyEndButton();
    } else if (!dialog.getEndButton()) {
      const text = cardText('CARD_DIALOG_CLOSE_BUTTON');
      dialog.setEndButton(new Button({ text, type: 'Emphasized', press: () => dialog.close() }));
    }
  };
  card.attachManifestApplied(offerClosing).attachEvent('_ready', offerClosing);

  opener.addDependent(dialog.addStyleClass('kawUiIntCardDialog'));
  dialog.open();
  return dialog;
}

export default openCardDialog;
