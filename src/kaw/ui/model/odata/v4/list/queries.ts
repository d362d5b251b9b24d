/** What a list filters and sorts by, and what others want to know of that. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Message } from '../../../../core/message/Message.ts';
import asList from '../../../asList.ts';
import { Filter } from '../../../Filter.ts';
import FilterProcessor from '../../../FilterProcessor.ts';
import type FilterType from '../../../FilterType.ts';
import type { Filters, Sorters } from '../../../Model.ts';
import { Sorter } from '../../../Sorter.ts';
import type { FilterNode } from '../../../toFilterTree.ts';
import OperationMode from '../../OperationMode.ts';
import _Helper from '../lib/_Helper.ts';
import type { QueryOptions } from '../lib/queryOptions.ts';
import startAnew from '../model/startAnew.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import listOptions from './listOptions.ts';

/**
 * A new filter or sorter list takes one path: it is checked, compared with what the binding holds,
 * stored there, and only then does readAnew drop the derived query options and start the reading.
 * The other methods work from that stored state, so whoever changes the filters or sorters
 * elsewhere has to go through readAnew as well.
 */
const queries = {
  filter<Binding extends ODataListBinding>(
    binding: Binding,
    given: Filters,
    filterType?: FilterType,
  ): Binding {
    const filters = asList(given);
    // The two kinds of filters are kept apart, so setting one leaves the other in force. Any type
    // but 'Control', also none at all, replaces the application's filters.
    const name = filterType === 'Control' ? 'aFilters' : 'aApplicationFilters';
    binding.checkTransient();
    Filter.checkFilterNone(filters);
    if (filters[0] === Filter.NONE && binding.mParameters.$$aggregation) {
      throw new Error('Cannot combine Filter.NONE with $$aggregation');
    }
    // The filters are stored before readAnew, because the query is put together from the binding's
    // fields, as in getFilterInfo.
    if (isReadyFor(binding, 'filter', filters, binding[name])) {
      binding[name] = filters;
      readAnew(binding, 'Filter', !!binding.mParameters.$$clearSelectionOnFilter);
    }
    return binding;
  },

  sort<Binding extends ODataListBinding>(binding: Binding, given: Sorters): Binding {
    const sorters = asList(given);
    const wrong = sorters.find((sorter) => !(sorter instanceof Sorter));
    binding.checkTransient();
    if (wrong !== undefined) {
      throw new Error(`Unsupported sorter: ${wrong} - ${binding}`);
    }
    if (isReadyFor(binding, 'sort', sorters, binding.aSorters)) {
      binding.aSorters = sorters;
      readAnew(binding, 'Sort');
      // The rows are grouped by the first sorter, so other sorters can mean another group path.
      queries.selectGroupPath(binding);
    }
    return binding;
  },

  /** Has the next request read what the rows are grouped by, which nobody else may ask for. */
  selectGroupPath(binding: ODataListBinding): void {
    // The path is requested for the header context as if a child of it had asked. isGrouped comes
    // first, as the sorter is then taken without a check.
    const { oHeaderContext: header } = binding;
    if (header && binding.isGrouped()) {
      binding
        .fetchIfChildCanUseCache(header, binding.aSorters[0]!.getPath(), undefined, true)
        .catch(binding.oModel.getReporter());
    }
  },

  // Answers null without any filter. With both a tree and a static $filter, the two are joined by
  // '&&', the tree on the left.
  getFilterInfo(binding: ODataListBinding, includeOrigin?: boolean): FilterNode | null {
    const { aApplicationFilters, aFilters, mQueryOptions, oModel } = binding;
    const filter = FilterProcessor.combineFilters(aFilters, aApplicationFilters);
    const tree = filter?.getAST(includeOrigin) ?? null;
    if (!mQueryOptions.$filter) {
      return tree;
    }
    // The static $filter is a string that is not parsed here, so it goes in whole as a custom
    // node.
    const own: FilterNode = {
      expression: mQueryOptions.$filter,
      syntax: `OData ${oModel.getODataVersion()}`,
      type: 'Custom',
    };
    return tree ? { left: tree, op: '&&', right: own, type: 'Logical' } : own;
  },

  // Null means that there is no row to filter for, while Filter.NONE means that messages exist,
  // but only for rows that have no key yet.
  async requestFilterForMessages(
    binding: ODataListBinding,
    accepts: (message: Message) => boolean = () => true,
  ): Promise<Filter | null> {
    const { oHeaderContext: header, oModel: model } = binding;
    binding.checkTransient();
    if (!binding.isResolved() || !header) {
      return null;
    }

    const path = header.getPath();
    const metaPath = _Helper.getMetaPath(path);
    const type = await model.getMetaModel().requestObject(`${metaPath}/`);
    // For the path /Orders, the target /Orders('1')/Items('2')/Price leaves
    // ('1')/Items('2')/Price, and of that ('1'). The set keeps one entry for a row with several
    // messages.
    const predicates = new Set(
      model
        .getMessagesByPath(path, true)
        .filter(accepts)
        .flatMap((message) => message.getTargets())
        .filter((target) => target.startsWith(`${path}(`))
        .map((target) => target.slice(path.length).split('/', 1)[0]!),
    );
    const saved = [...predicates].filter((predicate) => !predicate.startsWith('($uid='));
    if (saved.length === 0) {
      return predicates.size > 0 ? Filter.NONE : null;
    }
    const filters = saved.map((predicate) =>
      _Helper.getFilterForPredicate(predicate, type, model.getMetaModel(), metaPath),
    );
    // Each predicate names another row, so the filters must be alternatives: joined by "and" they
    // would match nothing.
    return filters.length === 1 ? filters[0]! : new Filter({ filters });
  },

  fetchDownloadUrl(binding: ODataListBinding): SyncPromise<string | null> {
    const { oModel: model } = binding;
    binding.checkTransient();
    if (!binding.isResolved()) {
      throw new Error('Binding is unresolved');
    }
    if (binding.hasFilterNone()) {
      return SyncPromise.resolve(null);
    }

    const metaPath = _Helper.getMetaPath(binding.getResolvedPath()!);
    // What the child bindings need is merged into one set of options. A path that yields none adds
    // nothing.
    const childOptions: QueryOptions = {};
    for (const childPath of Object.keys(binding.mChildPathsReducedToParent)) {
      const wrapped = _Helper.wrapChildQueryOptions(
        metaPath,
        childPath,
        {},
        (path) => model.getMetaModel().fetchObject(path),
        true,
      );
      _Helper.aggregateExpandSelect(childOptions, wrapped ?? {});
    }
    return binding
      .withCache((cache, path) => cache.getDownloadUrl(path, model.mUriParameters, childOptions))
      .then((url) => url ?? null);
  },
};
export default queries;

