/**
 * Lists that show the same rows out of the data of a binding above them, such as a table and a summary of it. What one of
 * them adds or takes out is at once in all, or their places would no longer be those of the data.
 */
import { Context } from '../Context.ts';
import type { _Cache } from '../lib/_Cache.ts';
import { _GroupLock } from '../lib/_GroupLock.ts';
import _Helper from '../lib/_Helper.ts';
import type { AnyBinding } from '../ODataBinding.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

const sharedRows = {
  /**
   * What tells the others that the list has added a row or taken one out, also when it has gone on to other data. Where
   * many rows leave or come back at once, the controls follow only when all have done so.
   */
  connect(binding: ODataListBinding): (reason: 'Add' | 'Change' | 'Remove') => void {
    const findOthers = watch(binding);
    return (reason) => {
      for (const other of findOthers()) {
        if (other.isRootBindingSuspended()) {
          other.setResumeChangeReason('Change');
        } else {
          followData(other);
          if (reason === 'Change') {
            other._fireChange({ reason });
          } else {
            other.fireChangeLater(reason);
          }
        }
      }
    };
  },

  /** The contexts of the others for the row. Forms may show them, so that they have to last as long as it can come back. */
  findTwins(binding: ODataListBinding, path: string): Context[] {
    return watch(binding)().flatMap(
      (other) => other.aContexts.find((context) => context?.getPath() === path) ?? [],
    );
  },

  /** The server has given a row its key. */
  adjustOthers(binding: ODataListBinding, path: string, predicate: string): void {
    const transientPredicate = path.slice(_Helper.getPredicateIndex(path));
    for (const twin of sharedRows.findTwins(binding, path)) {
      (twin.getBinding() as ODataListBinding).adjustPredicate(transientPredicate, predicate, twin);
    }
  },

  /** The list's own context for a row that another one has created. */
  adopt(binding: ODataListBinding, path: string, creator: Context): Context {
    const context =
      binding.mPreviousContextsByPath[path] ??
      Context.create(binding.oModel, binding, path, -1, creator.oSyncCreatePromise);
    context.isAtEnd = creator.isAtEnd;
    context.bInactive = creator.bInactive;
    return context;
  },
};
export default sharedRows;

/** All contexts go on, also that of a row which leaves the page now: a form may show it. */
function followData(binding: ODataListBinding): void {
  const { length } = binding.aContexts;
  binding.reset();
  binding.fetchContexts(0, length + 1, 0, _GroupLock.$cached).catch(binding.oModel.getReporter());
}

function watch(binding: ODataListBinding): () => ODataListBinding[] {
  const path = binding.getResolvedPath();
  const data = binding.oCache === null ? getData(binding) : undefined;
  const isOther = (other: AnyBinding): other is ODataListBinding =>
    other !== binding &&
    other.oCache === null &&
    'aContexts' in other &&
    other.getResolvedPath() === path &&
    getData(other) === data;
  return () => (data ? binding.oModel.getAllBindings().filter(isOther) : []);
}

function getData(binding: AnyBinding): _Cache | undefined {
  return binding.withCache((cache) => cache, '', true).getResult();
}
