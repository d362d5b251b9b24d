/**
 * Reads the expressions of binding strings, such as `${amount} > 0 ? 'open' : 'paid'`, and makes
 * formatters from them. Expressions know the usual operators, literals, members and calls, and model
 * values as `${path}`. They name functions as `NameResolver` finds them, and nothing else.
 * They change nothing that they are given: see `NameResolver.bind`.
 */

import Log from '../../base/Log.ts';
import excerpt from '../../base/strings/excerpt.ts';
import toWellFormed from '../../base/strings/toWellFormed.ts';
import { LiteralReader } from '../../base/util/LiteralReader.ts';
import type { BindingFormatter, PropertyBindingInfo } from './bindingRecords.ts';
import expressionArray from './expressionArray.ts';
import { NameResolver, type NameScope } from './NameResolver.ts';

/** Computes a part of the expression from the model values. */
type Evaluate = (values: unknown[]) => unknown;

/** Reads the binding whose brace opens at the position, and tells where it ends. */
export type ReadBinding = (position: number) => { info: PropertyBindingInfo; end: number };

const NAME = /[A-Za-z_$][\w$]*/y;

const CONSTANTS: Record<string, unknown> = {
  true: true,
  false: false,
  null: null,
  undefined,
  NaN: Number.NaN,
  Infinity: Number.POSITIVE_INFINITY,
};

/** By precedence, from weak to strong; operators that begin like others come before them. */
const OPERATORS: [pattern: RegExp, precedence: number][] = [
  [/\?\?/y, 1],
  [/\|\|/y, 2],
  [/&&/y, 3],
  [/[=!]==?/y, 4],
  [/[<>]=?|in\b/y, 5],
  [/[-+]/y, 6],
  [/[*/%]/y, 7],
];

// biome-ignore lint/suspicious/noExplicitAny: operators take what the expression gives
const OPERATIONS: Record<string, (left: any, right: any) => unknown> = {
  '===': (left, right) => left === right,
  '!==': (left, right) => left !== right,
  // biome-ignore lint/suspicious/noDoubleEquals: the expression says so
  '==': (left, right) => left == right,
  // biome-ignore lint/suspicious/noDoubleEquals: the expression says so
  '!=': (left, right) => left != right,
  '<': (left, right) => left < right,
  '>': (left, right) => left > right,
  '<=': (left, right) => left <= right,
  '>=': (left, right) => left >= right,
  in: (left, right) => left in right,
  '+': (left, right) => left + right,
  '-': (left, right) => left - right,
  '*': (left, right) => left * right,
  '/': (left, right) => left / right,
  '%': (left, right) => left % right,
};

// biome-ignore lint/suspicious/noExplicitAny: operators take what the expression gives
const UNARY_OPERATIONS: Record<string, (operand: any) => any> = {
  '!': (operand) => !operand,
  '-': (operand) => -operand,
  '+': (operand) => +operand,
  typeof: (operand) => typeof operand,
};

/** What the language itself offers to an expression: pure functions of their arguments. */
const BUILT_IN: Record<string, unknown> = {
  Array: expressionArray,
  Boolean,
  Date,
  encodeURIComponent: (value: unknown) => encodeURIComponent(toWellFormed(String(value))),
  isFinite: (value: unknown) => Number.isFinite(Number(value)),
  isNaN: (value: unknown) => Number.isNaN(Number(value)),
  JSON,
  Math,
  Number,
  parseFloat: Number.parseFloat,
  parseInt: Number.parseInt,
  String,
};

export class ExpressionParser extends LiteralReader {
  /** The bindings of the model values, in the order of the formatter's arguments. */
  readonly parts: PropertyBindingInfo[] = [];
  readonly _indexes = new Map<string, number>();
  readonly _names: NameResolver;
  readonly _readBinding: ReadBinding;

  constructor(text: string, position: number, scope: NameScope, readBinding: ReadBinding) {
    super(text, position);
    this._names = new NameResolver({ ...scope, locals: { ...BUILT_IN, ...scope.locals } });
    this._readBinding = readBinding;
  }

  /**
   * Reads one expression; the position is then behind it. The formatter gives the value of the
   * expression, or undefined when it cannot be computed, which is logged.
   */
  readFormatter(): BindingFormatter {
    const start = this.position;
    const evaluate = this._readExpression();
    const expression = excerpt(this.text.slice(start, this.position).trim());

    return (...values) => {
      try {
        return evaluate(values);
      } catch (error) {
        Log.error(
          `The binding expression "${expression}" cannot be computed`,
          error,
          'kaw.ui.base.ExpressionParser',
        );
        return undefined;
      }
    };
  }

  _readExpression(): Evaluate {
    const condition = this._readOperation(0);
    if (!this.take('?')) {
      return condition;
    }
    const whenTrue = this._readExpression();
    this.expect(':');
    const whenFalse = this._readExpression();
    return (values) => (condition(values) ? whenTrue(values) : whenFalse(values));
  }

