import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import type { ManagedObject } from '../../../ui/base/ManagedObject.ts';
import { Control } from '../../../ui/core/Control.ts';
import ResizeHandler from '../../../ui/core/ResizeHandler.ts';
import type { Size } from '../../../ui/dom/Geometry.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import DOM from '../../framework/common/util/DOM.ts';
import type {
  ChartDataset,
  Customizations,
  PropertyTree,
  ScaleDefinition,
} from '../../framework/core/options.ts';
import library from '../../library.ts';
import startEngine from '../../startEngine.ts';
import type { FrameOptions } from '../../vizframe/frame/viz/VizUtil.ts';
import MetadataFactory from '../../vizservices/common/metadata/MetadataFactory.ts';
import { Dataset } from '../data/Dataset.ts';
import { FlattenedDataset } from '../data/FlattenedDataset.ts';
import FeedHelper from './common/feeds/FeedHelper.ts';
import { FeedItem } from './common/feeds/FeedItem.ts';
import VizFrameRenderer from './VizFrameRenderer.ts';
import { FrameChart } from './vizFrame/FrameChart.ts';
import { FrameFeeds } from './vizFrame/FrameFeeds.ts';
import type { ErrorType } from './vizFrame/FrameNodes.ts';
import { FrameSettings } from './vizFrame/FrameSettings.ts';
import { FrameTheme } from './vizFrame/FrameTheme.ts';
import fitPaper from './vizFrame/fitPaper.ts';
import type { Look } from './vizFrame/lookTemplates.ts';

export interface VizUpdate extends FrameOptions {
  data?: Dataset;
  feeds?: FeedItem[];
}

/** What makes a chart in the document answer its user. */
const INTERACTION = 'kaw/viz/framework/interaction/Interaction';

const pointsEvent = { parameters: { name: 'string', data: 'any' } } as const;

/**
 * A chart of a dataset. Its feeds say which columns go where; properties and scales say how it looks,
 * over the template of the theme. Where there is nothing to draw, it says why.
 */
