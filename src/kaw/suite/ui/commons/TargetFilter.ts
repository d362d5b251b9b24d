/*
 * Coordinates four quadrants, a selection panel, the variants and a count around one shared
 * selection. The first rendering that finds columns, measure column, entity set and model binds
 * them. After that, a change in a quadrant goes through _handleFiltersChange, which updates the
 * order of use, filters the unused quadrants and the count, and then fires the events. That order,
 * in _aSelectionHistory, decides who limits whom. Restoring a variant replays the same path one
 * quadrant at a time, since each has to wait for its links.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import ResizeHandler from '../../../ui/core/ResizeHandler.ts';
import Device from '../../../ui/Device.ts';
import { Filter } from '../../../ui/model/Filter.ts';
import TargetFilterRenderer from './TargetFilterRenderer.ts';
import filtersSets, { type FiltersSet } from './targetfilter/filtersSets.ts';
import readSums from './targetfilter/readSums.ts';
import { SelectionPanel } from './targetfilter/SelectionPanel.ts';
import { TargetFilterCount } from './targetfilter/TargetFilterCount.ts';
import { TargetFilterCountDisplay } from './targetfilter/TargetFilterCountDisplay.ts';
import { TargetFilterQuadrant } from './targetfilter/TargetFilterQuadrant.ts';
import { type VariantData, Variants } from './targetfilter/Variants.ts';
import './library.ts';

/**
 * Narrows down the rows of an entity set by the values of up to four columns. The quadrant that was used
 * first limits what the others offer, the next one limits the remaining ones further, and so on.
 */