  /** Operands joined by operators of at least the given precedence. */
  _readOperation(precedence: number): Evaluate {
    let left = this._readOperand();
    for (;;) {
      const operator = this._readOperator(precedence);
      if (!operator) {
        return left;
      }
      left = combine(operator.text, left, this._readOperation(operator.precedence + 1));
    }
  }

  _readOperator(minimum: number): { text: string; precedence: number } | undefined {
    this.skipBlanks();
    for (const [pattern, precedence] of OPERATORS) {
      const text = precedence >= minimum && this.find(pattern);
      if (text) {
        return { text, precedence };
      }
    }
    return undefined;
  }

  _readOperand(): Evaluate {
    this.skipBlanks();
    const operator = this.find(/[-!+]|typeof\b/y);
    if (operator) {
      const operand = this.nested(() => this._readOperand());
      return (values) => UNARY_OPERATIONS[operator](operand(values));
    }

    let value = this._readValue();
    for (;;) {
      if (this.take('.')) {
        const name = this._allowed(this.match(NAME, 'Expected a member name'));
        value = this._readMember(value, () => name);
      } else if (this.take('[')) {
        const name = this.nested(() => this._readExpression());
        this.expect(']');
        value = this._readMember(value, name);
      } else {
        return value;
      }
    }
  }

  _readValue(): Evaluate {
    const character = this.text[this.position];

    if (this.take('(')) {
      const value = this.nested(() => this._readExpression());
      this.expect(')');
      return value;
    }
    if (this.text.startsWith('${', this.position)) {
      return this._readModelValue();
    }
    if (character === '[') {
      const entries = this._readList(']');
      return (values) => entries.map((entry) => entry(values));
    }
    if (character === '{') {
      return this._readRecord();
    }
    if (character === "'" || character === '"') {
      const text = this.readText();
      return () => text;
    }

    const number = this.find(/(?:\d+\.?\d*|\.\d+)(?:[eE][-+]?\d+)?/y);
    return number ? () => Number(number) : this._readReference();
  }

  /** The same binding counts once, however often it is used. */
  _readModelValue(): Evaluate {
    const start = this.position + 1;
    const { info, end } = this._readBinding(start);
    const text = this.text.slice(start, end);
    this.position = end;

    const known = this._indexes.get(text);
    const index = known ?? this.parts.push(info) - 1;
    this._indexes.set(text, index);
    return (values) => values[index];
  }

  _readRecord(): Evaluate {
    const members: [string, Evaluate][] = [];
    this.readEntries('}', () => {
      const name = this._allowed(this.readMemberName());
      this.expect(':');
      members.push([name, this._readExpression()]);
    });
    return (values) => Object.fromEntries(members.map(([name, value]) => [name, value(values)]));
  }

  _readList(end: string): Evaluate[] {
    const entries: Evaluate[] = [];
    this.readEntries(end, () => entries.push(this._readExpression()));
    return entries;
  }

  /** A constant, or something that is looked up when the expression is computed. */
  _readReference(): Evaluate {
    const name = this.match(/\.?[A-Za-z_$][\w$]*(?:\.[A-Za-z_$][\w$]*)*/y, 'Expected a value');
    if (Object.hasOwn(CONSTANTS, name)) {
      return () => CONSTANTS[name];
    }
    name.split('.').forEach((part) => {
      this._allowed(part);
    });

    const resolve = () => {
      const found = this._names.resolve(name);
      if (!found) {
        throw new ReferenceError(
          `"${excerpt(name)}" is neither in the context nor in a loaded module`,
        );
      }
      return NameResolver.bind(found.value, found.holder);
    };
    const args = this._readArguments();
    return args ? (values) => call(name, resolve(), args, values) : resolve;
  }

  /** A member, or the result of its call. What is absent has no members, and none to call. */
  _readMember(owner: Evaluate, name: Evaluate): Evaluate {
    const args = this._readArguments();
    return (values) => {
      const holder = owner(values);
      if (holder === null || holder === undefined) {
        return undefined;
      }
      const key = name(values);
      const member = NameResolver.bind(NameResolver.readMember(holder, key), holder);
      return args ? call(key, member, args, values) : member;
    };
  }

  _readArguments(): Evaluate[] | undefined {
    this.skipBlanks();
    return this.text[this.position] === '(' ? this._readList(')') : undefined;
  }

  _allowed(name: string): string {
    return NameResolver.isRefused(name) ? this.fail(`The name "${name}" is not allowed`) : name;
  }
}
export default ExpressionParser;

function combine(operator: string, left: Evaluate, right: Evaluate): Evaluate {
  switch (operator) {
    case '&&':
      return (values) => left(values) && right(values);
    case '||':
      return (values) => left(values) || right(values);
    case '??':
      return (values) => left(values) ?? right(values);
    default: {
      const operation = OPERATIONS[operator];
      return (values) => operation(left(values), right(values));
    }
  }
}

function call(name: unknown, value: unknown, args: Evaluate[], values: unknown[]): unknown {
  if (typeof value !== 'function') {
    throw new TypeError(`"${excerpt(String(name))}" is no function`);
  }
  return value(...args.map((argument) => argument(values)));
}
