/**
 * Which rows of a list are selected. Rows are used again for other entries, so the selection of a bound
 * list is remembered by binding path, and given back to the rows after each update.
 */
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
import { OwnTicks } from './OwnTicks.ts';
import rearrangingReasons from './rearrangingReasons.ts';

/** Some models keep a selection of their own, and know what is still to be saved or deleted. */
export interface SelectableContext extends Context {
  isSelected?(): boolean;
  setSelected?(selected: boolean): void;
  isTransient?(): boolean | undefined;
  isDeleted?(): boolean;
}

export interface SelectingBinding extends ListBinding {
  getAllCurrentContexts?(): SelectableContext[];
  getHeaderContext?(): SelectableContext | null;
}

/** What was selected in the list of one record. */
class OwnerSelection {
  /** In the order of their selection. */
  readonly paths = new Set<string>();
  /** The new entities among them. They get another path when they are saved. */
  readonly newContexts = new Map<string, SelectableContext>();
  readonly ownTicks = new OwnTicks();
}

export class ListSelection {
  readonly _list: ListBase;
  /** By the record whose list was shown, where its entries may have the same paths in the lists of others. */
  readonly _ofOwners = new Map<MaybeContext, OwnerSelection>();
  /** For each path that is a place: where its entry is when others have come or gone. */
  readonly _places = new Map<string, EntryPlace>();
  /** At the last update, those that a filter hides included, and without them. */
  _entryCount = 0;
  _rowCount = 0;
  /** The row that was selected last. */
  _oSelectedItem: ListItemBase | undefined;
  _isChangingMany = false;
  /** Rows are moving on to other entries. */
  _isFollowingData = false;

  constructor(list: ListBase) {
    this._list = list;
  }

  get _aSelectedPaths(): Set<string> {
    return this._getOwnerSelection().paths;
  }

  get _ownTicks(): OwnTicks {
    return this._getOwnerSelection().ownTicks;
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
    this._setMany(changed, (row) => {
      this._remember(row.setSelected(true, true));
      this._noteOwnTick(row);
    });
    if (fireEvent) {
      this.report(changed, true);
      this._tellOfLimit(selectable.length);
    }
  }

  removeAll(forget?: boolean, fireEvent?: boolean, keepTwoWay?: boolean): void {
    const changed = this._list
      .getSelectedItems()
      .filter((row) => !(keepTwoWay && row.isSelectedBoundTwoWay()));
    this._oSelectedItem = undefined;
    if (forget) {
      this._ofOwners.clear();
      if (!keepTwoWay) {
        this.deselectContexts();
      }
    }
    this._setMany(changed, (row) => {
      row.setSelected(false, true);
      if (!forget) {
        this._remember(row);
      }
      // a list that is bound anew begins with what its data says
      if (!keepTwoWay) {
        this._noteOwnTick(row);
      }
    });
    if (fireEvent) {
      this.report(changed);
    }
  }

