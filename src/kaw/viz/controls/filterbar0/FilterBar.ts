/*
 * Shows the filters held by the connected model and edits that model directly, unlike a bar that
 * only asks its host. Setting filters goes to the model, whose change event brings the redraw.
 * Adding puts an empty filter into the model, then sends a request with the place of its block;
 * the host edits the filter and calls validate, which keeps or removes it. Filters are matched by
 * object identity throughout, so the host has to edit the very object it was given. Global filters
 * are shown but can be neither edited nor removed here.
 */
import jQuery from '../../../ui/dom/jQuery.ts';
import Analyzer from '../../classic/base/utils/log/Analyzer.ts';
import GlobalConfig from '../common/config/GlobalConfig.ts';
import CSSConst from '../common/constants/CSSConst.ts';
import EventTypeConst from '../common/constants/EventTypeConst.ts';
import Event from '../common/events/Event.ts';
import type AnalysisObject from '../common/feeds/AnalysisObject.ts';
import type AbstractFilter from '../common/filter/AbstractFilter.ts';
import type { FilterJSON } from '../common/filter/AbstractFilter.ts';
import DateRangeFilter from '../common/filter/DateRangeFilter.ts';
import FilterHelper from '../common/filter/FilterHelper.ts';
import NumericRangeFilter from '../common/filter/NumericRangeFilter.ts';
import ValueFilter from '../common/filter/ValueFilter.ts';
import Rectangle from '../common/helpers/Rectangle.ts';
import LangManager from '../common/managers/LangManager.ts';
import type { UIConfig } from '../common/records.ts';
import className from '../common/utils/className.ts';
import createPart from '../common/utils/createPart.ts';
import pressable from '../common/utils/pressable.ts';
import FilterBarBase from '../filterbar/FilterBarBase.ts';
import type { ChangeFlags } from '../runtime/types.ts';
import FilterBarEvent from './FilterBarEvent.ts';
import Tooltip from './Tooltip.ts';

type Wrapped = JQuery<HTMLElement>;

const { FILTERBAR0_PREFIX: BAR, COMMON_PREFIX } = CSSConst;
const FILTER = '__filter';

/** Asks the host to edit a filter, beside which it can open a dialog. */
export interface FilterRequest {
  /**
   * Measured when the request is sent; later scrolling or redrawing does not update it.
   */
  bounds: ReturnType<typeof Rectangle.toJSON>;
  filterName: string;
  analysisObjectId: string;
  /**
   * The model's own object, not a copy, so edits to it take effect in place.
   */
  filterItem: AbstractFilter;
  /** The host calls it when it is done. */
  validate(hasChanged: boolean): void;
}

/** The filters of the chart itself, in the header of its frame. */
export class FilterBar extends FilterBarBase {
  static {
    className(this, 'kaw.viz.controls.filterbar0.FilterBar');
  }

  /**
   * Field initialisers run after the base constructor has returned, so the tooltip does not exist
   * while that one runs.
   */
  private readonly _tooltip = new Tooltip(this._dom$);

