import chartManifest from './chartManifest.ts';

type Type = string | null | undefined;

/** How the ids of charts that repeat one chart for each member of a dimension are made. */
interface Provider {
  name: string;
  isMultipleChart(type: Type): boolean;
  supportMultiChart(type: Type): boolean;
  toSingleChartType<T extends Type>(type: T): T;
  toMultiChartType<T extends Type>(type: T): T;
}

const SINGLE = 'viz/';
const DEFAULT = '_default';
const providers = new Map<string, Provider>();

const TrellisUtils = {
  TRELLIS: 'trellis',
  MULTIPLE: 'multi',

  providerName: (type: string) => TrellisUtils._getProvider(type).name,
  isMultipleChart: (type: Type) => TrellisUtils._getProvider(type).isMultipleChart(type),
  /** Whether the type is one, or has one. */
  supportMultiChart: (type: Type) => TrellisUtils._getProvider(type).supportMultiChart(type),
  toSingleChartType: <T extends Type>(type: T): T =>
    TrellisUtils._getProvider(type).toSingleChartType(type),
  /** A type without such a variant comes back unchanged. */
  toMultiChartType: <T extends Type>(type: T): T =>
    TrellisUtils._getProvider(type).toMultiChartType(type),

  /** Without a key it becomes the default. */
  _register(provider: Provider, key = DEFAULT): void {
    providers.set(key, provider);
  },

  _getProvider: (key: Type): Provider => providers.get(key ?? DEFAULT) ?? providers.get(DEFAULT)!,
};

function createProvider(name: string): Provider {
  const prefix = `${SINGLE}${name}_`;

  const provider: Provider = {
    name,
    isMultipleChart: (type) => !!type?.startsWith(prefix),
    supportMultiChart: (type) =>
      !!type && (provider.isMultipleChart(type) || provider.toMultiChartType(type) !== type),

    toSingleChartType: <T extends Type>(type: T) =>
      (provider.isMultipleChart(type) ? type!.replace(prefix, SINGLE) : type) as T,

    toMultiChartType<T extends Type>(type: T): T {
      if (!type || provider.isMultipleChart(type)) {
        return type;
      }
      const candidate = type.replace(SINGLE, prefix);
      return (candidate !== type && chartManifest(candidate) ? candidate : type) as T;
    },
  };
  return provider;
}

TrellisUtils._register(createProvider(TrellisUtils.MULTIPLE));

export default TrellisUtils;
