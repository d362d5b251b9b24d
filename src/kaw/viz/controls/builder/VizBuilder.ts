/*
 * Puts a caption, a switch bar and a layout area together, and fills that area with either the
 * feeding panel or the map builder. The type in the shared model decides which of the two is
 * shown: a change there, or a new connection, leads to a new caption and a new choice of panel.
 * Both panels exist from the start and take the same objects for feeding, so changing the type
 * creates neither.
 */
import Analyzer from '../../classic/base/utils/log/Analyzer.ts';
import GlobalConfig from '../common/config/GlobalConfig.ts';
import ChartConst from '../common/constants/ChartConst.ts';
import CSSConst from '../common/constants/CSSConst.ts';
import type Event from '../common/events/Event.ts';
import FeedEvent from '../common/events/FeedEvent.ts';
import type AnalysisObject from '../common/feeds/AnalysisObject.ts';
import type { Saved, UIConfig } from '../common/records.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import className from '../common/utils/className.ts';
import createPart from '../common/utils/createPart.ts';
import VizControlHost from '../common/VizControlHost.ts';
import FeedingPanel from '../feeding/FeedingPanel.ts';
import FeedingPanelEvent from '../feeding/FeedingPanelEvent.ts';
import GeoEvent from '../mapbuilder/events/GeoEvent.ts';
import MapBuilder from '../mapbuilder/MapBuilder.ts';
import type { ChangeFlags } from '../runtime/types.ts';
import SwitchBar from '../switchbar/SwitchBar.ts';
import SwitchBarEvent from '../switchbar/SwitchBarEvent.ts';
import Version from '../Version.ts';

type Wrapped = JQuery<HTMLElement>;

const { BUILDER_PREFIX, COMMON_PREFIX } = CSSConst;
const FEEDING_EVENTS = [
  FeedEvent.FEEDS_CHANGED,
  FeedEvent.REQUEST_FEED,
  FeedingPanelEvent.ACTION_CHANGED,
];

/** Stands beside a chart, for its type and what it shows: on feeds, or on the layers of a map. */
export class VizBuilder extends VizControlHost {
  static {
    className(this, 'kaw.viz.controls.builder.VizBuilder');
  }

  /**
   * These parts are created after super() has returned, so a method that the base class calls
   * earlier finds them undefined.
   */
  private readonly _caption$ = createPart(`${BUILDER_PREFIX}header`);
  private readonly _layout$ = createPart(`${BUILDER_PREFIX}layout`);
  private readonly _feedingDiv$ = createPart(`${BUILDER_PREFIX}feeding`);
  private readonly _mapDiv$ = createPart(`${BUILDER_PREFIX}map`);
  private _switchBar: SwitchBar | undefined;
  /**
   * Assigned inside the callback of the constructor's profile() call, where the compiler can't
   * follow it, hence the "!".
   */
  private _feedingPanel!: FeedingPanel;
  private _mapBuilder!: MapBuilder;
  private _active$: Wrapped | undefined;

  constructor(element: HTMLElement | Wrapped, uiConfig?: UIConfig) {
    super(
      element,
      uiConfig ?? GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_BUILDER),
    );
    const { defaultVizType, header, controls = {} } = this._uiConfig;
    const scrollable = `${COMMON_PREFIX}scrollable ${COMMON_PREFIX}scrollable-y`;

