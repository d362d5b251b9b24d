import IconPool from '../../ui/core/IconPool.ts';
import { Bar } from '../Bar.ts';
import { Button } from '../Button.ts';
import { Dialog } from '../Dialog.ts';
import { Input } from '../Input.ts';
import getText from '../shared/getText.ts';
import { Title } from '../Title.ts';
import { Toolbar } from '../Toolbar.ts';

export interface SuggestionsDialog {
  dialog: Dialog;
  /** The user types here, since the dialog covers the field. OK is as Enter in it. */
  input: Input;
  title: Title;
}

/** The form that the popup of suggestions takes on phones. */
function createDialog(id: string): SuggestionsDialog {
  const input = new Input(`${id}-input`, { width: '100%', showValueStateMessage: false });
  const title = new Title({ level: 'H1' });
  const dialog: Dialog = new Dialog(id, {
    stretch: true,
    horizontalScrolling: false,
    // a dialog keeps the on-screen keyboard away, but this one is opened for typing
    afterOpen: () => {
      const { length } = input.getValue();
      // what is typed goes on from what is there, and doesn't stand before it
      input.selectText(length, length).focus();
    },
    customHeader: new Bar({
      titleAlignment: 'Auto',
      contentMiddle: title,
      contentRight: new Button(`${id}-close`, {
        icon: IconPool.getIconURI('decline'),
        press: () => dialog.close(),
      }),
    }),
    subHeader: new Toolbar({ content: input }),
    beginButton: new Button(`${id}-ok`, {
      text: getText('MSGBOX_OK'),
      press: () => input.fireSubmit({ value: input.getValue() }),
    }),
  });
  return { dialog, input, title };
}

export default createDialog;
