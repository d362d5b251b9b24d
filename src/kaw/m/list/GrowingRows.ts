/**
 * Keeps the rows of a growing list in line with its contexts. Rows that only join the others are
 * rendered as a chunk into the document, and the others are left alone.
 */
import type { DiffStep } from '../../base/util/array/diff.ts';
import deepEqual from '../../base/util/deepEqual.ts';
import changeRound from '../../ui/base/changeRound.ts';
import { RenderManager } from '../../ui/core/RenderManager.ts';
import type { Context } from '../../ui/model/Context.ts';
import type { ContextList, ListBinding } from '../../ui/model/ListBinding.ts';
import type { Group } from '../../ui/model/Sorter.ts';
import entryPlaces from '../../ui/model/support/entryPlaces.ts';
import focusedChild, { type Place } from '../../ui/model/support/focusedChild.ts';
import holdsInput from '../../ui/model/support/holdsInput.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import { ItemsPool } from './ItemsPool.ts';

/** In a longer list, a row leaves with its page also while it is in view: a log goes on writing when nobody is there. */
const MAX_KEPT_ROWS = 1000;

export class GrowingRows {
  readonly pool: ItemsPool;
  readonly _list: ListBase;
  /** The key of the group in which each row stands. */
  readonly _groupKeys = new WeakMap<ListItemBase, unknown>();
  /** Rows that are in the list and not yet in the document. */
  _aChunk: ListItemBase[] = [];
  _oRM: RenderManager | undefined;

  constructor(list: ListBase) {
    this._list = list;
    this.pool = new ItemsPool(list);
  }

  destroy(): void {
    this.pool.clear();
    this._oRM?.destroy();
  }

  /** The number of rows that stand for entries. */
  getCount(): number {
    return this._getDataRows().length;
  }

  follow(page: ContextList, isNewPage: boolean): void {
    const list = this._list;
    const contexts = focusedChild.keepTyped(list, 'items', page);
    const rows = this._getDataRows();
    const steps = findSteps(contexts, rows.length);
    const info = list.getBindingInfo('items');
    const hasGroups = list.isGrouped() || rows.length < list._getRows().length;
    const keepsEntries = steps
      ? steps.every(({ type, index }) => type === 'insert' && index >= rows.length)
      : isNewPage || !!info?.template;

    const placeOf = (row: unknown) => placeAfter(steps, rows.indexOf(row as ListItemBase));
    const kept = focusedChild.find(
      list,
      'items',
      contexts,
      (row, index) => !!row._isTypedInto?.() || (!!steps && !hasGroups && placeOf(row) === index),
    );
    const places = this._findPlaces(rows, contexts);
    const isInPlace = places
      ? places.every((place, index) => place === index)
      : !kept || placeOf(kept.child) === kept.index;

    changeRound.run(() => {
      if (!isInPlace) {
        this._renew(contexts, kept, places);
      } else if (
        (places || keepsEntries) &&
        rows.length <= contexts.length &&
        this._keepGroups(rows, contexts)
      ) {
        this._updateHeaders(rows, contexts);
        this._append(contexts, rows.length);
      } else if (!hasGroups && steps && rows.length > 0) {
        this._applyDifferences(contexts, steps);
      } else if (!hasGroups && info?.template && rows.length > contexts.length) {
        for (const row of rows.slice(contexts.length)) {
          this._remove(row);
        }
      } else {
        this._renew(contexts, kept ?? this._findSuccession(rows, contexts), places);
      }
      for (const [index, row] of this._getDataRows().entries()) {
        row.setBindingContext(contexts[index], info?.model);
      }
    });
    if (info?.binding) {
      entryPlaces.remember(info, info.binding as ListBinding);
    }
  }

  /**
   * The index of the row in which the user is working, or of the last one in view, if its entry is not among those; -1
   * where there is none.
   */
  findLeaving(contexts: Context[]): number {
    const list = this._list;
    const info = list.getBindingInfo('items')!;
    const lastSeen = this.getCount() < MAX_KEPT_ROWS ? list._readerPlace.getLastRow() : undefined;
    const rows = [list._findFocusedChild('items'), lastSeen];
    const indexes = rows.map((row) =>
      row?.getBindingContext(info.model) && entryPlaces.find(info, row, contexts) < 0
        ? this._getDataRows().indexOf(row as ListItemBase)
        : -1,
    );
    return Math.max(-1, ...indexes);
  }

