/** Turns the parameters of a theme into chart properties. */
import Parameters from '../../../ui/core/theming/Parameters.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import parameterMapping from './parameterMapping.ts';

/** By the name of the theme parameter. */
export type MappedValues = Record<string, { value: string; path: string | string[] }>;

/** The value of a theme parameter; nothing where it has none. */
export type ParameterLookup = (name: string) => string | undefined;

const expressions = new Map<string, RegExp>();

/** Call the operations through this object: the host replaces those that read the theme. */
const Util = {
  _mapping: parameterMapping.mapping,
  /** Patterns have "*" for any characters, "?" for one, and "|" between alternatives. */
  _exclude: parameterMapping.exclude,
  /** The host's, which reads the values once. */
  _mappingValue: undefined as MappedValues | undefined,

  /** Until this settles, the parameters of the current theme may have no values. */
  loadParameters(): PromiseLike<unknown> | undefined {
    return Parameters._load();
  },

  /** A new tree, from the current theme. */
  readCSSParameters(chartType: string, _control?: object): PropertyTree {
    const rem = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
    return Util.toProperties(Util.readValues(Util.lookUp, rem || undefined), chartType);
  },

  lookUp(name: string): string | undefined {
    return Parameters.get({ name: [name], callback() {} });
  },

  /** The mapped parameters that have a value, with "rem" as pixels. */
  readValues(lookUp: ParameterLookup, pixelsPerRem = 16): MappedValues {
    return Object.fromEntries(
      Object.entries(Util._mapping).flatMap(([name, path]) => {
        const value = lookUp(name);
        return value ? [[name, { value: toPixels(value, pixelsPerRem), path }]] : [];
      }),
    );
  },

  toProperties(values: MappedValues, chartType: string): PropertyTree {
    const tree: PropertyTree = {};

    for (const { value, path } of Object.values(values)) {
      for (const each of [path].flat()) {
        if (!Util._exclude[each]?.some((pattern) => matches(pattern, chartType))) {
          setAt(tree, each.split('.'), value);
        }
      }
    }
    return tree;
  },
};

export default Util;

/** What has no number before its "rem", as the name of a font, stays as it is. */
function toPixels(value: string, pixelsPerRem: number): string {
  const end = value.indexOf('rem');
  const count = end > 0 ? Number(value.slice(0, end)) : Number.NaN;
  return Number.isNaN(count) ? value : `${count * pixelsPerRem}px`;
}

function matches(pattern: string, chartType: string): boolean {
  if (!expressions.has(pattern)) {
    const source = pattern.replaceAll('*', '.*').replaceAll('?', '.');
    expressions.set(pattern, new RegExp(`^(?:${source})$`));
  }
  return expressions.get(pattern)!.test(chartType);
}

function setAt(tree: PropertyTree, [name, ...rest]: string[], value: string): void {
  if (rest.length === 0) {
    tree[name] = value;
  } else {
    setAt((tree[name] ??= /^\d+$/.test(rest[0]) ? [] : {}), rest, value);
  }
}
