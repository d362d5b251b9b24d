/*
 * Binds the rows of the selected view and fits them to the room there is. Selecting a view copies
 * its settings, binds its path and template, and applies the last filter and sorter again. After a
 * rendering the cells get widths in percent and the page slides in; then a responsive repeater
 * watches its body and adapts the number of rows until it matches the height. Changes to the views
 * only set a flag, and the switcher is refilled at the next rendering or selection.
 */
import Localization from '../../../base/i18n/Localization.ts';
import { Timers } from '../../../base/util/Timers.ts';
import { SearchField } from '../../../m/SearchField.ts';
import { ToggleButton } from '../../../m/ToggleButton.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments, EventOf } from '../../../ui/base/declared.ts';
import { ManagedObjectWatcher } from '../../../ui/base/ManagedObjectWatcher.ts';
import { RowRepeater } from '../../../ui/commons/RowRepeater.ts';
import { SegmentedButton } from '../../../ui/commons/SegmentedButton.ts';
import ResizeHandler from '../../../ui/core/ResizeHandler.ts';
import Geometry from '../../../ui/dom/Geometry.ts';
import './library.ts';
import type { RepeaterViewConfiguration } from './RepeaterViewConfiguration.ts';
import getText from './util/getText.ts';
import ViewRepeaterRenderer from './ViewRepeaterRenderer.ts';
import { PageSlide } from './viewrepeater/PageSlide.ts';
import metadata from './viewrepeater/viewRepeaterMetadata.ts';

/** Until the size of the body is watched after a rendering, in milliseconds. */
const WATCH_DELAY = 100;

/** Between the rows of a page, and above them, in pixels. */
const GAP = 3;

/**
 * Shows rows page by page, in one of several views. A responsive repeater has as many rows beside and
 * below each other as there is room for.
 */
export class ViewRepeater extends RowRepeater {
  static {
    declareClass(this, 'kaw.suite.ui.commons.ViewRepeater', {
      metadata,
      renderer: ViewRepeaterRenderer,
    });
  }

  declare _viewSwitcher: SegmentedButton;
  declare _searchField: SearchField;
  declare _viewIndex: number | undefined;
  declare _view: RepeaterViewConfiguration | undefined;
  /**
   * Kept from the last filter event, as the sorter is from the last sort event, so that both can
   * be applied to the rows of the next view.
   */
  declare _filterId: string | undefined;
  declare _sorterId: string | undefined;
  /** Views have come or gone since the switcher was filled. */
  declare _hasOtherViews: boolean;
  declare _watcher: ManagedObjectWatcher;
  declare _timers: Timers;
  declare _slide: PageSlide;
  declare _resizeId: string | undefined;
  /** Of the last layout. */
  declare _measuredHeight: number;
  declare _itemsPerRow: number;
  /** The page has as many rows as there is room for. */
  declare _isFilled: boolean;

  constructor(...args: Arguments<ViewRepeater>) {
    super(...args);
  }

  override init(): void {
    this._hasOtherViews = false;
    this._measuredHeight = 0;
    this._itemsPerRow = 1;
    this._isFilled = false;
    this._timers = new Timers();
    this._slide = new PageSlide();
    this.addStyleClass('suiteUiVr');
    super.init();

    this._viewSwitcher = new SegmentedButton(this.getId('segBtn'));
    this._searchField = new SearchField(this.getId('searchFld'), {
      search: (event) => this.fireSearch({ query: event.getParameter('query') }),
    });
    this.setAggregation('_viewSwitcher', this._viewSwitcher, true);
    this.setAggregation('_searchField', this._searchField, true);
    this.attachFilter(this._onFilter, this).attachSort(this._onSort, this);
    this._watcher = new ManagedObjectWatcher(() => {
      this._hasOtherViews = true;
    });
    this._watcher.observe(this, { aggregations: ['views'] });
  }

  override exit(): void {
    // The watcher, the slide, the timers and the resize handler would otherwise still call a
    // repeater that is gone.
    this._watcher.disconnect();
    this._slide.stop();
    this._timers.stopAll();
    ResizeHandler.deregister(this._resizeId);
  }

  // views

  /** A view or its index. What names none of the views changes nothing. */
  selectView(viewOrIndex: number | RepeaterViewConfiguration): void {
    // Comes first, so that the index is looked up when the switcher matches the present views. It
    // may select the default view on the way, which is then left for the one asked for.
    this._refreshViewSelector();
    const views = this.getViews();
    const index = typeof viewOrIndex === 'number' ? viewOrIndex : views.indexOf(viewOrIndex);
    const view = views[index];
    if (!view) {
      return;
    }
    this._takeSettings(view);
    // Read before the rows are bound anew, so that the event can tell which page was showing.
    const page = this.getCurrentPage();
    const [path, template] = [view.getPath(), view.getTemplate()];
    if (path && template) {
      this.bindRows({ path, template, templateShareable: true });
      // The new binding knows nothing of the earlier filter and sorter, so they are applied to it
      // again.
      this._applyFilter(this._filterId);
      this._applySorter(this._sorterId);
    }

    const before = this._viewIndex;
    this._viewIndex = index;
    this._view = view;
    // Only a selection of the first view while it is already current stays silent. At the very
    // first selection the old index is undefined, so going to view 0 does fire the event.
    if (index !== 0 || before !== 0) {
      this.fireChangeView({
        newViewIndex: index,
        oldViewIndex: before,
        filterId: this._filterId,
        sorterId: this._sorterId,
        page,
      });
    }
  }

