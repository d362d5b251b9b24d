/** Selects the rows of a list, by its user, its page and its data, and gives each the state of the entry that it shows. */
import { InvisibleMessage } from '../../ui/core/InvisibleMessage.ts';
import type { ClientListBinding } from '../../ui/model/ClientListBinding.ts';
import type { ClientModel } from '../../ui/model/ClientModel.ts';
import type { Context } from '../../ui/model/Context.ts';
import type { ListBinding } from '../../ui/model/ListBinding.ts';
import type { MaybeContext, Model } from '../../ui/model/Model.ts';
import type { PropertyBinding } from '../../ui/model/PropertyBinding.ts';
import { EntryPlace } from '../../ui/model/support/EntryPlace.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import type { ListMode } from '../library.ts';
import getText from '../shared/getText.ts';
import rearrangingReasons from './rearrangingReasons.ts';
import { type SelectableContext, SelectedEntries } from './SelectedEntries.ts';
import selectedBindings from './selectedBindings.ts';

export interface SelectingBinding extends ListBinding {
  getAllCurrentContexts?(): SelectableContext[];
  getHeaderContext?(): SelectableContext | null;
}

export class ListSelection {
  readonly _list: ListBase;
  /** By the record whose list was shown, where its entries may have the same paths in the lists of others. */
  readonly _ofOwners = new Map<MaybeContext, SelectedEntries>();
  /** At the last update, those that a filter hides included, and without them. */
  _entryCount = 0;
  _rowCount = 0;
  /** Has the data hear of ticks, also when a search has found nothing and no row is left. */
  _twoWayBinding: PropertyBinding | undefined;
  _isChangingMany = false;
  /** Rows are moving on to other entries, and get the selection of these when all have. */
  _isFollowing = false;

  constructor(list: ListBase) {
    this._list = list;
  }

  /** In the order of their selection. */
  get _aSelectedPaths(): string[] {
    return this._getEntries().getPaths();
  }

  /** The first one, if there are several. */
  get _oSelectedItem(): ListItemBase | undefined {
    return this._list._getRows().find((row) => row.getSelected());
  }

  isOn(): boolean {
    return isSelecting(this._list.getMode());
  }

  isSingle(): boolean {
    return this._list.getMode().includes('SingleSelect');
  }

  isAllSelected(): boolean {
    const rows = this._list.getVisibleItems();
    return (
      this._list.getMode() === 'MultiSelect' &&
      rows.some((row) => row.isSelectable()) &&
      rows.every((row) => row.getSelected() || !row.isSelectable())
    );
  }

  getContexts(all?: boolean): Context[] {
    const list = this._list;
    const info = list.getBindingInfo('items');
    const model = info && list.getModel(info.model);
    if (!model) {
      return [];
    }
    const selected: SelectableContext[] =
      all && list.getRememberSelections()
        ? this._getRemembered(model)
        : list
            .getVisibleItems()
            .filter((row) => row.getSelected())
            .flatMap((row) => list._getContextOf(row) ?? []);
    // a row stays in view while its list is read again
    return selected.filter((context) => !isDeleted(context));
  }

  set(row: ListItemBase | null | undefined, selected: boolean, fireEvent?: boolean): void {
    if (!row) {
      this.removeAll(false, fireEvent);
    } else if (row.getList() === this._list && row.isSelectable()) {
      row.setSelected(selected);
      if (fireEvent) {
        this.report([row]);
      }
    }
  }

  selectAll(fireEvent?: boolean): void {
    const list = this._list;
    if (list.getMode() !== 'MultiSelect' || list.getMultiSelectMode() === 'ClearAll') {
      return;
    }
    const selectable = list.getVisibleItems().filter((row) => row.isSelectable());
    const changed = selectable.filter((row) => !row.getSelected());
    const entries = this._getEntries();
    this._setMany(changed, (row) => this._remember(row.setSelected(true, true), true, entries));
    if (fireEvent) {
      this.report(changed, true);
      this._tellOfLimit(selectable.length);
    }
  }

  removeAll(forget?: boolean, fireEvent?: boolean, keepTwoWay?: boolean): void {
    const changed = this._list
      .getSelectedItems()
      .filter((row) => !(keepTwoWay && row.isSelectedBoundTwoWay()));
    this._setMany(changed, (row) => row.setSelected(false, true));
    // a list that is bound anew begins with what its data says
    if (forget && keepTwoWay) {
      this._ofOwners.clear();
      this._twoWayBinding = undefined;
    } else {
      this._deselectEntries(changed, forget);
    }
    if (fireEvent) {
      this.report(changed);
    }
  }

