/**
 * The syntax check. It reads a run of tokens from left to right and knows what may come next; the
 * parameters of a function are runs of their own.
 */
import type { CalculationBuilderItemKind } from '../library.ts';
import getText from '../util/getText.ts';
import type { ValidationError } from './tokens.ts';

export interface CheckedToken {
  key: string;
  kind: CalculationBuilderItemKind;
}

export interface Range {
  from: number;
  /** The place after the last token. */
  to: number;
}

interface Call {
  parameters: Range[];
  /** The place after the closing bracket. */
  end: number;
}

/** How many parameters the function takes; undefined when the application checks them itself. */
type CountParameters = (token: CheckedToken) => number | undefined;

/** What may come next. After an unknown token, or an operator of the application, that can be anything. */
type Expected = 'operand' | 'operator' | 'any';

const MAX_SIGNS = 2;
const SIGNS = ['+', '-'];

class SyntaxCheck {
  readonly errors: ValidationError[] = [];
  readonly #tokens: CheckedToken[];
  readonly #countParameters: CountParameters;

  constructor(tokens: CheckedToken[], countParameters: CountParameters) {
    this.#tokens = tokens;
    this.#countParameters = countParameters;
  }

  checkRange({ from, to }: Range): void {
    const openBrackets: number[] = [];
    let expected: Expected = 'operand';
    let signs = 0;

    for (let index = from; index < to; index += 1) {
      const { key, kind } = this.#tokens[index];
      const isSign = SIGNS.includes(key);
      signs = isSign ? signs + 1 : 0;

      if (signs > MAX_SIGNS) {
        this.#report(index, 'SYNTAX_ERROR_TEXT');
      } else if (kind === 'CustomOperator') {
        expected = 'any';
      } else if (kind === 'Error') {
        this.#report(index, 'UNKNOWN_TOKEN_ERROR_TEXT');
        expected = 'any';
      } else if (kind !== 'Operator') {
        this.#expectOperator(expected, index);
        index = this.#checkOperand(index);
        expected = 'operator';
      } else if (key === '(') {
        this.#expectOperator(expected, index);
        openBrackets.push(index);
        expected = 'operand';
      } else if (key === ')') {
        if (openBrackets.pop() === undefined) {
          this.#report(index, 'OPENING_BRACKET_ERROR_TEXT');
        } else if (expected === 'operand') {
          this.#report(index, 'MISSING_OPERAND_ERROR_TEXT');
        }
        expected = 'operator';
      } else if (key === ',') {
        this.#report(index, 'COMMA_ERROR_TEXT');
        expected = 'operand';
      } else if (key.toLowerCase() === 'not') {
        this.#expectOperator(expected, index);
        expected = 'operand';
      } else {
        if (expected === 'operand' && !isSign) {
          this.#report(index, 'MISSING_OPERAND_ERROR_TEXT');
        }
        expected = 'operand';
      }
    }

    for (const index of openBrackets) {
      this.#report(index, 'CLOSING_BRACKET_ERROR_TEXT');
    }
    if (expected === 'operand' && to > from && !openBrackets.includes(to - 1)) {
      this.#report(to - 1, 'MISSING_OPERAND_ERROR_TEXT');
    }
  }

  #expectOperator(expected: Expected, index: number): void {
    if (expected === 'operator') {
      this.#report(index, 'MISSING_OPERATOR_ERROR_TEXT');
    }
  }

  /** Answers the place where the operand ends. */
  #checkOperand(index: number): number {
    const { kind } = this.#tokens[index];
    if (kind === 'Empty') {
      this.#report(index, 'EMPTY_PARAMETER');
    }
    return isFunction(kind) ? this.#checkFunction(index) : index;
  }

  #checkFunction(index: number): number {
    const { parameters, end } = this.#readCall(index);
    const count = this.#countParameters(this.#tokens[index]);

    if (count !== undefined) {
      if (parameters.length !== count) {
        const isShort = parameters.length < count;
        this.#report(index, isShort ? 'TOO_LITTLE_PARAMETERS' : 'TOO_MANY_PARAMETERS');
      }
      for (const parameter of parameters) {
        if (parameter.from < parameter.to) {
          this.checkRange(parameter);
        } else {
          this.#report(index, 'EMPTY_PARAMETER');
        }
      }
    }
    return end - 1;
  }

  /**
   * The function opens its bracket itself. A comma always begins the next parameter, so that a bracket
   * which somebody forgot to close spoils one parameter only.
   */
  #readCall(functionIndex: number): Call {
    const parameters: Range[] = [];
    let from = functionIndex + 1;
    let depth = 1;
    let index = from;

    for (; index < this.#tokens.length; index += 1) {
      const { key, kind } = this.#tokens[index];
      if (isFunction(kind)) {
        index = this.#readCall(index).end - 1;
      } else if (key === ',') {
        parameters.push({ from, to: index });
        from = index + 1;
        depth = 1;
      } else if (key === '(') {
        depth += 1;
      } else if (key === ')') {
        depth -= 1;
        if (depth === 0) {
          parameters.push({ from, to: index });
          return { parameters, end: index + 1 };
        }
      }
    }
    this.#report(functionIndex, 'CLOSING_BRACKET_ERROR_TEXT');
    parameters.push({ from, to: index });
    return { parameters, end: index };
  }

  /** A function inside another one is read more than once. */
  #report(index: number, key: string): void {
    const title = getText(`CALCULATION_BUILDER_${key}`);
    if (!this.errors.some((error) => error.index === index && error.title === title)) {
      this.errors.push({ index, title });
    }
  }
}

function isFunction(kind: CalculationBuilderItemKind): boolean {
  return kind === 'Function' || kind === 'CustomFunction';
}

/** Without a range all tokens are checked. The errors come in the order in which they were found. */
function checkSyntax(
  tokens: CheckedToken[],
  countParameters: CountParameters,
  range: Range = { from: 0, to: tokens.length },
): ValidationError[] {
  const check = new SyntaxCheck(tokens, countParameters);
  check.checkRange(range);
  return check.errors;
}

export default checkSyntax;
