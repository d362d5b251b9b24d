/*
 * Runs a chart of the classic engine and the helpers laid over it: property zones, axis editor,
 * axis splitter, drop zones and morphing. The helpers get functions instead of zones, so they ask
 * the present chart even after it has been replaced. _createChartInstance() builds the chart and
 * _postVizProcess() attaches the listeners; once the engine reports 'initialized', the splitter,
 * the property zones and the morphing snapshot are brought up to date. What the helpers report is
 * either raised as a ChartEvent or handed to the properties helper. Zones come from the engine
 * through _ask(), which turns a failure into an empty list.
 */
import PageGeometry from '../../../../ui/dom/PageGeometry.ts';
import type CrosstableDataset from '../../../api/data/CrosstableDataset.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import type { EngineFeed } from '../../common/feeds/engineFeeding.ts';
import type FeedItem from '../../common/feeds/FeedItem.ts';
import FeedUtils from '../../common/feeds/FeedUtils.ts';
import type { Size } from '../../common/UIControl.ts';
import ChartTypeUtil from '../../common/utils/ChartTypeUtil.ts';
import className from '../../common/utils/className.ts';
import VizUtils from '../../common/utils/VizUtils.ts';
import AxisSizeAdjustHelper from './AxisSizeAdjustHelper.ts';
import AxisSplitter from './AxisSplitter.ts';
import ChartEvent from './ChartEvent.ts';
import DropZone from './DropZone.ts';
import EditAxisView from './EditAxisView.ts';
import PropertyZone, { type Area, type Zone } from './PropertyZone.ts';
import type { ChartOptions } from './parts/createEngineChart.ts';
import feedingZones from './parts/feedingZones.ts';
import fitsFeeds from './parts/fitsFeeds.ts';
import Morphing from './parts/Morphing.ts';
import mayDrop from './parts/mayDrop.ts';
import trellisSize from './parts/trellisSize.ts';
import uxScale from './parts/uxScale.ts';
import type { NeededSize, ViewSize } from './parts/ViewLayers.ts';
import type { AxisZone, EngineEvent, EngineListener } from './types.ts';
import View from './View.ts';

/** Besides the value axes, the parts of a chart that a context menu has something of their own for. */
const NAMED_ZONES = ['legend', 'sizeLegend'];

/** Selecting in these charts does not select data. */
const WITHOUT_SELECTION: Readonly<Record<string, readonly string[]>> = {
  selectData: ['viz/network'],
  deselectData: ['viz/network', 'viz/tree'],
};

/** The view of the classic engine's charts. */
export class ChartView extends View {
  static {
    className(this, 'kaw.viz.controls.chart.view.ChartView');
  }

  /**
   * These initialisers run right after super() returns, so the base constructor must have set
   * _layers and _options by then.
   */
  readonly _propertyZone = new PropertyZone(this._layers.chart$[0], () => this._getPropertyZone());
  readonly _editAxisView = new EditAxisView(this._layers.holder$);
  readonly _axisSplitter = new AxisSplitter(
    this._layers.holder$[0],
    () => this.properties(),
    () => this._getPropertyZone(),
  );
  readonly _dropZone = new DropZone(
    this._layers.chart$[0],
    () => this._getFeedingZone(),
    (...given) => mayDrop(this._chartModelProvider(), ...given),
  );
  readonly _morphing = new Morphing(this._layers);
  _enablePropertyZone = false;
  /** That of the sizes for which the chart has been told its fonts. */
  _uxScaleIndex: number | null = null;
  private readonly _keepsSize = !!this._options.useDefaultChartSizeForTrellis;

  constructor(...given: ConstructorParameters<typeof View>) {
    super(...given);
    this._editAxisView.addEventListener(EditAxisView.AxisScaleChanged, ({ data }) =>
      this._helper.vizProperties(data),
    );
    this._axisSplitter.addEventListener(AxisSplitter.AxisSplitChanged, ({ data }) =>
      this._axisSplitChangedHandler(data),
    );
    this._propertyZone.addEventListener(PropertyZone.SELECT_ZONE, ({ data }) =>
      this._raise(ChartEvent.SELECT_PROPERTY_ZONE, data),
    );
    this._dropZone.addEventListener(DropZone.DROP_ITEM_EVENT, ({ data }) =>
      this._raise(ChartEvent.ANALYSIS_DROPPED, data),
    );
  }

