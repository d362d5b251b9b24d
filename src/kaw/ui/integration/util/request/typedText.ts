/**
 * Keeps what a user has typed to its place in the URL of a request, so that it can't change the path,
 * the query or the host. Keys, data and expressions go in as they are: manifests build URLs from them.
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

/** In a path these two would lead elsewhere, however they are encoded. */
const STEPS = ['.', '..'];
const NO_STEP = '%252E';

const typedText = {
  /** The request as it is written, but for the bindings in its URLs that read typed text. */
  encodeBindings(request: DataRequest, filters: Filters): DataRequest {
    return mapUrls(request, (inPath, path) =>
      path && isTyped(path, filters) ? toExpression(path, inPath) : undefined,
    );
  },

  /**
   * Puts the values of filters in place of the placeholders that stand for typed text, in the URLs of
   * all requests in a manifest. Changes the structure in place.
   */
  fillPlaceholders(structure: object, filters: Filters, values: Record<string, unknown>): void {
    for (const [name, member] of Object.entries(structure)) {
      if (REQUESTS.includes(name) && isPlainObject(member)) {
        const filled = mapUrls(member, (inPath, _path, key) =>
          key && isTyped(`filters>/${key}/value`, filters)
            ? encodeText(String(values[key] ?? ''), inPath)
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
type Replacer = (inPath: boolean, path?: string, key?: string) => string | undefined;

function mapUrls(request: DataRequest, replacer: Replacer): DataRequest {
  const map = <Part extends { url?: string }>(part: Part): Part =>
    typeof part?.url === 'string' ? { ...part, url: replacePieces(part.url, replacer) } : part;
  const { batch } = request;

  return isPlainObject(batch)
    ? {
        ...map(request),
        batch: Object.fromEntries(Object.entries(batch).map(([name, part]) => [name, map(part)])),
      }
    : map(request);
}

function replacePieces(url: string, replacer: Replacer): string {
  return url.replace(PIECES, (piece, path, key, position: number) => {
    const inPath = !url.slice(0, position).includes('?');
    return replacer(inPath, path, key) ?? piece;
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

function encodeText(text: string, inPath: boolean): string {
  return inPath && STEPS.includes(text) ? NO_STEP : encodeURIComponent(text);
}

/** Does the same for the value that a binding has later. */
function toExpression(path: string, inPath: boolean): string {
  const value = `\${${path}}`;
  const encoded = `encodeURIComponent(${value} ?? '')`;
  const isStep = STEPS.map((step) => `${value} === '${step}'`).join(' || ');
  return inPath ? `{= ${isStep} ? '${NO_STEP}' : ${encoded} }` : `{= ${encoded} }`;
}
