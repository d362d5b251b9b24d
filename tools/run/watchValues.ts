import type { Platform } from '../../platform/index.ts';
import type { ClientModel } from '../../src/kaw/ui/model/ClientModel.ts';

/**
 * Watches what bindings ask the models of a started runtime for. The function answers which paths were
 * asked for since its last call and never found, though there was a record that could have had them: an
 * author may have misspelt these. The runtime shows nothing for them.
 */
export function watchValues(platform: Platform): () => string[] {
  const report = platform.run(`(${install})()`) as () => string;
  return () => JSON.parse(report());
}

/** Runs in the realm of the runtime, so it sees nothing of this module. */
function install(): () => string {
  const { prototype } = kaw.ui.requireSync<typeof ClientModel>('kaw/ui/model/ClientModel');
  const { _getObject: read } = prototype;
  const found = new Map<string, boolean>();

  prototype._getObject = function (path = '', context) {
    const value = read.call(this, path, context);
    const names = this.resolve(path, context)?.split('/').slice(1) ?? [];

    if (value !== undefined) {
      found.set(path, true);
    } else if (path && !found.has(path) && isMissing(this.getData(), names)) {
      found.set(path, false);
    }
    return value;
  };
  // what is not among the entries of a list, or below a value that is null, may come another time
  const isMissing = (owner: unknown, [name, ...rest]: string[]): boolean => {
    const isRecord = typeof owner === 'object' && owner !== null && !Array.isArray(owner);
    return isRecord && !(name in owner)
      ? true
      : !!owner && rest.length > 0 && isMissing((owner as Record<string, unknown>)[name], rest);
  };

  return () => {
    const missing = [...found].filter(([, isFound]) => !isFound).map(([path]) => path);
    found.clear();
    return JSON.stringify(missing);
  };
}
