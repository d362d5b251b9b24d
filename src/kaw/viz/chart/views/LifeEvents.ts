import Surface from '../../framework/common/svg/Surface.ts';
import TextUtils from '../components/util/TextUtils.ts';
import type ChartView from './ChartView.ts';

declare global {
  /** A host page may define it, to hear of every finished chart. */
  var _kaw_viz_notify_load_complete: (() => void) | undefined;
}

const LifeEvents = {
  /** Ends a render: "ready" at once, "initialized" and "renderComplete" on the next turn. */
  fire(view: ChartView): void {
    LifeEvents.fireReady(view);
    // a sketch is taken and ended before that turn
    if (Surface.isSketch()) {
      LifeEvents.notifyHost();
      return;
    }
    window.setTimeout(() => {
      LifeEvents.notifyHost();
      if (view.isDestroyed()) {
        return;
      }
      view._initialized = true;
      for (const name of ['initialized', 'renderComplete']) {
        view.getDispatch().fire(name);
        view._customerDispatch?.fire(name);
      }
    });
  },

  fireReady(view: ChartView): void {
    view.getDispatch().fire('ready');
    TextUtils.destroy();
  },

  /** On the next turn. */
  notifyHost(): void {
    if (globalThis._kaw_viz_notify_load_complete) {
      window.setTimeout(() => globalThis._kaw_viz_notify_load_complete?.());
    }
  },
};

export default LifeEvents;
