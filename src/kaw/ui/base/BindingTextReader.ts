/**
 * Reads one text of the complex binding syntax: plain text with escaped braces, and bindings in
 * braces, each a path, an object literal or an expression.
 */
import Log from '../../base/Log.ts';
import asPart from '../../base/strings/asPart.ts';
import excerpt from '../../base/strings/excerpt.ts';
import { Filter, type FilterSettings } from '../model/Filter.ts';
import { Sorter } from '../model/Sorter.ts';
import type { Type } from '../model/Type.ts';
import BindingInfo from './BindingInfo.ts';
import { BindingLiteralReader } from './BindingLiteralReader.ts';
import type { BindingFormatter, BindingModeName, PropertyBindingInfo } from './bindingRecords.ts';
import createType from './createType.ts';
import { ExpressionParser } from './ExpressionParser.ts';
import { NameResolver, type NameScope } from './NameResolver.ts';

export interface ReaderOptions {
  /** Functions that are not there are no reason for a message. */
  tolerateFunctionsNotFound?: boolean;
  /** Types that are not there are loaded. */
  resolveTypesAsync?: boolean;
}

interface Embedded {
  info: PropertyBindingInfo;
  /** The position behind the closing brace. */
  end: number;
}

const COMPONENT = 'kaw.ui.base.BindingParser';

