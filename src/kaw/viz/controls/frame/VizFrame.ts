/*
 * Joins a chart with its header, menus, annotation, title editor and play control into one
 * control, and lays them out together. The constructor first creates the parts and then wires
 * them, so that the chart's operations and events are offered on the frame itself. The parts share
 * one definition through `vizUid()`, and changes to it come back through `_onVizModelChanged`.
 * Writing calls such as `load`, `vizUpdate` and `filterItems` run inside `_inUpdate`, which
 * brackets their changes as one update. Any change of size ends in `_validateSize`, which shares
 * out the height among header, chart and play control.
 */
import isPlainObject from '../../../base/util/isPlainObject.ts';
import ResizeHandler from '../../../ui/core/ResizeHandler.ts';
import PageGeometry from '../../../ui/dom/PageGeometry.ts';
import Analyzer from '../../classic/base/utils/log/Analyzer.ts';
import nameDamaged from '../../framework/common/util/nameDamaged.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import Annotation from '../annotation/Annotation.ts';
import AnnotationControl from '../annotationcontrol/AnnotationControl.ts';
import AnnotationControlEvent from '../annotationcontrol/AnnotationControlEvent.ts';
import Chart from '../chart/Chart.ts';
import ChartEvent from '../chart/views/ChartEvent.ts';
import TitleEditor from '../chart/views/TitleEditor.ts';
import type { DataPoint } from '../common/chartContents.ts';
import GlobalConfig from '../common/config/GlobalConfig.ts';
import CSSConst from '../common/constants/CSSConst.ts';
import EventTypeConst from '../common/constants/EventTypeConst.ts';
import type Event from '../common/events/Event.ts';
import FeedEvent from '../common/events/FeedEvent.ts';
import type AbstractFilter from '../common/filter/AbstractFilter.ts';
import type { Saved, UIConfig } from '../common/records.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import className from '../common/utils/className.ts';
import createPart from '../common/utils/createPart.ts';
import Serialization from '../common/utils/Serialization.ts';
import VizControlHost from '../common/VizControlHost.ts';
import holdTab from '../common/views/holdTab.ts';
import ContextMenu from '../contextmenu/ContextMenu.ts';
import ChartEditorMenuItem from '../contextmenu/models/ChartEditorMenuItem.ts';
import type FilterBar from '../filterbar0/FilterBar.ts';
import FilterBarEvent from '../filterbar0/FilterBarEvent.ts';
import PlayControl from '../playcontrol/PlayControl.ts';
import PlayControlEvent from '../playcontrol/PlayControlEvent.ts';
import type { SlicedData } from '../playcontrol/slicedData.ts';
import type { ChangeFlags } from '../runtime/types.ts';
import VizModel from '../runtime/VizModel.ts';
import Version from '../Version.ts';
import ChartEditorPlugin from './chartEditor/ChartEditorPlugin.ts';
import FrameHeader from './FrameHeader.ts';
import CommentMenuItem from './menu/CommentMenuItem.ts';
import VizFrameEvent from './VizFrameEvent.ts';
import FilterMenu from './views/FilterMenu.ts';
import FilterMenuEvent from './views/FilterMenuEvent.ts';

type Wrapped = JQuery<HTMLElement>;

const { FRAME_PREFIX, PREFIX } = CSSConst;

/** What the frame offers as its own, and the chart does. */
const OF_CHART = [
  'createViz',
  'vizOn',
  'vizOff',
  'vizSelection',
  'vizData',
  'vizFeedingZone',
  'getDefaultIncompleteOptions',
  'enableMorphing',
  'feedAnalysisObjects',
  'vizType',
  'vizProperties',
  'vizCss',
  'vizTitle',
  'feeds',
  'queryProperties',
  'enablePropertyZone',
] as const;

/**
 * Merges with the class below for the type checker only. The methods themselves arrive when
 * `_wireChildren` runs, so a name added to `OF_CHART` changes both the type and what is handed
 * over there.
 */
export interface VizFrame extends Pick<Chart, (typeof OF_CHART)[number]> {
  /** Only with a filter bar. */
  analysisObjectsForPicker: FilterBar['analysisObjectsForPicker'];
}

