/** Reads binding strings, such as "{path}" and "{model>path}", into binding records. */
import BindingInfo from './BindingInfo.ts';
import type { BindingInfo as BindingRecord } from './bindingRecords.ts';

export interface Parser {
  /**
   * Answers a binding record; nothing when the text holds no binding, or, when asked to unescape,
   * its plain text where that differs. When types are to be loaded asynchronously, answers both the
   * record and a promise for them.
   */
  (
    text: string,
    context?: object | null,
    unescapeText?: boolean,
    tolerateFunctionsNotFound?: boolean,
    staticContext?: boolean,
    preferContext?: boolean,
    locals?: Record<string, any>,
    resolveTypesAsync?: boolean,
  ): any;
  /** The text in a form that the parser reads back as plain text. */
  escape(text: string): string;
}

export interface AsyncParserResult {
  bindingInfo: BindingRecord | string | undefined;
  resolved: Promise<unknown>;
}

const BindingParser = {
  simpleParser: Object.assign(parseSimple, { escape: (text: string) => text }) as Parser,

  /** Binding strings in settings stay strings while this is set. */
  _keepBindingStrings: false,
};
export default BindingParser;

function parseSimple(
  text: string,
  ...options: unknown[]
): BindingRecord | AsyncParserResult | undefined {
  const resolveTypesAsync = options[6];
  const isBinding = text.startsWith('{') && text.endsWith('}');
  const bindingInfo = isBinding
    ? BindingInfo.splitModelPrefix<BindingRecord>({ path: text.slice(1, -1) })
    : undefined;
  return resolveTypesAsync ? { bindingInfo, resolved: Promise.resolve() } : bindingInfo;
}
