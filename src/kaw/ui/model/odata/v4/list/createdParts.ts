/**
 * The parts of an entity that the client has created, once it is saved. The server has made rows of its own of those
 * that were sent with it: what the user goes on typing into the former ones belongs there. Those that were added
 * meanwhile are created now.
 */

import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { Entity } from '../lib/cache/types.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import type { ODataModel } from '../ODataModel.ts';

/** Answers the row of the entity as soon as the lists below it can be asked for theirs. */
type FindOwner = () => SyncPromise<Context>;

const createdParts = {
  /** The parts are given by the path of their list. */
  follow(model: ODataModel, findOwner: FindOwner, parts: Record<string, Entity[]>): void {
    for (const [path, elements] of Object.entries(parts)) {
      const unsent = elements.filter(_Helper.isUnsent);
      const sent = elements.filter((element) => !unsent.includes(element));
      const findParts = () => findOwner().then((owner) => findList(owner, path, elements));
      let rows: SyncPromise<Map<Entity, Context>> | undefined;
      const findRows = () => {
        // once for all, as they are told apart by what was sent
        rows ??= findParts().then((list) => pairWithRows(sent, list));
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
        context?.moveTo({ findRow });
        createdParts.follow(model, findRow, _Helper.getNestedCreates(element));
      }
      for (const element of unsent) {
        // its field may still have the focus
        getContext(element)?.moveTo({ body: getBody(element) });
      }
      if (unsent.length > 0) {
        findParts()
          .then((list) => createLate(list, unsent))
          .catch(model.getReporter());
      }
    }
  },
};
export default createdParts;

function getContext(element: Entity): Context | undefined {
  return _Helper.getPrivateAnnotation(element, 'context');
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
function pairWithRows(
  elements: Entity[],
  list: ODataListBinding,
): SyncPromise<Map<Entity, Context>> {
  return SyncPromise.resolve(list.requestContexts()).then((contexts) => {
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
  });
}

function createLate(list: ODataListBinding, elements: Entity[]): void {
  for (const element of elements) {
    const row = list.create(getBody(element));
    getContext(element)?.moveTo({ row });
    row
      .created()!
      .then(
        _Helper.getPrivateAnnotation(element, 'resolve'),
        _Helper.getPrivateAnnotation(element, 'reject'),
      );
  }
}