/** Answers false where nothing changes, unless that could not be read. */
function isReadyFor(
  binding: ODataListBinding,
  operation: 'filter' | 'sort',
  next: unknown[],
  present: unknown[],
): boolean {
  if (binding.sOperationMode !== OperationMode.Server) {
    throw new Error('Operation mode has to be kaw.ui.model.odata.OperationMode.Server');
  }
  // Compares contents, so a new array with equal filters changes nothing. After a failed read the
  // same filters are let through, which is how a caller can try again.
  if (isSame(next, present) && !binding.bReadFailed) {
    return false;
  }
  // Held changes only matter once something is to be read: repeating the present filter does not
  // throw.
  if (binding.hasHeldChanges()) {
    throw new Error(`Cannot ${operation} due to pending changes`);
  }
  return true;
}

function isSame(next: unknown, present: unknown): boolean {
  return _Helper.deepEqual(next, present);
}

function readAnew(
  binding: ODataListBinding,
  reason: 'Filter' | 'Sort',
  clearsSelection = false,
): void {
  // The options were derived from the former filters and sorters. They are dropped also while
  // suspended, since the reading that follows on resume needs new ones.
  binding.oQueryOptionsPromise = undefined;
  binding.setResetViaSideEffects(true);
  // Nothing is read while suspended. The reason is noted, and resuming fires the refresh with it.
  if (binding.isRootBindingSuspended()) {
    binding.setResumeChangeReason(reason);
    return;
  }
  if (startAnew(binding.oModel)) {
    return;
  }
  binding.createReadGroupLock(binding.getGroupId(), true);
  listOptions.readAnew(binding, reason, clearsSelection);
}
