import legacyGlobals from '../../../base/legacyGlobals.ts';
import merge from '../../../base/util/merge.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import type { EventHandler } from '../../../ui/base/EventProvider.ts';
import type { ManagedObject } from '../../../ui/base/ManagedObject.ts';
import { Control } from '../../../ui/core/Control.ts';
import Theming from '../../../ui/core/Theming.ts';
import Parameters from '../../../ui/core/theming/Parameters.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import library from '../../library.ts';
import { BaseChartMetadata } from './BaseChartMetadata.ts';
import type { BaseStructuredType } from './BaseStructuredType.ts';
import { Press } from './Press.ts';
import parts from './parts.ts';

type ClassicEngine = KawModules['kaw/viz/classic/api/core'];
type VizInstance = ReturnType<ClassicEngine['createViz']>;

/** The engine has one listener of the control for each of its events. */
const EVENT_SUFFIX = '.kawvizzt5';
const THEME_SHEET = 'kaw-ui-theme-kaw.viz';

/** The axes that have the theme's colour; on the others the colours stand for the measures. */
const COLORED_AXES: Record<string, readonly string[]> = {
  'viz/dual_bar': ['yAxis'],
  'viz/dual_combination': ['xAxis'],
  'viz/dual_line': ['xAxis'],
  'viz/dual_stacked_column': ['xAxis'],
  'viz/100_dual_stacked_column': ['xAxis'],
  'viz/dual_column': ['xAxis'],
};
const AXES = ['xAxis', 'yAxis'];

/**
 * The base of the controls that each draw one chart type of the classic engine. Whatever changes, deep in
 * the settings, in the data or in the theme, the control is rendered once and the chart is made anew.
 */
export class BaseChart extends Control {
  static {
    declareClass(
      this,
      'kaw.viz.zt5.core.BaseChart',
      {
        metadata: {
          library: 'kaw.viz',
          properties: {
            width: { type: 'kaw.ui.core.CSSSize', defaultValue: '800px' },
            height: { type: 'kaw.ui.core.CSSSize', defaultValue: '480px' },
            /** Goes to the engine behind the style sheet of the library's theme. */
            css: { type: 'string' },
          },
          aggregations: {
            dataset: { type: 'kaw.viz.zt5.data.Dataset', multiple: false },
            /** In place of the text that says so. */
            noData: { type: 'kaw.ui.core.Control', multiple: false },
          },
          events: {
            /** Listeners may change what the engine is about to get. */
            beforeCreateViz: { parameters: { usrOptions: 'object' } },
          },
        },
      },
      BaseChartMetadata,
    );
  }

  static readonly EVENT_SUFFIX = EVENT_SUFFIX;

  declare _oVIZInstance: VizInstance | undefined;
  /** What hands the engine's events on, by their names. */
  declare _mVIZHandler: Record<string, (event: Record<string, unknown>) => void>;
  /** The engine's elements are in the root. */
  declare _isDrawn: boolean;
  /** That of the last drawing. */
  declare _theme: string | undefined;
  declare _press: Press;
  /** The engine's elements, while the control is rendered under a pressed button. */
  declare _pressed: Node[];
  /** Something has changed while the user pressed the chart. */
  declare _isLate: boolean;

  constructor(...args: Arguments<BaseChart>) {
    super(...args);
  }

  override init(): void {
    this._mVIZHandler = {};
    this._isDrawn = this._isLate = false;
    this._pressed = [];
    this._press = new Press(() => this._isLate && this.invalidate());
  }

  override exit(): void {
    this._press.end();
    this._oVIZInstance?.destroy();
    this._oVIZInstance = undefined;
  }

  getVIZChartType(): string | undefined {
    return (this.getMetadata() as BaseChartMetadata).getVIZChartType();
  }

  override ontouchstart(_event: ControlEvent): void {
    this._press.begin();
  }

  // drawing

  /** New data waits for the end of a press, which would meet another mark than it began on. */
  override invalidate(origin?: ManagedObject): void {
    this._isLate = this._press?.isDown ?? false;
    if (!this._isLate) {
      super.invalidate(origin);
    }
  }

  /** Rendering changes the root in place, and would take the engine's elements for its own. */
  override onBeforeRendering(): void {
    if (this._isDrawn) {
      const root = this.getDomRef();
      this._pressed = this._press.isDown ? [...(root?.childNodes ?? [])] : [];
      root?.replaceChildren();
      this._isDrawn = false;
    }
  }

