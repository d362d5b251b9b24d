/*
 * Draws a list of filters that the host hands over and turns clicks and drops into events, without
 * changing the list itself. Setting the items updates the clear icon, switches between description
 * and strip, rebuilds a renderer for each item and then fits the widths. The base class handles
 * the picker, dropping and measuring, and calls back here for what can be added and where the
 * height is reported. A request has no visible effect until the host sets the items again.
 */
import Analyzer from '../../classic/base/utils/log/Analyzer.ts';
import GlobalConfig from '../common/config/GlobalConfig.ts';
import CSSConst from '../common/constants/CSSConst.ts';
import type AnalysisObject from '../common/feeds/AnalysisObject.ts';
import LangManager from '../common/managers/LangManager.ts';
import type { UIConfig } from '../common/records.ts';
import className from '../common/utils/className.ts';
import createPart from '../common/utils/createPart.ts';
import FilterBarBase from './FilterBarBase.ts';
import FilterBarEvent from './FilterBarEvent.ts';
import type { FilterItem } from './FilterItem.ts';
import FilterItemRenderer from './FilterItemRenderer.ts';

const { FILTERBAR_PREFIX: BAR, COMMON_PREFIX } = CSSConst;
/**
 * The requests of a single item's renderer that the bar passes on to its own listeners.
 */
const ASKS = [FilterBarEvent.REQUEST_REMOVE_FILTER, FilterBarEvent.REQUEST_EDIT_FILTER];

/** Shows the filters that its host has, and asks it for changes. */
export class FilterBar extends FilterBarBase {
  static {
    className(this, 'kaw.viz.controls.filterbar.FilterBar');
  }

  /** Which items keep their dimensions off the list of the plus button; all without it. */
  _filterItemsFilter: ((items: FilterItem[]) => FilterItem[]) | undefined;
  /**
   * Stays undefined unless the configuration asks for the icon, hence the optional calls on it.
   */
  private _clear$: JQuery<HTMLElement> | undefined;
  private _filterItems: FilterItem[] = [];
  private _renderers: FilterItemRenderer[] = [];

  constructor(element: HTMLElement | JQuery<HTMLElement>, uiConfig?: UIConfig) {
    // A maxLines that is no number, or not above 1, gives one line. A label replaces the default
    // description, but addButtonVisible set to false drops text and button together.
    super(
      element,
      uiConfig ?? GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_FILTERBAR),
      ({ maxLines, enableDrop, addButtonVisible, label, showClearIcon }) => ({
        prefix: BAR,
        description:
          addButtonVisible === false
            ? undefined
            : (label ?? LangManager.get('VIZ_FILTERBAR_ADD_FILTERS')),
        visualLines: typeof maxLines === 'number' && maxLines > 1 ? maxLines : 1,
        hasClearIcon: showClearIcon === true,
        takesDrops: enableDrop !== false,
      }),
    );
    Analyzer.profile('VizControls:create_filterbar_control', () => {
      if (this._uiConfig.showClearIcon === true) {
        // The parent of the items is the scrolling layout, so the icon stands beside it and does
        // not scroll along.
        this._clear$ = createPart(`${COMMON_PREFIX}tab-icon ${BAR}clear-disabled`)
          .attr('title', LangManager.get('VIZ_FILTERBAR_CLEAR_FILTERS'))
          .insertBefore(this._items$.parent());
      }
    });
  }

  filterItems(): FilterItem[];
  filterItems(items: FilterItem[] | null): void;
  filterItems(...given: [] | [FilterItem[] | null]) {
    if (given.length === 0) {
      return this._filterItems;
    }
    // The array is kept, not copied, and null counts as empty. Changing it in place redraws
    // nothing; it has to be set again.
    this._filterItems = given[0] ?? [];
    this._filtersChanged();
    return undefined;
  }

  override destroy(): void {
    this._dropRenderers();
    super.destroy();
  }

  override _isDroppable(object: AnalysisObject): boolean {
    // For a hierarchy the analysis of its selected level counts, so another level of the same
    // hierarchy can still be added. Objects with an aggregation are refused.
    const id = object.selectedHierarchyLevel()?.analysis()?.id() ?? object.id();
    return !object.aggregationType() && !this._filterItems.some((item) => item.id() === id);
  }

  override _fedItems(): FilterItem[] {
    return this._filterItemsFilter?.(this._filterItems) ?? this._filterItems;
  }

  override _addFilterItem(analysisObject: AnalysisObject): void {
    this._dispatchEvent(
      new FilterBarEvent(FilterBarEvent.REQUEST_ADD_FILTER, this, { analysisObject }),
    );
  }

  override _narrowItems(): JQuery<HTMLElement> {
    return this._items$.children<HTMLElement>();
  }

  /**
   * The height is 34 once the items fit one line. Otherwise it follows the lines needed: with
   * maxLines 3, items 66 high fall between 64 and 68, which gives 32 + 34 + 2 = 68.
   */
  override _tellHeight(height: number): void {
    this._dispatchEvent(new FilterBarEvent(FilterBarEvent.SIZE_CHANGED, this, { height }));
  }

  private _filtersChanged(): void {
    this._updateClearIcon();
    if (this._filterItems.length === 0) {
      this._showEmptyState();
    } else {
      // The strip is shown before the items are built, because their widths are measured at the
      // end of that step.
      this._showLayout(true);
    }
    this._updateFilterItemContainer();
  }

  private _updateFilterItemContainer(): void {
    const { showInformationIcon, informationIconTooltip = '' } = this._uiConfig;
    this._dropRenderers();
    this._renderers = this._filterItems.map((item) => {
      const block$ = createPart('').appendTo(this._items$);
      // With the icon switched on but no text configured this is an empty string, which still
      // draws the icon; undefined leaves it out.
      const tooltip = showInformationIcon ? informationIconTooltip : undefined;
      const renderer = new FilterItemRenderer(item, block$, tooltip);
      for (const type of ASKS) {
        renderer.addEventListener(type, (event) => this._dispatchEvent(event));
      }
      return renderer;
    });
    this._updateFilterItemsWidth();
  }

  private _dropRenderers(): void {
    // Destroying a renderer also takes its block out of the strip, so the container is empty
    // before new blocks are appended.
    for (const renderer of this._renderers) {
      renderer.destroy();
    }
    this._renderers = [];
  }

  private _updateClearIcon(): void {
    // One removable item is enough to enable the icon.
    const isEnabled = this._filterItems.some((item) => !item.disableRemoval());
    // The old handler goes first, or each update would add another and one click would send
    // several events.
    this._clear$
      ?.off('click')
      .toggleClass(`${BAR}clear`, isEnabled)
      .toggleClass(`${BAR}clear-disabled`, !isEnabled);
    if (isEnabled) {
      this._clear$?.on('click', () =>
        this._dispatchEvent(new FilterBarEvent(FilterBarEvent.CLEAR_FILTERS, this)),
      );
    }
  }
}
export default FilterBar;
