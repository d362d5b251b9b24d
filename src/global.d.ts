import type { Loader, Require } from './boot/loader/api.ts';

declare global {
  interface KawNamespace {
    ui: {
      define: Loader['define'];
      require: Require;
      requireSync: Loader['requireSync'];
      lazyRequire: Loader['lazyRequire'];
      loader: { config: Loader['config']; _: Loader['internal'] };
      // biome-ignore lint/suspicious/noExplicitAny: what libraries and outside authors publish
      [name: string]: any;
    };
    // biome-ignore lint/suspicious/noExplicitAny: what libraries and outside authors publish
    [name: string]: any;
  }

  interface Window {
    kaw: KawNamespace;
    // biome-ignore lint/suspicious/noExplicitAny: each flag has a value of its own
    [flag: `kaw-ui-${string}`]: any;
  }
}