  /** Answers what brings back the selection of this moment, whatever the rows stand for by then. */
  save(): () => void {
    const entries = this._getEntries().copy();
    const selected = new Set(this._list.getSelectedItems());
    return () => {
      if (this._isRemembering()) {
        this._ofOwners.set(this._getOwner(), entries.copy());
        this.followEntries();
        this.follow(() => {});
        this._selectContexts();
      } else {
        this._setMany(this._list._getRows(), (row) => row.setSelected(selected.has(row)));
      }
    };
  }

  deselectContexts(except?: Context): void {
    for (const context of this._getCurrentContexts().filter((each) => each !== except)) {
      context.setSelected?.(false);
    }
  }

  report(listItems: ListItemBase[], selectAll = false): void {
    const [listItem] = listItems;
    if (listItem) {
      this._list.fireSelectionChange({
        listItem,
        listItems,
        selected: listItem.getSelected(),
        selectAll,
      });
      this._list.fireSelect({ listItem });
    }
  }

  /** What the coming mode can't hold goes while the rows are still selectable. */
  prepareMode(mode: ListMode): void {
    if (mode === this._list.getMode()) {
      return;
    }
    if (!isSelecting(mode)) {
      this._showNone();
    } else if (mode.includes('SingleSelect') && this._list.getSelectedItems().length > 1) {
      this.removeAll(true);
    }
  }

  /** Rows that could not be selected have not followed their data. */
  followMode(): void {
    if (this.isOn()) {
      this.follow(() => {
        for (const row of this._list._getRows()) {
          if (row.getBinding('selected')) {
            row.updateProperty('selected');
          }
        }
      });
    }
  }

  /** The data keeps what it says of the rows: a list that only deletes for a while gives no ticks away. */
  _showNone(): void {
    const bindings = this._list._getRows().flatMap((row) => row.mBindingInfos.selected ?? []);
    for (const info of bindings) {
      info.skipModelUpdate = (info.skipModelUpdate ?? 0) + 1;
    }
    try {
      this._setMany(this._list.getSelectedItems(), (row) => row.setSelected(false, true));
      this._ofOwners.clear();
      this.deselectContexts();
    } finally {
      for (const info of bindings) {
        info.skipModelUpdate! -= 1;
      }
    }
  }

  // updates of the binding

  /** The binding reads its entries again. */
  prepareRefresh(reason: string): void {
    if (rearrangingReasons.has(reason)) {
      this._clearUnbound();
    }
  }

  /** The rows are about to move on to other entries. Those of a growing list go along with theirs. */
  prepareUpdate(reason: string): void {
    const count = this._list._getItemsBinding()?.getLength() ?? 0;
    if (rearrangingReasons.has(reason) || (count !== this._rowCount && !this._list.getGrowing())) {
      this._clearUnbound();
    }
    this._rowCount = count;
    this._getEntries().leaveAgreed(this._list._getRows());
    this.followEntries();
  }

  /**
   * Runs what moves the rows to other entries, and gives each the selection of its entry. The data alone tells that of
   * bound rows, so each has to know its present state before.
   */
  follow(moveRows: () => void): void {
    const [former] = this._aSelectedPaths;
    this._isFollowing = true;
    try {
      for (const row of this._list._getRows()) {
        for (const binding of selectedBindings(row)) {
          binding.checkUpdate();
        }
      }
      moveRows();
    } finally {
      try {
        this._showEntries();
      } finally {
        this._isFollowing = false;
      }
      if (this.isSingle()) {
        this._keepOne(former);
      }
      this.afterChange();
    }
  }

  /** Has the selected paths lead to where their entries are now. */
  followEntries(): void {
    const present = this._list._getItemsBinding()?.getEntries();
    const model = this._getPlacingModel();
    if (!present || !model) {
      return;
    }
    const count = Object.keys(present).length;
    const entries = this._getEntries();
    // pages empty a list to fill it for the next task, and then the data alone tells
    if (count === 0) {
      entries.leaveToData();
    }
    // a list that loses more than was selected, and all at once, is about to be filled again
    if (count > 0 || entries.getPaths().length >= this._entryCount) {
      this._entryCount = count;
      entries.followPlaces(model);
    }
  }

  // reports of the rows

