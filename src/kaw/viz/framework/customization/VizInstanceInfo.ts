/*
 * Hands out closures over one chart, so that each call reads the chart as it is then and not as it
 * was when the object was made. Properties, bindings, scales and customizations are cloned on the
 * way out, while data, size, selection and template are passed on as the chart answers them. All
 * three event methods put the same prefix before the name, which is why they meet.
 */
import type { Listener } from '../common/util/EventDispatch.ts';
import ObjectUtils from '../common/util/ObjectUtils.ts';
import type ChartApp from '../core/ChartApp.ts';

export type InstanceInfo = ReturnType<typeof VizInstanceInfo.createInfo>;

const PREFIX = 'customization_';

/** The chart as the code of a customization sees it. */
const VizInstanceInfo = {
  /** It reads and never writes. Its events are the chart's "customization_<name>", and no others. */
  createInfo(app: ChartApp) {
    return {
      type: () => app._type,
      properties: () => ObjectUtils.clone(app.properties()),
      bindings: () => ObjectUtils.clone(app._bindings),
      data: () => app._data,
      scales: () => ObjectUtils.clone(app._settings.getScales()),
      size: () => app.size(),
      selection: () => app._drawn?.getSelection() ?? [],
      customizations: () => ObjectUtils.clone(app._customization.get()),
      template: () => app.template(),

      on(name: string, handler: Listener, scope?: unknown): void {
        app.on(PREFIX + name, handler, scope);
      },
      off(name: string): void {
        app.off(PREFIX + name);
      },
      dispatchEvent(name: string, data?: unknown): void {
        if (name) {
          // A listener added for "ready" is reached by dispatching "ready", since both become
          // "customization_ready". Without a dispatcher the event is dropped silently.
          app._runtime.eventDispatcher()?.fire(PREFIX + name, data);
        }
      },
    };
  },
};

export default VizInstanceInfo;