export class TargetFilter extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.TargetFilter', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        deprecated: true,
        properties: { entitySet: { type: 'string', group: 'Data' } },
        aggregations: {
          columns: {
            type: 'kaw.suite.ui.commons.TargetFilterColumn',
            multiple: true,
            singularName: 'column',
          },
          measureColumn: {
            type: 'kaw.suite.ui.commons.TargetFilterMeasureColumn',
            multiple: false,
          },
          _quadrants: {
            type: 'kaw.suite.ui.commons.targetfilter.TargetFilterQuadrant',
            multiple: true,
            visibility: 'hidden',
          },
          _parts: { type: 'kaw.ui.core.Control', multiple: true, visibility: 'hidden' },
        },
        associations: {
          /** The column of each quadrant. */
          selectedColumns: {
            type: 'kaw.suite.ui.commons.TargetFilterColumn',
            multiple: true,
            singularName: 'selectedColumn',
          },
        },
        events: {
          filterChange: {},
          /** The selection is again what it was when the user applied it. */
          cancel: {},
        },
      },
      renderer: TargetFilterRenderer,
    });
  }

  constructor(...args: Arguments<TargetFilter>) {
    super(...args);
  }

  /**
   * The index in this array is the number of the quadrant, which the history and the variants use
   * too.
   */
  declare _aQuadrants: TargetFilterQuadrant[];
  /** The quadrants with selected values, in the order in which they were used. */
  declare _aSelectionHistory: number[];
  /**
   * The variants by id, with the chosen one and the steps that are left in restoring it.
   */
  declare _oVariants: VariantData;
  /**
   * What the user last applied; a selection equal to it fires cancel.
   */
  declare _oSavedFiltersSet: FiltersSet;
  declare iCountFilters: number;
  /**
   * Set as long as the data still has to be bound.
   */
  declare _bBindModel: boolean;
  declare _panel: SelectionPanel;
  declare _variants: Variants;
  declare _countDisplay: TargetFilterCountDisplay;
  declare _resizeId: string;

  override init(): void {
    this._aSelectionHistory = [];
    this._oVariants = { variants: new Map() };
    this._oSavedFiltersSet = filtersSets.create([]);
    this.iCountFilters = 0;
    this._bBindModel = true;
    this._aQuadrants = [0, 1, 2, 3].map((index) => {
      const quadrant = new TargetFilterQuadrant(this.getId(`quadrant${index}`), {
        index,
        filtersChanged: () => {
          // A change made in a quadrant leaves the variant first. Restoring a variant calls
          // _handleFiltersChange directly, and so does not leave it.
          this._variants.leave();
          this._handleFiltersChange(index);
        },
      });
      this.addAggregation('_quadrants', quadrant, true);
      return quadrant;
    });
    this._panel = new SelectionPanel(this);
    this._variants = new Variants(this);
    this._countDisplay = new TargetFilterCountDisplay(this.getId('count'), {
      emptied: () => this._showCount('0'),
    });
    for (const part of [
      this._panel.panel,
      this._panel.showSelectedLink,
      this._variants.control,
      this._countDisplay,
    ]) {
      this.addAggregation('_parts', part, true);
    }
    this._panel.showSelection(0);
    this.attachModelContextChange(this._onModelChange, this);
    Device.media.attachHandler(this._onMediaChange, this, 'KAW_STANDARD');
    this._resizeId = ResizeHandler.register(this, () => {
      for (const quadrant of this._aQuadrants) {
        quadrant._cloud._arrange();
      }
    });
  }

  override exit(): void {
    // Both registrations are held outside the control and would go on calling it after its end.
    ResizeHandler.deregister(this._resizeId);
    Device.media.detachHandler(this._onMediaChange, this, 'KAW_STANDARD');
  }

  private _onMediaChange(): void {
    this.invalidate();
  }

  // data

  private _onModelChange(): void {
    // Once the data is bound, a change of the model context causes no new rendering here.
    if (this._bBindModel) {
      this.invalidate();
    }
  }

  /** How a service is asked for sums depends on its model, which may come after the first rendering. */
  override onBeforeRendering(): void {
    // Any of these may be set late. Until all are there nothing is bound, and a later rendering
    // tries again.
    const isReady = this.getColumns().length > 0 && this.getMeasureColumn() && this.getEntitySet();
    if (isReady && this.getModel()) {
      this._bindModel();
    }
  }

  _bindModel(): void {
    if (!this._bBindModel) {
      return;
    }
    // Cleared before the binding starts, so that neither a further rendering nor a call from
    // within binds a second time.
    this._bBindModel = false;
    for (const quadrant of this._aQuadrants) {
      quadrant.rebindColumns();
    }
    const measure = this.getMeasureColumn()!;
    // One row is enough, as it carries the total: for the entity set 'Orders' the path is
    // '/Orders' with a length of 1. The count arrives through countUpdated of the template; a
    // failed request shows a dash instead.
    this._countDisplay.bindAggregation('counts', {
      path: `/${this.getEntitySet()}`,
      parameters: readSums(this.getModel(), measure.getPath()),
      length: 1,
      events: {
        dataReceived: (event) => {
          if (event.getParameter('error')) {
            this._showCount('–');
          }
        },
      },
      template: new TargetFilterCount({
        count: { path: measure.getPath(), type: measure.getType() },
        countUpdated: (event) => this._showCount(event.getSource().getCount()),
      }),
      templateShareable: false,
    });
  }

  private _showCount(count: string): void {
    // The panel also learns whether anything is selected, so iCountFilters must be up to date
    // before this call.
    this._panel.showCount(count, this.iCountFilters > 0);
    this._countDisplay.setText(count);
  }

  // selection

  getFilters(): Filter[] {
    // One filter for each used quadrant, in the order of use; quadrants that give none are left
    // out.
    const filters = this._aSelectionHistory
      .map((index) => this._aQuadrants[index].getFilters())
      .filter((filter) => !!filter);
    // A row must meet the filters of all used quadrants. Without a selection the array is empty,
    // which lifts the restriction.
    return filters.length > 0 ? [new Filter(filters, true)] : [];
  }

  _handleFiltersChange(changed: number): void {
    // Must come first, as the count and the filters below are read from the history.
    this._updateHistory(changed);
    const history = this._aSelectionHistory;
    // Counts values, not quadrants: two values in one quadrant and three in another give 5.
    this.iCountFilters = history.reduce(
      (sum, index) => sum + this._aQuadrants[index]._oFilters.size,
      0,
    );
    this._panel.showSelection(this.iCountFilters);

    const filters = this.getFilters();
    for (const [index, quadrant] of this._aQuadrants.entries()) {
      // Used quadrants keep what they offer, since only earlier choices may limit them. The
      // changed one is left alone even if its last value was just taken back.
      if (index !== changed && !history.includes(index)) {
        quadrant.filter(filters);
      }
    }
    this._countDisplay.filter(filters);
    // the text depends on the selection also where the number stays
    this._showCount(this._countDisplay.getText());

    this.fireFilterChange();
    // Compared only after filterChange, so listeners hear of the change before they hear that it
    // leads back to the applied state.
    if (this.equalFiltersSet(this._getFiltersSet(), this._oSavedFiltersSet)) {
      this.fireCancel();
    }
  }

  /** A change takes back what was selected in later quadrants among the values that it left. */
  private _updateHistory(changed: number): void {
    const history = this._aSelectionHistory;
    const position = history.indexOf(changed);
    if (position >= 0) {
      // With the history [2, 0, 3] and a change in 0, the splice takes out 0 and 3 and the
      // selection of 3 is cleared. Quadrant 0 is then added again if it still has values, which
      // gives [2, 0].
      for (const index of history.splice(position)) {
        if (index !== changed) {
          this._aQuadrants[index]._clearSelection();
        }
      }
    }
    if (this._aQuadrants[changed].hasFilters()) {
      history.push(changed);
    }
  }

  _getFiltersSet(): FiltersSet {
    // Pairs of column path and selected keys, by position of the quadrant and not by order of use.
    return filtersSets.create(
      this._aQuadrants
        .filter((quadrant) => quadrant.hasFilters())
        .map((quadrant) => [quadrant._oColumn!.getPath(), [...quadrant._oFilters.keys()]]),
    );
  }

  equalFiltersSet(a: object, b: object): boolean {
    return filtersSets.areEqual(a, b);
  }

  /** The user goes on with what is selected now. */
  _apply(): void {
    // From here on, coming back to this selection counts as a cancel.
    this._oSavedFiltersSet = this._getFiltersSet();
    this.fireFilterChange();
  }

  /** Tells nobody. */
  _clearSelection(): void {
    // The history goes together with the selections, and the empty filter lets each quadrant offer
    // all its values again.
    this._aSelectionHistory = [];
    for (const quadrant of this._aQuadrants) {
      quadrant._clearSelection();
      quadrant.filter([]);
    }
  }

  // variants

  /** Restores what is next of the chosen variant, if that is in the quadrant whose links are there now. */
  _setVariantsFilterItems(index: number): void {
    // A step of 2 means that the column is still to be set, 1 that only the values are missing,
    // and null that the quadrant is done. With aQuadrantsHistory [2, 0] and iQHIndex 0, a call for
    // quadrant 0 returns at once; quadrant 2 must be restored first, as it limits what 0 offers.
    const { sSelectedId, steps, variants } = this._oVariants;
    const variant = variants.get(sSelectedId ?? '');
    const quadrant = this._aQuadrants[index];
    if (
      !variant ||
      !steps?.[index] ||
      variant.aQuadrantsHistory[variant.iQHIndex] !== index ||
      quadrant._isLoading ||
      quadrant._cloud.getLinks().length === 0
    ) {
      return;
    }
    if (steps[index] === 2) {
      // Lowered before the column changes, so that the call that follows once the links are there
      // goes straight to the values.
      steps[index] = 1;
      if (this.setQuadCBoxItem(index, variant.aQuadrantsCBSelected[index])) {
        return; // its links are on their way
      }
    }
    // The step is closed and the turn passed on before the selection is handled, so a call that
    // comes in meanwhile cannot restore this quadrant twice.
    steps[index] = null;
    variant.iQHIndex++;
    const saved = variant.links[variant.aQuadrantsCBSelected[index] ?? ''];
    if (saved) {
      quadrant._selectKeys(new Set(Object.keys(saved)));
      this._handleFiltersChange(index);
    }
    // The next quadrant may be ready already; if it is still loading, the call returns and a later
    // one has to go on. Past the end of the history there is nothing left to do.
    const next = variant.aQuadrantsHistory[variant.iQHIndex];
    if (next !== undefined) {
      this._setVariantsFilterItems(next);
    }
  }

  /** Answers whether the quadrant has shown another column before. */
  setQuadCBoxItem(index: number, path: string | undefined): boolean {
    const quadrant = this._aQuadrants[index];
    const column = this.getColumns().find((each) => each.getPath() === path);
    // An unknown path and the column that is already shown both answer false, so the caller does
    // not wait for new links.
    if (!column || quadrant._oColumn?.getPath() === path) {
      return false;
    }
    quadrant.setColumn(column.getId());
    return true;
  }
}
export default TargetFilter;
