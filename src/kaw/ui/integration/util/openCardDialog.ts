import type { Dialog } from '../../../m/Dialog.ts';
import type { ChildCardSettings } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';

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

  opener.addDependent(dialog.addStyleClass('kawUiIntCardDialog'));
  dialog.open();
  return dialog;
}

export default openCardDialog;
