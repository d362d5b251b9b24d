import type { Loader, Require } from './boot/loader/api.ts';

declare global {
  interface KawNamespace {
    ui: {
      define: Loader['define'];
      require: Require;
      requireSync: Loader['requireSync'];
      lazyRequire: Loader['lazyRequire'];
      loader: { config: Loader['config']; _: Loader['internal'] };
      [name: string]: any;
    };
    [name: string]: any;
  }

  interface Window {
    kaw: KawNamespace;
    [flag: `kaw-ui-${string}`]: any;
  }
}
