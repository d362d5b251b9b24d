/**
 * The contexts of entities that list bindings have made and still show beside the rows of the server,
 * by the path of the collection and an id that tells bindings of the same collection apart.
 */
import { BaseObject } from '../../../base/BaseObject.ts';
import { declareClass } from '../../../base/declareClass.ts';
import type { Context } from './Context.ts';

/** Shown in this order, at the start of their list or at its end. */
interface CreatedContexts extends Array<Context> {
  bAtEnd?: boolean;
}

export interface CacheInfo {
  cachePath: string;
  listID: string;
}

export class _CreatedContextsCache extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.model.odata.v2._CreatedContextsCache');
  }

  /** Holds no empty lists, and no paths without lists. */
  mCache: Record<string, Record<string, CreatedContexts>> = {};

  /** The first context of a list decides where the list stands. */
  addContext(context: Context, cachePath: string, listID: string, atEnd?: boolean): void {
    const lists = (this.mCache[cachePath] ??= {});
    let contexts = lists[listID];
    if (!contexts) {
      contexts = lists[listID] = Object.assign([], { bAtEnd: !!atEnd });
    }
    if (atEnd) {
      contexts.push(context);
    } else {
      contexts.unshift(context);
    }
  }

  findAndRemoveContext(context: Context): void {
    const info = this.getCacheInfo(context);
    if (info) {
      this.removeContext(context, info.cachePath, info.listID);
    }
  }

  /** The context of the created entity to which the path leads. */
  findCreatedContext(path: string): Context | undefined {
    return Object.values(this.mCache)
      .flatMap((lists) => Object.values(lists).flat())
      .find((context) => path.startsWith(context.getPath()));
  }

  getCacheInfo(context: Context): CacheInfo | undefined {
    for (const [cachePath, lists] of Object.entries(this.mCache)) {
      for (const [listID, contexts] of Object.entries(lists)) {
        if (contexts.includes(context)) {
          return { cachePath, listID };
        }
      }
    }
    return undefined;
  }

  getContexts(cachePath: string, listID: string): Context[] {
    return this.mCache[cachePath]?.[listID]?.slice() ?? [];
  }

  isAtEnd(cachePath: string, listID: string): boolean | undefined {
    return this.mCache[cachePath]?.[listID]?.bAtEnd;
  }

  removeContext(context: Context, cachePath: string, listID: string): void {
    const lists = this.mCache[cachePath];
    const contexts = lists[listID];
    contexts.splice(contexts.indexOf(context), 1);
    if (!contexts.length) {
      delete lists[listID];
    }
    if (!Object.keys(lists).length) {
      delete this.mCache[cachePath];
    }
  }

  /** A collection has another path when the entity above it gets its key. */
  movePath(oldPath: string, newPath: string): void {
    const lists = this.mCache[oldPath];
    if (lists) {
      delete this.mCache[oldPath];
      this.mCache[newPath] = lists;
    }
  }

  /** The server's next answer has the saved ones among its rows. Answers them. */
  removePersistedContexts(cachePath: string, listID: string): Context[] {
    const saved = this.getContexts(cachePath, listID).filter(
      (context) => context.isTransient() === false,
    );
    for (const context of saved) {
      context.resetCreatedPromise();
      this.removeContext(context, cachePath, listID);
    }
    return saved;
  }
}
export default _CreatedContextsCache;