  override _createChartInstance(): void {
    const options = this._options;
    this._destroyChartInstance();
    // Description and default properties come before the engine chart, which is built from the
    // same options object.
    this._updateDescriptionByOptions(options);
    this._applyDefaultProperties(options);

    try {
      this._chart = this._createEngineChart(options);
    } catch (error) {
      this._updateDescription(String(error instanceof Error ? error.message : error));
      this._fail('VIZ_CHART_CREATE_CHART_FAILED', error);
    }
    this._postVizProcess(options);
  }

  override _postVizProcess(options: ChartOptions): void {
    super._postVizProcess(options);
    if (this._isMorphing()) {
      this._morphing.prepare();
    }
    const forward = (event: EngineEvent) => {
      // Cuts off a namespace: 'selectData.chartview' is passed on as 'selectData'. An event
      // without name and type gives an empty string.
      const type = String(event?.name ?? event?.type ?? '').split('.')[0];
      this._raise(ChartEvent.TRIGGER_ZARN_EVENT, { type, data: event });
    };
    const forwardSelection = (name: string) => (event: EngineEvent) => {
      // Looks the type up when the event arrives, not when the listener is attached.
      if (!WITHOUT_SELECTION[name].includes(this._options.type)) {
        // The general notice of a changed selection goes out before the engine's event with the
        // details.
        this._raise(ChartEvent.CHANGED_SELECTED_DATA);
        forward({ ...event, name });
      }
    };
    const listeners: Record<string, EngineListener> = {
      initialized: (event) => {
        this._onInitialized(options);
        forward({ ...event, name: 'initialized' });
      },
      selectData: forwardSelection('selectData'),
      deselectData: forwardSelection('deselectData'),
      // A lasso and the handles both live on dragging, so the handles are out of the way until
      // lassoEnd.
      lassoStart: () => this._axisSplitter.deactive(),
      lassoEnd: () => this._axisSplitter.active(),
      showTooltip: (event) => forward({ ...event, name: 'showTooltip' }),
      hideTooltip: (event) => forward({ ...event, name: 'hideTooltip' }),
    };
    for (const [name, listener] of Object.entries(listeners)) {
      this._chart!.on(`${name}.chartview`, listener);
    }
    // The new chart has not been told any fonts. With the old step left here, _updateUXScale()
    // would find nothing changed and skip the update.
    this._uxScaleIndex = null;
    this._updateUXScale();
    this._raise(ChartEvent.CHART_CHANGED, this._chart);
  }

  /** The chart has been drawn, and its parts can be found. */
  _onInitialized({ type }: ChartOptions): void {
    if (this._isMorphing()) {
      // The request is used up by this drawing. If it stayed set, the next 'initialized' would
      // play the morphing again instead of taking a new snapshot.
      this._requestMorphing = false;
      this._morphing.play(type);
    } else {
      this._updateMorphingSnapshot();
    }
    if (this._isFeedsValid) {
      this._axisSplitter.init(type);
    }
    this._propertyZone.updateZone(this._enablePropertyZone && this._isFeedsValid);
  }

  _canMorphing(): boolean {
    return this._enableMorphing;
  }

  /** What grows out of the chart before does not move by itself as well. */
  override _propertiesForEngine(properties: PropertyTree = {}): PropertyTree {
    // Spreads into new objects, so the animation switches reach the engine without getting into
    // the properties that the caller holds.
    const animation = { dataLoading: false, dataUpdating: false, resizing: false };
    return this._canMorphing()
      ? { ...properties, plotArea: { ...properties.plotArea, animation } }
      : properties;
  }

  /** Whether the next chart grows out of the present one. */
  private _isMorphing(): boolean {
    return this._canMorphing() && this._requestMorphing;
  }

  private _updateMorphingSnapshot(): void {
    if (this._canMorphing()) {
      this._morphing.refreshSoon(() => this._hasChartInstance && !this._requestMorphing);
    }
  }