  constructor(element: HTMLElement | Wrapped, uiConfig?: UIConfig) {
    // Without a module, or with an invisible one, there is no add button and the strip stays
    // visible even when empty. With two lines at most, the height told is 34 if the items fit one
    // line, else 68.
    super(
      element,
      uiConfig ?? GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_FILTERBAR0),
      ({ module }) => ({
        prefix: BAR,
        description:
          module && module.visible !== false
            ? (module.label ?? LangManager.get('VIZ_FILTERBAR_DESCRIPTION'))
            : undefined,
        visualLines: 2,
        takesDrops: true,
      }),
    );
    // Draws what the model already holds, since no change event announces filters set earlier.
    Analyzer.profile('VizControls:create_filterbar_control', () => this._filtersChanged());
  }

  filterItems(): AbstractFilter[];
  filterItems(filters: AbstractFilter[]): void;
  filterItems(...given: [] | [AbstractFilter[]]) {
    if (given.length === 0) {
      return this._vizModel().filterItems();
    }
    // Nothing is drawn here; the redraw comes through _onVizModelChanged once the model reports
    // filterChanged.
    this._vizModel().filterItems(given[0]);
    return undefined;
  }

  save(): { filterItems: unknown } {
    return { filterItems: this.filterItems().map((filter) => filter.toJSON()) };
  }

  /**
   * Replaces all present filters. The result is wrapped and flattened, so a single filter and a
   * list are handled alike.
   */
  load({ filterItems }: { filterItems?: FilterJSON[] }): void {
    // those of unknown kinds are undefined
    this.filterItems([FilterHelper.fromJSON(filterItems)].flat().filter((filter) => !!filter));
  }

  override destroy(): void {
    this._tooltip.hide();
    super.destroy();
  }

  override _onVizModelChanged({ data }: Event<ChangeFlags>): void {
    if (data.filterChanged) {
      this._filtersChanged();
    }
  }

  override _onConnect(uid: string): void {
    super._onConnect(uid);
    // The filters may differ after connecting, so they are drawn anew without waiting for a
    // change.
    this._filtersChanged();
  }

  override _isDroppable(object: AnalysisObject): boolean {
    // The level is checked along with the id, so the test can tell levels of one hierarchy apart.
    const { id, hierarchyLevelId } = FilterHelper.getFilterInfo(object);
    return !FilterHelper.isFilterItemExisted(this._vizModel(), id, hierarchyLevelId);
  }

  /**
   * Global filters do not keep their dimension off the picker's list, though a pick must still
   * pass _isDroppable.
   */
  override _fedItems(): AbstractFilter[] {
    return this.filterItems().filter((filter) => !filter.isGlobalFilter());
  }

  override _narrowItems(): Wrapped {
    // Global filters have another class and keep their width, yet they count when the base
    // measures whether the strip overflows.
    return this._items$.children<HTMLElement>(`.${BAR}filter-item`);
  }

  override _tellHeight(height: number): void {
    // A resize can lead here while there are no filters; no height is told then.
    if (this.filterItems().length > 0) {
      this._dispatchEvent(new FilterBarEvent(FilterBarEvent.HEIGHT_CHANGED, this, { height }));
    }
  }

  /** The new filter is empty, and goes again unless the host fills it. */
  override _addFilterItem(object: AnalysisObject): void {
    const { id, name, hierarchyLevelId = null } = FilterHelper.getFilterInfo(object);
    const filter = emptyFilter(object.dataType(), id, name);
    // Range filters are made without a level; only a value filter takes it, with null for none.
    if (filter instanceof ValueFilter) {
      filter.hierarchyLevelId = hierarchyLevelId;
    }
    // The filter has to be in the model first, because the request looks up its drawn block. If
    // the redraw has not happened by then, no request goes out.
    this.filterItems([...this.filterItems(), filter]);
    this._dispatchRequestFilterEvent(filter);
  }

  _dispatchRequestFilterEvent(filterItem: AbstractFilter): void {
    // The block is found by the filter object stored on it, as ids alone would not tell two
    // filters on one dimension apart.
    const block = this._items$
      .children<HTMLElement>()
      .toArray()
      .find((one) => jQuery(one).data(FILTER) === filterItem);
    if (!block) {
      return;
    }
    const data: FilterRequest = {
      bounds: Rectangle.toJSON(Rectangle.parseDOM(jQuery(block))),
      filterName: filterItem.filterName(),
      analysisObjectId: filterItem.analysisObjectId(),
      filterItem,
      validate: (hasChanged: boolean) => this._validate(filterItem, hasChanged),
    };
    this._dispatchEvent(new Event(EventTypeConst.REQUEST_FILTER_VALUES, this, data));
  }

  /** The host has edited the filter. */
  private _validate(filter: AbstractFilter, hasChanged: boolean): void {
    const filters = this.filterItems();
    // Tested before hasChanged, so a new filter that the user leaves unfilled goes even when the
    // host reports no change.
    if (filter.isEmpty()) {
      this._remove(filter);
    } else if (hasChanged) {
      // The edit happened inside a filter object, so the same filters are set again in a new array
      // to pass the change through the model.
      this.filterItems([...filters]);
    }
  }

  /**
   * Does nothing and returns false if the filter has already gone, for example when the host
   * validates after a deletion.
   */
  private _remove(filter: AbstractFilter): boolean {
    const filters = this.filterItems();
    const isThere = filters.includes(filter);
    if (isThere) {
      this.filterItems(filters.filter((other) => other !== filter));
      // The block under the pointer disappears, so its mouseleave handler cannot be relied on to
      // hide the tooltip.
      this._tooltip.hide();
    }
    return isThere;
  }

  private _filtersChanged(): void {
    // The optional call covers a run before the field is initialised.
    this._tooltip?.hide();
    // jQuery also clears the handlers and the stored filter of each removed block.
    this._items$.empty();
    const filters = this.filterItems();
    if (filters.length === 0) {
      this._showEmptyState();
      return;
    }
    // Has to come before the fitting below, which measures the items and needs them displayed.
    this._showLayout(true);
    this._items$.append(...filters.map((filter) => this._createFilterUI(filter)));
    this._updateFilterItemsWidth();
  }

  _createFilterUI(filter: AbstractFilter): Wrapped {
    const isGlobal = filter.isGlobalFilter();
    const values$ = createPart(`${BAR}filter-values`, 'span')
      .attr('id', 'values')
      .toggleClass(`${BAR}filter-exclude`, filter.isExcluded())
      .text(filter.filterContent());
    const block$ = createPart(`${BAR}${isGlobal ? 'global-filter-item' : 'filter-item'}`)
      .attr('id', `${isGlobal ? 'GLOBAL-' : ''}${filter.id()}`)
      .data(FILTER, filter)
      .append(createTitle(filter));
    const position = ({ clientX = 0, clientY = 0 }) => ({ left: clientX, top: clientY });

    if (!isGlobal) {
      const delete$ = pressable(
        createPart(`${BAR}delete-icon ${COMMON_PREFIX}icon`),
        LangManager.get('VIZ_FILTERBAR_REMOVE'),
      ).on('click', (event) => {
        // Otherwise the click would reach the block and ask the host to edit the filter being
        // deleted.
        event.stopPropagation();
        // The model is changed first, so listeners to the event find the filter already gone.
        this._remove(filter);
        this._dispatchEvent(new FilterBarEvent(FilterBarEvent.DELETE_FILTER, this));
      });
      pressable(block$)
        .append(delete$)
        .on('click', () => this._dispatchRequestFilterEvent(filter));
    }
    return block$
      .append(values$)
      .on('mouseenter', (event) => {
        // Closes a tooltip left over from another block before this one opens.
        this._tooltip.hide();
        this._tooltip.show(filter, position(event));
        values$.addClass(`${BAR}filter-values-active`);
      })
      .on('mousemove', (event) => this._tooltip.position(position(event)))
      .on('mouseleave', () => {
        this._tooltip.hide();
        values$.removeClass(`${BAR}filter-values-active`);
      });
  }
}
export default FilterBar;

