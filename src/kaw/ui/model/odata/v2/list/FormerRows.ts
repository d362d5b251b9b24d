/**
 * The rows that a list binding has had before it reads them anew. A server that doesn't answer hasn't
 * said that they are gone, so they come back then.
 */
import type { Context } from '../Context.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

type Rows = Pick<
  ODataListBinding,
  'aAllKeys' | 'aKeys' | 'bLengthFinal' | 'bThresholdRejected' | 'iLength'
>;

export class FormerRows {
  private readonly binding: ODataListBinding;
  private rows: Rows | undefined;
  /** Saved entities that stood beside the server's rows and are to be among them. */
  private saved: Context[] = [];
  private isAtEnd = false;

  constructor(binding: ODataListBinding) {
    this.binding = binding;
  }

  /** While one refresh takes over from another, those before the first one count. */
  keep(): void {
    const { aAllKeys, aKeys, bDataAvailable, bLengthFinal, bThresholdRejected, iLength } =
      this.binding;
    if (bDataAvailable && aKeys.length) {
      this.rows = { aAllKeys, aKeys, bLengthFinal, bThresholdRejected, iLength };
    }
  }

  releaseSaved(): void {
    const isAtEnd = this.binding.isFirstCreateAtEnd();
    this.keepSaved(this.binding._removePersistedCreatedContexts(), isAtEnd);
  }

  /** They stand no longer beside the server's rows, though those may not have come yet. */
  keepSaved(contexts: Context[], isAtEnd = false): void {
    if (contexts.length) {
      this.saved.push(...contexts);
      this.isAtEnd = isAtEnd;
    }
  }

  /** Another list has these among its rows now: so has this one, even if it can't be read again. */
  include(contexts: Context[], isAtEnd?: boolean): void {
    const { rows } = this;
    if (rows) {
      const keys = contexts
        .map((context) => context.getKey())
        .filter((key) => !rows.aKeys.includes(key));
      const join = (others: string[]) => (isAtEnd ? [...others, ...keys] : [...keys, ...others]);
      this.rows = {
        ...rows,
        aAllKeys: rows.aAllKeys && join(rows.aAllKeys),
        aKeys: join(rows.aKeys),
        iLength: rows.iLength + keys.length,
      };
    }
  }

  /** What a list goes on to show while its refresh is under way, though the binding has no rows then. */
  getKeys(): string[] | undefined {
    const { binding, rows, saved, isAtEnd } = this;
    if (!binding.bPendingRequest || binding.bRefresh || binding.aKeys.length || !rows) {
      return undefined;
    }
    const savedKeys = saved
      .map((context) => context.getKey())
      .filter((key) => !rows.aKeys.includes(key));
    return isAtEnd ? [...rows.aKeys, ...savedKeys] : [...savedKeys, ...rows.aKeys];
  }

  /** The server has answered, or other rows are wanted. */
  forget(): void {
    this.rows = undefined;
    this.saved = [];
  }

  takeBack(): void {
    const { binding, rows, saved, isAtEnd } = this;
    const { oModel: model, sCreatedEntitiesKey: listID } = binding;
    this.forget();
    Object.assign(binding, rows);
    // those that were deleted meanwhile have kept their places for the sake of the read
    binding._dropDeletedRows();
    if (rows && binding.useClientMode() && binding.aAllKeys) {
      binding.applyFilter();
      binding.applySort();
    }
    for (const context of isAtEnd ? saved : saved.reverse()) {
      const key = context.getKey();
      if (model._getEntity(key) && !binding.aKeys.includes(key)) {
        context.startCreation();
        context.finishCreation();
        const path = binding.getResolvedPath()!;
        model._getCreatedContextsCache().addContext(context, path, listID, isAtEnd);
      }
    }
  }
}
export default FormerRows;