/**
 * A chart with all that works on it directly: filters above, a menu, a title to write over, comments, and
 * below it the control that plays it. Other controls join by `vizUid()`.
 */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: `_addChild` adds the operations of the chart
export class VizFrame extends VizControlHost {
  static {
    className(this, 'kaw.viz.controls.frame.VizFrame');
  }

  readonly _div = this._dom$;
  private readonly _layout = createPart(`${FRAME_PREFIX}chart`);
  private readonly _popupLayout = createPart(`${FRAME_PREFIX}popup`);
  private readonly _playControlContainer$ = createPart(`${FRAME_PREFIX}playcontrol`);
  private _header: FrameHeader | undefined;
  private _chart!: Chart;
  private _filterBar: FilterBar | undefined;
  private _contextMenu: ContextMenu | undefined;
  private _filterMenu: FilterMenu | undefined;
  private _annotation: Annotation | undefined;
  private _annotationControl: AnnotationControl | undefined;
  private _titleEditor: TitleEditor | undefined;
  private _playControl: PlayControl | undefined;
  private _chartEditorPlugin!: ChartEditorPlugin;
  /**
   * Set only while the full screen is on; calling it ends the hold on the Tab key.
   */
  private _releaseTab: (() => void) | undefined;
  /**
   * Needed by `destroy` to end the registration for changes of size.
   */
  private readonly _resizeId: string;

