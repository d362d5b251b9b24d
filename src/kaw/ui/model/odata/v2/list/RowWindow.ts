/**
 * The positions of a list binding: the rows of the server, and the entities that were made here before
 * or behind them. Hands out the contexts of a window, and finds out what has to be read for it.
 */

import deepEqual from '../../../../../base/util/deepEqual.ts';
import type { Context as BaseContext } from '../../../Context.ts';
import { Filter } from '../../../Filter.ts';
import type { ContextList } from '../../../ListBinding.ts';
import CountMode from '../../CountMode.ts';
import ODataUtils from '../../ODataUtils.ts';
import OperationMode from '../../OperationMode.ts';
import type { Context } from '../Context.ts';
import type { KeySet } from '../entities/EntityStore.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

export interface SkipAndTop {
  skip: number;
  top: number;
}

export class RowWindow {
  private readonly binding: ODataListBinding;
  /** Set while a change is reported that has come with these entities alone. */
  private reportedKeys: KeySet | undefined;

  constructor(binding: ODataListBinding) {
    this.binding = binding;
  }

  getContexts(
    givenStart?: number,
    givenLength?: number,
    givenThreshold?: number,
    keepCurrent?: boolean,
  ): ContextList {
    const { binding } = this;
    const isAuto = binding.sOperationMode === OperationMode.Auto;
    if (binding.bInitial) {
      return [];
    }

    const isOpen = !binding.bLengthFinal && !binding.bLengthRequested;
    const isCounted =
      binding.sCountMode === CountMode.Request || binding.sCountMode === CountMode.Both;
    if (isAuto && isCounted && !binding.bLengthFinal && !binding.bThresholdRejected) {
      // only the number of rows tells who is to work on them
      if (isOpen) {
        this.count();
      }
      return [];
    }
    if (isOpen && !binding.bPendingRequest) {
      this.count();
    }

    binding._updateLastStartAndLength(givenStart, givenLength, givenThreshold, keepCurrent);
    const start = givenStart ?? 0;
    const length = givenLength || binding._getMaximumLength();
    const threshold = Math.max(
      givenThreshold ?? 0,
      isAuto && binding.iThreshold >= 0 ? binding.iThreshold : 0,
    );

    const contexts: ContextList = binding._getContexts(start, length);
    contexts.bExpectMore = binding._isExpectingMoreContexts(contexts, start, length);
    const dataRequested = this.requestMissing(start, length, threshold);
    if (dataRequested) {
      contexts.dataRequested = true;
    }

    if (binding.bRefresh) {
      binding.bRefresh = false;
      if (!dataRequested) {
        binding._fireChange({ reason: 'Change' });
      }
    } else if (!keepCurrent) {
      this.compare(contexts, start, length);
    }
    return contexts;
  }

  /** Ends at the first position that isn't known yet. */
  at(start: number, count: number): Context[] {
    const { binding } = this;
    const model = binding.oModel;
    const isAtEnd = binding.isFirstCreateAtEnd();
    const created = binding._getCreatedContexts();
    const deepPath = model.resolveDeep(binding.sPath, binding.oContext);
    const { keys, length } = this.getServerRows();
    const contexts: Context[] = [];

    for (let position = start; position < start + count; position++) {
      const createdIndex = isAtEnd ? position - length : position;
      if (createdIndex >= 0 && (isAtEnd || createdIndex < created.length)) {
        if (createdIndex >= created.length) {
          break;
        }
        contexts.push(created[createdIndex]);
        continue;
      }
      const key = keys[isAtEnd ? position : position - created.length];
      if (!key) {
        break;
      }
      contexts.push(
        this.formerAt(position, key, deepPath) ??
          model.getContext(`/${key}`, deepPath + key.slice(key.indexOf('('))),
      );
    }
    return contexts;
  }

  /** Whether a row is shown whose entity has been deleted. */
  hasLostRows(): boolean {
    const { aLastContexts, oModel: model } = this.binding;
    return !!aLastContexts?.some((context) => model._parts.store.isRemoved(context.getKey()));
  }

  /** While more is read, deleted rows keep their places for the sake of that, but nobody sees them. */
  private getServerRows(): { keys: (string | undefined)[]; length: number } {
    const { binding } = this;
    const former = binding._formerRows.getKeys();
    const keys = former ?? binding.aKeys;
    // rows that were only counted take no place before those that somebody may type into
    const length = former || !keys.length ? keys.length : binding.iLength;
    if (!binding.bPendingRequest) {
      return { keys, length };
    }
    const { store } = binding.oModel._parts;
    const shown = Array.from(keys).filter((key) => !store.isRemoved(key));
    return { keys: shown, length: length - keys.length + shown.length };
  }