  override buildFeedings(
    type: string,
    data: CrosstableDataset | null | undefined,
    feeds: FeedItem[],
  ): EngineFeed[] | null {
    // Without data there are no feedings at all. Fake data or empty feeds take the way through
    // buildFeedingsWithFakeData() instead of the plain one.
    if (!data || ChartTypeUtil.isEmptyData(type, data)) {
      return null;
    }
    return VizUtils.hasFakeData(data) || FeedUtils.isEmptyFeeds(feeds)
      ? FeedUtils.buildMNDFeedings(FeedUtils.buildFeedingsWithFakeData(type, feeds, data), type)
      : FeedUtils.buildFeedings(type, feeds, data);
  }

  override acceptsData({ type, data, feeding }: ChartOptions): boolean {
    const table = data as CrosstableDataset | null | undefined;
    // Data is held against the feeds if it has a _CrosstableD and is not empty for this type.
    // Anything else is accepted without a check.
    return (
      !table?._CrosstableD ||
      ChartTypeUtil.isEmptyData(type, table) ||
      fitsFeeds(type, table, feeding as EngineFeed[])
    );
  }

  /** Scales go with the axes to the new type. */
  override resetProperties(properties: PropertyTree, newType: string): PropertyTree {
    const { type } = this._options;
    if (type) {
      // Works on the object passed in. Value axis scales are converted for the new type, while the
      // category axis scales of the old type are dropped.
      VizUtils.convertValueAxisScale(properties, type, newType);
      VizUtils.removeProperties(properties, this._getCategoryAxisScale(type));
    }
    return properties;
  }

  _getCategoryAxisScale(type: string): string[] {
    // A category axis 'xAxis' gives the path 'xAxis.scale'. A type without category axes gives an
    // empty list.
    return (VizUtils.getCategoryAxis(type) ?? []).map((axis) => `${axis}.scale`);
  }

  /** What the user has not set has no frame. */
  _applyDefaultProperties(options: ChartOptions): ChartOptions {
    options.properties ??= {};
    for (const side of ['left', 'top', 'right', 'bottom']) {
      // Writes into the caller's options. For 'left' this sets background.border.left.visible to
      // false, unless a value is there already.
      this._setDefaultValue(options.properties, `background.border.${side}`, 'visible', false);
    }
    return options;
  }

  _setDefaultValue(properties: PropertyTree, path: string, key: string, value: unknown): void {
    let holder = properties;
    for (const name of path.split('.')) {
      // Missing objects along the path are created, existing ones are kept. Null counts as
      // missing, here and for the value itself, whereas false or 0 stays.
      holder = holder[name] ??= {};
    }
    holder[key] ??= value;
  }

  _titleText(): string;
  _titleText(text: string): this;
  _titleText(...given: [] | [string]) {
    return this._drive('VIZ_CHART_UPDATE_PROPERTIES_FAILED', (chart) => {
      const { title } = chart.properties() ?? {};
      // Compared as strings, so setting the text that is already shown raises no event.
      if (!title || (given.length > 0 && String(given[0]) === String(title.text))) {
        return this;
      }
      if (given.length === 0) {
        return title.text;
      }
      // The new text is only announced; the chart's properties are not written here.
      this._raise(ChartEvent.TITLE_CHANGED, { text: given[0] });
      return this;
    });
  }

  // zones

  override feedingZone(): Zone[] {
    return this._drive('VIZ_CHART_FEEDINGZONE_FAILED', (chart) => chart.feedingZone());
  }

  /** With places for rows and columns, where the chart can repeat. */
  _getFeedingZone(): Zone[] {
    // A failing or missing chart gives an empty list here, unlike feedingZone(), which goes
    // through _drive() with an error code of its own.
    const zones = this._ask(() => this._chart?.feedingZone());
    return this._chart
      ? feedingZones.complete(zones, this._options.type, this._size, this._enableTrellis)
      : [];
  }

  /** The engine tells where its parts are on the screen. */
  _getPropertyZone(): Zone[] {
    const { left, top } = this._layers.chart$[0].getBoundingClientRect();
    const zoom = PageGeometry.zoom();
    // Screen pixels become layer pixels: with the layer at left 50 and a zoom of 2, an x of 250
    // becomes (250 - 50) / 2 = 100.
    const inLayer = (area: Area) =>
      area.map(([x, y]) => [(x - left) / zoom, (y - top) / zoom]) as Area;
    return this._ask(() => this._chart?.propertyZone()).map((zone) => ({
      ...zone,
      bound: zone.bound.map(inLayer),
    }));
  }

