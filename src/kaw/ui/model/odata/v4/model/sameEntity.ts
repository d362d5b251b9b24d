/**
 * Bindings that read the same entity apart, such as a list and a form that is bound to a path, each have a copy of it.
 * What the user changes or deletes in one place holds for all.
 */
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import changeRequests from '../lib/cache/changeRequests.ts';
import isGone from '../lib/cache/isGone.ts';
import type { Entity } from '../lib/cache/types.ts';
import type { SavedChange } from '../ModelInterface.ts';
import type { AnyBinding } from '../ODataBinding.ts';
import type { ODataContextBinding } from '../ODataContextBinding.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';

/** Brings what has become of an entity to bindings. */
export type News = (bindings: AnyBinding[]) => void;

const sameEntity = {
  findContexts(bindings: AnyBinding[], canonicalPath: string): Context[] {
    return bindings
      .map((binding) => binding.findContextForCanonicalPath(canonicalPath))
      .filter((context) => context !== undefined);
  },

  takeChange(model: ODataModel, change: SavedChange): void {
    tellAll(model, (bindings) => takeChange(bindings, change));
  },

  /** Of entities that have gone with one above them, only those matter that are shown. */
  forgetAll(model: ODataModel, canonicalPaths: string[]): void {
    const endOf = (path: string) => path.slice(path.lastIndexOf('('));
    const ends = new Set(canonicalPaths.map(endOf));
    // most rows tell by their keys that they are others
    const isPossible = (path: string) => !path.endsWith(')') || ends.has(endOf(path));
    const shown = new Set<string>();
    for (const binding of ends.size > 0 ? model.getAllBindings() : []) {
      const contexts = (binding as Partial<ODataParentBinding>).getOwnContexts?.() ?? [];
      for (const context of contexts.filter((each) => isPossible(each.getPath()))) {
        const path = context.fetchCanonicalPath();
        path.caught();
        if (path.isFulfilled()) {
          shown.add(path.getResult());
        }
      }
    }
    for (const path of canonicalPaths.filter((each) => shown.has(each))) {
      sameEntity.forget(model, path);
    }
  },

  /**
   * More may have gone with a node than its tree has read, so that the service is asked for the entities of the collection
   * that forms show.
   */
  forgetGone(model: ODataModel, collectionPath: string): void {
    const asked = new Set<string>();
    for (const { oCache: cache, formContexts } of model.getAllBindings()) {
      for (const context of cache ? formContexts : []) {
        const path = context.fetchCanonicalPath();
        path.caught();
        const canonicalPath = path.isFulfilled() ? path.getResult() : '';
        if (canonicalPath.startsWith(`${collectionPath}(`) && !asked.has(canonicalPath)) {
          asked.add(canonicalPath);
          isGone
            .ask(model.oRequestor, canonicalPath.slice(1) + cache!.getCustomQuery())
            .then((gone) => gone && sameEntity.forget(model, canonicalPath))
            .caught();
        }
      }
    }
  },

  /** The entity has been deleted, and with it all that was typed there. */
  forget(model: ODataModel, canonicalPath: string): void {
    tellAll(model, (bindings) => forget(bindings, canonicalPath));
    // whoever has typed there may show another entity by now
    for (const patch of [...model.oRequestor.patches]) {
      if (`/${patch.update.editUrl}` === canonicalPath) {
        patch.drop();
      }
    }
    for (const binding of model.getAllBindings()) {
      // what is on its way can still have the entity
      const reading = binding.getRunningRead();
      if (reading) {
        model.oRequestor.deletions
          .untilKeyIsTaken(canonicalPath.slice(1), reading)
          .then(() => forget([binding], canonicalPath))
          .caught();
      }
    }
  },

  /**
   * News reach only the new data of a binding that reads again. The answer ends this watch, and with true it brings
   * them to the former data, where the binding has gone back to these.
   */
  watch(binding: AnyBinding): (hasGoneBack: boolean) => void {
    const { missedNews } = binding.oModel;
    const missed: News[] = [];
    missedNews.add(missed);

    return (hasGoneBack) => {
      missedNews.delete(missed);
      for (const news of hasGoneBack ? missed : []) {
        news([binding]);
      }
    };
  },
};
export default sameEntity;

function tellAll(model: ODataModel, news: News): void {
  for (const missed of model.missedNews) {
    missed.push(news);
  }
  news(model.getAllBindings());
}

function takeChange(
  bindings: AnyBinding[],
  { editUrl, entity, data, formerETag }: SavedChange,
): void {
  const { '@odata.etag': newETag } = data;
  // "*" stands for the state after another change of the same batch
  const isRecent = (other: Entity) => [formerETag, newETag, '*'].includes(other['@odata.etag']);

  const update = (context: Context, change: Entity) => {
    const other: Entity | undefined = context.getValue();
    if (other && other !== entity) {
      const { '@odata.etag': _newETag, ...values } = change;
      // with the new ETag, values that somebody else has replaced since would count as known
      context.patch(_Helper.clone(isRecent(other) || isCovered(other, change) ? change : values));
    }
  };

  for (const context of sameEntity.findContexts(bindings, `/${editUrl}`)) {
    update(context, data);
  }
  for (const binding of bindings) {
    binding.outdateHidden(`/${editUrl}`, entity);
    const ownedValue = binding.oCache?.ownedValue;
    const context = (binding as Partial<ODataContextBinding>).oElementContext;
    if (context && ownedValue?.isPartOf(editUrl)) {
      ownedValue.follow(formerETag, newETag);
      update(context, { ...ownedValue.findIn(data), ...(newETag && { '@odata.etag': newETag }) });
    }
  }
}

function forget(bindings: AnyBinding[], canonicalPath: string): void {
  for (const context of sameEntity.findContexts(bindings, canonicalPath)) {
    context.withCache((cache, path) => changeRequests.drop(cache, path), '', true).caught();
  }
  for (const binding of bindings) {
    binding.outdateHidden(canonicalPath);
    binding.onDelete(canonicalPath);
  }
}

function isCovered(entity: Entity, data: Entity): boolean {
  return Object.keys(entity).every((name) => name.includes('@') || name in data);
}
