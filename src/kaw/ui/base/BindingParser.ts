/**
 * Reads binding strings into binding records. The simple parser knows "{path}" and "{model>path}",
 * the complex one also object literals, texts with embedded bindings, and expressions.
 */
import future from '../../base/future.ts';
import Log from '../../base/Log.ts';
import excerpt from '../../base/strings/excerpt.ts';
import type { CompositeType } from '../model/CompositeType.ts';
import BindingInfo from './BindingInfo.ts';
import BindingTextReader from './BindingTextReader.ts';
import type { BindingFormatter, PropertyBindingInfo } from './bindingRecords.ts';

export type ParserArguments = [
  text: string,
  /** Where the text finds functions and types by their names. */
  context?: object | null,
  unescapeText?: boolean,
  tolerateFunctionsNotFound?: boolean,
  staticContext?: boolean,
  preferContext?: boolean,
  locals?: Record<string, unknown>,
  resolveTypesAsync?: boolean,
];

export interface Parser {
  /**
   * Answers a binding record, or nothing when the text holds no binding; with `unescapeText` the
   * plain text instead, where it differs. When types are to be loaded asynchronously, answers both
   * that and a promise for them.
   */
  // biome-ignore lint/suspicious/noExplicitAny: a binding, a text or both, as the arguments ask
  (...args: ParserArguments): any;
  /** The text in a form that the parser reads back as plain text. */
  escape(text: string): string;
}

export interface AsyncParserResult {
  bindingInfo: PropertyBindingInfo | string | undefined;
  /** Fulfilled when the named types are there. */
  resolved: Promise<unknown>;
}

/** Gives the value of one part from those of the flat list. */
type Compute = (values: unknown[], receiver: unknown) => unknown;

const COMPONENT = 'kaw.ui.base.BindingParser';

const BindingParser = {
  simpleParser: Object.assign(parseSimple, { escape: (text: string) => text }) as Parser,
  complexParser: Object.assign(parseComplex, { escape: escapeBraces }) as Parser,

  /** Binding strings in settings stay strings while this is set. */
  _keepBindingStrings: false,

  /** Turns parts that have parts themselves, at any depth, into one flat list with one formatter. */
  mergeParts(info: PropertyBindingInfo): void {
    const parts: PropertyBindingInfo[] = [];

    const flatten = (given: PropertyBindingInfo | string, outer: PropertyBindingInfo): Compute => {
      const part: PropertyBindingInfo = typeof given === 'string' ? { path: given } : given;
      if (outer.mode === 'OneTime') {
        part.mode ??= outer.mode;
      }
      if (!part.parts) {
        const index = parts.push(part) - 1;
        return (values) => values[index];
      }

      (info.mergedParts ??= []).push(part);
      const inner = part.parts.map((each) => flatten(each, part));
      return (values, receiver) =>
        joinValues(
          part,
          receiver,
          inner.map((compute) => compute(values, receiver)),
        );
    };
    const computes = info.parts!.map((part) => flatten(part, info));
    const root = info.formatter;

    // composed formatters would copy all values for each part, and a text may have thousands
    info.formatter = withFragments(root, function (this: unknown, ...values) {
      const results = computes.map((compute) => compute(values, this));
      return joinResults(results, root, this);
    });
    info.parts = parts;
  },

  /**
   * One formatter that hands the results of the part formatters to the root formatter, or joins them
   * with blanks. Each part formatter receives all values.
   */
  composeFormatters(
    partFormatters: BindingFormatter[],
    rootFormatter?: BindingFormatter,
  ): BindingFormatter {
    const requiresContext = partFormatters.some((formatter) => formatter.requiresIContext);

    const composed = withFragments(rootFormatter, function (this: unknown, ...args) {
      const results = partFormatters.map((formatter) =>
        formatter.apply(
          this,
          requiresContext && !formatter.requiresIContext ? args.slice(1) : args,
        ),
      );
      return joinResults(results, rootFormatter, this);
    });
    if (requiresContext) {
      composed.requiresIContext = true;
    }
    return composed;
  },
};
export default BindingParser;

function withFragments(
  root: BindingFormatter | undefined,
  formatter: BindingFormatter,
): BindingFormatter {
  const textFragments = root?.textFragments ?? 'kaw.ui.base.BindingParser: composeFormatters';
  return Object.assign(formatter, { textFragments });
}

/** The root formatter decides; without one, several results are joined with blanks. */
function joinResults(
  results: unknown[],
  root: BindingFormatter | undefined,
  receiver: unknown,
): unknown {
  if (root) {
    return root.apply(receiver, results);
  }
  return results.length > 1 ? results.join(' ') : results[0];
}

/** What a binding of several parts makes of their values. Its type may have come after the parsing. */
function joinValues(info: PropertyBindingInfo, receiver: unknown, values: unknown[]): unknown {
  const type = info.type as CompositeType | undefined;
  const typed = type ? [type.formatValue(values, 'string')] : values;
  return info.formatter ? info.formatter.apply(receiver, typed) : typed.join(' ');
}

function parseSimple(
  ...args: ParserArguments
): PropertyBindingInfo | AsyncParserResult | undefined {
  const [text, , , , , , , resolveTypesAsync] = args;
  const isBinding = text.startsWith('{') && text.endsWith('}');
  const bindingInfo = isBinding
    ? BindingInfo.splitModelPrefix<PropertyBindingInfo>({ path: text.slice(1, -1) })
    : undefined;
  return resolveTypesAsync ? { bindingInfo, resolved: Promise.resolve() } : bindingInfo;
}

function parseComplex(
  ...args: ParserArguments
): PropertyBindingInfo | string | AsyncParserResult | undefined {
  const [text, context, unescapeText, tolerateFunctionsNotFound, ...others] = args;
  const [staticContext, preferContext, locals, resolveTypesAsync] = others;
  const scope = { context, locals, staticContext, preferContext };
  const options = { tolerateFunctionsNotFound, resolveTypesAsync };

  const reader = new BindingTextReader(text, scope, options);
  const bindingInfo = readBinding(reader, text, unescapeText);
  return resolveTypesAsync
    ? { bindingInfo, resolved: Promise.all(reader.pendingTypes) }
    : bindingInfo;
}

/** A text that cannot be read as a binding stays what it is: a text. */
function readBinding(
  reader: BindingTextReader,
  text: string,
  unescapeText?: boolean,
): PropertyBindingInfo | string | undefined {
  let result: ReturnType<BindingTextReader['read']>;
  try {
    result = reader.read();
  } catch (error) {
    // beside its syntax, what it says of a type, sorter or filter may be refused
    Log.error(`The binding "${excerpt(text)}" cannot be parsed`, error, COMPONENT);
    return undefined;
  }

  if (typeof result === 'string') {
    return unescapeText && result !== text ? result : undefined;
  }
  if (result.parts?.some((part: PropertyBindingInfo) => part.parts)) {
    try {
      BindingParser.mergeParts(result);
    } catch (cause) {
      future.errorThrows(`${COMPONENT}: Cannot merge parts for binding "${text}"`, { cause });
    }
  }
  return result;
}

function escapeBraces(text: string): string {
  return text.replace(/[\\{}]/g, '\\$&');
}
