import type { Input } from '../Input.ts';
import type { SuggestionsPopover } from '../SuggestionsPopover.ts';

/** On phones the user types into the input of a dialog: what happens there counts for the covered one. */
function connectDialog(input: Input, popover: SuggestionsPopover): void {
  const inner = popover.getInput();
  if (!inner) {
    return;
  }

  inner.setValueLiveUpdate(true);
  inner.addEventDelegate({ onkeydown: () => input._typeAhead.noteKey() });
  inner.attachLiveChange(() => input.updateDomValue(inner.getValue())._onTyped());
  inner.attachValueHelpRequest(() => {
    input._fireValueHelpRequest(true, false);
    input._popup.finish();
  });
  inner.attachSubmit(() => {
    if (!input._popup.accept()) {
      input.onChange(null, null, popover.getTyped());
      input._popup.finish();
    }
  });

  const dialog = popover.getPopover();
  dialog.attachEvent('beforeOpen', () =>
    inner.setType(input.getType()).setShowValueHelp(input.getShowValueHelp()),
  );
  // what was not confirmed is given up
  dialog.attachEvent('afterClose', () => {
    input._popup.finish();
    input._revert();
  });
}

export default connectDialog;
