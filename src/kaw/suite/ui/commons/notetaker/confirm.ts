/*
 * Shows a yes or no question and calls back once it is closed; the caller goes on at once in the
 * meantime.
 */
import MessageBox from '../../../../m/MessageBox.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import getText from '../util/getText.ts';

/** Asks before something is lost. Nobody is answered once the control is gone. */
function confirm(
  control: Control,
  question: 'CANCEL_EDIT' | 'DELETE',
  onYes: () => void,
  onNo?: () => void,
): void {
  const { YES, NO } = MessageBox.Action;
  MessageBox.show(getText(`NOTETAKERCARD_CONFIRMATION_${question}_MESSAGE`), {
    icon: MessageBox.Icon.QUESTION,
    title: getText(`NOTETAKERCARD_CONFIRMATION_${question}_TITLE`),
    actions: [YES, NO],
    initialFocus: NO,
    onClose: (action) => {
      if (!control.isDestroyed()) {
        // Anything but YES counts as no, also closing without a choice. Without onNo nothing
        // happens then.
        (action === YES ? onYes : onNo)?.();
      }
    },
  });
}

export default confirm;
