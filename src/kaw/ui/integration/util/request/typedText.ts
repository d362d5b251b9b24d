/**
 * Keeps what a user has typed to its place in the URL of a request, so that it can't change the path,
 * the query or the host. Keys, data and expressions go in as they are: manifests build URLs from them.
 * OData has texts between single quotes, also in parameters such as "$filter"; a quote in them is doubled.
 */
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { DataRequest, FilterSection } from '../../manifest.ts';

type Filters = Record<string, FilterSection> | undefined;

/** The members of a manifest that hold a request. */
const REQUESTS = ['request', 'submit'];
const TYPED_FILTERS = ['search', 'combobox'];

const STRING = String.raw`'(?:\\.|[^\\'])*'|"(?:\\.|[^\\"])*"`;
const EXPRESSION = String.raw`\{:?=(?:${STRING}|\{(?:${STRING}|\{[^{}]*\}|[^{}'"])*\}|[^{}'"])*\}`;
const BINDING = String.raw`\{(?:\s*['"]?path['"]?\s*:\s*['"])?((?:filters|form)>[^{}'"]+)['"]?\s*\}`;
const PLACEHOLDER = String.raw`\{\{filters\.([^.{}]+)\}\}`;
const PIECES = new RegExp(String.raw`\\.|${EXPRESSION}|${BINDING}|${PLACEHOLDER}`, 'gs');

interface Place {
  part: 'path' | 'query' | 'parameter';
  isQuoted: boolean;
}

/** In a path these two would lead elsewhere, however they are encoded. */
const STEPS = ['.', '..'];
const NO_STEP = '%252E';

const typedText = {
  /** The request as it is written, but for the bindings in its URLs that read typed text. */
  encodeBindings(request: DataRequest, filters: Filters): DataRequest {
    return mapTexts(request, (place, path) =>
      path && isTyped(path, filters) ? toExpression(path, place) : undefined,
    );
  },

  /**
   * Puts the values of filters in place of the placeholders that stand for typed text, in the URLs of
   * all requests in a manifest. Changes the structure in place.
   */
  fillPlaceholders(structure: object, filters: Filters, values: Record<string, unknown>): void {
    for (const [name, member] of Object.entries(structure)) {
      if (REQUESTS.includes(name) && isPlainObject(member)) {
        const filled = mapTexts(member, (place, _path, key) =>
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

/** Gets the path of a binding, or the key of the filter that a placeholder names. */
type Replacer = (place: Place, path?: string, key?: string) => string | undefined;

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
  return text.replace(PIECES, (piece, path, key, position: number) => {
    const before = text.slice(0, position);
    const place: Place = {
      part: part ?? (before.includes('?') ? 'query' : 'path'),
      isQuoted: before.endsWith("'") && text[position + piece.length] === "'",
    };
    return replacer(place, path, key) ?? piece;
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
  return part === 'path' && STEPS.includes(text) ? NO_STEP : encodeURIComponent(quoted);
}

/** Does the same for the value that a binding has later. */
function toExpression(path: string, { part, isQuoted }: Place): string {
  const value = `\${${path}}`;
  const text = `String(${value} ?? '')`;
  const quoted = isQuoted ? `${text}.split("'").join("''")` : text;
  if (part === 'parameter') {
    return `{= ${quoted} }`;
  }

  const encoded = `encodeURIComponent(${quoted})`;
  const isStep = STEPS.map((step) => `${value} === '${step}'`).join(' || ');
  return part === 'path' ? `{= ${isStep} ? '${NO_STEP}' : ${encoded} }` : `{= ${encoded} }`;
}
