import type { Expression, ValueWithError } from 'adaptive-expressions';
import LanguageTag from '../../../../../base/i18n/LanguageTag.ts';
import NumberFormatter from '../../../formatters/NumberFormatter.ts';
import AdaptiveExpressions from '../../../thirdparty/adaptive-expressions.ts';
import { TemplateWork } from './TemplateWork.ts';

const { ExpressionFunctions, ExpressionType, FunctionUtils } = AdaptiveExpressions;

/**
 * Lets "formatNumber" write in the page's language, unless the author names another. The package knows few
 * languages and writes all others as English: "1,250", where many readers see a bit more than one. What a
 * server or a field for numbers reads stays English, since "12,50" may be twelve to it.
 */
function localNumbers(): void {
  const evaluator = ExpressionFunctions.standardFunctions.get(ExpressionType.FormatNumber)!;
  Object.assign(evaluator, { tryEvaluate: FunctionUtils.applyWithError(formatNumber) });
  writeKeysPlainly();
  divideFloats();
}

export default localNumbers;

/** For "string", the package groups the digits of a number: "4,930,001" is no key that a server knows. */
function writeKeysPlainly(): void {
  const evaluator = ExpressionFunctions.standardFunctions.get(ExpressionType.String)!;
  const { tryEvaluate } = evaluator;
  evaluator.tryEvaluate = (expression, state, options) => {
    const [argument, locale] = expression.children;
    const { value } = locale ? {} : argument.tryEvaluate(state, options);
    return typeof value === 'number'
      ? { value: String(value), error: '' }
      : tryEvaluate(expression, state, options);
  };
}

/** The package divides whole numbers to a whole one, also where "float" asks for the decimals. */
function divideFloats(): void {
  const evaluator = ExpressionFunctions.standardFunctions.get(ExpressionType.Divide)!;
  const { tryEvaluate } = evaluator;
  const divide = FunctionUtils.applyWithError(
    ([dividend, ...divisors]) => ({
      value: divisors.reduce((quotient, divisor) => quotient / divisor, dividend),
      error: divisors.includes(0) ? 'Nothing can be divided by 0' : '',
    }),
    FunctionUtils.verifyNumber,
  );
  evaluator.tryEvaluate = (expression, ...rest) =>
    (isFloat(expression) ? divide : tryEvaluate)(expression, ...rest);
}

/** Also where a function such as "max", "if" or "round" has it from one of its arguments. */
function isFloat({ type, children }: Expression): boolean {
  return type === ExpressionType.Float || (type !== ExpressionType.Int && children.some(isFloat));
}

function formatNumber([value, digits, locale]: readonly unknown[]): ValueWithError {
  if (typeof value !== 'number' || typeof digits !== 'number') {
    return {
      value: undefined,
      error: `formatNumber takes numbers, and not "${value}", "${digits}"`,
    };
  }
  const options = { minFractionDigits: digits, maxFractionDigits: digits };
  return { value: NumberFormatter.float(value, options, toLanguage(locale)), error: '' };
}

/** Nothing for that of the page. What names no language is English, as for the package. */
function toLanguage(locale: unknown): string | undefined {
  if (locale) {
    return LanguageTag.parse(locale)?.toString() ?? 'en';
  }
  return TemplateWork.current?.isSent ? 'en' : undefined;
}