  _onFilter(event: EventOf<ViewRepeater, 'filter'>): void {
    this._filterId = event.getParameter('filterId');
  }

  _onSort(event: EventOf<ViewRepeater, 'sort'>): void {
    this._sorterId = event.getParameter('sorterId');
  }

  /**
   * A setting that the view leaves open, such as a height of 0, does not reset the repeater: the
   * value from before stays, even if it came from another view. Only the external settings are
   * overwritten each time.
   */
  private _takeSettings(view: RepeaterViewConfiguration): void {
    if (typeof view.getResponsive() === 'boolean') {
      this.setResponsive(view.getResponsive());
    }
    if (view.getItemMinWidth() > 0) {
      this.setItemMinWidth(view.getItemMinWidth());
    }
    if (view.getItemHeight() > 0) {
      this.setItemHeight(view.getItemHeight());
    }
    if (view.getNumberOfTiles() > 0) {
      this.setNumberOfRows(view.getNumberOfTiles());
    }
    this.setExternal(view.getExternal());
    this.setExternalRepresentation(view.getExternal() ? view.getExternalRepresentation() : null);
  }

  private _refreshViewSelector(): void {
    if (this._hasOtherViews) {
      this._repopulateViewSelector();
    }
  }

  _repopulateViewSelector(): void {
    // Cleared before anything else, because selecting the default view below leads back to
    // selectView, which would start another refill while the flag is set.
    this._hasOtherViews = false;
    // A view that was removed must not stay current. With the index undefined as well, the default
    // view counts as not yet selected.
    if (this._view && !this.getViews().includes(this._view)) {
      this._view = undefined;
      this._viewIndex = undefined;
    }
    this._viewSwitcher.destroyButtons();
    for (const view of this.getViews()) {
      const press = () => this.selectView(view);
      this._viewSwitcher.addButton(new ToggleButton(this._getTriggerId(view), { press }));
    }
    this._nameViews();
    this._selectDefaultView();
  }

  private _nameViews(): void {
    const views = this.getViews();
    for (const [index, button] of this._viewSwitcher.getButtons().entries()) {
      const view = views[index];
      const name = getText('VIEWREPEATER_TAB_DEFAULT_NAME', [`${index + 1}`]);
      // The title wins. Without one, an icon stands alone, and only a view with neither gets a
      // numbered name, counted from 1. This also runs before each rendering, so that changed
      // titles reach the buttons.
      button.setIcon(view.getIcon()).setText(view.getTitle() || (view.getIcon() ? '' : name));
      button.setTooltip(view.getTooltip_AsString() ?? null);
    }
  }

  _selectDefaultView(): void {
    const views = this.getViews();
    // With three views, a default index of 5 becomes 2. Without views it becomes -1, which finds
    // nothing, so no view is selected.
    const index = Math.min(this.getDefaultViewIndex(), views.length - 1);
    if (this.getDefaultViewIndex() !== this._viewIndex && views[index]) {
      this.selectView(index);
    }
    const current = this._view && this._getTriggerId(this._view);
    this._viewSwitcher.setSelectedButton(current);
  }

  private _getTriggerId(view: RepeaterViewConfiguration): string {
    return this.getId(`${view.getId()}-triggerBtn`);
  }

  // layout

  override onBeforeRendering(): void {
    this._slide.stop();
    this._refreshViewSelector();
    this._nameViews();
    const count = this._view?.getNumberOfTiles() ?? 0;
    // In a responsive repeater the number is worked out from the height instead, and setting it
    // here would undo that.
    if (count > 0 && !this.getResponsive()) {
      this.setNumberOfRows(count);
    }
    super.onBeforeRendering();
  }

  override onAfterRendering(): void {
    // Forced, because the cells are new and have no widths yet, even where height and items per
    // row are as before.
    this._computeWidths(true);
    this._stopWatchingSize();
    // A repeater that does not fill its height has a fixed number of rows, so its footer can show
    // at once.
    this._showFooter(this._isFilled || !this._fillsHeight());
    this._slide.start(this.getDomRef('body'), () => this.endPagingAnimation());
  }

  /** The page leaves to the left when the user goes on; from right to left, to the right. */
  override startPagingAnimation(): void {
    const isBack = this.getCurrentPage() < this._previousPage;
    const side = isBack === Localization.getRTL() ? 'left' : 'right';
    this._stopWatchingSize();
    this._slide.prepare(this.getDomRef(`page_${this._previousPage}`), side);
    this._showPage();
  }