/**
 * Picks the kind of filter by data type: integers and numbers get a numeric range, dates a date
 * range, and any other type, even an undefined one, a list of values.
 */
function emptyFilter(dataType: unknown, id: string, name: string): AbstractFilter {
  switch (dataType) {
    case 'TYPE_INTEGER':
    case 'TYPE_NUMBER':
      return new NumericRangeFilter(id, name);
    case 'TYPE_DATE':
      return new DateRangeFilter(id, name);
    default:
      return new ValueFilter(id, name);
  }
}

function createTitle(filter: AbstractFilter): Wrapped {
  // A range has no values to count, so its title is a single text.
  if (!(filter instanceof ValueFilter)) {
    return createPart(`${BAR}filter-item-text ${BAR}range-filter-item-text`, 'span').text(
      filter.filterTitle(),
    );
  }
  // The number has an element of its own so that exclusion marks it but not the brackets: three
  // excluded values read "(3)" with only the 3 marked.
  const count$ = createPart('', 'span')
    .toggleClass(`${BAR}filter-exclude`, filter.isExcluded())
    .text(filter.values().length);
  return createPart(`${BAR}filter-title`).append(
    createPart(`${BAR}filter-item-text`, 'span').attr('id', 'filterName').text(filter.filterName()),
    createPart(`${BAR}filter-item-info`, 'span').attr('id', 'countInfo').append('(', count$, ')'),
  );
}