  /** A row may be made as a selected one, which its user may have changed since. */
  onInserted(row: ListItemBase, selected: boolean): void {
    if (selected && this._getEntries().getOwn(row.getBindingContextPath() ?? '') !== false) {
      this.onChange(row, true);
    }
  }

  /** The row is about to change. */
  onChange(row: ListItemBase, selected: boolean): void {
    if (this._isFollowing && row.isBound('selected')) {
      return;
    }
    if (selected && this.isSingle()) {
      for (const former of this._list.getSelectedItems()) {
        if (former !== row) {
          former.setSelected(false);
        }
      }
      const picked = this._list._getContextOf(row);
      // where the data has picked the row, its entry is among them
      this._deselectHidden(row.getBinding('selected'), (context) => context !== picked);
      this._ofOwners.clear();
    }
    if (row.isSelectedBoundOneWay()) {
      this._getEntries().followTask(row);
    }
    this._remember(row, selected);
  }

  afterChange(): void {
    if (!this._isChangingMany && !this._isFollowing) {
      this._list._afterSelectionChange();
    }
  }

  onUserChange(row: ListItemBase, selected: boolean): void {
    if (this._list.getMode() !== 'MultiSelect' && !(selected && this.isOn())) {
      return;
    }
    this.report([row]);
    if (this._list.getAriaRole() === 'list' && document.activeElement === row.getDomRef()) {
      const text = getText(selected ? 'LIST_ITEM_SELECTED' : 'LIST_ITEM_NOT_SELECTED');
      InvisibleMessage.getInstance().announce(text, 'Assertive');
    }
  }

  /** The list hears once of all these changes. */
  _setMany(rows: readonly ListItemBase[], change: (row: ListItemBase) => void): void {
    this._isChangingMany = true;
    try {
      rows.forEach(change);
    } finally {
      this._isChangingMany = false;
    }
    if (rows.length > 0) {
      this.afterChange();
    }
  }

  /** The rows have moved. Bindings tell nothing to those whose former entry had the same value. */
  _showEntries(): void {
    if (!this.isOn() || !this._isRemembering()) {
      return;
    }
    const entries = this._getEntries();
    const rows = this._list._getRows().filter((row) => row.isSelectable());
    const oneWay = rows.find((row) => row.isSelectedBoundOneWay());
    if (oneWay) {
      entries.followTask(oneWay);
    }
    // a list for one selection has no other one beside that of its user
    const pick = this.isSingle() && entries.getPaths().find((path) => entries.getOwn(path));
    for (const row of rows) {
      const path = row.getBindingContextPath() ?? '';
      if (row.isSelectedBoundOneWay()) {
        const own = pick ? path === pick : entries.getOwn(path);
        if (own === undefined) {
          row.updateProperty('selected');
        } else {
          row.setSelected(own);
        }
      } else if (!row.isSelectedBoundTwoWay()) {
        row.setSelected(entries.isSelected(path), true);
      }
      // the context may be another one than that which was selected
      if (row.getSelected() || row.isBound('selected')) {
        this._remember(row, row.getSelected(), entries);
      }
    }
  }

  /** The data may have more than one, as when another was picked while the first was out of view. */
  _keepOne(former: string | undefined): void {
    const selected = this._list.getSelectedItems();
    const kept = selected.find((row) => row.getBindingContextPath() === former) ?? selected.at(-1);
    for (const row of selected) {
      row.setSelected(row === kept);
    }
    if (kept) {
      this._getEntries().keepOnly(kept.getBindingContextPath());
    }
  }

  /** Those that a search or "More" hides have no row that could tell their model. */
  _deselectHidden(
    selected: PropertyBinding | undefined,
    isMeant: (context: Context) => boolean,
  ): void {
    const model = this._getPlacingModel();
    if (model && selected?.getModel() === model && selected.getBindingMode() === 'TwoWay') {
      const entries = this._list._getItemsBinding() as ClientListBinding;
      for (const context of entries.findAllWith(selected.getPath()!).filter(isMeant)) {
        selected._setExternalValue(false, context);
      }
    }
  }

  /** A selection that nothing ties to its entry must not stay on a row that moves on to another. */
  _clearUnbound(): void {
    if (!this._list.getRememberSelections()) {
      const unbound = this._list.getSelectedItems().filter((row) => !row.isBound('selected'));
      this._setMany(unbound, (row) => row.setSelected(false));
    }
  }

  _isRemembering(): boolean {
    return this._list.getRememberSelections() && this._list.isBound('items');
  }