    this._dom$.addClass(`${BUILDER_PREFIX}area ${scrollable}`);
    this._vizModel().type(defaultVizType);
    // The builder's type replaces that of a nested control, but just where the control's settings
    // have one already. This writes into the settings object itself, and has to come before the
    // controls below are created from it.
    for (const config of Object.values<UIConfig>(controls)) {
      if (config?.defaultVizType) {
        config.defaultVizType = defaultVizType;
      }
    }
    Analyzer.profile('VizControls:create_vizbuilder_control', () => {
      const bar$ = createPart(`${BUILDER_PREFIX}switchbar`);
      // The bar is left out just for an explicit false; without the setting it is shown. The same
      // goes for the header below.
      this._switchBar =
        controls.switchBar?.visible === false ? undefined : new SwitchBar(bar$, controls.switchBar);
      this._feedingPanel = new FeedingPanel(this._feedingDiv$, controls.feedingPanel);
      this._mapBuilder = new MapBuilder(this._mapDiv$, controls.mapBuilder);
      this._addChild(this._switchBar, [], [SwitchBarEvent.VIZ_TYPE_CHANGED]);
      this._addChild(this._feedingPanel, [], FEEDING_EVENTS);
      this._addChild(this._mapBuilder, [], [FeedEvent.REQUEST_FEED, ...GeoEvent.OF_MAP]);

      this._dom$.append(
        ...(header?.visible === false ? [] : [this._caption$]),
        ...(this._switchBar ? [bar$] : []),
        this._layout$,
      );
      // Needs the map builder to exist, since a map as the first type resets it at once.
      this._followType();
    });
  }

  /** What can be fed. */
  analysisObjectsForPicker(): AnalysisObject[] | undefined;
  analysisObjectsForPicker(objects: AnalysisObject[]): void;
  /**
   * Both panels receive the objects, while reading asks the feeding panel alone.
   */
  analysisObjectsForPicker(...given: [] | [AnalysisObject[]]) {
    if (given.length === 0) {
      return this._feedingPanel.analysisObjectsForPicker();
    }
    this._feedingPanel.analysisObjectsForPicker(given[0]);
    this._mapBuilder.analysisObjectsForPicker(given[0]);
    return undefined;
  }

  feedingPanel(): FeedingPanel {
    return this._feedingPanel;
  }

  switchBar(): SwitchBar | undefined {
    return this._switchBar;
  }

  mapBuilder(): MapBuilder {
    return this._mapBuilder;
  }

  /**
   * Without a switch bar its key is absent from the result, which load() accepts.
   */
  save(): Saved {
    return {
      version: Version.VERSION,
      ...(this._switchBar && { switchBar: this._switchBar.save() }),
      feedingPanel: this._feedingPanel.save(),
      mapBuilder: this._mapBuilder.save(),
    };
  }

  /** What the feeding panel has saved decides the type and the feeds. */
  load(saved?: Saved | null): void {
    // A part that was not saved leaves its control as it is, and a null or missing save changes
    // nothing.
    if (saved?.switchBar) {
      this._switchBar?.load(saved.switchBar);
    }
    if (saved?.feedingPanel) {
      this._feedingPanel.load(saved.feedingPanel);
    }
    if (saved?.mapBuilder) {
      this._mapBuilder.load(saved.mapBuilder);
    }
  }

  override _onVizModelChanged({ data }: Event<ChangeFlags>): void {
    // The layout is tested because a change may be told while the base constructor still runs,
    // before the fields are set.
    if (data.vizTypeChanged && this._layout$) {
      this._followType();
    }
  }

  override _onConnect(uid: string): void {
    super._onConnect(uid);
    this._followType();
  }

  private _followType(): void {
    const type = this._vizModel().type();
    const caption = ChartTypeUtil.getVizTypeObject(ChartTypeUtil.getVizType(type))?.caption;

    this._updateActiveFeedingDiv();
    // A type without a known caption keeps the previous text.
    if (caption) {
      this._caption$.text(caption);
    }
  }

  /** The other one keeps its state off the page. */
  _updateActiveFeedingDiv(): void {
    const isMap = this._vizModel().type() === ChartConst.TYPE_GEO_MAP;
    const wanted$ = isMap ? this._mapDiv$ : this._feedingDiv$;
    if (isMap) {
      this._mapBuilder.reset();
    }
    if (wanted$ !== this._active$) {
      // In jQuery, detach() keeps the handlers and data of the elements, which remove() would
      // drop, so the panel still works when it returns.
      this._active$?.detach();
      this._active$ = wanted$.appendTo(this._layout$);
    }
  }
}
export default VizBuilder;
