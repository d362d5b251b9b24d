/*
 * Keeps one chart part for a container and routes calls to it. Apart from resizing a drawn chart,
 * setters end in `update`, which `_run` hands to the part; there the options change the chart or
 * are merged with the kept ones to make a new one. Readers ask the chart first, and the kept
 * options where there is none. Outside `destroy` the part is reached through `_viz`, which throws
 * once the frame is destroyed, whatever `throwError` says.
 */
import type VizInstance from '../../api/core/VizInstance.ts';
import type { DataContext } from '../../framework/chartmodel/types.ts';
import LangManager from '../../framework/common/lang/LangManager.ts';
import Logger from '../../framework/common/log/Logger.ts';
import { EventDispatch, type Listener } from '../../framework/common/util/EventDispatch.ts';
import type {
  ChartSize,
  ExportOptions,
  LevelOption,
  PropertyTree,
  SavedChart,
  ScaleDefinition,
} from '../../framework/core/options.ts';
import ControlFactory, { type FrameControl } from '../frame/ControlFactory.ts';
import { VizFrameEvent } from '../frame/VizFrameEvent.ts';
import { VizFrameProxy } from '../frame/VizFrameProxy.ts';
import { type SavedCache, Viz } from '../frame/viz/Viz.ts';
import type { FrameOptions } from '../frame/viz/VizUtil.ts';

export interface FrameConfig {
  /**
   * An entry replaces the default of its name as a whole, so `{ morpher: {} }` leaves the morpher
   * off just as `{ morpher: { enabled: false } }` does.
   */
  controls?: Record<string, { enabled?: boolean }>;
  /** Failures of the engine reach the caller; otherwise they are logged. */
  throwError?: boolean;
}

const { BEFORE_RENDER, AFTER_RENDER } = VizFrameEvent;
const DEFAULT_CONTROLS = { morpher: { enabled: true } };

/**
 * `kaw.viz.vizframe.VizFrame`: a chart in a container that may change its type, and that comes back
 * from a failure with the next update. An operation that is given a value sets it and answers the
 * frame; without one it reads. Beside the chart's events it has those of `VizFrameEvent`.
 */
export class VizFrame {
  private _part: Viz | null;
  /** A sketch needs none of its own. */
  private readonly _element?: HTMLElement;
  private readonly _throwsErrors: boolean;
  private readonly _events = new EventDispatch(BEFORE_RENDER, AFTER_RENDER);
  /**
   * Null stands for a control that could not be made; `enableControl` tries such a name again but
   * leaves an existing control alone.
   */
  private readonly _controls = new Map<string, FrameControl | null>();

  constructor(options: FrameOptions & { container: HTMLElement }, config: FrameConfig = {}) {
    const teller = (type: string) => () =>
      this._events.fire(type, new VizFrameEvent(type, this, undefined));

    // With an element of its own, the drawing can be removed by `destroy` while the container
    // keeps its other content.
    if (!options.isSketch) {
      options.container.prepend((this._element = document.createElement('div')));
    }
    this._part = new Viz(
      this._element ?? options.container,
      teller(BEFORE_RENDER),
      teller(AFTER_RENDER),
    );
    // Has to be set before the first `update`, because `_run` reads it when the chart fails.
    this._throwsErrors = !!config.throwError;
    try {
      this.update(options);
    } catch (error) {
      // With `throwError`, a chart that fails at once leaves no element behind. Without it, `_run`
      // logs the failure and the frame lives on, its options kept for the next update.
      this.destroy();
      throw error;
    }
    for (const [name, { enabled }] of Object.entries({ ...DEFAULT_CONTROLS, ...config.controls })) {
      if (enabled) {
        this.enableControl(name);
      }
    }
  }

  enableControl(name: string): this {
    if (!this._controls.get(name)) {
      const proxy = new VizFrameProxy(this);
      this._controls.set(name, ControlFactory.createControl(name, this._viz.element, {}, proxy));
    }
    return this;
  }

  disableControl(name: string): this {
    this._controls.get(name)?.destroy();
    this._controls.delete(name);
    return this;
  }

  destroy(): void {
    // Controls go first, while the part still exists: one that removes a chart listener through
    // its proxy would otherwise meet the error of `_viz`. Deleting from a Map while walking its
    // keys skips none of the others.
    for (const name of this._controls.keys()) {
      this.disableControl(name);
    }
    this._part?.destroy();
    this._part = null;
    this._element?.remove();
  }

  /** The name is an event's type, or "type.namespace"; a second listener under it replaces the first. */
  on(name: string, listener: Listener): this {
    (this._events.has(name) ? this._events : this._viz).on(name, listener);
    return this;
  }

  off(name: string): this {
    if (this._events.has(name)) {
      this._events.on(name, null);
    } else {
      this._viz.off(name);
    }
    return this;
  }