  /** Who has deleted the entry of a row goes on there with the next one, as in lists that don't grow. A tick is gone. */
  _findSuccession(rows: ListItemBase[], contexts: Context[]): Place | undefined {
    const list = this._list;
    const child = list._findFocusedChild('items') as ListItemBase | undefined;
    const index = Math.min(child ? rows.indexOf(child) : -1, contexts.length - 1);
    if (!child || index < 0 || !list.getBindingInfo('items')?.template) {
      return undefined;
    }
    if (!child.isBound('selected')) {
      child.setSelected(false, true);
    }
    return { child, index };
  }

  /** Where the entries of the rows are by now, if what the user did to a row is kept in that alone. */
  _findPlaces(rows: ListItemBase[], contexts: Context[]): number[] | undefined {
    const info = this._list.getBindingInfo('items');
    return info?.binding && holdsInput(info)
      ? entryPlaces.findAll(info, rows, contexts)
      : undefined;
  }

  /**
   * Makes all rows anew, but for the one in which the user is working, those that hold what the user did, and those
   * whose entries are being read again: for another row, the data of these can't be read by now.
   */
  _renew(contexts: Context[], focused: Place | undefined, places: number[] | undefined): void {
    const list = this._list;
    const { binding, model } = list.getBindingInfo('items')!;
    const kept = new Map<number, ListItemBase>();
    for (const [i, row] of this._getDataRows().entries()) {
      const context = row.getBindingContext(model);
      const isAwaited = !!context && (binding as ListBinding).isAwaited(context);
      const place = places?.[i] ?? (isAwaited ? contexts.indexOf(context) : -1);
      const index = row === focused?.child ? focused.index : place;
      if (index >= 0) {
        kept.set(index, row);
        row.setBindingContext(contexts[index], model);
        list.removeAggregation('items', row, true);
      }
    }
    list.destroyItems();
    this._append(contexts, 0, kept);
  }

  /** The number of elements that so many rows from the top take. A hidden row leaves one placeholder. */
  _getDomIndex(count: number): number {
    const perRow = this._list._getElementsPerRow();
    return this._list._positions
      .getShownOrder()
      .slice(0, count)
      .reduce((sum, row) => sum + (row.getVisible() ? perRow : 1), 0);
  }

  _getDataRows(): ListItemBase[] {
    return this._list._getRows().filter((row) => !row.isGroupHeader());
  }

  _getGroup(context: Context): Group | undefined {
    return this._list.isGrouped() ? this._list._getItemsBinding()?.getGroup(context) : undefined;
  }

  /** Whether each row would stand in the same group with its new context. */
  _keepGroups(rows: ListItemBase[], contexts: Context[]): boolean {
    const isGrouped = this._list.isGrouped();
    return rows.every(
      (row, index) =>
        this._groupKeys.has(row) === isGrouped &&
        deepEqual(this._groupKeys.get(row), this._getGroup(contexts[index])?.key),
    );
  }

  /** The text of a group may add up its rows. Headers of the application's own are left to it. */
  _updateHeaders(rows: ListItemBase[], contexts: Context[]): void {
    const list = this._list;
    if (list.getBindingInfo('items')?.groupHeaderFactory) {
      return;
    }
    let last: ListItemBase | undefined;
    for (const [index, row] of rows.entries()) {
      const header = list._positions.getHeaderOf(row);
      const text = header !== last && this._getGroup(contexts[index])?.text;
      if (typeof text === 'string') {
        header?.setTitle(text);
      }
      last = header;
    }
  }

  /** In a list that grows upwards a header follows its rows, so the last one moves on with its group. */
  _append(contexts: Context[], from: number, kept?: Map<number, ListItemBase>): void {
    const list = this._list;
    if (from >= contexts.length) {
      return;
    }
    const isUpwards = list._isGrowingUpwards();
    let last = this._getDataRows().at(-1);
    let heldHeader = isUpwards ? this._takeLastHeader() : undefined;

    for (let index = from; index < contexts.length; index += 1) {
      const context = contexts[index];
      const group = this._getGroup(context);
      if (group && (!last || !deepEqual(this._groupKeys.get(last), group.key))) {
        const header = this._createHeader(group);
        this._add(isUpwards ? heldHeader : header);
        heldHeader = isUpwards ? header : undefined;
      }
      last = kept?.get(index) ?? this.pool.take(context);
      if (group) {
        this._groupKeys.set(last, group.key);
      }
      this._add(last);
    }
    this._add(heldHeader);
    this.applyChunk(true, from === 0);
  }

