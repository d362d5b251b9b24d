/*
 * Marks the context of a row as one to keep, and decides whether a context counts as kept. Setting
 * the mark first goes through its refusals, then writes the flag and the callback to the context,
 * and tells the list last. Messages are requested on the side, with failures going to the model's
 * reporter. The decision looks at more than the mark: a row whose selection differs from that of
 * its header can count as well.
 */
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';

const MESSAGES = '@com.kaw.vocabularies.Common.v1.Messages';

/** Contexts of rows that stay when their list is read anew, or no longer has the row. */
const keepingAlive = {
  set(
    context: Context,
    isKeepAlive: boolean,
    onBeforeDestroy?: () => void,
    requestsMessages?: boolean,
  ): void {
    // Switching off stays possible for a deleted row, but a transient one is refused either way.
    if (context.isTransient() || (isKeepAlive && context.isDeleted())) {
      throw new Error(`Unsupported context: ${context}`);
    }
    _Helper.getPredicateIndex(context.getPath());
    const list = context.getList();
    if (!list) {
      throw new Error(`Unsupported context: ${context}`);
    }
    list.checkKeepAlive(context, isKeepAlive);

    if (isKeepAlive && requestsMessages) {
      if (!context.oModel.bAutoExpandSelect) {
        throw new Error('Missing parameter autoExpandSelect at model');
      }
      // The flag is set before the request, so that whatever this runs already finds the context
      // kept.
      context.bKeepAlive = true;
      requestMessages(context);
    }
    context.bKeepAlive = isKeepAlive;
    // Switching off drops the callback, even if one was passed along.
    context.fnOnBeforeDestroy = isKeepAlive ? onBeforeDestroy : undefined;
    list.onKeepAliveChanged(context);
  },

  isEffective(context: Context): boolean {
    if ((context.isKeepAlive() || context.bAwaitsReplacement) && !context.isDeleted()) {
      return true;
    }
    const list = context.getList();
    const header = list?.oHeaderContext;
    // Only the last segment is searched for a key: "/A(1)/B(2)" passes, "/A(1)/B" does not,
    // although it has a bracket further up.
    const path = context.getPath();
    // A row that agrees with the header can be recreated from it, but one deselected under a
    // selected header would lose that choice.
    return (
      !!header &&
      header.isSelected() !== context.isSelected() &&
      !list.bSharedRequest &&
      (!!list.mParameters?.$$ownRequest || !list.bRelative) &&
      !_Helper.isDataAggregation(list.mParameters) &&
      path.includes('(', path.lastIndexOf('/'))
    );
  },
};
export default keepingAlive;

/** With the path to the messages selected, each reading of the entity brings them. */
function requestMessages(context: Context): void {
  const { oModel: model } = context;
  const metaPath = _Helper.getMetaPath(context.getPath());
  model
    .getMetaModel()
    .fetchObject(`${metaPath}/${MESSAGES}/$Path`)
    .then((path: string | undefined) => {
      if (!path) {
        throw new Error(`Missing ${MESSAGES}`);
      }
      // Without a binding, or without a path that its cache can use, nothing is read.
      return context.oBinding?.fetchIfChildCanUseCache(context, path, undefined, true);
    })
    .then((reducedPath) => (reducedPath ? context.fetchValue(reducedPath) : undefined))
    .catch(model.getReporter());
}
