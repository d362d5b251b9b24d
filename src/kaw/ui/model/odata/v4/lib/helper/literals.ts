/** Values of OData's primitive types, as URLs write them. */

const NUMBER = /^[-+]?\d+(\.\d+)?([eE][-+]?\d+)?$|^(-?INF|NaN)$/;
/** Begins as a date or a time does, and holds nothing that could go on as an expression. */
const TIME = /^-?\d[\w:.+-]*$/;

/**
 * What stands in a literal as it is. Anything else is refused: in a filter, the "number" `1 or true`
 * would select all.
 */
const PLAIN: Record<string, RegExp> = {
  'Edm.Boolean': /^(true|false)$/,
  'Edm.Byte': NUMBER,
  'Edm.Date': TIME,
  'Edm.DateTimeOffset': TIME,
  'Edm.Decimal': NUMBER,
  'Edm.Double': NUMBER,
  'Edm.Guid': /^[\da-f-]{32,}$/i,
  'Edm.Int16': NUMBER,
  'Edm.Int32': NUMBER,
  'Edm.Int64': NUMBER,
  'Edm.SByte': NUMBER,
  'Edm.Single': NUMBER,
  'Edm.TimeOfDay': TIME,
};

const WHOLE_NUMBERS = ['Edm.Byte', 'Edm.Int16', 'Edm.Int32', 'Edm.SByte'];
const FLOATING_POINT_NUMBERS = ['Edm.Double', 'Edm.Single'];
const SPECIAL_NUMBERS = ['INF', '-INF', 'NaN'];

const literals = {
  /** Throws for a value that is no literal of the type. */
  formatLiteral(value: unknown, type: string): string {
    if (value === undefined) {
      throw new Error('Illegal value: undefined');
    }
    if (value === null) {
      return 'null';
    }

    const text = String(value);
    switch (type) {
      case 'Edm.String':
        return quote(text);
      case 'Edm.Binary':
        return `binary${quote(text)}`;
      case 'Edm.Duration':
        return `duration${quote(text)}`;
    }
    if (isEnumeration(type) && typeof value !== 'object') {
      return type + quote(text);
    }
    if (!Object.hasOwn(PLAIN, type)) {
      throw new Error(`Unsupported type: ${type}`);
    }
    if (!PLAIN[type]!.test(text)) {
      throw new Error(`Not a valid ${type} value: ${text}`);
    }
    return text;
  },

  /** The path tells in the message of an error whose value it was. */
  parseLiteral(literal: string, type: string, path: string): string | number | boolean | null {
    if (literal === 'null') {
      return null;
    }
    if (type === 'Edm.Boolean') {
      return literal === 'true';
    }
    if (type === 'Edm.String') {
      return literal.slice(1, -1).replaceAll("''", "'");
    }
    if (isEnumeration(type)) {
      return literal.replace(/^[^']*'(.*)'$/s, '$1');
    }
    if (WHOLE_NUMBERS.includes(type)) {
      // biome-ignore lint/correctness/useParseIntRadix: hexadecimal digits count as well
      return checked(Number.parseInt(literal), literal, type, path);
    }
    if (FLOATING_POINT_NUMBERS.includes(type)) {
      return SPECIAL_NUMBERS.includes(literal)
        ? literal
        : checked(Number.parseFloat(literal), literal, type, path);
    }
    if (!Object.hasOwn(PLAIN, type)) {
      throw new Error(`${path}: Unsupported type: ${type}`);
    }
    return literal;
  },
};
export default literals;

/** The other types that services declare have no literals. */
function isEnumeration(type: string): boolean {
  return !type.startsWith('Edm.');
}

function quote(text: string): string {
  return `'${text.replaceAll("'", "''")}'`;
}

function checked(value: number, literal: string, type: string, path: string): number {
  if (!Number.isFinite(value)) {
    throw new Error(`${path}: Not a valid ${type} literal: ${literal}`);
  }
  return value;
}
