/** Calls functions that a path names behind "@@", with constant arguments: "@@.format(1,'x')". */

import { LiteralReader } from '../../../../../base/util/LiteralReader.ts';
import { NameResolver } from '../../../../base/NameResolver.ts';
import type { Warn } from './PathEvaluation.ts';

export interface ComputedDetails {
  $$valueAsPromise?: boolean;
  arguments?: unknown[];
  [detail: string]: unknown;
}

/** Braces would end the binding in which the path stands. */
const BRACES: Record<string, string> = { '%7B': '{', '%7D': '}', '\\{': '{', '\\}': '}' };

/**
 * The function is a member of the scope, one of the given ones, or in a loaded module of the application. What
 * cannot be called is reported, and gives nothing. Only a binding has a scope. Other paths can come from a service,
 * as the target of a message, and what the application has loaded may transfer money.
 */
function callAnnotation(
  call: string,
  value: unknown,
  details: ComputedDetails,
  own: Record<string, unknown>,
  scope: object | undefined,
  warn: Warn,
): unknown {
  const open = call.indexOf('(');
  const name = open < 0 ? call : call.slice(0, open);
  const callDetails = { ...details };
  if (open >= 0) {
    if (!call.endsWith(')')) {
      warn("Expected ')' instead of '", call.slice(-1), "'");
      return undefined;
    }
    try {
      callDetails.arguments = readArguments(call.slice(open + 1, -1));
      // biome-ignore lint/suspicious/noExplicitAny: a syntax error, which tells its place
    } catch (error: any) {
      warn(
        error.message,
        ': ',
        error.text?.slice(1, error.at),
        '<--',
        error.text?.slice(error.at, -1),
      );
      return undefined;
    }
  }

  const { WITHOUT_MODULES } = NameResolver;
  const locals = { ...own, [WITHOUT_MODULES]: !scope || WITHOUT_MODULES in scope };
  const found = new NameResolver({ context: scope, locals, preferContext: true }).resolve(name);
  if (typeof found?.value !== 'function') {
    warn(name, ' is not a function but: ', String(found?.value));
    return undefined;
  }
  try {
    return found.value.call(found.holder, value, callDetails);
  } catch (error) {
    warn('Error calling ', name, ': ', String(error));
    return undefined;
  }
}

export default callAnnotation;

function readArguments(text: string): unknown[] {
  const unescaped = text.replace(/%7[BD]|\\[{}]/gi, (code) => BRACES[code.toUpperCase()]!);
  return LiteralReader.parseJS(`[${unescaped}]`) as unknown[];
}
