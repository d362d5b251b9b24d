import type { ValueWithError } from 'adaptive-expressions';
import NumberFormatter from '../../../formatters/NumberFormatter.ts';
import AdaptiveExpressions from '../../../thirdparty/adaptive-expressions.ts';
import { TemplateWork } from './TemplateWork.ts';

const { ExpressionFunctions, ExpressionType, FunctionUtils } = AdaptiveExpressions;

/**
 * Lets "formatNumber" write in the page's language, unless the author names another. The package knows few
 * languages and writes all others as English: "1,250", where many readers see a bit more than one. What an
 * action sends stays English, since a server may read "12,50" as twelve.
 */
function localNumbers(): void {
  const evaluator = ExpressionFunctions.standardFunctions.get(ExpressionType.FormatNumber)!;
  Object.assign(evaluator, { tryEvaluate: FunctionUtils.applyWithError(formatNumber) });
}

export default localNumbers;

function formatNumber([value, digits, locale]: readonly unknown[]): ValueWithError {
  if (typeof value !== 'number' || typeof digits !== 'number') {
    return {
      value: undefined,
      error: `formatNumber takes numbers, and not "${value}", "${digits}"`,
    };
  }
  const options = { minFractionDigits: digits, maxFractionDigits: digits };
  const language = (locale as string) || (TemplateWork.current?.isSent ? 'en' : undefined);
  return { value: NumberFormatter.float(value, options, language), error: '' };
}
