/**
 * The parts of an entity that the client has created, once it is saved. The server has made rows of its own of those
 * that were sent with it: what the user goes on typing into the former ones belongs there. Those that were added
 * meanwhile are created now.
 */

import type { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { Entity } from '../lib/cache/types.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import type { ODataModel } from '../ODataModel.ts';

/** Answers the row of the entity as soon as the lists below it can be asked for theirs. */
type FindOwner = () => SyncPromise<Context>;

/** By the path of their list. */
type Parts = Record<string, Entity[]>;

/** How many milliseconds the next save waits for a list to which new elements are to go. */
const PATIENCE = 10_000;

const createdParts = {
  /** The list has the answer, and its control is about to take the rows over from the former ones. */
  settle(list: ODataListBinding): void {
    const owner: Entity | undefined = (list.oContext as Context | null)?.getValue();
    const parts = _Helper.getPrivateAnnotation<Parts>(owner ?? {}, 'parts', {});
    const elements = parts[list.sPath] ?? [];
    const sent = elements.filter((element) => !_Helper.isUnsent(element));
    const rows = list.getAllCurrentContexts();
    if (sent.length > rows.length) {
      return; // they are not in the answer
    }
    for (const [element, row] of pairWithRows(sent, rows)) {
      getContext(element)?.moveTo({ row });
    }
    createLate(list, elements);
  },

  /** Also where no list shows the parts, or has yet to read them. */
  follow(model: ODataModel, findOwner: FindOwner, parts: Parts): void {
    for (const [path, elements] of Object.entries(parts)) {
      const sent = elements.filter((element) => !_Helper.isUnsent(element));
      const findParts = () => findOwner().then((owner) => findList(owner, path, elements));
      let rows: SyncPromise<Map<Entity, Context>> | undefined;
      const findRows = () => {
        // once for all, as they are told apart by what was sent
        rows ??= findParts()
          .then((list) => list.requestContexts())
          .then((contexts) => pairWithRows(sent, contexts));
        return rows;
      };

      for (const element of sent) {
        const context = getContext(element);
        const findRow = () =>
          findRows().then((found) => {
            if (!found.has(element)) {
              throw new Error(`The server has no row for ${context}`);
            }
            return found.get(element)!;
          });
        if (!isSettled(element)) {
          context?.moveTo({ findRow });
        }
        createdParts.follow(model, findRow, _Helper.getNestedCreates(element));
      }
      const late = elements.filter(isLate);
      for (const element of late) {
        const context = getContext(element);
        // its field may still have the focus, but the list is about to be read without it
        context?.moveTo({ body: getBody(element) });
        context?.getList()?.removeCreated(context);
      }
      if (late.length > 0) {
        const endWait = countAsPending(model, late[0]!);
        findParts()
          .then((list) => {
            createLate(list, elements);
            list._fireChange({ reason: 'Add' });
          })
          .catch(model.getReporter())
          .finally(endWait);
      }
    }
  },
};
export default createdParts;

function getContext(element: Entity): Context | undefined {
  return _Helper.getPrivateAnnotation(element, 'context');
}

function isSettled(element: Entity): boolean {
  const successor = getContext(element)?.oSuccessor;
  return !!successor && 'row' in successor;
}

/** Whether it was added when the others had left, and is yet to be created. */
function isLate(element: Entity): boolean {
  return _Helper.isUnsent(element) && !isSettled(element);
}

/** Who asks whether all is saved has to hear of the element, though the list above is still to be read. */
function countAsPending(model: ODataModel, element: Entity): () => void {
  const groupId: string = _Helper.getPrivateAnnotation(element, 'transient')!;
  if (!model.isApiGroup(groupId)) {
    return () => {};
  }
  const groupLock = model.lockGroup(groupId, createdParts, true, true);
  // a link that has broken since must not hold up the next save
  const patience = setTimeout(() => groupLock.unlock(true), PATIENCE);
  return () => {
    clearTimeout(patience);
    groupLock.unlock(true);
  };
}

function getBody(element: Entity): Entity {
  return _Helper.getPrivateAnnotation(element, 'postBody');
}

function findList(owner: Context, path: string, elements: Entity[]): ODataListBinding {
  const { oModel: model } = owner;
  const shown = model.getDependentBindings(owner).find((each) => each.getPath() === path);
  const names = elements
    .map(getBody)
    .flatMap((body) => Object.keys(body).filter((name) => !Array.isArray(body[name])));
  const $select = [...new Set(names)];
  return (shown ?? model.bindList(path, owner, [], [], { $select })) as ODataListBinding;
}

/** The server may answer in another order, and with values of its own: those that have most in common belong together. */
function pairWithRows(elements: Entity[], contexts: Context[]): Map<Entity, Context> {
  const rows = contexts.filter((row) => row.isTransient() === undefined);
  const pairs = elements.flatMap((element, index) => {
    const sent = Object.entries(getBody(element));
    return rows.map((row, position) => ({
      element,
      row,
      common: sent.filter(([name, value]) => row.getValue()[name] === value).length,
      distance: Math.abs(index - position),
    }));
  });
  pairs.sort((a, b) => b.common - a.common || a.distance - b.distance);

  const found = new Map<Entity, Context>();
  const taken = new Set<Context>();
  for (const { element, row } of pairs) {
    if (!found.has(element) && !taken.has(row)) {
      found.set(element, row);
      taken.add(row);
    }
  }
  return found;
}

/** They stay on the same side of the others, where the list knows its end. */
function createLate(list: ODataListBinding, elements: Entity[]): void {
  const end = elements.findLastIndex((element) => !_Helper.isUnsent(element)) + 1;
  const fromInside = [...elements.slice(end), ...elements.slice(0, end).reverse()];
  for (const element of fromInside.filter(isLate)) {
    const isAtEnd = list.isLengthFinal() && elements.indexOf(element) >= end;
    const row = list.createInPlaceOf(getContext(element), getBody(element), isAtEnd);
    row
      .created()!
      .then(
        _Helper.getPrivateAnnotation(element, 'resolve'),
        _Helper.getPrivateAnnotation(element, 'reject'),
      );
  }
}
