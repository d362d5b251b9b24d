/** Filters and sorts rows that are all there: those of a small collection, or of an expanded list. */
import assert from '../../../../../base/assert.ts';
import Log from '../../../../../base/Log.ts';
import { Filter } from '../../../Filter.ts';
import FilterProcessor from '../../../FilterProcessor.ts';
import { Sorter } from '../../../Sorter.ts';
import SorterProcessor from '../../../SorterProcessor.ts';
import ODataUtils from '../../ODataUtils.ts';
import type { KeyList } from '../entities/EntityStore.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import edmValues from '../wire/edmValues.ts';

type Compare = (a: unknown, b: unknown) => number;

export class ClientRows {
  private readonly binding: ODataListBinding;
  /** The list of the present entity, if the binding has read the rows itself in place of taking them from there. */
  private left: KeyList | undefined;
  /** Of lists that were read for side effects, each binding takes the rows over once, whatever others have read. */
  private readonly overtakenHere = new WeakSet<KeyList>();

  constructor(binding: ODataListBinding) {
    this.binding = binding;
  }

  applyFilter(): void {
    const { binding } = this;
    binding.aKeys = FilterProcessor.apply(
      binding.aAllKeys ?? [],
      binding.oCombinedFilter,
      (key, path) => binding.oModel.getProperty(`/${key}/${path}`),
      binding.mNormalizeCache,
    );
    binding.iLength = binding.aKeys.length;
  }

  applySort(): void {
    const { binding } = this;
    binding.aKeys = SorterProcessor.apply(binding.aKeys, binding.aSorters, (key, path) =>
      binding.oModel.getProperty(`/${key}/${path}`),
    );
  }

  /** Rows whose entity has been deleted are none any more. Answers how many stood before the position. */
  dropDeleted(position = 0): number {
    const { binding } = this;
    const { store } = binding.oModel._parts;
    const isThere = (key: string) => !!store.get(key);
    const deleted: number[] = [];
    binding.aKeys.forEach((key, index) => {
      if (!isThere(key)) {
        deleted.push(index);
      }
    });
    // there may be gaps between the rows, which have to stay
    for (const index of deleted.reverse()) {
      binding.aKeys.splice(index, 1);
    }
    binding.iLength -= deleted.length;
    binding.aAllKeys = binding.aAllKeys?.filter(isThere) ?? null;
    return deleted.filter((index) => index < position).length;
  }

  /** Has values compared by the types that the metadata declares for them. */
  addComparators(entries: (Filter | Sorter)[], isSorting = false): void {
    const { oEntityType: type, oModel: model } = this.binding;
    if (!type) {
      Log.warning(
        'Cannot determine sort/filter comparators, as entity type of the collection is unknown!',
        undefined,
        this.binding._getComponent(),
      );
      return;
    }

    for (const entry of entries) {
      if (entry instanceof Filter && entry.aFilters) {
        this.addComparators(entry.aFilters);
      } else if (!entry.fnCompare && entry.sPath !== undefined && entry !== Filter.NONE) {
        const property = model.oMetadata._getPropertyMetadata(type, entry.sPath);
        assert(
          property,
          `PropertyType for property ${entry.sPath} of EntityType ${type.name} not found!`,
        );
        const compare = toTypedComparator(property?.type);
        entry.fnCompare = isSorting ? forSorting(compare) : compare;
      }
    }
  }

