/**
 * The child in which the user is working stays with its entry when a list changes around it, and so do
 * the focus and what is typed. Otherwise the next keys would go to the entry that takes its place.
 */
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Context } from '../Context.ts';
import type { ContextList } from '../ListBinding.ts';
import entryPlaces from './entryPlaces.ts';

export interface Place {
  child: ManagedObject;
  /** Of its entry among the present ones. */
  index: number;
}

const focusedChild = {
  /**
   * Where others have changed the data, so that the entry in which the user is typing belongs to a later page or no
   * longer fits the filters, it stays behind those that are due: the text would go with it.
   */
  keepTyped(object: ManagedObject, aggregationName: string, contexts: ContextList): ContextList {
    const info = object.mBindingInfos[aggregationName];
    const child = object._findFocusedChild?.(aggregationName);
    const present = child && entryPlaces.findTyped(info, child);
    return present && !contexts.includes(present) ? [...contexts, present] : contexts;
  },

  /**
   * To be called before children end or move on to other entries. Answers nothing where no child has the focus,
   * or can stay: its entry is gone, or a factory makes the children anew. `canStay` tells whether one that a
   * factory has made is left alone, or brought to the place of its entry.
   */
  find(
    object: ManagedObject,
    aggregationName: string,
    contexts: Context[],
    canStay: (child: ManagedObject, index: number) => boolean,
  ): Place | undefined {
    const info = object.mBindingInfos[aggregationName];
    const child = object._findFocusedChild?.(aggregationName);
    const context = child?.getBindingContext(info.model);
    const index = child ? entryPlaces.find(info, child, contexts) : -1;
    if (child && index >= 0) {
      if (info.template || canStay(child, index)) {
        return { child, index };
      }
      // listeners look there for the entry for which the text was typed
      child.setBindingContext(contexts[index], info.model);
    }
    child?._endTyping?.(info.model, !!context && index < 0);
    return undefined;
  },
};

export default focusedChild;