  /** Most rows of a long list are where they were, and making their paths again takes long. */
  private formerAt(position: number, key: string, deepPath = ''): Context | undefined {
    const { aLastContexts, iLastStartIndex = 0, oModel: model } = this.binding;
    const context = aLastContexts?.[position - iLastStartIndex];
    const isSame =
      context?.getKey() === key &&
      context === model.mContexts[context.getPath()] &&
      context.getDeepPath().length === deepPath.length + key.length - key.indexOf('(') &&
      context.getDeepPath().startsWith(deepPath);
    return isSame ? context : undefined;
  }

  /** One read for all that is missing in the window and near it. */
  getSkipAndTop(start: number, length: number, threshold: number): SkipAndTop | undefined {
    const { binding } = this;
    const created = binding._getCreatedContexts();
    const isBefore = binding.isFirstCreateAtEnd() === false;
    // the first read is for a whole window of rows, however many stand before them
    const isShifted = isBefore && (binding.aKeys.length > 0 || start > 0);
    const keys = isShifted ? [...created, ...binding.aKeys] : binding.aKeys;
    const isCreatedCounted = isBefore && binding.iLength !== 0;
    const limit = binding.bLengthFinal
      ? binding.iLength + (isCreatedCounted ? created.length : 0)
      : undefined;

    const gaps = ODataUtils._getReadIntervals(keys, start, length, threshold, limit);
    const gap = ODataUtils._mergeIntervals(gaps);
    return gap && { skip: gap.start - (isShifted ? created.length : 0), top: gap.end - gap.start };
  }

  /** Whether the last window would show something else now. */
  hasChanged(changedKeys?: KeySet): boolean {
    const { binding } = this;
    const { aExpandRefs: oldReferences, aKeys } = binding;
    const oldKeys = aKeys.slice();
    binding._dropDeletedRows();
    if (!binding.checkExpandedList(true) && binding.useClientMode() && binding.aAllKeys) {
      binding.applyFilter();
      binding.applySort();
    }
    const isOfChanged = (key: string) => key in changedKeys!;
    const isConcerned =
      !deepEqual(binding.aExpandRefs, oldReferences) ||
      !changedKeys ||
      binding.aKeys.length !== oldKeys.length ||
      oldKeys.some(isOfChanged) ||
      binding.aKeys.some(isOfChanged) ||
      !!binding.aLastContexts?.some((context) => isOfChanged(context.getKey()));
    if (!isConcerned || !binding.aLastContexts) {
      return isConcerned;
    }

    const contexts = binding._getContexts(binding.iLastStartIndex, binding.iLastLength);
    return (
      contexts.length !== binding.aLastContexts.length ||
      contexts.some(
        (context, index) =>
          this.dataOf(context, index, changedKeys) !== binding.aLastContextData![index],
      )
    );
  }

  /** Whoever follows the change in this call reads only the entities with these keys again. */
  report(changedKeys: KeySet | undefined, report: () => void): void {
    const outer = this.reportedKeys;
    this.reportedKeys = changedKeys;
    try {
      report();
    } finally {
      this.reportedKeys = outer;
    }
  }

  private count(): void {
    this.binding._getLength();
    this.binding.bLengthRequested = true;
  }

  /** Answers whether a read was started. */
  private requestMissing(start: number, length: number, threshold: number): boolean {
    const { binding } = this;
    const isBlocked =
      binding.oCombinedFilter === Filter.NONE ||
      binding._hasTransientParentContext() ||
      !binding.isResolved() ||
      binding.bPendingRequest ||
      binding._bReadFailed ||
      binding._bAwaitsCount ||
      !binding.oModel.getServiceMetadata();
    if (isBlocked) {
      return false;
    }

    if (binding.useClientMode()) {
      if (binding.aAllKeys === null) {
        binding.loadData();
        return true;
      }
      return false;
    }
    const range = binding._getSkipAndTop(start, length, threshold);
    if (range) {
      binding.loadData(range.skip, range.top);
    }
    return !!range;
  }

  /** Notes what the window shows, and how that differs from what it has shown before. */
  private compare(contexts: ContextList, start: number, length: number): void {
    const { binding } = this;
    const data = contexts.map((context, index) => this.dataOf(context, index, this.reportedKeys));
    const isFollowing = binding.aLastContexts && start < binding.iLastEndIndex;
    if (binding.bUseExtendedChangeDetection && isFollowing) {
      contexts.diff = binding.diffData(binding.aLastContextData!, data);
    }
    binding.iLastEndIndex = start + length;
    binding.aLastContexts = contexts.slice() as Context[];
    binding.aLastContextData = data;
  }

  /**
   * Long lists mostly change in one row, and the data of the others is known from the last time. A key of
   * the application's own may take in related entities.
   */
  private dataOf(context: BaseContext, index: number, changedKeys: KeySet | undefined): string {
    const { binding } = this;
    const isKnown =
      changedKeys &&
      !binding._entryKey &&
      context === binding.aLastContexts?.[index] &&
      !((context as Context).getKey() in changedKeys);
    return isKnown ? binding.aLastContextData![index] : binding.getContextData(context);
  }
}
export default RowWindow;
