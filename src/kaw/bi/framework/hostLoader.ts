import type { HostRequire, LoaderContext } from './types.ts';

/** The module loader through which bundles are loaded: the host's, or else the charts' own. */
const hostLoader = {
  /** The engine's start has seen to it that there is one. */
  require(): HostRequire {
    return globalThis.requirejs!;
  },

  define(id: string, value: unknown): void {
    const { originalDefine, define } = kaw.viz.moduleloader;
    (originalDefine ?? Reflect.get(globalThis, 'define') ?? define)(id, value);
  },

  /** Does the work while the context answers at once instead of on a later turn. */
  withImmediateTicks<T>(context: LoaderContext, work: () => T): T {
    const { nextTick } = context;

    context.nextTick = (callback) => callback();
    try {
      return work();
    } finally {
      context.nextTick = nextTick;
    }
  },
};

export default hostLoader;
