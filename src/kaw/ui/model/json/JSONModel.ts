/** A model over nested lists and records, as JSON gives them. */
import isForbiddenName from '../../../base/util/isForbiddenName.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import parseJSON from '../../../base/util/parseJSON.ts';
import { declareClass } from '../../base/declareClass.ts';
import { ClientModel } from '../ClientModel.ts';
import type { MaybeContext } from '../Model.ts';

export class JSONModel extends ClientModel {
  static {
    declareClass(this, 'kaw.ui.model.json.JSONModel');
  }

  /** The data has changed since the event "change" was fired. */
  declare _bDataChanged: boolean;

  /** Takes the data, or the URL to load it from. The data stays the caller's and is not copied. */
  constructor(data?: object | string | null) {
    super();
    this._bDataChanged = false;
    if (typeof data === 'string') {
      this._loadFirst(data, () => this.loadData(data));
    } else if (data) {
      this.oData = data;
    }
  }

  /**
   * Replaces the data, or merges the given data into it. Records that this changes are new ones, as with all data that
   * comes: written over, the former would pass for the next.
   */
  setData(data: unknown, mergeData?: boolean): void {
    if (!mergeData) {
      this.oData = data;
    } else if (data) {
      this.oData = merge(this.oData, data);
    }
    this._bDataChanged = true;
    this.checkUpdate();
  }

  getJSON(): string {
    return JSON.stringify(this.oData);
  }

  setJSON(json: string, mergeData?: boolean): void {
    this.setData(parseJSON(json), mergeData);
  }

  /**
   * Settles when the data has arrived in the model; rejects when it can't be loaded or parsed. A service that has no
   * record yet can answer with no content: the model is then as it was made, so that a form can fill it.
   */
  loadData(url: string): Promise<void> {
    return this._load(url, 'application/json', (text) => this.setJSON(text ?? '{}'));
  }

  /** The path "/" replaces the whole data. */
  override setProperty(
    path: string,
    value: unknown,
    context?: MaybeContext,
    asyncUpdate?: boolean,
  ): boolean {
    const resolvedPath = this.resolve(path, context);
    if (resolvedPath === undefined) {
      return false;
    }

    const end = resolvedPath.lastIndexOf('/');
    const name = resolvedPath.slice(end + 1);
    if (end === 0 && !name) {
      this.oData = value;
    } else {
      const owner = this._getObject(resolvedPath.slice(0, end) || '/');
      if (owner === null || typeof owner !== 'object' || isForbiddenName(name)) {
        return false;
      }
      owner[name] = value;
    }
    this._bDataChanged = true;
    this.checkUpdate(false, asyncUpdate);
    return true;
  }

  override checkUpdate(force?: boolean, asynchronous?: boolean): void {
    try {
      super.checkUpdate(force, asynchronous);
    } finally {
      // the data has changed even where a formatter has failed on it
      if (!asynchronous && this._bDataChanged) {
        this._bDataChanged = false;
        this._reportChange();
      }
    }
  }

  _reportChange(): void {
    this.fireEvent('change');
  }
}
export default JSONModel;

/** Joins records member by member and lists entry by entry, in copies of those that change. */
function merge(former: unknown, given: unknown): unknown {
  const isList = Array.isArray(given);
  if (!isList && !isPlainObject(given)) {
    return given;
  }
  const isAlike = typeof former === 'object' && Array.isArray(former) === isList;
  const kept = isAlike ? former : undefined;
  const merged = (isList ? Object.assign([], kept) : { ...kept }) as Record<string, unknown>;
  for (const [name, value] of Object.entries(given)) {
    if (!isForbiddenName(name)) {
      merged[name] = merge(merged[name], value);
    }
  }
  return merged;
}
