/** Sorts what a navigation has brought along into the filters that were asked for and the defaults. */
import type { ParamHandlingMode } from '../library.ts';
import { NavError } from '../NavError.ts';
import { type Range, SelectionVariant } from '../SelectionVariant.ts';

/**
 * Both variants hold select options only. A name stands in one of them or, when it is defaulted
 * and came from both sources, in both.
 */
export interface InboundFilters {
  oNavigationSelVar: SelectionVariant;
  oDefaultedSelVar: SelectionVariant;
  /**
   * Tells a copy of the defaults from real input: when true, the select options in
   * oNavigationSelVar were taken over from oDefaultedSelVar.
   */
  bNavSelVarHasDefaultsOnly: boolean;
}

/**
 * The empty kind gives "kaw-ui-qo-variant-id", and "table-" gives "kaw-ui-qo-table-variant-id".
 */
const OWN_PARAMETERS = ['', 'table-', 'chart-', 'filterbar-'].map(
  (kind) => `kaw-ui-qo-${kind}variant-id`,
);
const TECHNICAL_PARAMETERS = ['dwkApplicationId'];
/** It tells the target how to open, and filters nothing. */
const RESERVED_PARAMETER = 'preferredMode';

/** For a name that the variant and the URL both have. */
const MERGERS = new Map<ParamHandlingMode, (ofVariant: Range[], ofUrl: Range[]) => Range[]>([
  ['SelVarWins', (ofVariant) => ofVariant],
  ['URLParamWins', (_, ofUrl) => ofUrl],
  ['InsertInSelOpt', (ofVariant, ofUrl) => [...ofVariant, ...ofUrl]],
]);

const inboundParameters = {
  isTechnical(name = ''): boolean {
    // The own parameters share the "kaw-" prefix, so without the exception they would count as
    // parameters of the shell.
    const isOfShell = name.toLowerCase().startsWith('kaw-') && !OWN_PARAMETERS.includes(name);
    return isOfShell || TECHNICAL_PARAMETERS.includes(name);
  },

  /** Where nothing was asked for, the defaults stand in. */
  split(
    variant: SelectionVariant,
    urlParameters: Record<string, unknown>,
    defaultedNames: string[],
    mode: ParamHandlingMode,
  ): InboundFilters {
    // A mode without a merger is refused at once, even when no name would turn out to need
    // merging.
    const merge = MERGERS.get(mode);
    if (!Array.isArray(defaultedNames) || !merge) {
      throw new NavError('NavigationHandler.INVALID_INPUT');
    }
    const inUrl = readUrlParameters(urlParameters);
    const [navigation, defaulted] = [new SelectionVariant(), new SelectionVariant()];

    // The set lets a name that both sources have pass through the loop once, so its ranges are not
    // added twice.
    for (const name of new Set([...variant.getPropertyNames(), ...inUrl.keys()])) {
      const [ofVariant, ofUrl] = [variant.getValue(name), inUrl.get(name)];
      const isDefaulted = defaultedNames.includes(name);

      // Each name comes from at least one source, so when one side is missing the other supplies
      // the ranges.
      if (!ofVariant || !ofUrl) {
        (isDefaulted ? defaulted : navigation).massAddSelectOption(name, (ofVariant ?? ofUrl)!);
      } else if (isDefaulted) {
        // The mode has no say here: what the variant holds was asked for, and the value from the
        // URL is the default.
        navigation.massAddSelectOption(name, ofVariant);
        defaulted.massAddSelectOption(name, ofUrl);
      } else {
        navigation.massAddSelectOption(name, merge(ofVariant, ofUrl));
      }
    }

    // Has to be read before the defaults are copied in, since the copy fills the navigation
    // variant.
    const hasDefaultsOnly = navigation.isEmpty();
    if (hasDefaultsOnly) {
      navigation.parseFromStringSelectOptions(defaulted.toJSONObject().SelectOptions);
    }
    return {
      oNavigationSelVar: navigation,
      oDefaultedSelVar: defaulted,
      bNavSelVarHasDefaultsOnly: hasDefaultsOnly,
    };
  },
};

export default inboundParameters;

function readUrlParameters(parameters: Record<string, unknown>): Map<string, Range[]> {
  const isFilter = (name: string) =>
    !inboundParameters.isTechnical(name) &&
    !OWN_PARAMETERS.includes(name) &&
    name !== RESERVED_PARAMETER;

  // Filtering comes before conversion, so a value that is no string does no harm under a name that
  // is left out anyway.
  const entries = Object.entries(parameters).filter(([name]) => isFilter(name));
  return new Map(entries.map(([name, value]) => [name, toRanges([value].flat())]));
}

function toRanges(values: unknown[]): Range[] {
  // The length needs its own test, because "every" is true for an empty list.
  if (values.length === 0 || !values.every((value) => typeof value === 'string')) {
    throw new NavError('NavigationHandler.INVALID_INPUT');
  }
  return values.map((Low) => ({ Sign: 'I', Option: 'EQ', Low }));
}
