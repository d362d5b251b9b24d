/** Selection variants as the query texts of OData V2, and their ranges as the tokens of filter fields. */
import encodeURL from '../../base/security/encodeURL.ts';
import type { Token } from '../../m/Token.ts';
import { type Range, SelectionVariant } from '../../qo/navigation/SelectionVariant.ts';

/** Names of types by property. All but "number", "integer", "boolean" and "datetime" mean a text. */
export type PropertyTypes = Record<string, string | undefined>;

/** A range as filter fields know it. */
export interface Condition {
  exclude?: boolean;
  keyField?: string;
  /** The option of a range, or "Contains", "StartsWith", "EndsWith" or "Empty". */
  operation: string;
  value1?: unknown;
  value2?: unknown;
}

const EMPTY = '<EMPTY>';
const DATETIME_LITERAL = /^datetime'\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(?:\.\d{3})?'$/;
/** A value that can't be read as more of the expression. */
const ONE_LITERAL = /^[\w.:+-]*(?:'[\w.:+-]*')?$/;

/** Of the types whose literals have no quotes. */
const SUFFIXES = new Map([
  ['number', 'm'],
  ['integer', ''],
  ['boolean', ''],
  ['datetime', ''],
]);

const COMPARISON_SIGNS = new Map([
  ['NE', '!'],
  ['GT', '>'],
  ['GE', '>='],
  ['LT', '<'],
  ['LE', '<='],
]);

/** What stands before and behind the text that an operation looks for. */
const WILDCARDS = new Map([
  ['Contains', ['*', '*']],
  ['StartsWith', ['', '*']],
  ['EndsWith', ['*', '']],
]);

const SelectionVariantHelper = {
  /** "$filter=" and the encoded expression of the select options; null without any. */
  getFilterQueryFromSV(variant: SelectionVariant, types: PropertyTypes = {}): string | null {
    const expression = variant
      .getSelectOptionsPropertyNames()
      .map((name) => toExpression(name, variant.getSelectOption(name)!, types[name]))
      .join(' and ');
    return expression ? `$filter=${encodeURL(expression)}` : null;
  },

  /** The encoded list of the parameters in parentheses; null without any. */
  getParameterQueryFromSV(variant: SelectionVariant, types: PropertyTypes = {}): string | null {
    const list = variant
      .getParameterNames()
      .map((name) => `${name}=${toLiteral(variant.getParameter(name)!, types[name])}`)
      .join(',');
    return list ? `(${encodeURL(list)})` : null;
  },

  /** Each token carries its range as "selectOption" and, unless it is one plain value, a condition as "range". */
  getTokenFromSelectOptions(ranges: Range[], keyField: string): Token[] {
    const TokenClass = kaw.ui.requireSync('kaw/m/Token');
    let count = 0;

    return ranges.map((range) => {
      const { Sign, Option, Low, Text } = range;
      const isKnown = ['EQ', 'BT', 'CP'].includes(Option) || COMPARISON_SIGNS.has(Option);
      const [key, text] = isKnown
        ? [Option === 'EQ' ? Low || EMPTY : `range_${count++}`, describe(range)]
        : ['', ''];
      // as settings, values with braces would be taken for bindings
      const token = new TokenClass()
        .setKey(key)
        .setText(Text || (Sign === 'E' ? `!(${text})` : text));

      if (key !== Low) {
        token.data('range', toCondition(range, keyField));
      }
      token.data('selectOption', range);
      return token;
    });
  },

  getEmptySVStringforProperty(): string {
    return new SelectionVariant().toJSONString();
  },

  getSelectOptionFromRange(
    { exclude, operation, value1, value2 }: Condition,
    text?: string,
  ): Range {
    const range = {
      Sign: exclude ? 'E' : 'I',
      Option: operation,
      Low: String(value1 ?? ''),
      High: String(value2 ?? ''),
    };
    const wildcards = WILDCARDS.get(operation);

    if (wildcards) {
      Object.assign(range, { Option: 'CP', Low: range.Low && wildcards.join(range.Low) });
    } else if (operation === 'Empty') {
      Object.assign(range, { Option: 'EQ', Low: '' });
    }
    return { ...range, Text: text || describe(range) };
  },
};

export default SelectionVariantHelper;

// queries

/** To include all but a value is to exclude it, and the other way round. */
function toExpression(name: string, ranges: Range[], type: string | undefined): string {
  const included: string[] = [];
  const excluded: string[] = [];

  for (const range of ranges) {
    const isNegated = range.Option === 'NE';
    const term = toTerm(name, isNegated ? { ...range, Option: 'EQ' } : range, type);
    if ((range.Sign === 'I') !== isNegated) {
      included.push(term);
    } else {
      excluded.push(`not (${term})`);
    }
  }
  return [included.join(' or '), excluded.join(' and ')]
    .filter(Boolean)
    .map((group) => `(${group})`)
    .join(' and ');
}

function toTerm(name: string, { Option, Low, High }: Range, type: string | undefined): string {
  const literal = (value: string) => toLiteral(value, type);

  if (Option === 'BT') {
    return `(${name} ge ${literal(Low)} and ${name} le ${literal(High ?? '')})`;
  }
  if (Option !== 'CP') {
    return `${name} ${Option.toLowerCase()} ${literal(Low)}`;
  }
  const [, leading, text = Low, trailing] = /^(\*?)(.*?)(\*?)$/.exec(Low) ?? [];
  return leading === trailing
    ? `substringof(${literal(text)},${name})`
    : `${leading ? 'endswith' : 'startswith'}(${name},${literal(text)})`;
}

/** What can't be of its type goes as a text, which the service refuses. */
function toLiteral(value: string, type = ''): string {
  const suffix = SUFFIXES.get(type);
  if (suffix !== undefined && ONE_LITERAL.test(value)) {
    return value + suffix;
  }
  return DATETIME_LITERAL.test(value) ? value : `'${value.replaceAll("'", "''")}'`;
}

// tokens

/** Without its sign. */
function describe({ Option, Low, High }: Range): string {
  if (Option === 'BT') {
    return `${Low} .. ${High}`;
  }
  return Option === 'EQ' ? Low || EMPTY : (COMPARISON_SIGNS.get(Option) ?? '') + Low;
}

function toCondition(range: Range, keyField: string): Condition {
  const { Sign, Option, Low, High } = range;
  return {
    exclude: Sign === 'E',
    keyField,
    operation: operationOf(range),
    value1: Option === 'CP' ? Low.replaceAll('*', '') : Low,
    value2: High,
  };
}

function operationOf({ Option, Low }: Range): string {
  if (Option !== 'CP') {
    return Option === 'EQ' && !Low ? 'Empty' : Option;
  }
  const isTrailing = /^.[^*]*\*$/s.test(Low);
  if (Low.startsWith('*')) {
    return isTrailing ? 'Contains' : 'EndsWith';
  }
  return isTrailing ? 'StartsWith' : 'CP';
}