  /** Answers what brings back the selection of this moment, whatever the rows stand for by then. */
  save(): () => void {
    const list = this._list;
    const identify = (row: ListItemBase) =>
      (this._isRemembering() && row.getBindingContextPath()) || row;
    const paths = [...this._aSelectedPaths];
    const places = new Map(this._places);
    const restoreOwnTicks = this._ownTicks.save();
    const others = list
      .getSelectedItems()
      .map(identify)
      .filter((row) => typeof row !== 'string' || !paths.includes(row));
    return () => {
      restoreOwnTicks();
      this._replacePaths(paths, places);
      const saved = new Set([...this._aSelectedPaths, ...others]);
      const hasOwnTicks = this._keepsOwnTicks();
      const rows = list._getRows().filter((row) => !hasOwnTicks || !row.isSelectedBoundOneWay());
      this._setMany(rows, (row) => row.setSelected(saved.has(identify(row))));
      if (hasOwnTicks) {
        // what the data says now, and not what it said at that moment
        this.followData(() => {});
        this.restore();
      }
      this._selectContexts();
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
      this.followData(() => {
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
      this.removeAll(true);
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
    this._ownTicks.forgetAgreed(this._list._getRows());
    this.followEntries();
  }

  /**
   * Runs what moves the rows to other entries. The data alone tells then which of the bound rows is selected, so each
   * has to know its present state before.
   */
  followData(moveRows: () => void): void {
    const [former] = this._aSelectedPaths;
    this._isFollowingData = true;
    try {
      for (const row of this._list._getRows()) {
        row.getBinding<PropertyBinding>('selected')?.checkUpdate();
      }
      moveRows();
      if (this._keepsOwnTicks()) {
        this._ownTicks.show(this._list._getRows());
      }
    } finally {
      this._isFollowingData = false;
    }
    if (this.isSingle()) {
      // the data may have more than one, as when another was picked while the first was out of view
      const selected = this._list.getSelectedItems();
      const kept =
        selected.find((row) => row.getBindingContextPath() === former) ?? selected.at(-1);
      for (const row of selected) {
        row.setSelected(row === kept);
      }
      this._oSelectedItem = kept;
    }
  }

  /** Has the remembered paths lead to where their entries are now. */
  followEntries(): void {
    const entries = this._list._getItemsBinding()?.getEntries();
    const count = Object.keys(entries ?? {}).length;
    this._followSaved();
    // pages empty a list to fill it for the next task, and then the data alone tells
    if (entries && count === 0) {
      this._ownTicks.clear();
    }
    // a list that loses more than was selected, and all at once, is about to be filled again
    if (count > 0 || this._aSelectedPaths.size >= this._entryCount) {
      this._entryCount = count;
      this._replacePaths([...this._aSelectedPaths], new Map(this._places));
    }
  }

  restore(): void {
    if (!this.isOn() || !this._isRemembering()) {
      return;
    }
    this._followSaved();
    const isRemembered = (row: ListItemBase) =>
      this._aSelectedPaths.has(row.getBindingContextPath() ?? '');
    const wrong = this._list
      ._getRows()
      .filter((row) => !row.isBound('selected') && row.getSelected() !== isRemembered(row));
    this._setMany(wrong, (row) => row.setSelected(isRemembered(row), true));
    if (this.isSingle() && this._list.getSelectedItem()) {
      this._aSelectedPaths.clear();
    }
    for (const row of this._list._getRows()) {
      // the context may be another one than that which was selected
      if (row.getSelected() || row.isBound('selected')) {
        this._remember(row);
      }
    }
    this._oSelectedItem = this._list.getSelectedItem() ?? undefined;
  }

  // reports of the rows

  onInserted(row: ListItemBase, selected: boolean): void {
    if (selected) {
      this.onChange(row, true);
    } else if (
      this._aSelectedPaths.size > 0 &&
      this._isRemembering() &&
      !row.isSelectedBoundTwoWay()
    ) {
      row.setSelected(this._aSelectedPaths.has(row.getBindingContextPath() ?? ''));
    }
  }

  onRemoved(row: ListItemBase): void {
    if (row === this._oSelectedItem) {
      this._oSelectedItem = undefined;
    }
  }

  /** The row is about to change. */
  onChange(row: ListItemBase, selected: boolean): void {
    if (selected && this.isSingle()) {
      this._deselectFormer(row);
      this._deselectHidden(row);
      this._ofOwners.clear();
    }
    if (selected) {
      this._oSelectedItem = row;
    }
    this._remember(row, selected);
    this._noteOwnTick(row, selected);
  }

  afterChange(): void {
    if (!this._isChangingMany) {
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

  /**
   * Deselecting a bound row takes the selection from its entry in the model. While rows move on to other entries,
   * that may be the one that is selected by now, or one that the list has no more.
   */
  _deselectFormer(row: ListItemBase): void {
    const former = this._oSelectedItem;
    if (!former || former === row || former.isDestroyed()) {
      return;
    }
    if (!former.isBound('selected') || !this._isFollowingData) {
      former.setSelected(false);
    }
  }

  /** Those that a search or "More" hides have no row that could tell their model. */
  _deselectHidden(row: ListItemBase): void {
    const model = this._getPlacingModel();
    const selected = row.getBinding<PropertyBinding>('selected');
    const isWritten = row.isSelectedBoundTwoWay() && !this._isFollowingData;
    if (model && selected?.getModel() === model && isWritten) {
      const entries = this._list._getItemsBinding() as ClientListBinding;
      const picked = this._list._getContextOf(row);
      // where the data has picked the row, its entry is among them
      for (const context of entries.findAllWith(selected.getPath()!)) {
        if (context !== picked) {
          selected._setExternalValue(false, context);
        }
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

  /** A list for one selection has its last pick instead. */
  _keepsOwnTicks(): boolean {
    return this._list.getMode() === 'MultiSelect' && this._isRemembering();
  }

  _noteOwnTick(row: ListItemBase, selected = row.getSelected()): void {
    if (this._keepsOwnTicks() && !this._isFollowingData) {
      this._ownTicks.note(row, selected, this._getPlacingModel());
    }
  }

  _remember(row: ListItemBase, selected = row.getSelected()): void {
    const context: SelectableContext | null | undefined = this._list._getContextOf(row);
    const path = this._isRemembering() && context?.getPath();
    if (path) {
      this._followSaved();
      this._aSelectedPaths[selected ? 'add' : 'delete'](path);
      if (selected && context?.isTransient?.()) {
        this._getOwnerSelection().newContexts.set(path, context);
      }
      if (selected) {
        const model = this._getPlacingModel();
        if (model) {
          this._places.set(path, new EntryPlace(path, model));
        }
      }
      // a tree shows a node until the server has deleted it
      if (!selected || !context?.isDeleted?.()) {
        context?.setSelected?.(selected);
      }
    }
  }

  /** Whether the list of the present record has it. A path that is a place tells, also when records have moved. */
  _isOfOwner(context: Context): boolean {
    const list = this._list._getItemsBinding()?.getResolvedPath()?.replace(/\/$/, '');
    return !this._getPlacingModel() || context.getPath().startsWith(`${list}/`);
  }

  _getRemembered(model: Model): SelectableContext[] {
    this.followEntries();
    return model.isA('kaw.ui.model.odata.v4.ODataModel')
      ? this._getCurrentContexts().filter((context) => this._aSelectedPaths.has(context.getPath()))
      : Array.from(this._aSelectedPaths, (path) => model.getContext(path)).filter((context) =>
          this._isOfOwner(context),
        );
  }

  /** A candidate who is picked in one exam is not picked in the next one: with V2, the path is the same in both. */
  _getOwnerSelection(): OwnerSelection {
    const binding = this._list._getItemsBinding();
    const owner =
      binding?.isRelative() && binding.getModel()?.isA('kaw.ui.model.odata.v2.ODataModel')
        ? binding.getContext()
        : undefined;
    const selection = this._ofOwners.get(owner) ?? new OwnerSelection();
    this._ofOwners.set(owner, selection);
    return selection;
  }

  _followSaved(): void {
    const { newContexts } = this._getOwnerSelection();
    for (const [path, context] of newContexts) {
      if (context.getPath() !== path) {
        newContexts.delete(path);
        this._ownTicks.rename(path, context.getPath());
        if (this._aSelectedPaths.delete(path)) {
          this._aSelectedPaths.add(context.getPath());
        }
      }
    }
  }

  /** The entries of these paths are the selected ones, wherever they are by now. */
  _replacePaths(paths: string[], places: Map<string, EntryPlace>): void {
    const model = this._getPlacingModel();
    this._aSelectedPaths.clear();
    this._places.clear();
    if (model) {
      this._ownTicks.followPlaces(model);
    }
    for (const path of paths) {
      const place = model && (places.get(path) ?? new EntryPlace(path, model));
      const present = place ? place.find(model) : path;
      if (present !== undefined) {
        this._aSelectedPaths.add(present);
        if (place) {
          this._places.set(present, place);
        }
      }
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
    for (const context of this._isRemembering() ? this._getCurrentContexts() : []) {
      if (!context.isDeleted?.()) {
        context.setSelected?.(this._aSelectedPaths.has(context.getPath()));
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
