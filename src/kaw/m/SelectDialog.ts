import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import followLanguage from '../ui/core/followLanguage.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { Context } from '../ui/model/Context.ts';
import type { PropertyBinding } from '../ui/model/PropertyBinding.ts';
import { EntryPlace } from '../ui/model/support/EntryPlace.ts';
import { Button } from './Button.ts';
import { Dialog } from './Dialog.ts';
import coreItems from './inputUtils/coreItems.ts';
import { List } from './List.ts';
import type { ListItemBase } from './ListItemBase.ts';
import PopupOwnerRenderer from './popup/PopupOwnerRenderer.ts';
import { SearchField } from './SearchField.ts';
import { SelectDialogBase } from './SelectDialogBase.ts';
import deviceKind from './shared/deviceKind.ts';
import getText from './shared/getText.ts';

const ofText = { parameters: { value: { type: 'string' }, itemsBinding: { type: 'any' } } };

/** With V4, that of a row ends with it, unless the row is selected, and has no binding then. */
interface RowContext extends Context {
  getBinding?(): unknown;
  getUpdateGroupId?(): string;
  requestProperty?(name: string): Promise<unknown>;
}

/** A dialog to pick one entry of a list, or several. Its owner filters them by the typed text. */
export class SelectDialog extends SelectDialogBase {
  static {
    declareClass(this, 'kaw.m.SelectDialog', {
      metadata: {
        library: 'kaw.m',
        properties: {
          title: { type: 'string', defaultValue: '' },
          multiSelect: { type: 'boolean', defaultValue: false },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: {
            type: 'kaw.m.ListItemBase',
            multiple: true,
            singularName: 'item',
            forwarding: { getter: '_getList', aggregation: 'items', forwardBinding: true },
          },
          _dialog: { type: 'kaw.m.Dialog', multiple: false, visibility: 'hidden' },
        },
        events: {
          liveChange: ofText,
          search: ofText,
          /** Fired as the dialog closes: who goes on in the form at once saves the choice, too. */
          confirm: {
            parameters: {
              selectedItems: { type: 'kaw.m.ListItemBase[]' },
              /** Also of the selected entries that a filter hides. */
              selectedContexts: { type: 'object[]' },
            },
          },
          /** Fired once the dialog has closed. */
          cancel: {},
        },
      },
      renderer: PopupOwnerRenderer,
    });
  }

  constructor(...args: Arguments<SelectDialog>) {
    super(...args);
  }

  declare _oSearchField: SearchField;
  declare _list: List;
  declare _confirmButton: Button;
  declare _isConfirmed: boolean;
  /** Leads back to what was selected before the user's first tick, also by data that has come since the opening. */
  declare _restoreSelection: () => void;
  /** For each tick of the user since the opening, what takes it back. */
  declare _undoTicks: Set<() => void>;

  override init(): void {
    this._isConfirmed = false;
    this._undoTicks = new Set();
    const searchTyped = (event: KeyboardEvent) => this._searchTyped(event);
    this._list = new List(this.getId('list'), {
      mode: 'SingleSelectMaster',
      // from the first moment of a search, Enter picks none of the entries of the former one
      busyIndicatorDelay: 0,
      ariaLabelledBy: SelectDialogBase.getInvisibleText(),
      selectionChange: (event) => this._onSelectionChange(event.getParameter('listItems')),
      updateFinished: () => this._saveSelection(),
    });
    this._list.addDelegate({
      ontap: (event) => this._onListTap(event),
      onkawselect: (event) => this._onListKey(event),
    });
    this._oSearchField = new SearchField(this.getId('searchField'), {
      width: '100%',
      liveChange: () => this.fireLiveChange(this._getSearchParameters()),
      search: () => this.fireSearch(this._getSearchParameters()),
    });
    this._confirmButton = new Button(this.getId('ok'), {
      type: 'Emphasized',
      visible: false,
      press: () => this._close(true),
    });
    const cancel = new Button(this.getId('cancel'));
    followLanguage(this._confirmButton, (ok) => ok.setText(getText('SELECTDIALOG_CONFIRM')));
    followLanguage(cancel, () => cancel.setText(getText('SELECTDIALOG_CANCEL')));
    this._oDialog = new Dialog(this.getId('dialog'), {
      stretch: deviceKind.isPhone(),
      content: [this._oSearchField, this._list],
      buttons: [this._confirmButton, cancel.attachPress(() => this._close(false))],
      afterClose: () => this._onClosed(),
    }).addStyleClass('kawMSelectDialog');
    this._oDialog.addDelegate({
      // before the list hears of it: while that is busy, its layer swallows all keys
      onAfterRendering: () =>
        this._oDialog.getDomRef()!.addEventListener('keydown', searchTyped, { capture: true }),
    });
    this.setAggregation('_dialog', this._oDialog);
  }

  open(searchText = ''): this {
    this._startSearch(searchText);
    this._saveSelection();
    this._describeSelection();
    this._oDialog.setInitialFocus(this._getInitialFocus()).open();
    return this;
  }

  setTitle(title: string | null | undefined): this {
    this._oDialog.setTitle(title);
    return this.setProperty('title', title, true);
  }

  setMultiSelect(isMultiple: boolean | null | undefined): this {
    this._list.setMode(isMultiple ? 'MultiSelect' : 'SingleSelectMaster');
    this._confirmButton.setVisible(!!isMultiple);
    return this.setProperty('multiSelect', isMultiple, true);
  }

