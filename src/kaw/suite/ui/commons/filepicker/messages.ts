/** Short windows above the file picker. */
import { Button } from '../../../../m/Button.ts';
import { Dialog } from '../../../../m/Dialog.ts';
import { Text } from '../../../../m/Text.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import getText from '../util/getText.ts';

const messages = {
  warn(owner: Control, text: string): Dialog {
    return open(owner, text, { CFP_BUTTON_OK: () => {} });
  },

  /** Calls back if the user agrees. */
  ask(owner: Control, text: string, onYes: () => void): Dialog {
    return open(owner, text, { CFP_BUTTON_YES: onYes, CFP_BUTTON_NO: () => {} });
  },
};

export default messages;

/** The window goes with its owner. */
function open(owner: Control, text: string, answers: Record<string, () => void>): Dialog {
  const [beginButton, endButton] = Object.entries(answers).map(
    ([key, onPress], index) =>
      new Button({
        text: getText(key),
        type: index === 0 ? 'Emphasized' : 'Default',
        press: () => {
          dialog.close();
          onPress();
        },
      }),
  );
  const dialog = new Dialog({
    type: 'Message',
    title: getText('CFP_TITLE_WARNING'),
    state: 'Warning',
    // it can quote a name with braces, which would be read as a binding among the settings
    content: new Text().setText(text),
    beginButton,
    endButton,
    afterClose: () => dialog.destroy(),
  });
  owner.addDependent(dialog);
  return dialog.open();
}
