/*
 * Builds a dialog with one check box for each property of the panel and one more for the labels.
 * The panel is read when the dialog is built and written only when the user confirms, so
 * cancelling leaves it as it was.
 */
import { Button } from '../../../../m/Button.ts';
import { CheckBox } from '../../../../m/CheckBox.ts';
import { Dialog } from '../../../../m/Dialog.ts';
import { VBox } from '../../../../m/VBox.ts';
import getText from '../util/getText.ts';
import type { TAccountPanel } from './TAccountPanel.ts';

/** Lets the user choose which properties of postings show, and whether with their labels. */
function openSettingsDialog(panel: TAccountPanel): void {
  const boxes = new Map<string, CheckBox>();
  // Refers to content before its declaration, which works because the first call comes after it.
  const addBox = (text: string, selected: boolean) => {
    const box = new CheckBox({ selected }).setText(text);
    content.addItem(box);
    return box;
  };
  const content = new VBox();
  for (const [key, { label, isVisible }] of panel._getPropertyKeys()) {
    boxes.set(key, addBox(label || key, isVisible));
  }
  const labels = addBox(getText('TACCOUNT_SHOW_LABELS'), panel._bDisplayLabels);

  const dialog = new Dialog({
    title: getText('TACCOUNT_SETTINGS'),
    content,
    beginButton: new Button({
      text: getText('TACCOUNT_OK'),
      type: 'Emphasized',
      press() {
        panel._bDisplayLabels = labels.getSelected();
        panel._setPropertiesVisibility(
          new Map([...boxes].map(([key, box]) => [key, { getVisible: () => box.getSelected() }])),
        );
        dialog.close();
      },
    }),
    endButton: new Button({ text: getText('TACCOUNT_CANCEL'), press: () => dialog.close() }),
    // Both buttons end here, so each opening builds new boxes from the present state of the panel.
    afterClose: () => dialog.destroy(),
  });
  panel.addDependent(dialog);
  dialog.open();
}

export default openSettingsDialog;