  update(options: FrameOptions): this {
    return this._run((viz) => viz.update(options));
  }

  /**
   * Takes both forms that `save` answers. A saved chart is drawn at once; a 'vizCache' only puts
   * its options in place, and the next `update` draws them.
   */
  load(saved: SavedChart | SavedCache): this {
    return this._run((viz) => viz.load(saved));
  }

  save(options?: ExportOptions): SavedChart | SavedCache {
    const { instance, cache } = this._viz;
    // After a failed first drawing the kept options may be those given to the constructor,
    // container included. A DOM element has no place in saved options, so it is left out.
    const { container: _, ...kept } = cache ?? {};
    return instance?.toJSON(options) ?? { type: 'vizCache', options: kept };
  }

  type(type?: string) {
    return type ? this.update({ type }) : this._viz.type;
  }

  data(data?: unknown): unknown {
    return this._access('data', data);
  }

  bindings(bindings?: FrameOptions['bindings']) {
    return this._access('bindings', bindings);
  }

  properties(tree?: PropertyTree, propertiesOption?: LevelOption) {
    return this._access('properties', tree, { propertiesOption });
  }

  scales(scales?: ScaleDefinition[], scalesOption?: LevelOption) {
    return this._access('scales', scales, { scalesOption });
  }

  customizations(customizations?: FrameOptions['customizations']) {
    return this._access('customizations', customizations);
  }

  template(id?: string | null) {
    return this._access('template', id);
  }

  sharedRuntimeScales(scales?: readonly unknown[]) {
    return this._access('sharedRuntimeScales', scales);
  }

  /**
   * A drawn chart is resized directly, without the part's `update` and its `beforeRender`. Without
   * a chart the size joins the kept options, and that update tries to draw.
   */
  size(): ChartSize | undefined;
  size(size: ChartSize): this;
  size(size?: ChartSize): ChartSize | undefined | this {
    const { instance, cache } = this._viz;
    if (!size) {
      return instance?.size() ?? cache?.size;
    }
    return instance ? this._run(() => instance.size(size)) : this.update({ size });
  }

  // These need a chart that has been drawn.

  selection(first?: object, options?: object): unknown[] | boolean {
    // Only a list is passed on with its options; for anything else the second argument is dropped.
    return Array.isArray(first)
      ? this._chart.selection(first, options)
      : this._chart.selection(first);
  }

  propertyZone() {
    return this._chart.propertyZone();
  }

  feedingZone() {
    return this._chart.feedingZone();
  }

  exportToSVGString(options?: ExportOptions): string {
    return this._chart.exportToSVGString(options);
  }

  runtimeScales(option?: { merged?: boolean }): unknown[] {
    return this._chart.runtimeScales(option);
  }

  // These make do without one.

  states() {
    return this._viz.instance?.states();
  }

  zoom(step: { direction: 'in' | 'out' }): this {
    this._viz.instance?.zoom(step);
    return this;
  }

  /** The markup of a chart that has been made as a sketch. */
  _getSketch(): string | undefined {
    return this._viz.instance?.app.getSketch();
  }

  /** The data of the selected points, from charts that forget them when they are drawn anew. */
  _selectedContexts(): DataContext[] {
    return this._viz.instance?.app._drawn?.selectedContexts() ?? [];
  }

  _getDataRange(start: number, end: number): unknown {
    return this._viz.instance?._getDataRange(start, end);
  }

  private get _viz(): Viz {
    if (!this._part) {
      throw new Error(LangManager.get('VIZ_FRAME_DESTORYED'));
    }
    return this._part;
  }

  /**
   * Its callers don't go through `_run`, so a frame without a chart throws here even when failures
   * are otherwise logged.
   */
  private get _chart(): VizInstance {
    const { instance } = this._viz;
    if (!instance) {
      throw new Error(LangManager.get('VIZ_FRAME_INVALID'));
    }
    return instance;
  }

  private _access<Name extends Exclude<keyof FrameOptions & keyof VizInstance, 'type' | 'size'>>(
    name: Name,
    value: FrameOptions[Name],
    more?: FrameOptions,
  ): FrameOptions[Name] | this {
    const { instance, cache } = this._viz;
    // Only undefined means reading. Null counts as a value, so `template(null)` is an update and
    // answers the frame.
    if (value !== undefined) {
      return this.update({ ...more, [name]: value });
    }
    return instance ? Reflect.apply(instance[name], instance, []) : cache?.[name];
  }

  private _run(step: (viz: Viz) => void): this {
    // Fetched outside the `try`, so that using a destroyed frame throws instead of being logged.
    const viz = this._viz;
    try {
      step(viz);
    } catch (error) {
      if (this._throwsErrors) {
        throw error;
      }
      // The caller gets the frame as after a success; when an update failed, the part has kept the
      // options for another try.
      Logger.error(String(error));
    }
    return this;
  }
}

export default VizFrame;
