/** Compiles style rules and applies them: for each property, the first matching rule that sets it wins. */
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import DataSelector, { type Selector } from '../../chartmodel/DataSelector.ts';
import type { DataContext, FieldMetadata } from '../../chartmodel/types.ts';
import Constants from '../util/Constants.ts';
import DataUtils from '../util/DataUtils.ts';
import parseRules, { type ParserOption } from './parseRules.ts';
import type {
  Analysis,
  OthersStyle,
  PropertyNames,
  RuleStyle,
  StyleProperties,
  StyleRule,
} from './styles.ts';

export type FieldLookup = (id: string) => (FieldMetadata & { timeUnitType?: string }) | undefined;

export type Test = (context: DataContext, addition?: DataContext) => boolean;

export interface ParsedRule extends StyleRule {
  /** Its place among all rules of the style. */
  index: number;
  /** Those of its properties that were asked for. */
  values: StyleProperties;
  matches: Test;
}

/**
 * The order of names matters: analyze goes through them in turn, and the first one that a rule
 * sets decides the display name.
 */
export interface ParsedRules {
  names: readonly string[];
  rules: ParsedRule[];
  others: OthersStyle | null;
}

/**
 * Keys of a selector that hold further selectors; compile takes any other key for a field id.
 */
const operators = ['and', 'or', 'not'];

const RuleParser = {
  compile,

  namesOf(names: PropertyNames): readonly string[] {
    // Nothing is trimmed, so a text must have no spaces around its commas.
    return typeof names === 'string' ? names.split(',') : names;
  },

  /** The members of that name that are set; an empty one counts unless the flag says otherwise. */
  pick(properties: unknown, names: readonly string[], ignoresEmpty = false): StyleProperties {
    const picked: StyleProperties = {};
    for (const name of names) {
      const value = isPlainObject(properties) ? properties[name] : undefined;
      // Without the flag null and '' count as set, so a rule can win with an empty value; with it,
      // anything falsy is dropped.
      if (ignoresEmpty ? value : value !== undefined) {
        picked[name] = value;
      }
    }
    return picked;
  },

  /** The rules that set one of the properties, which a series style groups by part. */
  withProperty(
    style: RuleStyle,
    properties: PropertyNames,
    others: OthersStyle | null | undefined,
    fieldOf: FieldLookup,
    option: ParserOption,
    part?: string,
  ): ParsedRules {
    const names = RuleParser.namesOf(properties);
    const valuesOf = (source: StyleRule | null) => {
      const all = part ? source?.properties?.[part] : source?.properties;
      return RuleParser.pick(all, names, option.ignoreEmptyProperty);
    };

    const rules: ParsedRule[] = [];
    for (const [index, rule] of (Array.isArray(style.rules) ? style.rules : []).entries()) {
      const values = valuesOf(rule);
      if (Object.keys(values).length > 0) {
        // The index is the place before filtering: if only the first and third rules set a colour,
        // they keep 0 and 2. Rules that set nothing asked for are skipped before their selector is
        // compiled.
        rules.push({ ...rule, index, values, matches: compile(rule.dataContext, fieldOf, option) });
      }
    }
    return { names, rules, others: others ? { ...others, properties: valuesOf(others) } : null };
  },

  /** Null when nothing applies. The name shown is that of what decided the first property. */
  analyze(context: DataContext, parsed: ParsedRules, addition: DataContext = {}): Analysis | null {
    const { names, rules, others } = parsed;
    const matching = rules.filter((rule) => rule.matches(context, addition));
    const properties: StyleProperties = {};
    let decider: StyleRule | undefined;

    for (const name of names) {
      // Each property is settled on its own. If rule A sets color, rule B sets color and pattern,
      // and both match, color comes from A, pattern from B and the name from A. The others style
      // fills in only what no matching rule sets.
      const rule = matching.find(({ values }) => name in values);
      const value = (rule?.values ?? others?.properties)?.[name];
      if (value !== undefined) {
        properties[name] = value;
        // A property taken from the others leaves this unset, so a rule that gives a later
        // property still supplies the name.
        decider ??= rule;
      }
    }
    const source = decider ?? others;
    if (!source || Object.keys(properties).length === 0) {
      return null;
    }

    const isOthers = source === others;
    const useDefaultOtherName = isOthers && Boolean(others.useDefaultOtherName);
    const { displayName, dataName } = source;
    return { properties, isOthers, useDefaultOtherName, displayName, dataName };
  },
};

/** Conditions on dates are tested as times wherever a context has them parsed. */
function compile(selector: Selector, fieldOf: FieldLookup, option: ParserOption): Test {
  // Filled by withTimes as it walks the selector, so it can be read only after that call.
  const parsedKeys: string[] = [];

  const withTimes = (node: unknown): unknown => {
    if (Array.isArray(node)) {
      return node.map(withTimes);
    }
    if (!isPlainObject(node)) {
      return node;
    }
    const copy = { ...node };
    // The keys are listed before the loop changes the copy, so an entry added under a parsed key
    // is not visited again.
    for (const key of Object.keys(copy)) {
      if (operators.includes(key)) {
        copy[key] = withTimes(copy[key]);
      } else if (isCalendarField(fieldOf(key))) {
        const parsedKey = key + DataUtils.DIMENSION_PARSED_VALUE_SUFFIX;
        // The date condition is converted under its own key first and then moved to the key of the
        // parsed value; the selector's own object keeps its original keys, which asWritten needs.
        parseRules.date(copy, key, option);
        copy[parsedKey] = copy[key];
        delete copy[key];
        parsedKeys.push(parsedKey);
      }
    }
    return copy;
  };

  const asWritten = DataSelector._createExpr(selector);
  const timed = withTimes(selector) as Selector;
  // Without a calendar field both forms would test the same, so one is enough.
  if (parsedKeys.length === 0) {
    return asWritten;
  }
  const asTimes = DataSelector._createExpr(timed);
  // The form is chosen anew for each context: one parsed key in it switches the whole test to
  // times, and the addition has no say in this.
  return (context, addition) =>
    (parsedKeys.some((key) => key in context) ? asTimes : asWritten)(context, addition);
}

/**
 * A field that the lookup doesn't know is not a calendar field, and neither is a date whose time
 * unit starts with "fiscal"; their conditions stay as written.
 */
function isCalendarField(field: ReturnType<FieldLookup>): boolean {
  return (
    field?.dataType?.toLowerCase() === Constants.DATA_TYPE.DATE &&
    !field.timeUnitType?.startsWith('fiscal')
  );
}

export default RuleParser;
