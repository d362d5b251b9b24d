/** Reads what a change on the server may have touched: of the rows in view, or of all when the list itself changed. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import ofBindings from '../binding/sideEffects.ts';
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import aggregationFilters from '../lib/aggregation/aggregationFilters.ts';
import clientAnnotations from '../lib/clientAnnotations.ts';
import type { RequestError } from '../lib/helper/errors.ts';
import isNotFound from '../lib/isNotFound.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

const COMPONENT = 'kaw.ui.model.odata.v4.ODataListBinding';

const sideEffects = {
  request(
    binding: ODataListBinding,
    groupId: string | undefined,
    paths: string[],
    context?: Context,
  ): SyncPromise<unknown> {
    const row = context && context !== binding.oHeaderContext ? context : undefined;
    const cache = binding.oCache;
    const group = groupId ?? binding.getGroupId();
    if (_Helper.isDataAggregation(binding.mParameters)) {
      if (row) {
        throw new Error('Must not request side effects when using data aggregation');
      }
      const { aApplicationFilters, aFilters, mParameters } = binding;
      const filters = [...aFilters, ...aApplicationFilters];
      return aggregationFilters.isAffected(mParameters.$$aggregation, filters, paths)
        ? binding.refreshInternal('', groupId, false, true)
        : SyncPromise.resolve();
    }
    if (!cache) {
      return binding.oCachePromise.then((next) =>
        next && binding.aContexts ? binding.requestSideEffects(groupId, paths, context) : undefined,
      );
    }
    if (!row && cache.isDeletingInOtherGroup(group)) {
      throw new Error(
        'Must not request side effects when there is a pending delete in a different batch group',
      );
    }
    const goOn = () =>
      binding.oCache ? binding.requestSideEffects(groupId, paths, context) : undefined;
    const pending = cache.getPendingRequestsPromise();
    if (pending) {
      // rows that are on their way must not be read half-way, and who has created one hears of it first
      return SyncPromise.resolve(Promise.resolve(pending)).then(goOn);
    }

    if (!paths.includes('')) {
      const reading = binding.getRunningRead();
      if (!row && reading && hasRowsToCome(binding)) {
        return reading.then(goOn, goOn);
      }
      const predicates = _Helper.getPredicates(row ? [row] : binding.keepOnlyVisibleContexts());
      if (predicates) {
        return requestForRows(binding, group, paths, predicates, row);
      }
    }
    if (row) {
      const { oModel: model } = binding;
      model.withUnresolvedBindings('removeCachesAndMessages', row.getPath().slice(1));
      return binding.refreshSingle(row, binding.lockGroup(group), false, true, true);
    }
    return binding.iCurrentEnd === 0
      ? SyncPromise.resolve()
      : binding.refreshInternal('', groupId, false, true);
  },

  /** The others are read again when somebody looks at them. */
  keepOnlyVisible(binding: ODataListBinding): Context[] {
    const { aContexts: contexts, iCreatedContexts: created } = binding;
    const isCreated = (context: Context) => context.isTransient() !== undefined;
    const kept = new Set<Context>(
      [
        ...contexts.slice(0, created),
        ...binding.getCurrentContexts(),
        ...Object.values(binding.mPreviousContextsByPath).filter((context) =>
          context.isEffectivelyKeptAlive(),
        ),
      ].filter((context) => context !== undefined),
    );
    let lastKept = 0;

    const visit = (from: number, to: number) => {
      for (let position = from; position < to; position++) {
        const context = contexts[position];
        if (context && isCreated(context)) {
          kept.add(context);
          lastKept = position + 1;
        } else if (context) {
          delete contexts[position];
          context.iIndex = undefined;
          binding.destroyLater(context);
        }
      }
    };
    const { iCurrentBegin: begin, iCurrentEnd: end } = binding;
    visit(created, begin);
    if (contexts.length > end && end >= created) {
      visit(end, contexts.length);
      contexts.length = Math.max(lastKept, end);
    }
    // the context of a row that has just been saved hears of it last
    return [...kept].filter((context) => !context.getValue()?.[clientAnnotations.IS_TRANSIENT]);
  },
};
export default sideEffects;

/** Also rows that have no contexts yet would be dropped as if nobody saw them, and a page on its way has the former state. */
function hasRowsToCome({ aContexts, oCache }: ODataListBinding): boolean {
  return oCache!.aElements.some((element, index) => element && !aContexts[index]);
}

function requestForRows(
  binding: ODataListBinding,
  groupId: string,
  paths: string[],
  predicates: string[],
  row: Context | undefined,
): SyncPromise<unknown> {
  const lock = binding.lockGroup(groupId);
  const reading = binding
    .oCache!.requestSideEffects(lock, paths, predicates, !!row, !!row)
    .catch((error: RequestError) => {
      if (error.lacksRows && binding.aContexts) {
        // others have deleted some. A group that waits for its user has just been sent, so the list goes with another
        const group = binding.oModel.isApiGroup(groupId) ? '$auto' : groupId;
        return binding.requestSideEffects(group, ['']);
      }
      // a draft has become active meanwhile, and nobody shows it any more
      const isGone = row && !row.oModel && isNotFound(error);
      if (!isGone) {
        throw error;
      }
    });
  const promises: PromiseLike<unknown>[] = [reading];
  binding.visitSideEffects(groupId, paths, row, promises);

  return ofBindings.finish(binding, promises, COMPONENT);
}
