/** Binds an aggregation to a hierarchy: its root entries, and the entries below each entry. */
import { declareClass } from '../base/declareClass.ts';
import type { EventHandler } from '../base/EventProvider.ts';
import asList from './asList.ts';
import { Binding, type BindingParameters } from './Binding.ts';
import type { Context } from './Context.ts';
import { Filter } from './Filter.ts';
import type FilterType from './FilterType.ts';
import type { Filters, MaybeContext, Model, Sorters } from './Model.ts';
import type { Sorter } from './Sorter.ts';
import type { FilterNode } from './toFilterTree.ts';

const FILTER_EVENT = '_filter';

/**
 * Keeps the filters, the sorters and the filter event; reading the hierarchy and applying filters
 * is left to subclasses.
 */
export abstract class TreeBinding extends Binding {
  static {
    declareClass(this, 'kaw.ui.model.TreeBinding', {
      metadata: {
        abstract: true,
        publicMethods: ['getRootContexts', 'getNodeContexts', 'hasChildren', 'filter'],
      },
    });
  }

  /**
   * Starts empty, since the filters given to the constructor go to `aApplicationFilters`.
   */
  declare aFilters: Filter[];
  declare aApplicationFilters: Filter[];
  declare aSorters: Sorter[];
  /**
   * Stays null after construction until a subclass sets it, and `getFilterInfo` answers null as
   * long as it does.
   */
  declare oCombinedFilter: Filter | null | undefined;
  /** The entry at the path itself is the only root, instead of those below it. */
  declare bDisplayRootNode: boolean;

  constructor(
    model: Model,
    path: string,
    context?: MaybeContext,
    filters?: Filters,
    parameters?: BindingParameters,
    sorters?: Sorters,
  ) {
    super(model, path, context, parameters);
    Filter.checkFilterNone(filters);
    this.aFilters = [];
    // `asList` hands an array back as it is, so this is the caller's own array and changing it in
    // place changes the caller's too. A single filter becomes a list of one, and undefined an
    // empty list.
    this.aApplicationFilters = asList(filters);
    this.aSorters = asList(sorters);
    this.oCombinedFilter = null;
    // Just the boolean `true` turns this on; a truthy value such as 1 or 'true' leaves it off.
    this.bDisplayRootNode = parameters?.displayRootNode === true;
  }

  abstract getRootContexts(startIndex?: number, length?: number): Context[];
  abstract getNodeContexts(context: Context, startIndex?: number, length?: number): Context[];
  abstract hasChildren(context?: Context | null): boolean;
  abstract filter(filters?: Filters, filterType?: FilterType): this;

  /** The number of all entries, where the binding knows it. */
  getCount(): number | undefined {
    // Undefined means that the number is unknown, which callers must tell apart from 0, an empty
    // hierarchy.
    return undefined;
  }

  /** The combined filter as an expression tree. */
  getFilterInfo(includeOrigin?: boolean): FilterNode | null {
    return this.oCombinedFilter?.getAST(includeOrigin) ?? null;
  }

  attachFilter(handler: EventHandler, listener?: object): this {
    return this.attachEvent(FILTER_EVENT, handler, listener);
  }

  detachFilter(handler: EventHandler, listener?: object): this {
    return this.detachEvent(FILTER_EVENT, handler, listener);
  }

  /**
   * Nothing in this class calls this, so listeners hear of a filter change when a subclass fires
   * it.
   */
  _fireFilter(parameters?: object): void {
    this.fireEvent(FILTER_EVENT, parameters);
  }
}
export default TreeBinding;