export class VizFrame extends Control {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.VizFrame', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          /** A chart id, with or without "info/". */
          vizType: { type: 'string', defaultValue: 'column' },
          /** These three add to what has been set before. */
          vizProperties: { type: 'object' },
          vizScales: { type: 'object' },
          vizCustomizations: { type: 'object' },
          /** `applicationSet` is "norva" for the look of cards; `showErrorMessage` may be false. */
          uiConfig: { type: 'object' },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '800px' },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: '480px' },
        },
        aggregations: {
          dataset: { type: 'kaw.viz.zt5.data.Dataset', multiple: false },
          feeds: { type: 'kaw.viz.zt5.controls.common.feeds.FeedItem', multiple: true },
        },
        events: {
          selectData: pointsEvent,
          /** Also when new data or settings end the selection. */
          deselectData: pointsEvent,
          /** After each drawing, on a later turn; after a sketch, at once. */
          renderComplete: {},
          /** Not for a chart without data, as long as the control says that itself. */
          renderFail: { parameters: { id: 'string', error: 'any' } },
        },
      },
      renderer: VizFrameRenderer,
    });
  }

  declare _chart: FrameChart;
  declare _feeds: FrameFeeds;
  declare _settings: FrameSettings;
  declare _theme: FrameTheme;

  declare _bReadyToRender: boolean;
  declare _bDisableIntervalSizeCheck: boolean;
  declare _bSuppressInvisibleRender: boolean;
  /** Messages to show in place of the standard descriptions. */
  declare _errorInfo: Partial<Record<ErrorType, string>> | undefined;
  /** The colours of members, as another chart has chosen them. */
  declare _aRuntimeScales: unknown[] | undefined;
  /** Of a connected popover and tooltip; called whenever the chart has been made or updated. */
  declare _connections: Map<string, () => void>;
  declare _resizeId: string | undefined;

  constructor(...args: Arguments<VizFrame>) {
    super(...args);
  }

  override init(): void {
    // settings are checked against the chart types
    startEngine();
    this._bReadyToRender = true;
    this._bDisableIntervalSizeCheck = true;
    this._bSuppressInvisibleRender = false;
    this._connections = new Map();
    this._chart = new FrameChart(this);
    this._feeds = new FrameFeeds(this);
    this._settings = new FrameSettings(this);
    this._theme = new FrameTheme(this);
    this.data('kaw-ui-fastnavgroup', 'true', true);
  }

  override exit(): void {
    this._chart.clear();
    this._feeds.forgetSaved();
    this._theme.destroy();
    this._connections.clear();
  }

  // settings

  /** A chart that is there takes its fields along, unless new feeds have been given for the new type. */
  setVizType(vizType: string): this {
    const { _chart: chart, _feeds: feeds } = this;
    const from = this._getCalculatedType();
    const to = this.setProperty('vizType', vizType)._getCalculatedType();
    const isShown = !this._theme.isPending && (chart.frame || chart.errorType);

    if (from !== to) {
      chart.changes.add('type');
      if (feeds.areNew()) {
        feeds.forgetSaved();
      } else if (isShown) {
        feeds.follow(from, to);
      }
    }
    return this;
  }

  setVizProperties(tree: PropertyTree | null | undefined): this {
    this._chart.update(this._settings.addProperties(tree ?? {}));
    return this;
  }

  setVizScales(scales: ScaleDefinition[] | null | undefined, option?: { replace?: boolean }): this {
    this._chart.update(this._settings.addScales(scales ?? [], option));
    return this;
  }

  /** Extension charts take none. */
  setVizCustomizations(customizations: Customizations | null | undefined): this {
    if (customizations && !this._isExtension()) {
      this._chart.update(this._settings.addCustomizations(customizations));
    }
    return this;
  }

  /** Changes a chart that is shown. New data and feeds are drawn with the next rendering. */
  vizUpdate({ data, feeds, ...options }: VizUpdate): void {
    const { _chart: chart, _settings: settings } = this;
    const { properties, scales, scalesOption, customizations } = options;
    if (!chart.frame && !chart.errorType) {
      return;
    }

    const update = {
      ...options,
      ...(properties && settings.addProperties(properties)),
      ...(scales && settings.addScales(scales, scalesOption)),
      ...(customizations && settings.addCustomizations(customizations)),
    };
    if (data || feeds) {
      chart.changes.add('settings');
    } else {
      chart.update(update);
    }
    if (data) {
      this.setDataset(data);
    }
    if (feeds) {
      this.destroyFeeds().applySettings({ feeds });
    }
  }

  /**
   * Makes the next rendering draw a new chart for an image, with these values in place of the theme's.
   * Nothing of the earlier chart has a bearing on it.
   */
  _drawAnew(look?: Look): void {
    this._chart.clear();
    this._theme.look = look;
    this._settings.isForImage = true;
    this._bReadyToRender = true;
  }

  /**
   * Draws the image's chart as a sketch, for which the control need not be rendered: the element only
   * tells the size and the writing direction. False where the chart has to have real elements.
   */
  _sketchAt(host: HTMLElement): boolean {
    if (!this._settings.allowsSketch()) {
      return false;
    }
    this._chart.sketchHost = host;
    this._renderWhenLoaded();
    return true;
  }

  /** The markup of the image's chart, where that has been drawn without the document. */
  _getSketch(): string | undefined {
    return this._chart.frame?._getSketch();
  }

  /** Ends the chart, and draws none until `_drawAnew`. */
  _rest(): void {
    this._chart.clear();
    this._chart.sketchHost = undefined;
    this._bReadyToRender = false;
  }

  // the chart

  /** Selects a list of points, or reads the selection. Null without a chart. */
  vizSelection(points?: object, options?: object): unknown[] | boolean | null {
    try {
      return this._chart.frame?.selection(points, options) ?? null;
    } catch {
      return null;
    }
  }

  /** By this a popover or a tooltip finds the control. */
  getVizUid(): string {
    return this.getId();
  }

  zoom(step: { direction: 'in' | 'out' }): void {
    this._chart.frame?.zoom(step);
  }

  _states() {
    return this._chart.frame?.states();
  }

  /** The level is 0 where all of the plot is in view, 1 where it can't grow, and null without a zoom. */
  _getZoomInfo(): { enabled?: boolean; currentZoomLevel?: number | null } {
    const states = this._states();
    if (!states) {
      return {};
    }
    const { enabled = false, currentZoomLevel = 1, maxZoomLevel = 1 } = states.zoomInOut ?? {};
    const level = (currentZoomLevel - 1) / (maxZoomLevel - 1);

    return { enabled, currentZoomLevel: enabled && maxZoomLevel > 1 ? level : null };
  }

  _getDataRange(start: number, end: number): unknown {
    return this._chart.frame?._getDataRange(start, end);
  }

  /** Holds until the chart is drawn again. */
  _setTitleAria(title: string): void {
    this._chart.nodes.setTitle(title);
  }

  _getMetadata() {
    return MetadataFactory.get(this._getCalculatedType());
  }

  /** The data in the form that the chart type takes. */
  _getVizDataset(): ChartDataset {
    const dataset = this.getDataset();
    const type = this._getCalculatedType();
    const form = MetadataFactory.get(type)?.dataType();

    if (form === 'CrossTableDataset' && dataset instanceof FlattenedDataset) {
      FeedHelper.updateAxis(dataset.getDimensions(), type, this.getFeeds());
      return dataset.getVIZCrossDataset();
    }
    const table = form === 'RawDataset' ? undefined : dataset?.getVIZFlatDataset?.();
    return table ?? dataset?.getRawDataset?.();
  }

  _getCalculatedType(): string {
    const type = this.getVizType();
    const isId = type.includes('/') || !MetadataFactory.get(`info/${type}`);
    return isId ? type : `info/${type}`;
  }

  _getApplicationSet(): string {
    return this.getUiConfig()?.applicationSet ?? '';
  }

  _isExtension(): boolean {
    return MetadataFactory.get(this._getCalculatedType())?.isBuiltIn() === false;
  }

  _isDataReady(): boolean {
    return !!this.getDataset()?.isReady();
  }

  // rendering

  override invalidate(origin?: ManagedObject): void {
    if (origin instanceof Dataset) {
      this._chart.changes.add('data');
    } else if (origin instanceof FeedItem) {
      this._chart.changes.add('feeds');
    }
    super.invalidate(origin);
  }

  /** A popover that closes gives the focus back to what had it. */
  override getFocusDomRef(): HTMLElement | null {
    return this.getDomRef()?.querySelector<HTMLElement>('.v-info') ?? super.getFocusDomRef();
  }

  override onAfterRendering(): void {
    const root = this.getDomRef();
    const { application } = this._chart.nodes;
    if (application.parentNode !== root) {
      root?.append(application);
    }
    this._renderWhenLoaded();
    // what is around the chart may take its final size only after this, as the columns of a grid do
    ResizeHandler.deregister(this._resizeId);
    this._resizeId = ResizeHandler.register(this, () => this._validateSize());
    fitPaper();
  }

  override onThemeChanged(): void {
    this._renderVizFrame();
  }

  /** The framework calls a handler by the type of its event. */
  onlocalizationChanged(event: ControlEvent): void {
    this.onLocalizationChanged(event);
  }

  /** A description is written anew in the new language; a chart follows by itself. */
  onLocalizationChanged({ changes }: ControlEvent & { changes?: object }): void {
    if (this.getDomRef() && Object.keys(changes ?? {}).join() !== 'timezone') {
      library._applyLocale(() => {
        if (this._chart.errorType) {
          this._chart.changes.add('locale');
          this.invalidate();
        }
      });
    }
  }

  private _renderWhenLoaded(): void {
    if (this._bReadyToRender) {
      library._initializeVIZControls(false, (canDraw) => canDraw && this._renderVizFrame());
    }
  }

  /** What is asked for while the template is prepared is part of the render that follows that. */
  _renderVizFrame(): void {
    const { _chart: chart, _theme: theme } = this;
    const hasPlace = chart.sketchHost ?? this.getDomRef();
    if (!this._bReadyToRender || theme.isPending || this.isDestroyed() || !hasPlace) {
      return;
    }

    // a sketch answers nobody
    const modules = chart.sketchHost ? [] : [INTERACTION];
    if (theme.isPrepared() && modules.every((name) => kaw.ui.require(name))) {
      // a new drawing would have to be laid out only to be measured
      this._validateSize();
      chart.render(theme.getTemplate());
    } else {
      theme.prepare(modules).then(
        () => this._renderVizFrame(),
        (error) => this.isDestroyed() || chart.fail(error),
      );
    }
  }

  /** Gives the chart the size of the control, where that is known. */
  _validateSize({ size }: { size?: Size } = {}): void {
    const root = this.getDomRef();
    if (!root || size?.width === 0 || size?.height === 0) {
      return;
    }
    if (!this._bSuppressInvisibleRender || !isHidden(root)) {
      this._chart.fit();
    }
  }
}

export default VizFrame;

function isHidden(element: HTMLElement): boolean {
  return DOM.getBrowserComputedStyle(element, 'visibility') === 'hidden';
}
