/**
 * Loads classes for components and views. Both are made either at once or without blocking; the
 * answers here serve both ways, so that each algorithm is written once.
 */
import requireModule from '../../base/util/requireModule.ts';
import { SyncPromise } from '../base/SyncPromise.ts';

const classLoading = {
  /** "my.app.Main" gives "my/app/Main". */
  toPath(dottedName: string): string {
    return dottedName.replaceAll('.', '/');
  },

  /** Settled on return for a module that has run, and for any module without `async`. */
  load<Value = unknown>(path: string, async: boolean | undefined): SyncPromise<Value> {
    return new SyncPromise<Value>((resolve) =>
      resolve(
        kaw.ui.require<Value>(path) ??
          (async ? requireModule<Value>(path) : kaw.ui.requireSync<Value>(path)),
      ),
    );
  },

  /** Whether the loader has the module, be it that it has not run yet. */
  isKnown(path: string): boolean {
    return kaw.ui.loader._.getModuleState(`${path}.js`) !== 0;
  },

  /** The base class itself doesn't count. */
  isSubclass<Base extends abstract new (...args: never[]) => object>(
    value: unknown,
    base: Base,
  ): value is Base {
    return typeof value === 'function' && value.prototype instanceof base;
  },

  /** A promise with `async`; else the value, or the error thrown. */
  deliver<Value>(result: SyncPromise<Value>, async: boolean | undefined): Value | Promise<Value> {
    return async ? Promise.resolve(result) : result.unwrap();
  },
};

export default classLoading;