  override getTitleZone(): Area {
    return this._getPropertyZone().find(({ name }) => name === 'title')?.bound[0] ?? [];
  }

  override getZoneName(point?: { x: number; y: number } | null): string | null {
    const name = point && this._chart ? this._getZoneName(point) : undefined;
    // Other zones, the title for instance, are found too but answered with null, as is a point
    // outside the zones.
    const isKnown =
      !!name && (VizUtils.isValueAxis(this._options.type, name) || NAMED_ZONES.includes(name));
    return isKnown ? name : null;
  }

  _getZoneName({ x, y }: { x: number; y: number }): string | undefined {
    return this._getPropertyZone().find(({ bound }) =>
      bound.some(
        ([start, right, end]) => start[0] < x && x < right[0] && right[1] < y && y < end[1],
      ),
    )?.name;
  }

  override enablePropertyZone(): boolean;
  override enablePropertyZone(isEnabled: unknown): this;
  override enablePropertyZone(...given: [] | [unknown]) {
    if (given.length === 0) {
      return this._enablePropertyZone;
    }
    // Nothing but true itself switches the zones on; 1 or 'true' switches them off.
    const isEnabled = given[0] === true;
    if (isEnabled !== this._enablePropertyZone) {
      // Remembered apart from the validity of the feeds, so that the next 'initialized' can apply
      // the wish to a new chart.
      this._enablePropertyZone = isEnabled;
      this._propertyZone.updateZone(isEnabled && this._isFeedsValid);
    }
    return this;
  }

  // axes

  override setAxisScale(zone?: AxisZone): void {
    const axis = typeof zone === 'string' ? zone : zone?.name;
    this._editAxisView.show(this._options.type, this.properties() ?? {}, axis);
  }

  _axisSplitChangedHandler({ axis, offset }: { axis: string; offset: number }): void {
    const chart$ = this._layers.chart$;
    // a press alone must not fix the size, which follows the labels until the user changes it
    const change = offset !== 0 && AxisSizeAdjustHelper(this._chart, axis, offset, chart$[0]);
    if (change) {
      this._helper.vizProperties(change);
    }
  }

  // size

  override size(): ViewSize;
  override size(size: Size): this;
  override size(size?: Size) {
    if (!size) {
      return super.size();
    }
    // The base class goes first, since the zones below are given this._size and not the argument.
    super.size(size);
    this._dropZone.size(this._size);
    this._propertyZone.size(this._size);
    this._updateMorphingSnapshot();
    return this;
  }

  override _updateChartSize(withEngine: boolean): NeededSize {
    const needed = super._updateChartSize(withEngine);
    // Morphing follows the size that the chart needs, which may differ from that of the view.
    this._morphing.resize(needed);
    this._updateUXScale();
    return needed;
  }

  override _getMinSize(): NeededSize {
    const { type, data } = this._options;
    const isMultiple = !this._keepsSize && ChartTypeUtil.isMultipleChart(type);
    // The table is read for multiple charts whose default size is not to be kept. In other cases,
    // or without data, the base class decides.
    const table = isMultiple ? (data as CrosstableDataset | null | undefined)?.data() : undefined;
    return table
      ? trellisSize.needed(this._size, table, this._chartModelProvider().feedingItems())
      : super._getMinSize();
  }

  /** Small charts have small fonts. The options do not know of it. */
  _updateUXScale(): void {
    const step = uxScale.stepOf(this._size);
    // Resizing calls this again and again, but the engine is updated just when another step is
    // reached. Without a chart the step is not noted either, so it is not lost for the next one.
    if (this._chart && step !== this._uxScaleIndex) {
      this._uxScaleIndex = step;
      this._chart.update(uxScale.changesOf(step));
    }
  }

  override destroy(): void {
    this._editAxisView.destroy();
    this._axisSplitter.destroy();
    this._dropZone.destroy();
    this._morphing.destroy();
    super.destroy();
  }

  /** A chart that is not drawn yet has no zones. */
  private _ask(work: () => Zone[] | null | undefined): Zone[] {
    try {
      // The engine is called inside the try block, which is why callers pass a function. Null
      // becomes an empty list as well, so they can map and search without a check.
      return work() ?? [];
    } catch {
      return [];
    }
  }
}
export default ChartView;
