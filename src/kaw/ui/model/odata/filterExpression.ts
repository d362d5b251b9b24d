/** Filters as the text of the query option "$filter", encoded for a URL. */

import Log from '../../../base/Log.ts';
import encodeURL from '../../../base/security/encodeURL.ts';
import { Filter } from '../Filter.ts';
import edmLiterals from './edmLiterals.ts';
import type { MetadataValue } from './v2/metadata/types.ts';

/** What a filter needs to know of the service. */
export interface PropertyLookup {
  /**
   * May find nothing, or a property without a type; `findType` logs both, and the value is then
   * written as one without a type.
   */
  _getPropertyMetadata(
    entityType: unknown,
    path: string,
  ): { type?: string; [member: string]: MetadataValue } | undefined | null;
}
type Absent = null | undefined;
type TypeRecord = { name?: string; [member: string]: unknown };

/** One literal, or one word. Other text without a type could go on with an expression of its own. */
const ONE_OPERAND = /^(?:[a-z]*'(?:[^']|'')*'|[^\s'(),]*)$/i;

/**
 * By operator, the text of one criterion. Paths and values arrive ready for the URL and the result
 * is not encoded again, so blanks are written as "%20" here. Operators with one value ignore the
 * second.
 */
const SEGMENTS: Record<string, (path: string, value1: string, value2: string) => string> = {
  ...Object.fromEntries(
    ['EQ', 'NE', 'GT', 'GE', 'LT', 'LE'].map((operator) => [
      operator,
      (path: string, value: string) => `${path}%20${operator.toLowerCase()}%20${value}`,
    ]),
  ),
  BT: between,
  // The brackets that `between` sets make "not" apply to both comparisons.
  NB: (path, value1, value2) => `not%20${between(path, value1, value2)}`,
  // "substringof" takes the value first, unlike "startswith" and "endswith".
  Contains: (path, value) => `substringof(${value},${path})`,
  NotContains: (path, value) => `not%20substringof(${value},${path})`,
  StartsWith: (path, value) => `startswith(${path},${value})`,
  NotStartsWith: (path, value) => `not%20startswith(${path},${value})`,
  EndsWith: (path, value) => `endswith(${path},${value})`,
  NotEndsWith: (path, value) => `not%20endswith(${path},${value})`,
};

/**
 * `write` chooses by the presence of `aFilters`, and `writeMany` calls it again for each part, so
 * groups may be nested to any depth. The metadata and the entity type go down unchanged to
 * `writeOne`.
 */
const filterExpression = {
  /** Any filter. Only several joined criteria have brackets of their own to omit. */
  write(
    filter: Filter,
    metadata?: PropertyLookup | Absent,
    entityType?: TypeRecord | Absent,
    omitsBrackets = false,
  ): string {
    return filter.aFilters
      ? filterExpression.writeMany(filter, metadata, entityType, omitsBrackets)
      : filterExpression.writeOne(filter, metadata, entityType);
  },

  writeMany(
    filter: Filter,
    metadata?: PropertyLookup | Absent,
    entityType?: TypeRecord | Absent,
    omitsBrackets = false,
  ): string {
    const filters = filter.aFilters ?? [];
    if (!filters.length) {
      // Without criteria, "and" gives "true" and "or" gives "false", the values that change
      // nothing when joined to others in the same way.
      return String(!!filter.bAnd);
    }
    if (filters.length === 1) {
      return filterExpression.write(filters[0], metadata, entityType);
    }
    // `omitsBrackets` is not handed down: in "(a or b) and c" the inner brackets must stay, as
    // "and" binds more tightly than "or".
    const parts = filters.map((part) => filterExpression.write(part, metadata, entityType));
    const joined = parts.join(filter.bAnd ? '%20and%20' : '%20or%20');
    return omitsBrackets ? joined : `(${joined})`;
  },

  /** A filter with a path. Without an entity type its values stand as they are. */
  writeOne(
    filter: Filter,
    metadata?: PropertyLookup | Absent,
    entityType?: TypeRecord | Absent,
  ): string {
    // Recognised by identity, before its operator or path is read.
    if (filter === Filter.NONE) {
      return 'false';
    }
    // An unknown or missing operator is logged and written as "true", which keeps the expression
    // well formed. It adds no condition to an "and" group, but makes an "or" group true as a
    // whole.
    const segment = Object.hasOwn(SEGMENTS, filter.sOperator ?? '') && SEGMENTS[filter.sOperator!];
    if (!segment) {
      Log.error(`Unknown filter operator '${filter.sOperator}'`, undefined, COMPONENT);
      return 'true';
    }

    const path = filter.sPath!;
    const type = entityType && findType(path, metadata, entityType);
    const isCaseSensitive = filter.bCaseSensitive ?? true;
    // Encoding comes last, after the quotes have been doubled. It also runs for an absent second
    // value, whose text the operators with one value drop.
    const toText = (value: unknown, digits: string | undefined) =>
      encodeURL(
        type ? edmLiterals.format(value, type, isCaseSensitive, digits) : untypedOperand(value),
      );
    // Needs the type to be known: only then has `edmLiterals.format` put the value in upper case.
    // For "ab", `toupper(Name)` is compared with "AB".
    const ignoresCase = type === 'Edm.String' && !isCaseSensitive;

    return segment(
      ignoresCase ? `toupper(${path})` : path,
      toText(filter.oValue1, filter.sFractionalSeconds1),
      toText(filter.oValue2, filter.sFractionalSeconds2),
    );
  },
};
export default filterExpression;

const COMPONENT = 'kaw.ui.model.odata.ODataUtils';

/**
 * Both bounds belong to the range. The path appears twice, so a "toupper" around it covers both
 * comparisons.
 */
function between(path: string, value1: string, value2: string): string {
  return `(${path}%20ge%20${value1}%20and%20${path}%20le%20${value2})`;
}

function findType(
  path: string,
  metadata: PropertyLookup | Absent,
  entityType: TypeRecord,
): string | undefined {
  const property = metadata?._getPropertyMetadata(entityType, path);
  if (!property?.type) {
    const subject = property ? 'Type' : 'Property type';
    Log.error(
      `${subject} for property '${path}' of EntityType '${entityType.name}' not found!`,
      undefined,
      COMPONENT,
    );
  }
  return property?.type;
}

/**
 * 5 and guid'1' stay as they are, whereas "a b" becomes 'a b' in quotes.
 */
function untypedOperand(value: unknown): string {
  const text = String(value);
  return ONE_OPERAND.test(text) ? text : edmLiterals.quote(text);
}
