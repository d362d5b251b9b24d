/*
 * Wraps a VizFrame, and a VizBuilder or SwitchBar connected to it, into one control. The first
 * rendering creates these parts in an element that outlives renderings; each later one puts that
 * element back and hands the frame the current data and feeds, with the settings that were
 * requested meanwhile. Changes go the other way too: when the user moves fields or picks another
 * type, the frame's events write them back into the control's properties and feeds, and then go
 * out as the control's own events. A Dataset may serve several containers, so it is joined and
 * left through sharedData.
 */
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import type { ManagedObject } from '../../ui/base/ManagedObject.ts';
import { Control } from '../../ui/core/Control.ts';
import ResizeHandler from '../../ui/core/ResizeHandler.ts';
import VizBuilder from '../controls/builder/VizBuilder.ts';
import titleOfFeeds from '../controls/chart/views/parts/titleOfFeeds.ts';
import GlobalConfig from '../controls/common/config/GlobalConfig.ts';
import type Event from '../controls/common/events/Event.ts';
import chartManifest from '../controls/common/utils/chartManifest.ts';
import VizUtils from '../controls/common/utils/VizUtils.ts';
import VizFrame from '../controls/frame/VizFrame.ts';
import startControls from '../controls/startControls.ts';
import SwitchBar from '../controls/switchbar/SwitchBar.ts';
import type { PropertyTree } from '../framework/core/options.ts';
import { AnalysisObject } from './controls/common/feeds/AnalysisObject.ts';
import { FeedItem } from './controls/common/feeds/FeedItem.ts';
import { Dataset } from './data/Dataset.ts';
import { FlattenedDataset } from './data/FlattenedDataset.ts';
import environment from './environment.ts';
import VizContainerRenderer from './VizContainerRenderer.ts';
import containerUtil from './vizContainer/containerUtil.ts';
import forwardEvents from './vizContainer/forwardEvents.ts';
import lookOf from './vizContainer/lookOf.ts';
import sharedData from './vizContainer/sharedData.ts';
import slicesOf from './vizContainer/slicesOf.ts';

interface Options extends PropertyTree {
  type?: string;
  data?: unknown;
  feeds?: FeedItem[];
  css?: string;
  properties?: PropertyTree;
}

/** What waits for the next refresh, where new data or feeds do. */
type Requested = Pick<Options, 'type' | 'css' | 'properties'>;

/** What "vizDefinitionChanged" of the frame tells, as far as it matters here. */
interface Definition {
  vizPropertiesChanged: boolean;
}

const pointsEvent = { parameters: { name: 'string', data: 'any' } } as const;
/**
 * The bar takes a strip of 54 pixels off the frame's height; icons counts only for centring it in
 * that strip, at (54 - 36) / 2 = 9 pixels from the top.
 */
const SWITCH_BAR = { width: 388, height: 54, icons: 36 };