  override onAfterRendering(): void {
    const pressed = this._pressed.splice(0);
    if (pressed.length > 0) {
      // the press came just before the rendering
      this.getDomRef()?.replaceChildren(...pressed);
      this._isDrawn = this._isLate = true;
      return;
    }
    library._initializeVIZControls(false, (canDraw) => {
      if (canDraw && this.getDomRef()) {
        this._renderChart();
      }
    });
  }

  /** The colours of the theme are part of the settings. More of the same theme makes no difference. */
  override onThemeChanged(): void {
    if (this._theme !== Theming.getTheme()) {
      this.invalidate();
    }
  }

  /** Numbers, dates and texts are those of the language. */
  onlocalizationChanged(): void {
    this.invalidate();
  }

  /** Without data the former chart stays as it is, out of the document. */
  _renderChart(): void {
    const data = library.__svg_support && this.getDataset()?.getVIZDataset();
    if (!data) {
      return;
    }
    const options = this._getMergedChartOptions();
    const selected = this._oVIZInstance?.selection({ toResume: true });
    if (this.isDestroyed()) {
      // by a listener, who has just been told of the selection
      return;
    }
    if (this._oVIZInstance) {
      // with live data it would grow anew all the time, and nobody could press a mark
      merge(options, { plotArea: { animation: { dataLoading: false } } });
      this._oVIZInstance.destroy();
      this._oVIZInstance = undefined;
    }

    const usrOptions = {
      type: this.getVIZChartType()!,
      data,
      container: this.getDomRef() as HTMLElement,
      options,
      css: this._getKawVizCSS(),
    };
    this.fireBeforeCreateViz({ usrOptions });
    this._isDrawn = true;
    this._theme = Theming.getTheme();
    this._oVIZInstance = startClassicEngine().createViz(usrOptions);

    const names = (this.getMetadata() as BaseChartMetadata).getEngineEvents();
    for (const name of names.filter((name) => this.hasListeners(name))) {
      this._listenToEngine(name);
    }
    if (selected) {
      this._oVIZInstance.selection(selected, { resumes: true });
    }
  }

  /** The settings of the application, over the colours of the theme. */
  _getMergedChartOptions(): PropertyTree {
    const gridline = { color: Parameters.get('kawVizChartAxisGridlineColor') };
    const color = Parameters.get('kawVizChartAxisColor');
    const colored = COLORED_AXES[this.getVIZChartType() ?? ''] ?? AXES;
    const ofTheme = AXES.map((axis) => [
      axis,
      { gridline, ...(colored.includes(axis) && { color }) },
    ]);

    return merge({}, Object.fromEntries(ofTheme), this._getOptions());
  }

  _getOptions(): PropertyTree {
    return parts.optionsOf(this);
  }

  /** Nothing without styles of the application. */
  _getKawVizCSS(): string | undefined {
    const css = this.getCss();
    if (!css) {
      return undefined;
    }
    const sheet = document.getElementById(THEME_SHEET) as HTMLLinkElement | null;
    return (sheet ? legacyGlobals.syncGetText(`${sheet.href}?`, null, '') : '') + css;
  }

  _getOrCreate(name: string): BaseStructuredType | null {
    return parts.getOrCreate(this, name);
  }

  // events

  /** Who comes after the drawing is heard of by the engine only here. */
  // biome-ignore lint/suspicious/noExplicitAny: three forms of arguments, as of any event
  override attachEvent(name: string, ...given: [any, any?, any?]): this {
    this._listenToEngine(name);
    return super.attachEvent(name, ...given);
  }

  // biome-ignore lint/suspicious/noExplicitAny: three forms of arguments, as of any event
  override attachEventOnce(name: string, ...given: [any, any?, any?]): this {
    this._listenToEngine(name);
    return super.attachEventOnce(name, ...given);
  }

  // biome-ignore lint/suspicious/noExplicitAny: three forms of arguments, as of any event
  _attachVIZEvent(name: string, ...given: [any, any?, any?]): this {
    return this.attachEvent(name, ...given);
  }

  _detachVIZEvent(name: string, handler: EventHandler, listener?: object | null): this {
    return this.detachEvent(name, handler, listener);
  }

  private _listenToEngine(name: string): void {
    if ((this.getMetadata() as BaseChartMetadata).getEngineEvents().includes(name)) {
      this._mVIZHandler[name] ??= (event) => void this.fireEvent(name, event);
      this._oVIZInstance?.on(name + EVENT_SUFFIX, this._mVIZHandler[name]);
    }
  }
}
export default BaseChart;

/** By name, so that only who draws such a chart loads the engine. */
function startClassicEngine(): ClassicEngine {
  kaw.ui.requireSync('kaw/viz/classic/startEngine')();
  return kaw.ui.requireSync('kaw/viz/classic/api/core');
}
