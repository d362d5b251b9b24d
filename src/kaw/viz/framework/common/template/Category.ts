import FunctionUtils from '../util/FunctionUtils.ts';
import ObjectUtils from '../util/ObjectUtils.ts';
import refuse from '../util/refuse.ts';
import TypeUtils from '../util/TypeUtils.ts';

export interface CategoryEntry {
  id: string;
  /** The id of the entry over which this one is laid. */
  base?: string;
  /** It only serves as a base, and is never finished. Entries laid over it are not abstract by that. */
  abstract?: boolean;
}

/** Finishes a resolved entry: in place, or by answering the one to keep. */
// biome-ignore lint/suspicious/noExplicitAny: a finisher knows the form of its entries
export type Finisher<Entry extends CategoryEntry> = (entry: any, category: Category<Entry>) => any;

/**
 * Entries by id that may inherit from one another. An entry is merged with its base and finished when
 * it is first asked for, once: later changes to the registered record or its base do not reach it.
 */
export class Category<Entry extends CategoryEntry, Finished extends Entry = Entry> {
  readonly name: string;
  private readonly _owner: object;
  private readonly _finish?: Finisher<Entry>;
  private readonly _entries = new Map<string, { entry: Entry; isResolved: boolean }>();
  /** The ids that are being resolved, each the base of the one before. */
  private readonly _resolving: string[] = [];

  constructor(name: string, owner: object, finish?: Finisher<Entry>) {
    this.name = name;
    this._owner = owner;
    this._finish = finish;
  }

  /** A category becomes a member of its owner, so its name must be free there. */
  static refuseUnfit(owner: object, name: string, finish: unknown): void {
    if (!TypeUtils.isNonEmptyString(name)) {
      refuse('IDS_ERROR_CATEGORY_NAME_NOT_EMPTY');
    }
    if (finish && typeof finish !== 'function') {
      refuse('IDS_ERROR_CATEGORY_FACTORY_MUST_BE_FUNCTION');
    }
    if (name in owner) {
      refuse('IDS_ERROR_EXIST_CATEGORY_NAME', name);
    }
  }

  has(id: string): boolean {
    return this._entries.has(id);
  }

  get(id: string, mustExist?: boolean): Finished | undefined {
    const stored = this._entries.get(id);

    if (!stored && mustExist) {
      refuse('IDS_ERROR_CAN_NOT_FIND_CATEGORY', id, this.name);
    }
    if (stored && !stored.isResolved) {
      stored.entry = this._resolveOnce(id, stored.entry);
      stored.isResolved = true;
    }
    return stored?.entry as Finished | undefined;
  }

  /** An id is taken once; the entries before a refused one stay. Answers the category's owner. */
  register(...entries: Entry[]): object {
    for (const entry of entries) {
      if (!entry) {
        refuse('IDS_ERROR_NOT_REGISTER_UNDEFINED_OBJECT');
      }
      if (!TypeUtils.isNonEmptyString(entry.id)) {
        refuse('IDS_ERROR_NOT_REGISTER_WITHOUT_VALID_ID');
      }
      if (this._entries.has(entry.id)) {
        refuse('IDS_ERROR_ALREADY_EXIST_IN_CATEGORY', entry.id, this.name);
      }
      this._entries.set(entry.id, { entry, isResolved: false });
    }
    return this._owner;
  }

  unregister(id: string): Entry | undefined {
    const stored = this._entries.get(id);
    this._entries.delete(id);
    return stored?.entry;
  }

  /** What an entry is laid over. */
  protected _baseOf({ base }: Entry): Entry | undefined {
    return base ? this.get(base, true) : undefined;
  }

  private _resolveOnce(id: string, entry: Entry): Entry {
    if (this._resolving.includes(id)) {
      const ring = [...this._resolving, id].map((each) => `"${each}"`).join(', ');
      FunctionUtils.error('These entries of "{0}" derive from each other: {1}.', this.name, ring);
    }
    this._resolving.push(id);
    try {
      return this._resolve(entry);
    } finally {
      this._resolving.pop();
    }
  }

  private _resolve(entry: Entry): Entry {
    const resolved = ObjectUtils.extend(true, {}, this._baseOf(entry), entry) as Entry;
    const isAbstract = entry.abstract === true;

    Object.defineProperty(resolved, 'abstract', { value: isAbstract, enumerable: false });
    return (!isAbstract && this._finish?.(resolved, this)) || resolved;
  }
}

export default Category;
