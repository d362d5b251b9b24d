/** A row as a node of a tree. Lists that show none have no nodes that could be expanded or moved. */
import type { Context } from '../Context.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

export interface Move {
  /** Null makes the node a root. */
  parent?: Context | null;
  nextSibling?: Context | null;
}

/** Null where there is none; nothing where only the service could tell. */
type Relative = Context | null | undefined;

const hierarchy = {
  // The answer has three values: true, false, or undefined for a node that can't be expanded at
  // all. Both expand() and collapse() test for undefined first, so treating it like false would
  // lose the "Not expandable" error.
  isExpanded(context: Context): boolean | undefined {
    return context.getProperty('@$zt5.node.isExpanded');
  },

  expand(context: Context, all?: boolean): Promise<void> {
    // While the list is waiting for this node, nothing is decided. The state is looked at afresh
    // afterwards, so a node that is expanded by then ends quietly, whereas without a wait the same
    // state throws.
    const waiting = context.getList()?.whenBack(context);
    if (waiting) {
      return Promise.resolve(
        waiting.then(() => {
          const isExpanded = context.isExpanded();
          // it may be a leaf by now, of which there is nothing more to show
          return isExpanded === undefined || (isExpanded && !all)
            ? undefined
            : hierarchy.expand(context, all);
        }),
      );
    }
    const isExpanded = context.isExpanded();
    if (isExpanded === undefined) {
      throw new Error(`Not expandable: ${context}`);
    }
    if (isExpanded && !all) {
      throw new Error(`Already expanded: ${context}`);
    }
    const list = treeOf(context);
    // An expanded node gets here only with "all". It is collapsed first, so that the expansion
    // below starts from a closed node and not from one that is partly open.
    if (isExpanded) {
      list.collapse(context, false, true);
    }
    // One level shows just the children. The largest safe integer works as "no limit", since no
    // tree is that deep.
    const levels = all ? Number.MAX_SAFE_INTEGER : 1;
    return Promise.resolve(list.expand(context, levels)).then(() => undefined);
  },

  collapse(context: Context, all?: boolean): void {
    const waiting = context.getList()?.whenBack(context);
    if (waiting) {
      // The caller has no promise to watch, so a failure after the wait goes to the model's
      // reporter, while the errors below are thrown straight at the caller. A node that is no
      // longer expanded is left alone.
      waiting
        .then(() => context.isExpanded() && hierarchy.collapse(context, all))
        .catch(context.oModel.getReporter());
      return;
    }
    // A node at level 0 is refused as not expandable, even if its own state says that it is
    // expanded.
    const isTotal = context.getProperty('@$zt5.node.level') === 0;
    const isExpanded = isTotal ? undefined : context.isExpanded();
    if (isExpanded === undefined) {
      throw new Error(`Not expandable: ${context}`);
    }
    if (!isExpanded) {
      throw new Error(`Already collapsed: ${context}`);
    }
    treeOf(context).collapse(context, all);
  },

  move(context: Context, { parent, nextSibling }: Move): Promise<void> {
    if (parent === undefined && nextSibling === undefined) {
      return Promise.resolve();
    }
    const list = treeOf(context);
    // Null and undefined drop out here, so a move to the root, or one without a sibling, only
    // looks at the nodes that are really there.
    const involved = [context, parent, nextSibling].filter((node) => !!node);
    for (const node of involved) {
      node.getLiveBinding();
    }
    // The whole move starts over after the wait, because the checks below must judge the nodes as
    // they are then.
    const waiting = list.whenBack(...involved);
    if (waiting) {
      return Promise.resolve(waiting.then(() => hierarchy.move(context, { parent, nextSibling })));
    }
    if (!isNode(context)) {
      throw new Error(`Cannot move ${context}`);
    }
    if (parent && !isNode(parent)) {
      throw new Error(`Cannot move to ${parent}`);
    }
    // A sibling alone is not enough, as with { nextSibling: x }. Null passes, since it asks for a
    // root.
    if (parent === undefined) {
      throw new Error(`Cannot move ${context} without a parent`);
    }
    // Below itself or one of its own descendants, the node would close a circle and lose its
    // connection to the root.
    if (parent === context || context.isAncestorOf(parent)) {
      throw new Error(`Unsupported parent context: ${parent}`);
    }
    return Promise.resolve(list.move(context, parent, nextSibling)).then(() => undefined);
  },

  getParent(context: Context): Relative {
    return treeOf(context).fetchOrGetParent(context) as Relative;
  },

  requestParent(context: Context): Promise<Relative> {
    return whenSettled(context, (list) => list.fetchOrGetParent(context, true));
  },

  /** The next one, or with -1 the one before. */
  getSibling(context: Context, offset?: number): Relative {
    return treeOf(context).fetchOrGetSibling(context, offset) as Relative;
  },

  requestSibling(context: Context, offset?: number): Promise<Relative> {
    return whenSettled(context, (list) => list.fetchOrGetSibling(context, offset, true));
  },

  isAncestorOf(context: Context, other: Context | null | undefined): boolean {
    return treeOf(context).isAncestorOf(context, other);
  },
};
export default hierarchy;

function treeOf(context: Context): ODataListBinding {
  const list = context.getList();
  if (!list?.mParameters.$$aggregation) {
    throw new Error('Missing recursive hierarchy');
  }
  return list;
}

/** A node that is being moved has other neighbours afterwards, and none while its tree is read again. */
function whenSettled(
  context: Context,
  find: (list: ODataListBinding) => Relative | PromiseLike<Relative>,
): Promise<Relative> {
  // On the first call a missing hierarchy throws directly and does not reject the promise, so
  // callers of requestParent() and requestSibling() must expect both.
  const list = treeOf(context);
  const { oLatestRefresh: refresh } = list;
  // After a refresh the check runs again from the start, so another refresh that has begun
  // meanwhile is waited for too.
  return Promise.resolve(
    refresh?.isPending() ? refresh.then(() => whenSettled(context, find)) : find(list),
  );
}

function isNode(context: Context): boolean {
  // The comparison is with undefined because 0 is a valid index, which a test for truth would
  // refuse.
  return context.iIndex !== undefined && !context.isDeleted() && !context.isTransient();
}
