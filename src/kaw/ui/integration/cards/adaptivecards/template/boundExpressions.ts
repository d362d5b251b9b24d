/**
 * Holds the expressions of templates to the current `TemplateWork`: each step looks at the clock, and
 * functions that can make much of little, or run a language of their own, look at their arguments first.
 * A `Date` that an extension has given is the text that a service sends: hardly a function reads another.
 */
import type { ValueWithError } from 'adaptive-expressions';
import { BoundedPattern } from '../../../../../base/strings/BoundedPattern.ts';
import escapeRegExp from '../../../../../base/strings/escapeRegExp.ts';
import AdaptiveExpressions from '../../../thirdparty/adaptive-expressions.ts';
import dataText from '../../../util/dataText.ts';
import { TemplateWork } from './TemplateWork.ts';

const { Constant, Expression, ExpressionFunctions, ExpressionType, FunctionUtils } =
  AdaptiveExpressions;

/** These give what is there already. */
const POINTERS = new Set<string>([ExpressionType.Accessor, ExpressionType.Element]);

/** How much a function does or makes, where that grows faster than its arguments. */
// biome-ignore lint/suspicious/noExplicitAny: the arguments of an author's expression
const ESTIMATES: Record<string, (...args: any[]) => number> = {
  [ExpressionType.Range]: (_, count) => count * 100,
  [ExpressionType.Join]: (list, separator) => lengthOf(list) * lengthOf(separator),
  [ExpressionType.Replace]: estimateReplacement,
  [ExpressionType.ReplaceIgnoreCase]: estimateReplacement,
  [ExpressionType.Flatten]: (list) => lengthOf(list) ** 2 / 100,
  [ExpressionType.Intersection]: (first, second) => (lengthOf(first) * lengthOf(second)) / 100,
};

/** Once for all templates. */
function boundExpressions(): void {
  const { tryEvaluate } = Expression.prototype;
  const { evaluateChildren } = FunctionUtils;

  Expression.prototype.tryEvaluate = function (state, options) {
    const work = TemplateWork.current;
    work?.checkTime();
    const result = tryEvaluate.call(this, state, options);
    if (result.value instanceof Date) {
      return { ...result, value: result.value.toJSON() };
    }
    if (!POINTERS.has(this.type)) {
      work?.checkValue(result.value);
    }
    return result;
  };

  // a placeholder of the manifest may have written data between the quotes
  Constant.prototype.tryEvaluate = function (this: { value: unknown }) {
    return { value: dataText.decode(this.value) } as ValueWithError;
  };

  FunctionUtils.evaluateChildren = (expression, ...rest) => {
    const result = evaluateChildren(expression, ...rest);
    if (!result.error && Object.hasOwn(ESTIMATES, expression.type)) {
      TemplateWork.current?.checkSize(ESTIMATES[expression.type](...result.args));
    }
    return result;
  };

  replaceFunction(ExpressionType.IsMatch, 2, (text, pattern) => isMatch(text ?? '', pattern));
  replaceFunction(ExpressionType.ReplaceIgnoreCase, 3, replaceIgnoreCase);
  refuseForeignQueries(ExpressionType.JPath);
  refuseForeignQueries(ExpressionType.XPath);
}

export default boundExpressions;

function lengthOf(value: unknown): number {
  return typeof value === 'string' || Array.isArray(value) ? value.length : 0;
}

function estimateReplacement(text: unknown, old: unknown, replacement: unknown): number {
  return (lengthOf(text) / Math.max(lengthOf(old), 1)) * lengthOf(replacement);
}

function functionOf(type: string) {
  return ExpressionFunctions.standardFunctions.get(type)!;
}

/** By one that is given texts, or nothing in place of one. */
function replaceFunction(
  type: string,
  count: number,
  compute: (...texts: string[]) => unknown,
): void {
  const { verifyStringOrNull, applyWithError, validateArityAndAnyType } = FunctionUtils;
  Object.assign(functionOf(type), {
    tryEvaluate: applyWithError(
      (texts) => ({ value: compute(...texts) }) as ValueWithError,
      verifyStringOrNull,
    ),
    validateExpression: (expression) => validateArityAndAnyType(expression, count, count),
  } satisfies Partial<ReturnType<typeof functionOf>>);
}

/** Options stand in the pattern, as in "(?i)urgent". */
function isMatch(text: string, pattern: string): boolean {
  const flags = ['i', 'm', 's'].filter((flag) => pattern.includes(`(?${flag})`));
  return new BoundedPattern(pattern.replace(/\(\?[ims]\)/g, ''), flags.join('')).test(text);
}

function replaceIgnoreCase(text: string, old: string, replacement: string): string {
  if (!old) {
    throw new TypeError('replaceIgnoreCase needs a text that is to be replaced');
  }
  return (text ?? '').replace(new RegExp(escapeRegExp(old), 'gi'), () => replacement ?? '');
}

/** Nobody can say what a query costs, so only the manifest's own may run. */
function refuseForeignQueries(type: string): void {
  const evaluator = functionOf(type);
  const { tryEvaluate } = evaluator;
  evaluator.tryEvaluate = (expression, ...rest) => {
    const query = expression.children[1];
    const isOwn = query instanceof Constant && query.value === dataText.decode(query.value);
    if (!TemplateWork.current?.isTrusted || !isOwn) {
      throw new TypeError(`${type} takes only a query that the manifest holds`);
    }
    return tryEvaluate(expression, ...rest);
  };
}
