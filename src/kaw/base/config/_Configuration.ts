import MetaConfigurationProvider from '../../ui/base/config/MetaConfigurationProvider.ts';
import URLConfigurationProvider from '../../ui/base/config/URLConfigurationProvider.ts';
import BootstrapConfigurationProvider from '../../ui/core/config/BootstrapConfigurationProvider.ts';
import convert, { type Enumeration, type ValueOf, type ValueType } from './convert.ts';
import GlobalConfigurationProvider from './GlobalConfigurationProvider.ts';
import type { ConfigurationKey } from './keys.ts';
import { MemoryConfigurationProvider } from './MemoryConfigurationProvider.ts';

/**
 * Resolves configuration keys. The first source that has a value wins: the writable instance through
 * which the key is read, values set for the whole runtime, the page's URL (only where the reader
 * accepts outside sources), the bootstrap script's attributes, the global object, the meta elements.
 */

export interface ReadOptions<T extends ValueType> {
  name: ConfigurationKey;
  type: T;
  /** Whether the page's URL may give the value. */
  external?: boolean;
  /** Whether the value stays as it is now, whatever the global object says later. */
  freeze?: boolean;
  /** Values that count for this read before all others. */
  provider?: MemoryConfigurationProvider;
}

/** Counts while no source has a value. A function is called at each such read, except for code. */
interface Default<D> {
  defaultValue: D | (() => D);
}

/** What a read without default answers while the key is not set. */
type Unset<T extends ValueType> = T extends 'boolean'
  ? false
  : T extends 'string[]' | 'function[]'
    ? ValueOf<T>
    : undefined;

export interface Read {
  <const T extends ValueType, D>(options: ReadOptions<T> & Default<D>): ValueOf<T> | D;
  <const T extends ValueType>(options: ReadOptions<T>): ValueOf<T> | Unset<T>;
}

export interface WritableInstance {
  /** A value of undefined or null gives way to the other sources again. */
  set(key: ConfigurationKey, value: unknown): void;
  get: Read;
  Type: typeof Type;
}

const Type = {
  Boolean: 'boolean',
  String: 'string',
  StringArray: 'string[]',
  Code: 'code',
  FunctionArray: 'function[]',
} as const;

/** The last conversion of a key for one way of reading it. */
interface Resolved {
  external: boolean;
  freeze: boolean;
  provider: Provider;
  type: ValueType;
  value: unknown;
}

/** By key. Formatters read settings for each value that they write, so this has to be quick. */
const resolved = new Map<string, Resolved[]>();

const _Configuration = {
  get: ((options: AnyOptions) => read(options, options.provider)) as Read,
  Type,

  /** A configuration with a memory of its own, for the module that lets callers change a setting. */
  getWritableInstance(): WritableInstance {
    const provider = new MemoryConfigurationProvider();

    return {
      set(key, value) {
        if (!/^[a-z][A-Za-z0-9]*$/.test(key)) {
          throw new TypeError(`Invalid configuration key '${key}'!`);
        }
        provider.set(key, value);
        _Configuration._.invalidate();
      },
      get: ((options: AnyOptions) => read(options, provider)) as Read,
      Type,
    };
  },

  _: {
    /** Forgets the resolved values, since a source has changed. */
    invalidate(): void {
      resolved.clear();
    },

    /** Throws for a value that is not in the enumeration. */
    checkEnum(enumeration: Enumeration, value: unknown, name: string): void {
      const members = Object.values(enumeration);

      if (!members.includes(value as string)) {
        throw new TypeError(
          `Unsupported value '${value}' for ${name}, expected one of: ${members.join(', ')}`,
        );
      }
    },
  },
};

GlobalConfigurationProvider.setConfiguration(_Configuration._);

type AnyOptions = ReadOptions<ValueType> & Partial<Default<unknown>>;
type Provider = MemoryConfigurationProvider | undefined;

function read(options: AnyOptions, provider: Provider): unknown {
  const value = resolve(options, provider);

  if (value !== undefined) {
    // the reader may keep and change a list
    return Array.isArray(value) ? [...value] : value;
  }
  if (!('defaultValue' in options)) {
    return unset(options.type);
  }
  const { defaultValue, type } = options;
  return typeof defaultValue === 'function' && type !== 'code' ? defaultValue() : defaultValue;
}

function resolve(options: AnyOptions, provider: Provider): unknown {
  const { name, type, external = false, freeze = false } = options;
  const known = findResolved(name, external, freeze, provider);
  if (known?.type === type) {
    return known.value;
  }

  const given = lookUp(name, external, freeze, provider) ?? undefined;
  const value = given === undefined ? undefined : convert(given, type, name);
  if (known) {
    Object.assign(known, { type, value });
  } else {
    const entry = { external, freeze, provider, type, value };
    resolved.set(name, [...(resolved.get(name) ?? []), entry]);
  }
  return value;
}

function findResolved(
  key: string,
  external: boolean,
  freeze: boolean,
  provider: Provider,
): Resolved | undefined {
  for (const entry of resolved.get(key) ?? []) {
    if (entry.provider === provider && entry.external === external && entry.freeze === freeze) {
      return entry;
    }
  }
  return undefined;
}

function lookUp(key: string, external: boolean, freeze: boolean, provider: Provider): unknown {
  // read in any case: it has to know that the key is frozen
  const globalValue = GlobalConfigurationProvider.get(key, freeze);

  return (
    provider?.get(key) ??
    (GlobalConfigurationProvider._.isSetAtRunTime(key) ? globalValue : undefined) ??
    (external ? URLConfigurationProvider.get(key) : undefined) ??
    BootstrapConfigurationProvider.get(key) ??
    globalValue ??
    MetaConfigurationProvider.get(key)
  );
}

function unset(type: ValueType): unknown {
  if (type === 'boolean') {
    return false;
  }
  return type === 'string[]' || type === 'function[]' ? [] : undefined;
}

export default _Configuration;