  /** While a page slides, its size tells nothing. */
  override endPagingAnimation(): void {
    super.endPagingAnimation();
    if (this.getResponsive()) {
      this._timers.restart('watch', () => this._watchSize(), WATCH_DELAY);
    }
  }

  /** Full rows take up the whole width: their first items get what division has left over. */
  _computeWidths(isForced = false): void {
    const root = this.getDomRef();
    const body = this.getDomRef('body');
    if (!root || !body) {
      return;
    }
    const { width, height } = Geometry.boxOf(root);
    const [perRow, percent] = this._divide(width);
    // A change of width alone needs no work while the same number of items fits in a row, since
    // the cells are sized in percent.
    if (!isForced && height === this._measuredHeight && perRow === this._itemsPerRow) {
      return;
    }
    this._measuredHeight = height;
    this._itemsPerRow = perRow;

    // Three items at 33 percent leave 1 percent over, so the first cell of each row gets 34 and
    // the other two 33.
    const wider = 100 - perRow * percent;
    body.style.width = '100%';
    Array.from(body.firstElementChild?.children ?? []).forEach((cell, index) => {
      const { style } = cell as HTMLElement;
      style.width = `${percent + Number(index % perRow < wider)}%`;
      style.margin = '0px';
    });
  }

  /** The number of items in a row, and the width of each in percent. */
  private _divide(width: number): [perRow: number, percent: number] {
    const minimum = this.getItemMinWidth();
    if (!this.getResponsive() || minimum <= 0) {
      return [1, 100];
    }
    let perRow = Math.max(Math.floor(width / minimum), 1);
    // Rounding the percentage down can push items below their minimum. For a width of 1000 and a
    // minimum of 333, three items would get 33 percent, which is 330, so there are two at 50
    // percent. With a minimum of 300, three remain.
    if (perRow > 1 && (width * Math.floor(100 / perRow)) / 100 < minimum) {
      perRow -= 1;
    }
    return [perRow, Math.floor(100 / perRow)];
  }

  private _watchSize(): void {
    const body = this.getDomRef('body');
    if (body) {
      this._updateBodyPosition();
      this._resizeId = ResizeHandler.register(body, () => this._handleResize());
      // Measures once right away, as the size may have changed while nobody was watching.
      this._handleResize();
    }
  }

  /**
   * Covers both states: a watch that is still waiting for its delay, and one that is already
   * registered.
   */
  private _stopWatchingSize(): void {
    this._timers.stop('watch');
    ResizeHandler.deregister(this._resizeId);
    this._resizeId = undefined;
  }

  /** Changes how many rows a page has until they fill it. Where heights are unknown, the number stays. */
  _handleResize(): void {
    const body = this.getDomRef('body');
    this._computeWidths();
    if (!body || !this._fillsHeight()) {
      return;
    }
    const { height } = Geometry.boxOf(body);
    // With a body 500 high and items of 97, each row takes 100 with its gap, so 5 rows fit; at 3
    // items per row the page gets 15. At least one row stays, however low the body is.
    const rows = Math.max(Math.floor(height / (this.getItemHeight() + GAP)), 1);
    const count = height > 0 ? rows * this._itemsPerRow : this.getNumberOfRows();
    // Compared before the new number is set. If 10 rows become 15, the footer hides, and it shows
    // again once a later measurement also arrives at 15.
    this._isFilled = count === this.getNumberOfRows();
    this._showFooter(this._isFilled);
    this.setNumberOfRows(count);
  }

  /** It would jump while the number of pages is not known. */
  private _showFooter(isShown: boolean): void {
    const footer = this.getDomRef('footer');
    if (footer) {
      footer.style.visibility = isShown ? '' : 'hidden';
    }
  }

  /** Between the parts above and below it. */
  _updateBodyPosition(): void {
    const body = this.getDomRef('body');
    if (body && this._fillsHeight()) {
      const heightOf = (name: string) => {
        const part = this.getDomRef()?.querySelector(`:scope > .${name}`);
        return part ? Geometry.boxOf(part).height : 0;
      };
      const above = ['suiteUiVrViewSwHolder', 'kawUiRrPtb', 'kawUiRrStb'].map(heightOf);
      // Parts that are not rendered count as 0. Heights of 40, 0 and 30 give a top of 73px, with
      // the gap included.
      body.style.top = `${above.reduce((sum, height) => sum + height, GAP)}px`;
      body.style.bottom = `${heightOf('kawUiRrFtr')}px`;
    }
  }

  /**
   * Where rows are added by a "show more" step, the page grows with them, so its height cannot
   * decide their number.
   */
  _fillsHeight(): boolean {
    return this.getResponsive() && this.getShowMoreSteps() === 0;
  }
}
export default ViewRepeater;
