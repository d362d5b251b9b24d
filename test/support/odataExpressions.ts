/** Reads the small part of OData's expressions that services in tests need: lists, filters and orders. */
export type Row = Record<string, any>;

const CLOSING: Record<string, string> = { '(': ')', '[': ']', '{': '}' };

/** Cuts the text where the separator stands outside of brackets and quotes. */
export function splitOutside(text: string, separator: string): string[] {
  const parts: string[] = [];
  // The closing brackets still awaited, innermost last. A separator counts only while this is
  // empty.
  const open: string[] = [];
  let start = 0;

  for (let index = 0; index < text.length; index++) {
    const letter = text[index]!;
    if (letter === "'" || letter === '"') {
      // Jumps to the closing quote, so brackets and separators in a text are ignored. A doubled
      // quote, as in 'it''s', reads as two texts side by side, which ends at the same place.
      index = text.indexOf(letter, index + 1);
      if (index < 0) {
        throw new Error(`No end of a text in ${text}`);
      }
    } else if (letter in CLOSING) {
      open.push(CLOSING[letter]!);
    } else if (letter === open.at(-1)) {
      open.pop();
    } else if (open.length === 0 && text.startsWith(separator, index)) {
      parts.push(text.slice(start, index));
      start = index + separator.length;
      // The loop adds one again. In "a or b" the separator " or " stands at 1, so start is 5 and
      // index goes back to 4.
      index = start - 1;
    }
  }
  if (open.length > 0) {
    throw new Error(`No ${open.at(-1)} in ${text}`);
  }
  // An empty text has no parts at all, so an empty order in inOrder compares by nothing.
  return text ? [...parts, text.slice(start)] : [];
}

/**
 * A step through null or a missing property gives undefined instead of an error, as for
 * Address/City without an address.
 */
export function readPath(row: Row, path: string): any {
  return path.split('/').reduce<any>((value, name) => value?.[name], row);
}

function readLiteral(text: string): unknown {
  if (text.startsWith("'")) {
    return text.slice(1, -1).replaceAll("''", "'");
  }
  // Takes numbers, true, false and null. Anything else without quotes, such as a plain date,
  // throws.
  return JSON.parse(text);
}

const COMPARISONS: Record<string, (a: any, b: any) => boolean> = {
  eq: (a, b) => a === b,
  ne: (a, b) => a !== b,
  gt: (a, b) => a > b,
  ge: (a, b) => a >= b,
  lt: (a, b) => a < b,
  le: (a, b) => a <= b,
};

/** Numbers may travel as texts. */
function compareAs(value: any, literal: any): any {
  // Needed for the strict comparisons: the text "1.50" equals the literal 1.5 only as a number.
  return typeof literal === 'number' && typeof value === 'string' ? Number(value) : value;
}

/** Knows "and", "or", "not", brackets and comparisons of a path with a literal. */
export function matches(row: Row, filter: string | undefined): boolean {
  if (!filter) {
    return true;
  }
  // "or" is split first because it binds weakest: "a or b and c" becomes "a" and "b and c".
  const either = splitOutside(filter, ' or ');
  if (either.length > 1) {
    return either.some((part) => matches(row, part));
  }
  const both = splitOutside(filter, ' and ');
  if (both.length > 1) {
    return both.every((part) => matches(row, part));
  }
  const text = filter.trim();
  if (text.startsWith('not ')) {
    return !matches(row, text.slice(4));
  }
  if (text.startsWith('(')) {
    // No "and" or "or" is left outside of brackets here, so the last character closes the first
    // one.
    return matches(row, text.slice(1, -1));
  }
  const [, path, operator, literal] = /^([\w/]+) (\w+) (.+)$/.exec(text) ?? [];
  const compare = COMPARISONS[operator ?? ''];
  if (!compare) {
    throw new Error(`Not a condition: ${text}`);
  }
  const expected = readLiteral(literal!);
  return compare(compareAs(readPath(row, path!), expected), expected);
}

function toNumber(value: any): any {
  // Only whole numbers in digits are converted, so that "10" sorts after "9". A text such as
  // "1.50" is still compared as text.
  return /^\d+$/.test(value) ? Number(value) : value;
}

export function inOrder(rows: Row[], orderby: string | undefined): Row[] {
  const items = splitOutside(orderby ?? '', ',').map((item) => item.trim().split(' '));
  // Sorts a copy, so the caller's rows keep their order. Rows that are equal in all items stay as
  // they were, since the sort is stable.
  return [...rows].sort((a, b) => {
    for (const [path, direction] of items) {
      const [first, second] = [a, b].map((row) => toNumber(readPath(row, path!)));
      if (first !== second) {
        return (first < second ? -1 : 1) * (direction === 'desc' ? -1 : 1);
      }
    }
    return 0;
  });
}
