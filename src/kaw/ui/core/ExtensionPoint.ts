/** A named place in a view that others may fill. Where nobody does, it shows its default content. */
import type { ManagedObject } from '../base/ManagedObject.ts';
import type { IdScope } from './mvc/view/types.ts';

/** What the class of a provider gets to its `applyExtensionPoint`. */
export interface ExtensionPointEntry {
  /** Dotted name or path of the provider's module. */
  providerClass: string;
  view: IdScope;
  name: string;
  createDefault(): PromiseLike<ManagedObject[]>;
  /** Where the controls belong; the control is set once it exists. */
  targetControl?: ManagedObject;
  aggregationName: string;
  index: number;
}

/** Answers the provider's class for the extension points of a view, or nothing. */
type FindProvider = (view: IdScope) => string | undefined;

let findProvider: FindProvider | null = null;

const ExtensionPoint = {
  registerExtensionProvider(find: FindProvider | null): void {
    findProvider = find;
  },

  /** The entry for a provider, else the default content. A provider needs an aggregation to fill. */
  _factory(
    view: IdScope,
    name: string,
    createDefault: ExtensionPointEntry['createDefault'],
    aggregationName: string | undefined,
  ): ExtensionPointEntry | PromiseLike<ManagedObject[]> {
    const providerClass = aggregationName && findProvider?.(view);
    return providerClass
      ? { providerClass, view, name, createDefault, aggregationName, index: 0 }
      : createDefault();
  },
};

export default ExtensionPoint;
