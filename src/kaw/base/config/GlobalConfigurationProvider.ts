import Log from '../Log.ts';
import _camelize from '../strings/_camelize.ts';
import { OptionTable } from './OptionTable.ts';

/**
 * Configuration from the global object "kaw-ui-config", together with the values that are set for the
 * whole runtime while it runs. A key that was read with `freeze` keeps the value it had then.
 */

/** Marks an object that came from a file; it is no option. */
const LOADED = '__loaded';

let options: OptionTable | undefined;
let configuration: { invalidate(): void } | undefined;
let isFrozen = false;
const valuesSetAtRunTime = new Map<string, unknown>();
const frozenValues = new Map<string, unknown>();

const GlobalConfigurationProvider = {
  get(key: string, freeze = false): unknown {
    options ??= readGlobalObject();

    const own = candidate(key);
    options.reportRepeated(key, own);
    if (frozenValues.has(key)) {
      return frozenValues.get(key);
    }

    const legacyKey = own === undefined && OptionTable.legacyKey(key);
    const value = legacyKey ? candidate(legacyKey) : own;
    if (freeze) {
      frozenValues.set(key, value);
    }
    return value;
  },

  /** Sets a value for the whole runtime; it goes before all other sources. */
  set(key: string, value: unknown): void {
    if (isFrozen || frozenValues.has(key)) {
      reportFrozen(key, value);
    } else {
      valuesSetAtRunTime.set(key, value);
      configuration?.invalidate();
    }
  },

  /** Reads the global object once more; from then on nothing changes. */
  freeze(): void {
    if (!isFrozen) {
      isFrozen = true;
      options = readGlobalObject();
      configuration?.invalidate();
    }
  },

  /** Registers the keeper of resolved values, which has to forget them when something changes here. */
  setConfiguration(keeper: { invalidate(): void }): void {
    configuration = keeper;
  },

  _: {
    /** Whether the global object came from an external configuration file. */
    configLoaded: (): boolean => !!window['kaw-ui-config']?.[LOADED],

    isSetAtRunTime: (key: string): boolean => valuesSetAtRunTime.has(key),
  },
};

function candidate(key: string): unknown {
  return valuesSetAtRunTime.has(key)
    ? valuesSetAtRunTime.get(key)
    : options!._options.get(key)?.value;
}

/** A text stands for a configuration file that could not be loaded, and gives no options. */
function readGlobalObject(): OptionTable {
  const given = (window['kaw-ui-config'] ??= {});
  const table = new OptionTable();
  const names = typeof given === 'object' ? Object.keys(given) : [];

  for (const name of names) {
    if (name === LOADED) {
      continue;
    }
    const key = _camelize(`kawUi-${name}`);

    if (!key) {
      Log.error(`Invalid configuration option '${name}' in global['kaw-ui-config']!`);
      continue;
    }
    const value = frozenValues.has(key) ? frozenValues.get(key) : given[name];
    if (table.add(key, name, value) && value !== given[name]) {
      reportFrozen(key, given[name]);
    }
  }
  return table;
}

function reportFrozen(key: string, value: unknown): void {
  Log.error(`Configuration option '${key}' was frozen and cannot be changed to ${value}!`);
}

export default GlobalConfigurationProvider;
