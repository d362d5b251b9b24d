/** The sorters and filters of a list binding. The server applies them, or the binding where all rows are here. */
import { Filter } from '../../../Filter.ts';
import FilterProcessor from '../../../FilterProcessor.ts';
import type FilterType from '../../../FilterType.ts';
import type { Filters } from '../../../Model.ts';
import type { Sorter } from '../../../Sorter.ts';
import ODataUtils from '../../ODataUtils.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

export class Criteria {
  private readonly binding: ODataListBinding;

  constructor(binding: ODataListBinding) {
    this.binding = binding;
  }

  /** Has them fit the type of the rows. */
  prepare(): void {
    const { binding } = this;
    if (!binding.isResolved()) {
      return;
    }
    binding.oEntityType = binding._getEntityType();
    binding.addComparators(binding.aSorters, true);
    binding.addComparators(binding.aFilters);
    binding.addComparators(binding.aApplicationFilters);
    binding.oCombinedFilter = FilterProcessor.combineFilters(
      binding.aFilters,
      binding.aApplicationFilters,
    );
    if (!binding.useClientMode()) {
      binding.createSortParams(binding.aSorters);
      binding.createFilterParams(binding.oCombinedFilter);
    }
  }

  /** Answers whether the binding is in use, and so follows the new order. */
  sort(sorters: Sorter[]): boolean {
    const { binding } = this;
    binding.bIgnoreSuspend = true;
    binding.aSorters = sorters;
    if (!binding.useClientMode()) {
      binding.createSortParams(binding.aSorters);
    }

    if (binding.bInitial) {
      return false;
    }
    binding.addComparators(binding.aSorters, true);
    if (binding._bReadFailed) {
      // in the new order, the rows are worth another try
      binding.resetData();
    }
    if (!binding.useClientMode()) {
      binding._formerRows.forget();
      binding.iLength += binding._removePersistedCreatedContexts().length;
      binding.aKeys = [];
      // it was to tell whether the rows of the former order were all
      binding._bAwaitsCount = false;
      binding.abortPendingRequest(false);
      if (binding.iLength || binding._count.isRunning()) {
        // with rows that have been added since, the last ones would be left out
        binding._count.renew();
      }
      binding.sChangeReason = 'Sort';
      binding._requestRefresh('Sort');
    } else if (binding.aAllKeys) {
      const hasMoved = binding._moveCreatedPersistedToAllKeys();
      if (hasMoved || !binding.aSorters.length) {
        binding.applyFilter();
      }
      binding.applySort();
      binding._fireChange({ reason: 'Sort' });
    } else {
      binding.sChangeReason = 'Sort';
    }
    binding._fireSort({ sorter: binding.aSorters });
    return true;
  }

  filter(filters: Filters, filterType: FilterType | undefined): boolean {
    const { binding } = this;
    binding.bIgnoreSuspend = true;
    const list = FilterProcessor.setFilters(binding, filters, filterType);
    const isNone = binding.oCombinedFilter === Filter.NONE;
    if (!binding.useClientMode() && !isNone) {
      binding.createFilterParams(binding.oCombinedFilter);
    }

    if (binding.bInitial) {
      return false;
    }
    if (!isNone) {
      binding.addComparators(binding.aFilters);
      binding.addComparators(binding.aApplicationFilters);
    }
    if (!binding.useClientMode()) {
      binding._formerRows.forget();
      binding._removePersistedCreatedContexts();
      binding.resetData();
      binding.abortPendingRequest(true);
      binding.sChangeReason = 'Filter';
      binding._requestRefresh('Filter');
    } else if (binding.aAllKeys) {
      binding._moveCreatedPersistedToAllKeys();
      binding.applyFilter();
      binding.applySort();
      binding._fireChange({ reason: 'Filter' });
    } else {
      binding.sChangeReason = 'Filter';
    }
    binding._fireFilter({ filters: list });
    return true;
  }

  /** Where the rows can be had as a file. Null where there are none. */
  getDownloadUrl(format?: string): string | null | undefined {
    const { binding } = this;
    if (binding.oCombinedFilter === Filter.NONE) {
      return null;
    }
    const path = binding.getResolvedPath();
    const { oMetadata } = binding.oModel;
    // what is worked on here has not been written for the server
    const [sorting, filtering] = binding.useClientMode()
      ? [
          ODataUtils.createSortParams(binding.aSorters),
          ODataUtils.createFilterParams(binding.oCombinedFilter, oMetadata, binding.oEntityType),
        ]
      : [binding.sSortParams, binding.sFilterParams];
    const options = [
      format && `$format=${encodeURIComponent(format)}`,
      sorting,
      filtering,
      binding.sCustomParams,
    ].filter((option): option is string => !!option);
    return path && binding.oModel._createRequestUrl(path, undefined, options);
  }
}
export default Criteria;