const ESCAPE_OR_BRACE = /\\([\\{}])|\{/g;
const EXPRESSION = /\{:?=/y;
/** An opening brace, a member name and a colon. */
const OBJECT_LITERAL = /\{\s*('|"|)[A-Za-z$_][\w$]*\1\s*:/y;

/** Members of object literals whose texts are names of functions. */
const FUNCTIONS = ['formatter', 'factory', 'groupHeaderFactory', 'group', 'comparator', 'test'];

/** A binding, sorter or filter as the text spells it. */
// biome-ignore lint/suspicious/noExplicitAny: as an author has written it
type WrittenRecord = Record<string, any>;

export class BindingTextReader {
  readonly _text: string;
  readonly _scope: NameScope;
  readonly _names: NameResolver;
  readonly _options: ReaderOptions;
  readonly _literals: BindingLiteralReader;
  readonly _lastClosingBrace: number;
  /** Settled when the types that had to be loaded are in their records. */
  readonly pendingTypes: Promise<unknown>[] = [];

  constructor(text: string, scope: NameScope, options: ReaderOptions = {}) {
    this._text = text;
    this._scope = scope;
    this._names = new NameResolver(scope);
    this._options = options;
    this._literals = new BindingLiteralReader(text);
    this._lastClosingBrace = text.lastIndexOf('}');
  }

  /** The binding record, or the plain text when there is no binding in it. */
  read(): PropertyBindingInfo | string {
    const parts: PropertyBindingInfo[] = [];
    const fragments: (string | number)[] = [];
    let plainText = '';
    let position = 0;

    const endPlainText = () => {
      if (plainText) {
        fragments.push(plainText);
        plainText = '';
      }
    };

    for (;;) {
      ESCAPE_OR_BRACE.lastIndex = position;
      const found = ESCAPE_OR_BRACE.exec(this._text);
      if (!found) {
        plainText += this._text.slice(position);
        break;
      }

      plainText += this._text.slice(position, found.index);
      const [whole, escaped] = found;
      const embedded = escaped ? undefined : this._readEmbedded(found.index);
      if (embedded) {
        endPlainText();
        fragments.push(parts.push(embedded.info) - 1);
        position = embedded.end;
      } else {
        plainText += escaped ?? whole;
        position = found.index + whole.length;
      }
    }

    if (!parts.length) {
      return plainText;
    }
    endPlainText();
    return fragments.length > 1 ? { parts, formatter: joinFragments(fragments) } : parts[0];
  }

  /** Reads the binding that opens at the position; nothing when the brace is just a brace. */
  _readEmbedded(position: number): Embedded | undefined {
    if (matchesAt(EXPRESSION, this._text, position)) {
      return this._readExpression(position);
    }
    if (matchesAt(OBJECT_LITERAL, this._text, position)) {
      return this._readObjectLiteral(position);
    }

    if (position > this._lastClosingBrace) {
      return undefined;
    }
    const end = this._text.indexOf('}', position);
    return {
      info: this._completePath({ path: this._text.slice(position + 1, end) }),
      end: end + 1,
    };
  }

  /** Splits the path, and hands the local names to a model that reads them from it. */
  _completePath(record: PropertyBindingInfo): PropertyBindingInfo {
    if (this._scope.locals && record.path?.includes('@@')) {
      record.parameters = { ...record.parameters, scope: this._scope.locals };
    }
    return BindingInfo.splitModelPrefix(record);
  }

  _readExpression(position: number): Embedded {
    const isOneTime = this._text[position + 1] === ':';
    const start = position + (isOneTime ? 3 : 2);
    const parser = new ExpressionParser(this._text, start, this._scope, (brace) => {
      const embedded = this._literals.nested(() => this._readEmbedded(brace));
      return embedded ?? parser.fail('A binding without closing brace');
    });

    const formatter = parser.readFormatter();
    parser.expect('}');
    const mode: BindingModeName = isOneTime ? 'OneTime' : 'OneWay';
    for (const part of isOneTime ? parser.parts : []) {
      part.mode = mode;
    }
    return { info: { parts: parser.parts, formatter, mode }, end: parser.position };
  }

  _readObjectLiteral(position: number): Embedded | undefined {
    const record = this._literals.readBinding(position);
    return record && { info: this._complete(record), end: this._literals.position };
  }

  /** Puts functions, types, sorters and filters in the place of their descriptions. */
  _complete(record: WrittenRecord): PropertyBindingInfo {
    this._completePath(record);
    record.parts = record.parts?.map((part: string | WrittenRecord) =>
      typeof part === 'string' ? this._completePath({ path: part }) : this._complete(part),
    );

    this._completeFunctions(record, FUNCTIONS);
    if (record.events) {
      this._completeFunctions(record.events, Object.keys(record.events));
    }
    this._completeType(record);

    const toSorter = ({ path, descending, group, comparator }: WrittenRecord) =>
      new Sorter(path, descending, group, comparator);
    record.sorter = this._completeList(record.sorter, toSorter);
    record.filters = this._completeList(record.filters, (settings) => this._toFilter(settings));

    for (const name of Object.keys(record)) {
      if (record[name] === undefined) {
        delete record[name];
      }
    }
    return record;
  }

  _completeFunctions(record: Record<string, unknown>, members: string[]): void {
    for (const member of members) {
      const name = record[member];
      if (typeof name === 'string') {
        record[member] = this._names.resolveFunction(name);
        if (!record[member] && !this._options.tolerateFunctionsNotFound) {
          const message = `The ${member} function "${excerpt(name)}" is not there`;
          Log.error(message, excerpt(this._text, this._literals.position), COMPONENT);
        }
      }
    }
  }

  /** A type that is not there is loaded, where the caller can wait for it, or left out. */
  _completeType(record: Record<string, unknown>): void {
    const { type: name } = record;
    if (typeof name !== 'string') {
      return;
    }

    const takeLater = (type: Promise<Type | undefined>) => {
      this.pendingTypes.push(type.then((loaded) => Object.assign(record, { type: loaded })));
    };
    const { resolveTypesAsync } = this._options;
    record.type = createType(name, record, this._names, resolveTypesAsync ? takeLater : undefined);
    record.formatOptions = undefined;
    record.constraints = undefined;
  }

  // biome-ignore lint/suspicious/noExplicitAny: one entry or a list, as an author has written it
  _completeList<T>(list: any, toEntry: (settings: WrittenRecord) => T): T | T[] | undefined {
    const complete = (settings: WrittenRecord) => {
      this._completeFunctions(settings, FUNCTIONS);
      return toEntry(settings);
    };
    return Array.isArray(list) ? list.map(complete) : list && complete(list);
  }

  _toFilter({ filters, condition, ...settings }: WrittenRecord): Filter {
    return new Filter({
      ...settings,
      ...(filters && { filters: this._completeList(filters, (part) => this._toFilter(part)) }),
      ...(condition && { condition: this._toFilter(condition) }),
    } as FilterSettings);
  }
}
export default BindingTextReader;

function matchesAt(pattern: RegExp, text: string, position: number): boolean {
  pattern.lastIndex = position;
  return pattern.test(text);
}

/** The formatter of a text with embedded bindings. What is absent leaves a gap. */
function joinFragments(textFragments: (string | number)[]): BindingFormatter {
  const toPart = (value: unknown) => (typeof value === 'string' ? asPart(value) : (value ?? ''));
  const format = (...values: unknown[]) =>
    textFragments
      .map((fragment) => (typeof fragment === 'number' ? toPart(values[fragment]) : fragment))
      .join('');
  return Object.assign(format, { textFragments });
}
