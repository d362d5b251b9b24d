/** The parser for binding strings in settings, and for callers that parse a single string. */
import BindingParser, { type Parser } from '../BindingParser.ts';
import isBindingSyntaxComplex from '../isBindingSyntaxComplex.ts';

let chosen: Parser | undefined;

const settingsParser = {
  get current(): Parser {
    chosen ??= isBindingSyntaxComplex() ? BindingParser.complexParser : BindingParser.simpleParser;
    return chosen;
  },
  set current(parser: Parser | undefined) {
    chosen = parser;
  },
};
export default settingsParser;