  _remember(row: ListItemBase, selected: boolean, entries = this._getEntries()): void {
    const context: SelectableContext | null | undefined = this._list._getContextOf(row);
    if (!this._isRemembering() || !context?.getPath()) {
      return;
    }
    const isTwoWay = row.isSelectedBoundTwoWay();
    if (isTwoWay) {
      this._twoWayBinding = row.getBinding('selected');
    }
    const isFromData = isTwoWay || row.isPropertyBeingUpdated('selected');
    entries.set(context, selected, !isFromData && !this._isFollowing, this._getPlacingModel());
    // a tree shows a node until the server has deleted it
    if (!selected || !context.isDeleted?.()) {
      context.setSelected?.(selected);
    }
  }

  /**
   * Those that the list of the present record has: a film that was rejected in its row has left it. A path that is a place
   * tells, also when records have moved.
   */
  _findOwn(contexts: Context[]): Context[] {
    if (!this._getPlacingModel()) {
      return contexts;
    }
    const binding = this._list._getItemsBinding() as ClientListBinding;
    const list = binding.getResolvedPath()?.replace(/\/$/, '');
    return binding.findOwn(contexts.filter((each) => each.getPath().startsWith(`${list}/`)));
  }

  _getRemembered(model: Model): SelectableContext[] {
    this.followEntries();
    const paths = new Set(this._aSelectedPaths);
    return model.isA('kaw.ui.model.odata.v4.ODataModel')
      ? this._getCurrentContexts().filter((context) => paths.has(context.getPath()))
      : this._findOwn(Array.from(paths, (path) => model.getContext(path)));
  }

  /** Those of the present record, by their present paths. */
  _getEntries(): SelectedEntries {
    const owner = this._getOwner();
    const entries = this._ofOwners.get(owner) ?? new SelectedEntries();
    this._ofOwners.set(owner, entries);
    entries.followSaved();
    return entries;
  }

  /** A candidate who is picked in one exam is not picked in the next one: with V2, the path is the same in both. */
  _getOwner(): MaybeContext {
    const binding = this._list._getItemsBinding();
    return binding?.isRelative() && binding.getModel()?.isA('kaw.ui.model.odata.v2.ODataModel')
      ? binding.getContext()
      : undefined;
  }

  /** Those that their data would select again stay out, too, until that changes. */
  _deselectEntries(rows: ListItemBase[], all?: boolean): void {
    const entries = this._getEntries();
    if (all) {
      this.followEntries();
      this._deselectHidden(this._twoWayBinding, (context) => entries.isSelected(context.getPath()));
      entries.deselectAll();
      this._ofOwners.clear();
      this._ofOwners.set(this._getOwner(), entries);
      this.deselectContexts();
    }
    const oneWay = this._list._getRows().filter((row) => row.isSelectedBoundOneWay());
    for (const row of new Set([...rows, ...oneWay])) {
      this._remember(row, false, entries);
    }
  }

  _getPlacingModel(): ClientModel | undefined {
    return EntryPlace.asPlacing(this._list._getItemsBinding()?.getModel());
  }

  _getCurrentContexts(): SelectableContext[] {
    const binding: SelectingBinding | undefined = this._list._getItemsBinding();
    return binding?.getAllCurrentContexts?.() ?? [];
  }

  /** Those without a row, too, are selected if they are remembered, and else not. */
  _selectContexts(): void {
    const entries = this._getEntries();
    for (const context of this._getCurrentContexts()) {
      if (!context.isDeleted?.()) {
        context.setSelected?.(entries.isSelected(context.getPath()));
      }
    }
  }

  /** Selecting all reaches only the rows that are loaded. */
  _tellOfLimit(count: number): void {
    const list = this._list;
    const isLimited =
      list.getGrowing() &&
      list.getMultiSelectMode() === 'SelectAll' &&
      list.getMaxItemsCount() > count;
    const box = isLimited && list._getSelectAllCheckbox();
    if (box) {
      kaw.ui.requireSync('kaw/m/table/Util').showSelectionLimitPopover(count, box);
    }
  }
}
export default ListSelection;

/** Only services tell; the rows of other models are known by their place alone. */
function isDeleted(context: SelectableContext): boolean {
  return (
    context.isDeleted?.() ??
    (context.getModel().isA('kaw.ui.model.odata.v2.ODataModel') && !context.getObject())
  );
}

function isSelecting(mode: ListMode): boolean {
  return mode !== 'None' && mode !== 'Delete';
}
