/**
 * Keeps what a user has typed to its place in the URL of a request, so that it can't change the path,
 * the query or the host. Keys, data and expressions go in as they are: manifests build URLs from them,
 * and so do the formatters of a card's extension. OData has texts between single quotes, also in
 * parameters such as "$filter"; a quote in them is doubled.
 */

import toWellFormed from '../../../../base/strings/toWellFormed.ts';
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import { LiteralReader } from '../../../../base/util/LiteralReader.ts';
import type { DataRequest, FilterSection } from '../../manifest.ts';

type Filters = Record<string, FilterSection> | undefined;

/** The members of a manifest that hold a request. */
const REQUESTS = ['request', 'submit'];
const TYPED_FILTERS = ['search', 'combobox'];

const STRING = String.raw`'(?:\\.|[^\\'])*'|"(?:\\.|[^\\"])*"`;
/** To the end of the brace that is open. */
const REST = String.raw`(?:${STRING}|\{(?:${STRING}|\{[^{}]*\}|[^{}'"])*\}|[^{}'"])*\}`;
const EXPRESSION = String.raw`\{:?=${REST}`;
const BINDING = String.raw`(\{(?!\{)${REST})`;
const PLACEHOLDER = String.raw`\{\{filters\.([^.{}]+)\}\}`;
const PIECES = new RegExp(String.raw`\\.|${EXPRESSION}|${PLACEHOLDER}|${BINDING}`, 'gs');

interface Place {
  part: 'path' | 'query' | 'parameter';
  isQuoted: boolean;
}

interface WrittenBinding {
  model?: string;
  path?: string;
  parts?: (string | WrittenBinding)[];
  formatter?: string;
}

/** In a path these two would lead elsewhere, however they are encoded. */
const STEPS = ['.', '..'];
const NO_STEP = '%252E';

const typedText = {
  /** The request as it is written, but for the bindings in its URLs that read typed text. */
  encodeBindings(request: DataRequest, filters: Filters): DataRequest {
    return mapTexts(request, (place, _key, binding) =>
      binding && readPaths(binding).some((path) => isTyped(path, filters))
        ? toExpression(binding, place)
        : undefined,
    );
  },

  /**
   * Puts the values of filters in place of the placeholders that stand for typed text, in the URLs of
   * all requests in a manifest. Changes the structure in place.
   */
  fillPlaceholders(structure: object, filters: Filters, values: Record<string, unknown>): void {
    for (const [name, member] of Object.entries(structure)) {
      if (REQUESTS.includes(name) && isPlainObject(member)) {
        const filled = mapTexts(member, (place, key) =>
          key && isTyped(`filters>/${key}/value`, filters)
            ? encodeText(String(values[key] ?? ''), place)
            : undefined,
        );
        Object.assign(member, filled);
      } else if (typeof member === 'object' && member !== null) {
        typedText.fillPlaceholders(member, filters, values);
      }
    }
  },
};

export default typedText;

/** Gets the key of the filter that a placeholder names, or a binding with its braces. */
type Replacer = (place: Place, key?: string, binding?: string) => string | undefined;

function mapTexts(request: DataRequest, replacer: Replacer): DataRequest {
  const mapUrl = <Part extends { url?: string }>(part: Part): Part =>
    typeof part?.url === 'string' ? { ...part, url: replacePieces(part.url, replacer) } : part;
  const mapped = { ...mapUrl(request) };
  const { batch, parameters } = mapped;

  if (isPlainObject(batch)) {
    mapped.batch = mapMembers(batch, mapUrl);
  }
  if (isPlainObject(parameters)) {
    mapped.parameters = mapMembers(parameters, (value: unknown, name) =>
      name.startsWith('$') && typeof value === 'string'
        ? replacePieces(value, replacer, 'parameter')
        : value,
    );
  }
  return mapped;
}

function mapMembers<Value>(
  owner: object,
  map: (value: Value, name: string) => Value,
): Record<string, Value> {
  const members: [string, Value][] = Object.entries(owner);
  return Object.fromEntries(members.map(([name, value]) => [name, map(value, name)]));
}

function replacePieces(text: string, replacer: Replacer, part?: Place['part']): string {
  return text.replace(PIECES, (piece, key, binding, position: number) => {
    const before = text.slice(0, position);
    const place: Place = {
      part: part ?? (before.includes('?') ? 'query' : 'path'),
      isQuoted: before.endsWith("'") && text[position + piece.length] === "'",
    };
    return replacer(place, key, binding) ?? piece;
  });
}

/** What a binding reads as it is: "{model>/path}", or a record with its path or its parts. */
function readPaths(binding: string): string[] {
  if (!/^\{\s*(['"]?)\w+\1\s*:/.test(binding)) {
    return [binding.slice(1, -1)];
  }
  const record = LiteralReader.parseJS(binding) as WrittenBinding;
  const parts = record.parts ?? [record];
  return String(record.formatter).startsWith('extension.')
    ? []
    : parts.map((part) => {
        const { model, path = '' } = typeof part === 'string' ? { path: part } : part;
        return model ? `${model}>${path}` : path;
      });
}

/** What a form holds is typed, but for the key of a combo box's entry. */
function isTyped(path: string, filters: Filters): boolean {
  const [model, ...names] = path.trim().split(/>\/?|\//);
  if (model === 'form') {
    return names.length < 2 || names.at(-1) !== 'key';
  }
  const type = String(filters?.[names[0]]?.type).toLowerCase();
  return TYPED_FILTERS.includes(type) && names[1] === 'value';
}

function encodeText(text: string, { part, isQuoted }: Place): string {
  const quoted = isQuoted ? text.replaceAll("'", "''") : text;
  if (part === 'parameter') {
    return quoted;
  }
  return part === 'path' && STEPS.includes(text)
    ? NO_STEP
    : encodeURIComponent(toWellFormed(quoted));
}

/** Does the same for the value that a binding has later. */
function toExpression(binding: string, { part, isQuoted }: Place): string {
  const value = `$${binding}`;
  const text = `String(${value} ?? '')`;
  const quoted = isQuoted ? `${text}.split("'").join("''")` : text;
  if (part === 'parameter') {
    return `{= ${quoted} }`;
  }

  const encoded = `encodeURIComponent(${quoted})`;
  const isStep = STEPS.map((step) => `${value} === '${step}'`).join(' || ');
  return part === 'path' ? `{= ${isStep} ? '${NO_STEP}' : ${encoded} }` : `{= ${encoded} }`;
}
