import { Text } from '../../../m/Text.ts';
import type { Control } from '../../core/Control.ts';
import Device from '../../Device.ts';
import type { CardDialog, ClassOf } from '../cards/parts.ts';
import cardLog from '../util/cardLog.ts';
import cardText from '../util/cardText.ts';

/** Shows the technical details of an error in a dialog, which destroys itself when it has closed. */
function openDetailsDialog(details: string): CardDialog {
  const Dialog = kaw.ui.requireSync<ClassOf<CardDialog>>('kaw/m/Dialog');
  const Bar = kaw.ui.requireSync<ClassOf<Control>>('kaw/m/Bar');
  const Title = kaw.ui.requireSync<ClassOf<Control>>('kaw/m/Title');
  const Button = kaw.ui.requireSync('kaw/m/Button');

  const text = new Text({ renderWhitespace: true }).setText(details);
  const copyButton = new Button({
    icon: 'kaw-icon://copy',
    tooltip: cardText('CARD_TEXT_COPY'),
    press: () => copy(text.getDomRef()),
  });
  const dialog: CardDialog = new Dialog({
    stretch: Device.system.phone,
    customHeader: new Bar({
      contentMiddle: new Title({ text: cardText('CARD_ERROR_DIALOG_TITLE'), level: 'H1' }),
      contentRight: copyButton,
    }),
    content: text.addStyleClass('kawUiSmallMargin'),
    buttons: new Button({
      text: cardText('CARD_DIALOG_CLOSE_BUTTON'),
      press: () => dialog.close(),
    }),
    afterClose: () => dialog.destroy(),
  });
  dialog.open();
  return dialog;
}

/** Where there is no clipboard, the text is at least selected. */
function copy(element: HTMLElement | null): void {
  if (!element) {
    return;
  }
  const range = document.createRange();
  range.selectNode(element);
  getSelection()?.removeAllRanges();
  getSelection()?.addRange(range);
  navigator.clipboard
    ?.writeText(element.textContent ?? '')
    .catch((error) => cardLog.error('The details could not be copied', error));
}

export default openDetailsDialog;
