/** The parser for binding strings in settings, and for callers that parse a single string. */
import getCompatibilityVersion from '../../core/getCompatibilityVersion.ts';
import BindingParser, { type Parser } from '../BindingParser.ts';

let chosen: Parser | undefined;

const settingsParser = {
  get current(): Parser {
    chosen ??= hasComplexSyntax() ? BindingParser.complexParser : BindingParser.simpleParser;
    return chosen;
  },
  set current(parser: Parser | undefined) {
    chosen = parser;
  },
};
export default settingsParser;

function hasComplexSyntax(): boolean {
  return getCompatibilityVersion('kawCoreBindingSyntax').compareTo('1.24') > 0;
}