/** A chart that users compose, with a builder beside it, or with a bar of chart types above. */
export class VizContainer extends Control {
  static {
    declareClass(this, 'kaw.viz.zt5.VizContainer', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
          vizType: { type: 'string', defaultValue: 'viz/column' },
          vizData: { type: 'any' },
          vizCss: { type: 'string' },
          vizProperties: { type: 'object' },
          /** `layout` is "horizontal" or "vertical"; `enableMorphing` has charts grow out of each other. */
          uiConfig: { type: 'object' },
        },
        aggregations: {
          feeds: { type: 'kaw.viz.zt5.controls.common.feeds.FeedItem', multiple: true },
          /** `vizData`, where that is one: so it has the container's models, and tells when it changes. */
          _dataset: { type: 'kaw.viz.zt5.data.Dataset', multiple: false, visibility: 'hidden' },
        },
        events: {
          feedsChanged: { parameters: { feeds: 'object[]' } },
          vizTypeChanged: {},
          vizDefinitionChanged: {},
          selectData: pointsEvent,
          deselectData: pointsEvent,
          showTooltip: {},
          hideTooltip: {},
          initialized: {},
        },
      },
      renderer: VizContainerRenderer,
    });
  }

  /**
   * Settled in onAfterRendering as long as there is no frame. A uiConfig that is set later does
   * not change the layout of parts that exist.
   */
  declare _uiConfig: { layout?: string; enableMorphing?: boolean };
  declare _app$: HTMLElement;
  declare _vizFrame$: HTMLElement | undefined;
  /**
   * Its presence is the switch between the two phases: without it the setters note no request,
   * vizUpdate does nothing, and a rendering creates the parts instead of updating them.
   */
  declare _vizFrame: VizFrame | undefined;
  declare _vizBuilder$: HTMLElement | undefined;
  declare _vizBuilder: VizBuilder | undefined;
  declare _vSplitter$: HTMLElement | undefined;
  declare _switchBar$: HTMLElement | undefined;
  declare _switchBar: SwitchBar | undefined;
  /**
   * Undefined means that nothing waits; only then may vizUpdate hand its options straight to the
   * frame.
   */
  declare _requestedOptions: Requested | undefined;
  declare _resizeId: string | undefined;
  /** It may be narrower than the window, and resize handlers hear of it only when all is printed. */
  declare _paper: MediaQueryList | undefined;
  /**
   * Kept as a field because exit has to remove the very function that init added.
   */
  declare _fitPaper: () => void;

  constructor(...args: Arguments<VizContainer>) {
    super(...args);
  }

  override init(): void {
    startControls();
    this._app$ = document.createElement('div');
    this._app$.className = 'zt5-viz-controls-app';
    this._fitPaper = () => this._validateSize();
    this._paper = window.matchMedia?.('print');
    this._paper?.addEventListener('change', this._fitPaper);
  }

  /**
   * Builder and switch bar go before the frame they are connected to. The dataset is left, not
   * destroyed.
   */
  override exit(): void {
    ResizeHandler.deregister(this._resizeId);
    this._paper?.removeEventListener('change', this._fitPaper);
    this._vizBuilder?.destroy();
    this._switchBar?.destroy();
    this._vizFrame?.destroy();
    this._app$.remove();
    this._leaveData();
  }

  /**
   * A dataset that changes reports here as the origin, and the other containers that share it are
   * told as well. An invalidation with another origin, or none, stays with this container.
   */
  override invalidate(origin?: ManagedObject): void {
    super.invalidate(origin);
    if (origin instanceof Dataset) {
      sharedData.tellOthers(this, origin);
    }
  }

  override onBeforeRendering(): void {
    ResizeHandler.deregister(this._resizeId);
  }

  override onAfterRendering(): void {
    const root = this.getDomRef()!;
    // Rendering may have replaced the root or its content, so the element with the living parts is
    // put back instead of being built again.
    if (this._app$.parentNode !== root) {
      root.append(this._app$);
    }
    if (this._vizFrame) {
      this._updateChildren();
      this._validateSize();
    } else {
      // Defaults come first, so a uiConfig with only a layout keeps morphing on, and one without a
      // layout gets the builder.
      this._uiConfig = { layout: 'horizontal', enableMorphing: true, ...this.getUiConfig() };
      environment._initializeVIZControls(true, (canDraw) => canDraw && this._createChildren());
    }
    // The registration lasts for one rendering: onBeforeRendering ends it, and here it starts
    // again for the current DOM.
    this._resizeId = ResizeHandler.register(this, () => this._validateSize());
  }

  // settings

  setVizType(type: string): this {
    return this._request({ type }).setProperty('vizType', type);
  }

  /**
   * The old dataset has to be left before setProperty, since _leaveData finds it through
   * getVizData. Setting the same dataset again does not leave it.
   */
  setVizData(data: unknown): this {
    if (data !== this.getVizData()) {
      this._leaveData();
    }
    if (data instanceof Dataset) {
      sharedData.join(this, data);
    }
    return this.setProperty('vizData', data);
  }

  setVizCss(css: string): this {
    return this._request({ css }).setProperty('vizCss', css);
  }

  setVizProperties(properties: PropertyTree): this {
    return this._request({ properties }).setProperty('vizProperties', properties);
  }

  /** New data and feeds are drawn with the next rendering, and what else is given waits with them. */
  vizUpdate(options: Options): void {
    if (!this._vizFrame) {
      return;
    }
    const { data, feeds, type, css, properties } = options;
    // With neither data nor feeds given, and nothing waiting, no rendering is needed. If something
    // does wait, the options join it, so that they are not drawn ahead of older ones.
    if (!data && !feeds && !this._requestedOptions) {
      keepTitle(this._vizFrame, properties);
      this._vizFrame.vizUpdate(options);
      return;
    }
    // Empty values are dropped so that they do not wipe out what waits: {type: 'viz/bar'} followed
    // by {css: 'x'} leaves both. Properties are not merged in depth; later ones replace the
    // waiting ones whole.
    const given = Object.entries({ type, css, properties }).filter(([, value]) => value);
    this._requestedOptions = { ...this._requestedOptions, ...Object.fromEntries(given) };
    if (type) {
      this.setProperty('vizType', type, true);
    }
    if (data) {
      this.setVizData(data);
    }
    if (feeds) {
      this._resetFeeds(feeds);
    }
    this.invalidate();
  }

  /**
   * The present items are destroyed before the first new one is added, so the list must not
   * contain any of them.
   */
  _resetFeeds(feeds: FeedItem[], isQuiet?: boolean): void {
    this.destroyAggregation('feeds', isQuiet);
    for (const feed of feeds) {
      this.addAggregation('feeds', feed, isQuiet);
    }
  }

  _clearRequestedProperties(): void {
    this._requestedOptions = undefined;
  }

  /** It belongs to the application, and goes on without the chart. */
  private _leaveData(): void {
    const data = this.getVizData();
    if (data instanceof Dataset) {
      sharedData.leave(this, data);
    }
  }

  /**
   * Before there is a frame nothing has to be noted, because _createVizFrame reads the properties
   * themselves.
   */
  private _request(options: Requested): this {
    if (this._vizFrame) {
      this._requestedOptions = { ...this._requestedOptions, ...options };
    }
    return this;
  }

  // parts

  _createChildren(): void {
    const { layout } = this._uiConfig;
    this._vizFrame$ = this._addPart('-viz-frame');
    this._vizFrame = this._createVizFrame(this._vizFrame$);
    const groups = containerUtil.getSwitchBarGroups();

    if (layout === 'horizontal') {
      const config = GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_BUILDER);
      // Trellis is turned off here and in the frame's chart settings; the two have to agree, or
      // the builder would offer feeds that the chart does not show.
      config.controls.feedingPanel.enableTrellis = false;
      config.controls.switchBar.groups = groups;
      this._vizBuilder$ = this._addPart('-viz-builder');
      this._vizBuilder = new VizBuilder(this._vizBuilder$, config);
      this._vizBuilder.connect(this._vizFrame.vizUid());
      this._vSplitter$ = this._addPart('-vertical-splitter');
    } else if (layout === 'vertical') {
      const config = GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_SWITCHBAR);
      this._switchBar$ = this._addPart();
      this._switchBar = new SwitchBar(this._switchBar$, { ...config, groups });
      this._switchBar.connect(this._vizFrame.vizUid());
    }
    this._validateAOs();
    this._validateSize();
  }

  _createVizFrame(holder: HTMLElement): VizFrame {
    const config = GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_FRAME);
    Object.assign(config, {
      enableFilterMenu: false,
      enableFilterBar: false,
      enableSettingButton: false,
      enableFullScreenButton: false,
    });
    const { enableMorphing } = this._uiConfig;
    Object.assign(config.controls.chart, { enableMorphing, enableTrellis: false });
    config.controls.contextMenu.menu = [
      ['direction', 'stacking'],
      ['legend', 'datalabels'],
    ];
    const frame = new VizFrame(holder, config);

    // The feeds are taken over before the event is fired, so that its listeners already get the
    // new ones.
    frame.addEventListener('feedsChanged', () => {
      this._takeFeeds(frame);
      this.fireFeedsChanged({ feeds: this.getFeeds() });
    });
    frame.addEventListener('vizTypeChanged', () => {
      // Goes past setVizType on purpose: that would note a request and send the frame's own change
      // back to it with the next rendering.
      this.setProperty('vizType', frame.vizType(), true);
      this.fireVizTypeChanged();
    });
    frame.addEventListener('sliceDimensionChanged', () => this._showData(frame));
    frame.addEventListener('vizDefinitionChanged', ({ data }: Event<Definition>) => {
      // While createViz runs, _vizFrame is not set yet, so changes that the creation itself
      // reports do not overwrite the vizProperties of the application.
      if (data.vizPropertiesChanged && this._vizFrame) {
        this.setProperty('vizProperties', lookOf(frame, this.getVizProperties()), true);
      }
      this.fireVizDefinitionChanged();
    });
    forwardEvents(frame, (name, event) => this.fireEvent(name, event));

    const type = this.getVizType();
    const data = containerUtil.getFakedDataInstance(type, this.getVizData(), this.getFeeds());
    const feeds = containerUtil.getFeedInstances(this.getFeeds());
    const css = this.getVizCss();
    const defaults = frame.getDefaultIncompleteOptions(type);
    const properties = this.getVizProperties() ?? defaults.properties;
    // The spread comes last, so a title text in the properties wins over the one made from the
    // feeds.
    const title = { text: titleOfFeeds.create(feeds).trim(), ...properties?.title };
    this._clearRequestedProperties();
    keepTitle(frame, properties);
    // Feeds, data and css are passed only if there are any; otherwise the frame's defaults for the
    // type stay in place.
    frame.createViz({
      ...defaults,
      ...(feeds.length > 0 && { feeds }),
      ...(data && { data }),
      ...(css && { css }),
      properties: { ...properties, title },
    });
    return frame;
  }

  /**
   * Requests are read into a local and cleared before the frame is updated, so none is applied
   * twice. The normal way passes them together with data and feeds in one update.
   */
  _updateChildren(): void {
    const frame = this._vizFrame!;
    const requested = this._requestedOptions;
    const feeds = this.getFeeds();
    this._clearRequestedProperties();
    keepTitle(frame, requested?.properties);
    if (requested?.type && !hasFeeds(requested.type, feeds)) {
      // the frame knows where the fields belong in another type
      frame.vizUpdate(requested);
      // Here the flow turns round: the frame got the type without feeds, places the fields itself,
      // and its result becomes the feeds of the control, followed by the matching data.
      this._takeFeeds(frame);
      return;
    }
    frame.vizUpdate({
      ...requested,
      data: containerUtil.getFakedDataInstance(this.getVizType(), this.getVizData(), feeds),
      feeds: containerUtil.getFeedInstances(feeds),
    });
    this._slice(frame);
    this._validateAOs();
  }

  /** The columns of the data are what can be fed. */
  _validateAOs(): void {
    const data = this.getVizData();
    if (data instanceof FlattenedDataset) {
      const columns = [
        ...data.getDimensions().map((column) => ({ column, type: 'Dimension' })),
        ...data.getMeasures().map((column) => ({ column, type: 'Measure' })),
      ];
      const fields = columns.map(({ column, type }) => ({ id: column.getName() ?? '', type }));
      this._vizBuilder?.analysisObjectsForPicker(AnalysisObject.toVizControlsFmt(fields));
    }
  }

  /** Frame and builder share the width, frame and switch bar the height. While hidden they keep theirs. */
  _validateSize(): void {
    const root = this.getDomRef() as HTMLElement | null;
    const { layout } = this._uiConfig ?? {};
    if (!root?.offsetWidth || !this._vizFrame) {
      return;
    }
    const [minWidth, minHeight] =
      layout === 'horizontal'
        ? ['560px', '601px']
        : layout === 'vertical'
          ? ['300px', '654px']
          : ['', ''];
    Object.assign(this._app$.style, { minWidth, minHeight });
    // Scrollbars would take room from the measured size, so they are off while the parts are laid
    // out and allowed again at the end.
    root.style.overflow = 'hidden';
    const { offsetWidth: width, offsetHeight: height } = this._app$;

    if (this._vizBuilder && this._vizBuilder$) {
      const builder = this._vizBuilder$.offsetWidth;
      // With 1000 by 620 pixels and a builder 300 wide, the frame gets 700 by 620, and the builder
      // 300 by 619 at left 700, where the splitter stands too.
      this._vizFrame.size({ width: width - builder, height });
      this._vizBuilder.size({ width: builder, height: height - 1 });
      place(this._vizFrame$!, 0, 0);
      place(this._vizBuilder$, width - builder, 0);
      place(this._vSplitter$!, width - builder, 0);
      this._vSplitter$!.style.height = `${height}px`;
    } else if (this._switchBar) {
      const { width: bar, height: top, icons } = SWITCH_BAR;
      // With 800 by 654 pixels the frame gets 800 by 600 below the strip, and the bar stands at
      // left (800 - 388) / 2 = 206, top 9.
      this._vizFrame.size({ width, height: height - top });
      this._switchBar.size({ width: bar, height: top });
      place(this._vizFrame$!, 0, top);
      place(this._switchBar$!, (width - bar) / 2, (top - icons) / 2);
    }
    root.style.overflow = 'auto';
  }

  /** The frame has moved fields, and gets their data at once. */
  private _takeFeeds(frame: VizFrame): void {
    this._resetFeeds(FeedItem.fromVizControlsFmt(frame.feeds()), true);
    this._showData(frame);
  }

  /**
   * Asks the frame for the type first, since it may be ahead of the control's property, and
   * updates the data before slicing, because _slice looks at what the frame holds.
   */
  private _showData(frame: VizFrame): void {
    const type = frame.vizType() ?? this.getVizType();
    frame.vizUpdate({
      data: containerUtil.getFakedDataInstance(type, this.getVizData(), this.getFeeds()),
    });
    this._slice(frame);
  }

  /** A chart that is played gets the data of each member of a field, and shows one. */
  private _slice(frame: VizFrame): void {
    const field = frame._vizModel().playerField();
    const [type, data, feeds] = [frame.vizType(), this.getVizData(), this.getFeeds()];
    // Slices are made only if the frame shows real data, or if the dataset is ready and has no
    // rows; placeholder data alone never starts the player.
    const isDrawn = !VizUtils.hasFakeData(frame.vizData());
    // rows that are still on their way do not end the film
    const isEmpty = data instanceof FlattenedDataset && data.isReady() && !data.hasRows();
    const slices =
      field && type && (isDrawn || isEmpty) && data instanceof FlattenedDataset
        ? slicesOf({ type, data, feeds }, field.id())
        : undefined;

    if (slices) {
      frame.play(slices);
    }
  }

  /**
   * Absolute positions are what lets _validateSize arrange the parts by left and top.
   */
  private _addPart(suffix?: string): HTMLElement {
    const part = document.createElement('div');
    part.className = suffix ? `zt5-viz-controls${suffix}` : '';
    part.style.position = 'absolute';
    this._app$.append(part);
    return part;
  }
}

export default VizContainer;

/** A title that is given stays whatever is fed, as one that the user writes does. */
function keepTitle(frame: VizFrame, properties: PropertyTree | null | undefined): void {
  // An empty text does not count as given. The callers do this before they pass the properties on,
  // so the mode is set when the frame gets the title.
  if (properties?.title?.text) {
    frame._vizProxy().setTitleMode('manual');
  }
}

/** Whether a chart type knows all places where something is fed. */
function hasFeeds(type: string, feeds: FeedItem[]): boolean {
  // A type without a manifest counts as fitting, and so does an empty list of feeds; one feed with
  // an id that the type lacks is enough for false.
  const ids = chartManifest(type)
    ?.allFeeds()
    .map(({ id }) => id);
  return !ids || feeds.every((feed) => ids.includes(feed.getUid() ?? ''));
}

function place(element: HTMLElement, left: number, top: number): void {
  Object.assign(element.style, { left: `${left}px`, top: `${top}px` });
}
