import type VizInstance from '../../../api/core/VizInstance.ts';
import core from '../../../api/core.ts';
import type { Listener } from '../../../framework/common/util/EventDispatch.ts';
import type { SavedChart } from '../../../framework/core/options.ts';
import VizUtil, { type FrameOptions } from './VizUtil.ts';

/** The options of a chart that has not been drawn, as a frame saves them. */
export interface SavedCache {
  type: 'vizCache';
  options: FrameOptions;
}

/**
 * The part of a frame that holds its chart. An engine's chart has one type and does not survive a
 * failure; in both cases its options are kept, and the next chart is made of those.
 */
export class Viz {
  readonly element: HTMLElement;
  instance: VizInstance | null = null;
  /** The latest options, while there is no chart. */
  cache: FrameOptions | null = null;
  type: string | undefined;

  private readonly _onCaches = new Map<string, Listener>();
  private readonly _beforeRender: () => void;
  private readonly _afterRender: () => void;

  constructor(element: HTMLElement, beforeRender: () => void, afterRender: () => void) {
    this.element = element;
    this._beforeRender = beforeRender;
    this._afterRender = afterRender;
  }

  /** A failure is thrown on. After a success, the chart reports the end of its rendering itself. */
  update(options: FrameOptions): void {
    this._beforeRender();
    try {
      if (options.type && options.type !== this.type) {
        this._keepOptions(options);
        this.type = options.type;
      }
      if (this.instance) {
        this._updateInstance(this.instance, options);
      } else {
        this._createInstance(options);
      }
    } catch (error) {
      this._afterRender();
      throw error;
    }
  }

  load(saved: SavedChart | SavedCache): void {
    this._clearVizInstance();
    if ('options' in saved && saved.type === 'vizCache') {
      this.cache = saved.options;
      this.type = saved.options.type ?? this.type;
      return;
    }

    this.cache = null;
    this._beforeRender();
    try {
      this._initVizInstance(core.loadViz(saved as SavedChart, this.element)!);
      this.type = saved.type;
    } finally {
      this._afterRender();
    }
  }

  /** The listener also hears the charts that come later. */
  on(name: string, listener: Listener): void {
    this._onCaches.set(name, listener);
    this.instance?.on(name, listener);
  }

  off(name: string): void {
    this._onCaches.delete(name);
    this.instance?.off(name);
  }

  destroy(): void {
    this._clearVizInstance();
    this._onCaches.clear();
    this.cache = null;
  }

  private _createInstance(options: FrameOptions): void {
    const { cache, type = '', element: container } = this;

    this.cache = cache ? [cache, options].reduce(VizUtil.mergeOptions, { type }) : options;
    this._initVizInstance(core.createViz({ ...this.cache, type, container }));
    this.cache = null;
  }

  private _updateInstance(instance: VizInstance, options: FrameOptions): void {
    try {
      instance.update({ ...options });
    } catch (error) {
      this._keepOptions(options);
      this.cache &&= VizUtil.mergeOptions(this.cache, options);
      throw error;
    }
  }

  /** Ends the chart. Its scales are not kept where the coming ones replace them. */
  private _keepOptions({ scalesOption }: FrameOptions): void {
    const { instance } = this;
    if (!instance) {
      return;
    }
    const ofUser = { level: 'user', isRender: false };
    const size = instance.size();
    const isReplaced = scalesOption?.level === 'user' && scalesOption.replace;

    // read from the application: the chart's own readers check the bindings, which may be what failed
    this.cache = {
      type: this.type,
      data: instance.data(),
      bindings: instance.bindings(),
      scales: isReplaced ? [] : instance.app._settings.getScales(ofUser),
      properties: instance.app.properties(ofUser),
      customizations: instance.customizations(),
      template: instance.template(),
      size: size.auto ? undefined : size,
    };
    this._clearVizInstance();
  }

  private _initVizInstance(instance: VizInstance): void {
    this.instance = instance.on('initialized.frame', this._afterRender);
    for (const [name, listener] of this._onCaches) {
      instance.on(name, listener);
    }
  }

  private _clearVizInstance(): void {
    this.instance?.destroy();
    this.instance = null;
  }
}

export default Viz;
