/*
 * Leads from a press on the button to a new folder in the table. The press puts a row with an
 * input at the top; accepting it checks the name with the service and hands it to the picker, and
 * create makes the entity through the table's list binding and opens it. The row is kept on the
 * picker, and its presence there, together with the wait for items, decides whether another one
 * may begin. The picker's busy state spans the requests and keeps a name from being accepted
 * twice.
 */
import { Button } from '../../../../m/Button.ts';
import { ColumnListItem } from '../../../../m/ColumnListItem.ts';
import { HBox } from '../../../../m/HBox.ts';
import { Input } from '../../../../m/Input.ts';
import MessageToast from '../../../../m/MessageToast.ts';
import type { Context } from '../../../../ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../ui/model/odata/v4/ODataListBinding.ts';
import type { CloudFilePicker } from '../CloudFilePicker.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';

/** Makes a folder in the one that is shown: its name is typed into a row of the table. */
export class NewFolder {
  readonly button: Button;
  /** Items are on their way. A row that belongs to none would be taken for one of them. */
  private awaitsItems = false;
  private readonly picker: CloudFilePicker;

  constructor(picker: CloudFilePicker) {
    this.picker = picker;
    this.button = withTexts(
      new Button(picker.getId('newFolder'), {
        type: 'Transparent',
        enabled: false,
        press: () => this.askForName(),
      }),
      { text: 'CFP_BUTTON_NEW_FOLDER' },
    );
  }

  private askForName(): void {
    const { picker } = this;
    // The type is written out because the handler refers to the variable within its own
    // initializer. The input is read only on submit, when it exists.
    const input: Input = withTexts(
      new Input({ submit: () => this.accept(input.getValue().trim()) }),
      {
        placeholder: 'CFP_NEW_FOLDER_PLACEHOLDER',
      },
    );
    const name = new HBox({
      alignItems: 'Center',
      items: [
        input,
        withTexts(
          new Button({
            icon: 'kaw-icon://accept',
            type: 'Transparent',
            press: () => this.accept(input.getValue().trim()),
          }),
          { tooltip: 'CFP_BUTTON_CREATE' },
        ),
        withTexts(
          new Button({
            icon: 'kaw-icon://decline',
            type: 'Transparent',
            press: () => this.remove(),
          }),
          { tooltip: 'CFP_BUTTON_CANCEL' },
        ),
      ],
    });
    picker.oNewFolderColumnListItem = new ColumnListItem({ cells: [name] });
    picker.oTableControl.insertItem(picker.oNewFolderColumnListItem, 0);
    // Follows the assignment of the row, since canBegin is false only from then on.
    picker._enableDisableNewFolderBtn();
    // later the focus would go back to where it was
    picker.oTableControl.rerender();
    // Has to follow the redraw, which would take the focus away again.
    input.focus();
  }

  canBegin(): boolean {
    return !this.awaitsItems && !this.picker.oNewFolderColumnListItem;
  }

  /**
   * Either way an open row is dropped, together with a name half typed.
   */
  setAwaitsItems(awaitsItems: boolean): void {
    this.awaitsItems = awaitsItems;
    this.remove();
    // Needed although remove does the same: without a row, remove returns before it gets there.
    this.picker._enableDisableNewFolderBtn();
  }

  /** Takes the row with the name away. */
  remove(): void {
    const { picker } = this;
    const row = picker.oNewFolderColumnListItem;
    // Cleared before the button is updated, so that canBegin no longer sees a row.
    picker.oNewFolderColumnListItem = undefined;
    if (row) {
      picker.oTableControl.removeItem(row);
      row.destroy();
      picker._enableDisableNewFolderBtn();
    }
  }

  private async accept(name: string): Promise<void> {
    const { picker } = this;
    if (picker.getBusy()) {
      return; // a second press while the service is asked
    }
    // Callers trim the name, so one of blanks only ends here too. The row stays for another try.
    if (!name) {
      picker._warningMessageDialog(getText('CFP_MESSAGE_NAME_MISSING'));
      return;
    }
    picker.setBusy(true);
    try {
      const shareId = picker.oSelectControl.getSelectedKey();
      const found = await picker._checkForDuplicateFileAndFolder(name, shareId, 'folder', '', true);
      // Compared regardless of case: "Reports" is taken if "reports" exists.
      const isTaken = found.value.some(
        ({ FileShareItemName }) => String(FileShareItemName).toLowerCase() === name.toLowerCase(),
      );
      // Freed before the outcome is told, so that after a warning the user can change the name in
      // the row, which is still there.
      picker.setBusy(false);
      if (isTaken) {
        picker._warningMessageDialog(getText('CFP_MESSAGE_FOLDER_EXISTS', [name]));
      } else {
        await picker._makeNewFolderEntry(name);
      }
    } catch (error) {
      picker._fail(error);
    }
  }

  /** Opens the folder when it is there. */
  async create(name: string): Promise<void> {
    const { picker } = this;
    const table = picker.oTableControl;
    const binding = table.getBinding<ODataListBinding>('items')!;
    picker.setBusy(true);
    // The row belongs to no entity, so it must be gone before the binding adds one to the table.
    this.remove();

    // The flags mean that the new entity is refreshed after its creation, stands at the start of
    // the list and is sent without waiting for an edit.
    const context = binding.create(
      { FileShareItemName: name, FileShareItemKind: 'folder' },
      false,
      false,
      false,
    );
    // The listener is attached in the same turn as the creation, before the service can have
    // answered.
    if (!(await isCompleted(binding, context))) {
      // nobody else is to hear of a creation that is given up
      context.created()?.catch(() => {});
      // Drops the entity that was never stored. This makes created() reject, so its handler is
      // attached first.
      context.delete().catch(() => {});
      binding.resetChanges();
      picker._fail(new Error(getText('CFP_MESSAGE_FOLDER_FAILED', [name])));
      return;
    }
    await context.created();
    picker.setBusy(false);
    MessageToast.show(getText('CFP_FOLDERCREATION_MSG'));
    // Found by the identity of the context. If the table has no such row, the folder exists but is
    // not opened.
    const row = table.getItems().find((item) => item.getBindingContext() === context);
    if (row) {
      // Takes the same path as a press by the user.
      table.fireItemPress({ listItem: row });
    }
  }
}

export default NewFolder;

/** Whether the service has made the entity. */
function isCompleted(binding: ODataListBinding, created: Context): Promise<boolean> {
  // Goes by the event because created() stays pending after a failed request. Failure resolves to
  // false; the promise never rejects.
  return new Promise((resolve) => {
    const listen = (event: { getParameter(name: string): unknown }) => {
      // Other creations in the same list raise this event too; the listener stays until its own
      // has come.
      if (event.getParameter('context') === created) {
        binding.detachCreateCompleted(listen);
        resolve(!!event.getParameter('success'));
      }
    };
    binding.attachCreateCompleted(listen);
  });
}
