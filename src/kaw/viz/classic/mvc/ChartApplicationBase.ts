import type { Size } from '../../../ui/dom/Geometry.ts';
import type { Listener } from '../../framework/common/util/EventDispatch.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { Feeding } from '../api/core/datasets.ts';
import Observable from '../base/Observable.ts';
import UIController from './UIController.ts';
import VizFrame from './VizFrame.ts';

export interface LaunchOptions {
  vizType: string;
  /** The caller's properties, by category. */
  options?: PropertyTree | null;
  template?: string | null;
  css?: string | null;
  /** Without a size the chart follows its holder. */
  size?: (Partial<Size> & { auto?: boolean }) | null;
  data: { rawData?: unknown };
  feeding?: Feeding | null;
  events?: Record<string, ChartListener> | null;
}

/** A function, or one with the object on which it is called. */
export type ChartListener = Listener | { fn?: Listener; callback?: Listener; scope?: unknown };

/** An application of one window: it has a frame in the page, and a controller for what stands there. */
export abstract class ChartApplicationBase extends Observable {
  static readonly RootControllerClass: typeof UIController = UIController;

  vizFrame: VizFrame;
  controller: UIController | null;

  /** A launch that fails leaves nothing in the page. */
  constructor({ holder, launchOptions }: { holder: HTMLElement; launchOptions: LaunchOptions }) {
    super();
    const { RootControllerClass } = this.constructor as typeof ChartApplicationBase;
    const { width, height, auto = !(width && height) } = launchOptions.size ?? {};

    this.vizFrame = new VizFrame(holder, { width, height });
    this.vizFrame.autoResize(auto);
    this.controller = new RootControllerClass(this);
    this.vizFrame.place(this.controller.rootUIComponent!);
    this.controller.rootUIComponent!.markShow();
    try {
      this.appDidFinishLaunching({ launchOptions });
    } catch (error) {
      this.destroy();
      throw error;
    }
  }

  abstract appDidFinishLaunching(launch: { launchOptions: LaunchOptions }): void;

  destroy(): void {
    this.controller?.destroy();
    this.controller = null;
    this.vizFrame.destroy();
    this.purgeListeners();
  }
}

export default ChartApplicationBase;