  constructor(element: HTMLElement | Wrapped, uiConfig?: UIConfig) {
    super(
      element,
      uiConfig ?? GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_FRAME),
    );
    Analyzer.profile('VizControls:create_vizframe_control', () => {
      this._dom$.addClass(`${FRAME_PREFIX}frame`);
      // Must exist before the children: `_createChart` ends in `_validateSize`, which calls the
      // plugin without testing for it.
      this._chartEditorPlugin = new ChartEditorPlugin(this._dom$, this, this._uiConfig);
      this._createChildren();
      this._wireChildren();
    });
    // Comes after the children, so that a change of size meets a frame with all its parts.
    this._resizeId = ResizeHandler.register(this._dom!, () => this._validateSize());
  }

  /**
   * Reads without an argument and writes with one. The number of arguments decides, not their
   * value. Without a filter bar, reading gives an empty list and writing changes nothing, yet
   * still returns the frame.
   */
  filterItems(): AbstractFilter[];
  filterItems(filters: AbstractFilter[]): this;
  filterItems(...given: [] | [AbstractFilter[]]) {
    if (given.length === 0) {
      return this._filterBar?.filterItems() ?? [];
    }
    return this._inUpdate(() => {
      this._filterBar?.filterItems(given[0]);
      return this;
    });
  }

  /** The filters come first, so that the chart is drawn with them. */
  vizUpdate(options?: PropertyTree): Chart | undefined {
    if (!options) {
      return undefined;
    }
    return this._inUpdate(() => {
      if (options.filters) {
        // Takes the filters either wrapped or bare: `{ filters: { value: list } }` and `{ filters:
        // list }` set the same.
        this._filterBar?.filterItems(options.filters.value ?? options.filters);
      }
      return this._chart.vizUpdate(options);
    });
  }

  /**
   * Parts that are switched off leave no entry in the record. The options reach only the chart and
   * the play control.
   */
  save(options?: { emptyDataset?: boolean }): Saved {
    const saved: Saved = { version: Version.VERSION, chart: this._chart.save(options) };
    const parts = {
      filterBar: this._filterBar,
      contextMenu: this._contextMenu,
      annotation: this._annotation,
      titleEditor: this._titleEditor,
    };
    for (const [name, part] of Object.entries(parts)) {
      if (part) {
        saved[name] = part.save();
      }
    }
    if (this._playControl) {
      saved.playControl = this._playControl.save(options);
    }
    return saved;
  }

  load(given: Saved): void {
    const read = () => {
      // Migrated before it is checked, so the check applies to the record that is read from here
      // on.
      const saved: Saved = Serialization.migrateVizFrame(given);
      checkRecord(saved);
      // Resets the field before the parts are read, so that one left from the former state does
      // not outlast a record without a play control.
      this._vizModel().playerField(null);
      // An entry for a part that this frame lacks is still checked, but then skipped. A part
      // without an entry is not touched.
      const loadPart = (name: string, part?: { load(saved: Saved): void }) => {
        if (saved[name]) {
          checkRecord(saved[name]);
          part?.load(saved[name]);
        }
      };
      // The filters go before the chart here too, while the annotation and the title editor follow
      // the chart they belong to. `_titleEditor` is read from its field only after the chart has
      // loaded, because a change of view puts a new editor there.
      loadPart('filterBar', this._filterBar);
      loadPart('contextMenu', this._contextMenu);
      loadPart('chart', this._chart);
      loadPart('annotation', this._annotation);
      loadPart('titleEditor', this._titleEditor);
      if (saved.playControl) {
        // Makes the control if there is none yet. With `enablePlayControl` set to `false` there is
        // still none afterwards, and the entry is passed over.
        this._createPlayControl();
        this._playControl?.load(saved.playControl);
      }
    };
    // An error thrown by a check first leaves `_inUpdate`, which closes the update, and only then
    // reaches `nameDamaged`.
    nameDamaged('The saved chart', () => this._inUpdate(read));
  }

  /** Has the chart played through these, and shows one of them: that of the present member, or the first. */
  play(slices: SlicedData): void {
    // Without a play control, or when it gives no slice, the chart keeps what it shows.
    const slice = this._playControl?.refresh(slices);
    if (slice) {
      this.vizUpdate({ data: slice.data });
    }
  }

  /** Ends the element, too. */
  override destroy(): void {
    // Comes first, so that no change of size starts a layout while the parts are being ended.
    ResizeHandler.deregister(this._resizeId);
    this._vizModel().removeEventListener(
      VizModel.PropertiesChangedEvent,
      this._onVizModelChanged,
      this,
    );
    for (const part of [this._contextMenu, this._filterMenu]) {
      part?.removeAllEventListeners();
    }
    this._filterMenu?.destroy();
    this._titleEditor?.destroy();
    this._annotation?.destroy();
    this._playControl?.destroy();
    this._header?.destroy();
    // Cleared before the base class ends the rest: `_validateSize` and the listeners of
    // `_createAnnotation` test these fields, so a late event passes over the ended parts.
    this._titleEditor = this._playControl = this._annotation = this._filterMenu = undefined;
    super.destroy();
    this._chartEditorPlugin.destroy();
  }

  // the parts

  private _createChildren(): void {
    const { controls = {} } = this._uiConfig;
    // A switch that is missing counts as on. `enableAnnotationControl` below is the exception and
    // has to be exactly `true`.
    const isOn = (name: string) => this._uiConfig[name] !== false;

    // One of the three is enough for a header; `FrameHeader` then tests each switch again for its
    // own part.
    if (['enableFilterBar', 'enableFullScreenButton', 'enableSettingButton'].some(isOn)) {
      this._createHeader();
    }
    this._createChart(controls.chart);
    this._popupLayout.appendTo(this._dom$);
    // Has to come before the annotation and the annotation control, since `_addCommentItem` adds
    // nothing when there is no menu yet.
    if (isOn('enableContextMenu')) {
      this._createContextMenu(controls.contextMenu);
    }
    if (isOn('enableAnnotation')) {
      this._createAnnotation(controls.annotation);
    }
    if (this._uiConfig.enableAnnotationControl === true) {
      // Placed ahead of the popup layer, which thus stays behind it in the page order.
      const element$ = createPart('').insertBefore(this._popupLayout);
      this._annotationControl = new AnnotationControl(element$, controls.annotationControl);
      // The context is the first selected data point, or undefined when nothing is selected.
      this._addCommentItem(() => ({ context: this._selection()[0] }));
    }
    if (isOn('enableFilterMenu')) {
      this._createFilterMenu();
    }
    if (isOn('enableTitleEditor')) {
      // The suffix sets this listener apart from the frame's other ones for `initialized`. The
      // editor is looked up on each call, as `_renewTitleEditor` replaces it.
      this._chart.vizOn('initialized.titleEditor', () => this._titleEditor?.init());
    }
    // Connected only once all of them exist; `vizUid()` leads them to the definition that the
    // frame took over from its chart.
    for (const part of [this._filterBar, this._contextMenu, this._annotation]) {
      part?.connect(this.vizUid());
    }
    this._annotationControl?.connect(this.vizUid());
  }

  private _wireChildren(): void {
    // The second argument names the operations offered on the frame, the third the events passed
    // on. The listeners of `_createAnnotation` wait on the frame for `CHART_CHANGED`,
    // `CHART_CHANGING` and `FEEDS_CHANGED`, so these must stay in the list.
    this._addChild(this._chart, OF_CHART, [
      ChartEvent.CHART_CHANGED,
      ChartEvent.CHART_CHANGING,
      ChartEvent.VIZTYPE_CHANGED,
      FeedEvent.FEEDS_CHANGED,
      EventTypeConst.VIZ_DEFINITION_CHANGED,
    ]);
    this._addChild(
      this._filterBar,
      ['analysisObjectsForPicker'],
      [EventTypeConst.REQUEST_FILTER_VALUES],
    );
    this._addChild(
      this._annotationControl,
      [],
      [
        AnnotationControlEvent.ANNOTATION_SELECTED_EVENT,
        AnnotationControlEvent.ANNOTATION_LAYOUTED_EVENT,
      ],
    );
    this._addChild(this._contextMenu, [], this._contextMenu?.getEventNames());
  }

  private _createHeader(): void {
    const { ENTER_FULL_SCREEN, EXIT_FULL_SCREEN } = VizFrameEvent;
    const header = new FrameHeader(this._dom$, this._uiConfig, {
      toggleFullScreen: (isFull) => {
        // The frame does not enlarge itself here; it tells its listeners which state is wanted.
        this._raise(isFull ? ENTER_FULL_SCREEN : EXIT_FULL_SCREEN, isFull);
        // the page behind is still there
        this._releaseTab?.();
        // Any earlier hold has just been released, so there is at most one at a time. Leaving the
        // full screen only releases.
        this._releaseTab = isFull ? holdTab(this._dom$[0]) : undefined;
      },
      showSettings: () => {
        // below the button, which stands at the end of the header
        const isRTL = this._dom$.css('direction') === 'rtl';
        // The end of the header is the left edge in right-to-left pages and the right edge
        // otherwise: in a frame 800 wide, the menu is asked for at 0 or at 800.
        const pageX = isRTL ? 0 : (this._dom$.width() ?? 0);
        this._contextMenu?.show({ pageX, pageY: 34 }, null);
      },
    });
    // Stays undefined when all three switches are off, and `filterBar` is undefined when only its
    // own is. Later uses therefore go through `?.`.
    this._header = header;
    this._filterBar = header.filterBar;
    this._filterBar?.addEventListener(
      FilterBarEvent.HEIGHT_CHANGED,
      ({ data }: Event<{ height: number }>) => this._setHeaderHeight(data.height),
    );
  }

  private _createChart(config?: UIConfig): void {
    const { DEFAULT_UICONFIG_TYPE_CHART } = GlobalConfig;
    this._layout.appendTo(this._dom$);
    this._chart = new Chart(this._layout, {
      ...(config ?? GlobalConfig.defaultUIConfig(DEFAULT_UICONFIG_TYPE_CHART)),
      useInfoChart: this._uiConfig.useInfoChart === true,
    });
    // Raised anew rather than passed on, so that the event names the frame and not the chart as
    // its source.
    for (const type of [ChartEvent.SELECT_PROPERTY_ZONE, ChartEvent.PROPERTY_ZONES_CHANGED]) {
      this._chart.addEventListener(type, ({ data }) =>
        this._dispatchEvent(new ChartEvent(type, this, data)),
      );
    }
    this._chart.addEventListener(ChartEvent.VIZ_VIEW_CHANGED, ({ data }: Event<{ type: string }>) =>
      this._renewTitleEditor(data.type),
    );
    // the frame and its chart share the definition
    this.connect(this._chart.vizUid());
    // The first layout. Annotation, filter menu and play control do not exist yet, which is why
    // `_validateSize` reaches them with `?.`.
    this._validateSize();
  }

  private _createContextMenu(config?: UIConfig): void {
    const menu = new ContextMenu(this._popupLayout, config);
    this._contextMenu = menu;
    // Uses the first touch point if the event carries touches, and the event's own position
    // otherwise.
    this._layout.on('contextmenu', (event) => {
      const { pageX = 0, pageY = 0 } =
        (event.originalEvent as Partial<TouchEvent> | undefined)?.touches?.[0] ?? event;
      const [frame, chart] = [this._dom$, this._layout].map(([part]) => PageGeometry.placeOf(part));
      const zoom = PageGeometry.zoom();
      // Page positions are divided by the zoom before the places are subtracted. With `pageX` 600,
      // zoom 1.5, the chart at 100 and the frame at 80, `x` is 400, the zone is sought at 300 and
      // the menu opens at 320.
      const [x, y] = [pageX / zoom, pageY / zoom];
      const zone = this._chart.getZoneName({ x: x - chart.x, y: y - chart.y });
      // Keeps the browser from opening its own menu over this one.
      event.preventDefault();
      menu.show({ pageX: x - frame.x, pageY: y - frame.y }, zone);
    });
    if (this._uiConfig.chartEditorAssetFolderPath) {
      this._addEditorItem(menu);
    }
  }

  /** The editor shows a picture of the host's, and nothing without one. */
  private _addEditorItem(menu: ContextMenu): void {
    const { POPUP_CHART_EDITOR } = VizFrameEvent;
    const item = new ChartEditorMenuItem(() => this._vizProxy());

    // The click takes the way through an event of the frame, so listeners of the host hear of it
    // as well as the one added below.
    menu.addMenuItem(item.clickHandler(() => this._raise(POPUP_CHART_EDITOR)));
    this.addEventListener(POPUP_CHART_EDITOR, () => this._chartEditorPlugin._popUpEditor());
  }

  private _createAnnotation(config?: UIConfig): void {
    const annotation = new Annotation(this._dom$, config);
    // Wraps each listener in a test of the field, because these listeners sit on the frame and
    // `destroy` clears the field before the frame itself ends.
    const on = (type: string, react: (event: Event) => void) =>
      this.addEventListener(type, (event) => this._annotation && react(event));

    this._annotation = annotation;
    annotation.popupLayer(this._popupLayout);
    this._addCommentItem();
    const describeChart = () =>
      annotation.setChartInfo({ vizType: this._chart.vizType(), vizData: this._chart.vizData() });
    // Describes the chart before the size is passed on, so that the annotation is laid out with
    // the present type and data.
    on(ChartEvent.CHART_CHANGED, () => {
      const { width, height } = this._chart.size();
      describeChart();
      annotation.validateSize(width, height);
    });
    on(ChartEvent.CHART_CHANGING, () => annotation.clean());
    on(FeedEvent.FEEDS_CHANGED, () => annotation.feedsChanged());
    // Reads the selection when the comment is asked for, and pays no heed to the data of the
    // event.
    on(VizFrameEvent.ADD_COMMENT, () => annotation.addComment(this._selection()));
    this._chart.vizOn('initialized.annotation', () => {
      // a chart that gets other data stays the same, but its data points name other members
      describeChart();
      this._annotation?.redraw();
    });
  }

  /**
   * `dataOf` is called on the click and not when the item is made, so it sees the selection of
   * that moment. Without a context menu nothing is added.
   */
  private _addCommentItem(dataOf: () => unknown = () => undefined): void {
    if (this._contextMenu) {
      const item = new CommentMenuItem(() => this._vizModel(), this._vizProxy());
      this._contextMenu.addMenuItem(
        item.clickHandler(() => this._raise(VizFrameEvent.ADD_COMMENT, dataOf())),
      );
    }
  }

  private _createFilterMenu(): void {
    const menu = new FilterMenu(this._popupLayout, this._uiConfig);
    const filter = (isExclude: boolean) => () => {
      // Hidden before the filter is made, as `_addFilter` may clear the selection and `follow`
      // then decides about the menu anew.
      menu.hide();
      this._addFilter(isExclude);
    };
    // Runs on each change of the selection and once the chart is initialized. Both flags depend on
    // whether anything is selected, so without a selection both are false.
    const follow = () => {
      const hasSelection = !!this._chart.vizSelection()?.length;
      menu.show(hasSelection, hasSelection);
      menu.size({ width: this._dom$.width() });
    };
    this._filterMenu = menu;
    menu.addEventListener(FilterMenuEvent.FILTER_CLICKED, filter(false));
    menu.addEventListener(FilterMenuEvent.EXCLUDE_CLICKED, filter(true));
    this._chart.addEventListener(ChartEvent.CHANGED_SELECTED_DATA, follow);
    this._chart.vizOn('initialized.filterMenu', follow);
  }

  /** Each view of the chart has a title of its own, if any. */
  private _renewTitleEditor(type: string): void {
    // The old editor ends first in any case. If the new view supports no title, the field stays
    // undefined and `save` leaves the title editor out.
    this._titleEditor?.destroy();
    this._titleEditor = undefined;
    if (this._uiConfig.enableTitleEditor !== false && ChartTypeUtil.supportTitle(type)) {
      const holder$ = this._layout.find<HTMLElement>(`.${PREFIX}chart-holder`).first();
      this._titleEditor = new TitleEditor(holder$);
      this._titleEditor.connect(this.vizUid());
    }
  }

  /** Once there is a dimension to play the chart through. */
  private _createPlayControl(): void {
    // Makes at most one control, since both `load` and `_onVizModelChanged` may ask for it.
    if (this._playControl || this._uiConfig.enablePlayControl === false) {
      return;
    }
    const control = new PlayControl(this._playControlContainer$.appendTo(this._dom$));
    this._playControl = control;
    control.addEventListener(PlayControlEvent.SLICE_DIMENSION_CHANGED, () => {
      const dimension = control.sliceDimension();
      // Hidden this way the container still takes up its height. `_validateSize` therefore asks
      // for the dimension instead of relying on the measured height, and has to run after each
      // change.
      this._playControlContainer$.css('visibility', dimension ? 'visible' : 'hidden');
      this._validateSize();
      const { SLICE_DIMENSION_CHANGED } = VizFrameEvent;
      this._dispatchPropertyEvent(new VizFrameEvent(SLICE_DIMENSION_CHANGED, this, dimension));
    });
    this._chart.vizOn('initialized.playControl', () => this._validatePlayControlSize());
    // Comes after the listeners, so that they hear of a dimension the control may find on
    // connecting.
    control.connect(this.vizUid());
  }

  // what happens

  override _onVizModelChanged({ data }: Event<ChangeFlags>): void {
    if (data.filterChanged) {
      // During an update opened by the frame, as in `load` or `filterItems`, the icon is not asked
      // for.
      if (!this._inUpdatingProperty()) {
        this._chart.showLoadingIcon();
      }
      const filters = this._vizModel().filterItems();
      const { FILTERS_CHANGED } = VizFrameEvent;
      if (filters.length === 0) {
        this._setHeaderHeight(0); // an empty filter bar tells none, and has the least
      }
      this._dispatchPropertyEvent(new VizFrameEvent(FILTERS_CHANGED, this, filters));
    }
    // Resetting the field to null, as `load` does, also counts as a change but must not create a
    // control.
    if (data.sliceDimensionChanged && this._vizModel().playerField()) {
      this._createPlayControl();
    }
  }

  /**
   * Without a filter bar the host makes the filter. The selection ends with it: all that is left would still
   * be selected, and what the user excludes next would take all of that away.
   */
  _addFilter(isExclude: boolean): void {
    const feeding = this._chart.feeding();
    if (this._filterBar) {
      // Read before the next line clears it; the list kept here is what the filter is made from.
      // `feeding` is read earlier still for both ways.
      const selection = this._selection();
      this._chart.vizSelection([], { clearSelection: true });
      this._vizModel().updateFilterItems(selection, isExclude, this._chart.vizData(), feeding);
    } else {
      this._raise(VizFrameEvent.ADD_FILTER, { isExclude, feeding });
    }
  }

  private _setHeaderHeight(height: number): void {
    this._header?.root$.css('height', height);
    // Tells the layout to leave the filter bar alone. This runs in answer to its change of height,
    // and validating the bar again could raise the same event once more.
    this._validateSize(true);
  }

  /** The chart gets what the header and the play control leave. */
  override _validateSize(keepsFilterBar = false): void {
    // The header is made before the chart, and its filter bar may report a height by then. The
    // call at the end of `_createChart` makes up for a layout skipped here.
    if (!this._chart) {
      return;
    }
    const width = this._dom$.width() ?? 0;
    let height = this._dom$.height() ?? 0;
    // a host can hide the header by its styles
    if (this._header && this._header.root$.css('display') !== 'none') {
      // Goes before the header is measured, because the filter bar may change the height of the
      // header in turn.
      if (!keepsFilterBar) {
        this._filterBar?.validateSize();
      }
      height -= this._header.root$.outerHeight() ?? 0;
    }
    const isPlayed = !!this._playControl?.sliceDimension();
    const below = isPlayed ? (this._playControlContainer$.outerHeight() ?? 0) : 0;
    // In a frame 600 high with a header of 40 and a play control of 50, the chart gets 510 and the
    // popup layer ends 50 above the bottom.
    height -= below;
    // what opens at the bottom of the chart leaves the play control free
    this._popupLayout.css('bottom', below);
    this._layout.css({ width, height, visibility: 'visible', display: '' });
    this._chart.size({ width, height });
    this._annotation?.validateSize(width, height);
    this._chartEditorPlugin.validateSize();
    this._filterMenu?.size({ width });
    // Follows the sizing of the chart, as it reads the bounds of the plot from it.
    this._validatePlayControlSize();
    this._titleEditor?.size();
  }

  /** The play control is as wide as the plot above it. */
  _validatePlayControlSize(): void {
    // Before the chart has an instance there are no bounds to read. The listener for
    // `initialized.playControl` calls again once it has.
    if (!this._playControl || !this._chart.view()?.hasChartInstance()) {
      return;
    }
    // Accepts the names `plot` and `mainplot` in any mixture of cases.
    const plot = this._chart.vizFeedingZone().find(({ name }) => /^(main)?plot$/i.test(name));
    // Takes the first pair of corners: `x` from 60 to 560 makes the control 500 wide with its left
    // edge at 60. Without a plot or bounds it spans the whole frame from 0.
    const [from, to] = plot?.bound?.[0] ?? [[0], [this._dom$.width() ?? 0]];
    const width = to[0] - from[0];
    this._playControlContainer$.css({ width, left: from[0] });
    this._playControl.validateSize(width);
  }

  private _selection(): DataPoint[] {
    // Callers can index or pass on the result without a test, since no selection becomes an empty
    // list.
    return this._chart.vizSelection({ withDataCtx: true }) ?? [];
  }

  /**
   * Every update opened here is closed even if `work` throws. Otherwise the frame would go on
   * counting as being in an update, which `_onVizModelChanged` asks about.
   */
  private _inUpdate<Result>(work: () => Result): Result {
    this._beginUpdateProperty();
    try {
      return work();
    } finally {
      this._endUpdateProperty();
    }
  }

  /**
   * For events of the frame that are sent at once; those about filters and the slice dimension go
   * through `_dispatchPropertyEvent` instead.
   */
  private _raise(type: string, data?: unknown): void {
    this._dispatchEvent(new VizFrameEvent(type, this, data));
  }
}
export default VizFrame;

/**
 * Stops `load` with an error before a part is handed something it cannot read. Parts loaded before
 * that one keep their new state, as nothing is rolled back.
 */
function checkRecord(part: unknown): void {
  if (!isPlainObject(part)) {
    throw new TypeError('A part of a saved chart is no record');
  }
}