  /**
   * Takes the rows over from the entity above, if that was read with them. Answers whether the binding
   * uses them.
   */
  checkExpandedList(skipsReloadCheck = false): boolean {
    const { binding } = this;
    const { oModel: model } = binding;
    const keys = this.getExpandedList();
    const wasUsed = binding.bUseExpandedList;

    const isLeft = !wasUsed && keys === this.left;
    const isKnown =
      Array.isArray(keys) && keys !== binding.aExpandRefs && (isLeft || this.isOvertaken(keys));
    const isUsable = binding.isResolved() && keys !== undefined && !isKnown && this.isUsable();
    if (!isUsable || (Array.isArray(keys) && !skipsReloadCheck && this.isReloadNeeded(keys))) {
      binding.bUseExpandedList = false;
      binding.aExpandRefs = undefined;
      return false;
    }

    binding.bUseExpandedList = true;
    binding.bLengthFinal = true;
    binding.bDataAvailable = true;
    if (!Array.isArray(keys)) {
      binding.aExpandRefs = undefined;
      binding.aAllKeys = null;
      binding.aKeys = [];
      binding.iLength = 0;
      return true;
    }

    const saved = keys.sideEffects
      ? binding._getCreatedPersistedContexts().map((context) => model.getKey(context))
      : [];
    if (!keys.sideEffects) {
      binding._joinCreated(keys);
    }
    binding.aExpandRefs = keys;
    binding.aAllKeys = keys.filter((key) => model._getEntity(key) && !saved.includes(key));
    binding._initSortersFilters();
    binding.applyFilter();
    binding.applySort();
    if (keys.sideEffects && !wasUsed) {
      this.left = keys;
      binding.aExpandRefs = undefined;
      binding.bUseExpandedList = false;
      return false;
    }
    return true;
  }

  /** Has the binding read its rows itself, until the entity above is read with others. */
  leaveExpandedList(): void {
    const { binding } = this;
    this.left = this.getKnownList() ?? undefined;
    if (binding.bUseExpandedList) {
      binding.bUseExpandedList = false;
      binding.aExpandRefs = undefined;
      binding._initSortersFilters();
    }
  }

  /** To be called with the rows that the binding has read itself, or with none when it adds one. */
  compareExpandedList(rows?: string[]): void {
    const { store } = this.binding.oModel._parts;
    const keys = this.getExpandedList();
    // what a binding reads that chooses its own rows says nothing of the list
    if (!Array.isArray(keys) || (rows && !this.isUsable())) {
      return;
    }
    const known = new Set(keys.filter((key) => store.get(key)));
    if (rows?.length !== known.size || rows.some((key) => !known.has(key))) {
      (rows && keys.sideEffects ? this.overtakenHere : store.overtaken).add(keys);
    }
  }

  /** Whether the entity above was read again since the binding has read its rows, and tells only the first ones. */
  isCutAnew(): boolean {
    const keys = this.getKnownList();
    return !!keys?.isCut && keys !== this.left && this.isUsable();
  }

  /** Nothing also where the service has sent only the first rows: the binding reads them itself then. */
  private getExpandedList(): KeyList | null | undefined {
    const keys = this.getKnownList();
    return keys?.isCut ? undefined : keys;
  }

  private getKnownList(): KeyList | null | undefined {
    const { oContext: context, oModel: model, sPath: path } = this.binding;
    return model._getObject(path, context);
  }

  private isOvertaken(keys: KeyList): boolean {
    return this.binding.oModel._parts.store.overtaken.has(keys) || this.overtakenHere.has(keys);
  }

  /** Query options of the binding's own may choose other rows than those of the entity above. */
  private isUsable(): boolean {
    return !this.binding.mCustomParams;
  }

  private isReloadNeeded(keys: KeyList): boolean {
    const { oModel: model, mParameters } = this.binding;
    return (
      keys.some((key) => model._parts.store.isUnreadSinceSave(key)) ||
      [keys[0], keys.at(-1)].some((key) => key && model._isReloadNeeded(`/${key}`, mParameters))
    );
  }
}
export default ClientRows;

/** A filter may name a value by its text, as the key of a choice does. */
function toTypedComparator(type?: string): Compare {
  const compare = ODataUtils.getComparator(type);
  if (!type) {
    return compare;
  }
  const read = edmValues.isConverted(type) ? edmValues.read : edmValues.fromControl;
  const toValue = (value: unknown) => {
    const typed = read(value, type);
    // a day without a time, or a date as a choice has it for its key, is one for the service, too
    const isDateText = typeof typed === 'string' && type.startsWith('Edm.DateTime');
    const date = isDateText ? new Date(typed) : typed;
    return date instanceof Date ? date.getTime() : date;
  };
  return (a, b) => compare(toValue(a), toValue(b));
}

/** Values that can't be compared have a place, too: absent ones come last. */
function forSorting(compare: Compare): Compare {
  return (a, b) =>
    compare(a, b) ||
    Sorter.defaultComparator(a ?? null, b ?? null) * Number(a == null || b == null);
}
