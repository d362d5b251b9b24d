/*
 * Builds a dialog around one text control, with a copy button in the header and a close button
 * below, then opens and returns it. Copying works on the rendered text, not on the string that was
 * passed in.
 */
import { Bar } from '../../../m/Bar.ts';
import { Button } from '../../../m/Button.ts';
import { Dialog } from '../../../m/Dialog.ts';
import { Text } from '../../../m/Text.ts';
import { Title } from '../../../m/Title.ts';
import Device from '../../Device.ts';
import cardLog from '../util/cardLog.ts';
import cardText from '../util/cardText.ts';

/** Shows the technical details of an error in a dialog, which destroys itself when it has closed. */
function openDetailsDialog(details: string): Dialog {
  const text = new Text({ renderWhitespace: true }).setText(details);
  const copyButton = new Button({
    icon: 'kaw-icon://copy',
    tooltip: cardText('CARD_TEXT_COPY'),
    // The element is asked for at the press, because there is none until the dialog has been
    // rendered.
    press: () => copy(text.getDomRef()),
  });
  const dialog: Dialog = new Dialog({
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
  // Earlier selections are dropped first, so that only the details are selected.
  getSelection()?.removeAllRanges();
  getSelection()?.addRange(range);
  // Without a clipboard the whole chain is skipped, the catch included. If writing is refused,
  // that is logged and the selection remains for copying by hand.
  navigator.clipboard
    ?.writeText(element.textContent ?? '')
    .catch((error) => cardLog.error('The details could not be copied', error));
}

export default openDetailsDialog;