  _applyDifferences(contexts: Context[], steps: DiffStep[]): void {
    const list = this._list;
    for (const { type, index } of steps) {
      if (type === 'delete') {
        this._remove(list._getRows()[index]);
      } else {
        const row = this.pool.take(contexts[index]);
        list.insertAggregation('items', row, index, true);
        this._aChunk.push(row);
        this.applyChunk(index, steps.length > 1);
      }
    }
  }

  /** Puts the chunk after that many rows, or with true after all. With the flag, the list is rendered instead. */
  applyChunk(position: number | true, fromScratch?: boolean): void {
    const list = this._list;
    const container = list.getItemsContainerDomRef();
    const chunk = this._aChunk;
    this._aChunk = [];
    if (
      fromScratch ||
      !container ||
      !list._showsRows ||
      !list.shouldRenderItems() ||
      list.checkGrowingFromScratch()
    ) {
      list.invalidate();
      return;
    }
    if (list._bNeedsRendering || list._bRendering) {
      return;
    }

    const rowsBefore = list._getRows().length - chunk.length;
    const index = position === true ? rowsBefore : position;
    const isUpwards = list._isGrowingUpwards();
    const after = isUpwards ? rowsBefore - index : index;
    this._render(
      isUpwards ? chunk.reverse() : chunk,
      container,
      after === rowsBefore || this._getDomIndex(after),
    );

    // the header before the chunk owns its new rows, too
    const header = list._positions.getHeaderOf(chunk[0]);
    if (header && !list._hasNestedGrouping()) {
      header.invalidate();
    }
    list._onShownRowsChange();
  }

  _render(rows: ListItemBase[], container: HTMLElement, position: number | true): void {
    const list = this._list;
    this._oRM ??= new RenderManager();
    list._bRendering = true;
    try {
      for (const row of rows) {
        this._oRM.renderControl(row);
      }
      this._oRM.flush(container, false, position);
    } finally {
      list._bRendering = false;
    }
  }

  _add(row: ListItemBase | undefined): void {
    if (row) {
      this._list.addAggregation('items', row, true);
      this._aChunk.push(row);
    }
  }

  /** Its elements go at once: the focus must not come to one of them before the rendering. */
  _remove(row: ListItemBase): void {
    const elements = row._getElements();
    this._list.removeItem(row);
    row.destroy('KeepDom');
    for (const element of elements) {
      element.remove();
    }
  }

  _createHeader(group: Group): ListItemBase {
    const made = this._list.getBindingInfo('items')?.groupHeaderFactory?.(group);
    return (made as ListItemBase | undefined) ?? this._list.getGroupHeaderTemplate(group);
  }

  _takeLastHeader(): ListItemBase | undefined {
    const last = this._list._getRows().at(-1);
    if (!last?.isGroupHeader()) {
      return undefined;
    }
    last.getDomRef()?.remove();
    return this._list.removeAggregation('items', last, true);
  }
}
export default GrowingRows;

/**
 * The differences are those from what the binding has handed out last. That was not for these rows where somebody else
 * has asked it, as an application does to add up all entries.
 */
function findSteps({ diff, length }: ContextList, rowCount: number): DiffStep[] | undefined {
  const count = (diff ?? []).reduce(
    (sum, { type }) => sum + (type === 'insert' ? 1 : -1),
    rowCount,
  );
  return count === length ? diff : undefined;
}

/** Where a row stands when the steps are done; -1 if one of them removes it. */
function placeAfter(steps: DiffStep[] = [], index: number): number {
  let place = index;
  for (const step of steps) {
    if (step.type === 'delete' && step.index === place) {
      return -1;
    }
    if (step.index <= place) {
      place += step.type === 'insert' ? 1 : -1;
    }
  }
  return place;
}
