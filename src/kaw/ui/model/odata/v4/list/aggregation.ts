/** Sets what a list adds up, or the tree that it shows. */
import type { BindingParameters } from '../../../Binding.ts';
import type { _Cache } from '../lib/_Cache.ts';
import _Helper from '../lib/_Helper.ts';
import type { MeasureRange, RangeCache } from '../lib/_MinMaxHelper.ts';
import type { Aggregate, Aggregation } from '../lib/aggregation/Aggregation.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

/** A column as an analytical control describes it: a measure has `total`, a dimension has not. */
export interface AnalyticalItem extends Omit<Aggregate, 'name'> {
  name: string;
  /** The name of the value in the rows. */
  as?: string;
  total?: boolean;
  grouped?: boolean;
  inResult?: boolean;
  visible?: boolean;
}

export interface AnalyticalInfo {
  measureRangePromise: Promise<MeasureRange | undefined>;
}

const aggregation = {
  // The checks that throw come before the parameters are applied, so a refused call leaves these
  // as they were. Without a next value $$aggregation is dropped.
  set(binding: ODataListBinding, next?: Aggregation): void {
    const { $$aggregation: current, ...others } = binding.mParameters;
    binding.checkTransient();
    if (binding.hasFilterNone()) {
      throw new Error('Cannot combine Filter.NONE with $$aggregation');
    }
    if (binding.hasHeldChanges()) {
      throw new Error('Cannot set $$aggregation due to pending changes');
    }
    const isTreeNow = !!current?.hierarchyQualifier;
    const isTreeNext = !!next?.hierarchyQualifier;
    // Kept contexts are in the way only where a tree starts or ends; going from one tree to
    // another passes.
    if (isTreeNow !== isTreeNext && binding.getKeepAlivePredicates().length > 0) {
      throw new Error('Cannot set $$aggregation due to a kept-alive context');
    }
    const parameters: BindingParameters = { ...others };
    if (next) {
      parameters.$$aggregation = _Helper.clone(next);
    }
    binding.applyParameters(parameters, '');
  },

  update(binding: ODataListBinding, items: AnalyticalItem[]): AnalyticalInfo | undefined {
    const next: Required<Pick<Aggregation, 'aggregate' | 'group'>> & Aggregation = {
      aggregate: {},
      group: {},
    };
    // The new value replaces the former one as a whole, so the search has to be carried over;
    // whatever else was set is lost.
    const { search } = binding.mParameters.$$aggregation ?? {};
    if (search) {
      next.search = search;
    }
    for (const item of items) {
      // The presence of the key decides, not its value: total: false still makes a measure.
      if (!('total' in item)) {
        // With grouped: false and neither inResult nor visible, a dimension is left out; without
        // the grouped key it is always in.
        if (!('grouped' in item) || item.inResult || item.visible) {
          next.group[item.name] = {};
        }
        continue;
      }
      if ('grouped' in item) {
        throw new Error(`Both dimension and measure: ${item.name}`);
      }
      // The alias becomes the key: name "Amount" with as "Sum" gives Sum: { name: "Amount" },
      // without as it gives Amount: {}.
      next.aggregate[item.as ?? item.name] = {
        ...(item.as && { name: item.name }),
        ...(item.min && { min: true }),
        ...(item.max && { max: true }),
        ...(item.with && { with: item.with }),
      };
    }

    binding.bHasAnalyticalInfo = true;
    aggregation.set(binding, next);
    if (!items.some(({ min, max }) => min || max)) {
      return undefined;
    }
    // The cache promise is read only once the root binding has resumed, so the range comes from
    // the cache that is current then. Where there is none, it is undefined.
    return {
      measureRangePromise: Promise.resolve(
        binding
          .getRootBindingResumePromise()
          .then(() => binding.oCachePromise)
          .then((cache: _Cache | null) => (cache as RangeCache | null)?.getMeasureRangePromise()),
      ),
    };
  },
};
export default aggregation;