  _getList(): List {
    return this._list;
  }

  /** The entries are those of the last search, so the owner hears of another text as if it were typed. */
  _startSearch(text: string): void {
    if (this._oSearchField.getValue() !== text) {
      this._oSearchField.setValue(text);
      this.fireLiveChange(this._getSearchParameters());
      this.fireSearch(this._getSearchParameters());
    }
  }

  _getSearchParameters() {
    const value = coreItems.queryOf(this._oSearchField.getValue());
    return { value, itemsBinding: this._list.getBinding('items') };
  }

  /** A tap anywhere on an entry counts: it ticks one of several, and picks the one that is selected already. */
  _onListTap({ target }: ControlEvent): void {
    const item = this._list.getItems().find((each) => each.getDomRef()?.contains(target));
    if (item?.isSelectable() && !target.closest('[role="checkbox"]')) {
      item.setSelected(!this.getMultiSelect() || !item.getSelected());
      this._onSelectionChange([item]);
    }
  }

  /** The list reports nothing for the entry that is selected already. */
  _onListKey({ srcControl }: ControlEvent): void {
    if (!this.getMultiSelect() && srcControl === this._list.getSelectedItem()) {
      this._close(true);
    }
  }

  /**
   * Who types a name right away means to search: the blank in it would pick the first entry, and so would Enter.
   * It takes the place of what was searched before.
   */
  _searchTyped(event: KeyboardEvent): void {
    const { key = '', ctrlKey, altKey, metaKey } = event;
    const isLetter = key.length === 1 && key !== ' ' && !ctrlKey && !altKey && !metaKey;
    if (isLetter && !(event.target as Element).closest('input, textarea')) {
      event.stopPropagation();
      // the dialog may still be opening, and is about to give the focus to the list
      this._oDialog.setAssociation('initialFocus', this._oSearchField, true);
      this._oSearchField.focus();
      this._oSearchField.selectText(0);
    }
  }

  _saveSelection(): void {
    if (this._undoTicks.size === 0) {
      this._restoreSelection = this._list._selection.save();
    }
  }

  _onSelectionChange(items: ListItemBase[]): void {
    if (this.getMultiSelect()) {
      for (const item of items) {
        const isInData = this._list.isBound('items') && item.isSelectedBoundTwoWay();
        this._undoTicks.add(isInData ? this._undoInData(item) : this._restoreSelection);
      }
      this._describeSelection();
    } else {
      this._close(true);
    }
  }

  /** Leaves all else in the data as it is: that may have come later, or never have been in view. */
  _undoInData(item: ListItemBase): () => void {
    const selected = !item.getSelected();
    const binding = item.getBinding<PropertyBinding>('selected')!;
    const context: RowContext = this._list._getContextOf(item)!;
    const model = EntryPlace.asPlacing(binding.getModel());
    const place = model && new EntryPlace(context.getPath(), model);
    const changeEnded = changerOfEnded(context, binding, selected);
    return () => {
      const path = place ? place.find(model) : context.getPath();
      const row = this._list.getItems().find((each) => each.getBindingContextPath() === path);
      if (row) {
        row.setSelected(selected);
      } else if (context.getBinding && !context.getBinding()) {
        changeEnded();
      } else if (path !== undefined) {
        // a search hides it
        binding._setExternalValue(selected, model ? model.getContext(path) : context);
      }
    };
  }

  _describeSelection(): void {
    const list = this._list;
    const count = list.getSelectedContexts(true).length || list.getSelectedItems().length;
    const text = this.getMultiSelect() && count ? getText('SELECTDIALOG_SELECTED', count) : '';
    SelectDialogBase.getSelectionIndicatorInvisibleText().setText(text);
    this.updateDialogAriaDescribedBy();
  }

  _close(isConfirmed: boolean): void {
    const list = this._list;
    if (!this._oDialog.oPopup._isShown()) {
      return;
    }
    this._isConfirmed = isConfirmed;
    this._oDialog.close();
    if (isConfirmed) {
      this._undoTicks.clear();
      const selectedContexts = list.getSelectedContexts(true);
      this.fireConfirm({ selectedItems: list.getSelectedItems(), selectedContexts });
    }
  }

  _onClosed(): void {
    const isConfirmed = this._isConfirmed;
    // the next opening may be waiting for this end
    this._isConfirmed = false;
    if (!isConfirmed) {
      for (const undo of [...this._undoTicks].reverse()) {
        undo();
      }
      this._undoTicks.clear();
      this.fireCancel();
    }
  }
}
export default SelectDialog;

/** Answers what reads the entity again to change it, once its context has ended and can't tell the way any more. */
function changerOfEnded(context: RowContext, binding: PropertyBinding, selected: boolean) {
  const [model, path, name] = [context.getModel(), context.getPath(), binding.getPath()!];
  const parameters = { $$updateGroupId: context.getUpdateGroupId?.() };
  return async () => {
    const reading = model.bindContext(path, null, parameters);
    const entity = reading.getBoundContext() as RowContext;
    try {
      await entity.requestProperty!(name);
      await entity.setProperty!(
        name,
        binding.getType()?.parseValue(selected, 'boolean') ?? selected,
      );
    } catch {
      // the model has told of it
    } finally {
      reading.destroy();
    }
  };
}
