import Logger from '../log/Logger.ts';
import fillPlaceholders from './fillPlaceholders.ts';
import oo from './oo.ts';

/** How the engine refuses and warns, and its plain comparisons. */

type Comparable = number | string | Date;

interface Refusal {
  /** Throws at once. */
  (): never;
  /** A function that throws when it is called. */
  (message: string): () => never;
}

// With a declared type the compiler knows that nothing runs after a call of `error`.
interface Functions {
  /** Logs the filled template and throws it, as a plain text. */
  error(template?: string, ...values: unknown[]): never;
  /** Logs the filled template and writes it to the console. */
  logWarnning(template?: string, ...values: unknown[]): void;
  noop(...args: unknown[]): void;
  unsupported: Refusal;
  unimplemented: Refusal;
  ascending(a: Comparable, b: Comparable): number;
  descending(a: Comparable, b: Comparable): number;
  createCallChain: typeof oo.createCallChain;
}

const FunctionUtils: Functions = {
  error(template, ...values) {
    const text = template ? fillPlaceholders(template, values) : 'Unknown error!';
    Logger.error(text);
    throw text;
  },

  logWarnning(template, ...values) {
    const text = template ? fillPlaceholders(template, values) : 'Unknown warnning!';
    Logger.warn(text);
    console.warn(text);
  },

  noop() {},

  unsupported: refusal('Unsupported function!'),
  unimplemented: refusal('Unimplemented function!'),

  ascending: (a, b) => (a < b ? -1 : a > b ? 1 : a >= b ? 0 : Number.NaN),
  descending: (a, b) => FunctionUtils.ascending(b, a),

  createCallChain: oo.createCallChain,
};

function refusal(standard: string): Refusal {
  return ((...given: [string?]) => {
    const refuse = (): never => {
      throw new Error(given[0] || standard);
    };
    return given.length > 0 ? refuse : refuse();
  }) as Refusal;
}

export default FunctionUtils;
