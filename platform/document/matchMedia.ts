/*
 * Answers media queries from the window's inner size and a fixed table of features. A query is
 * split at commas, then at "and", and each term ends as a media type, a table lookup or a
 * comparison of numbers. Each list that is handed out remembers its last answer, and a single
 * resize listener per `createMatchMedia` call runs the checks of the watched lists.
 */
import type { DocumentWindow } from './services.ts';

type Listener = (event: { matches: boolean; media: string; type: 'change' }) => void;

/** Media queries over the window's size. A list tells its listeners when a resize changes it. */
export function createMatchMedia(window: DocumentWindow) {
  const watched = new Set<() => void>();
  window.addEventListener('resize', () => {
    // Iterates over a copy, since a listener may add or remove checks while it runs.
    for (const check of [...watched]) {
      check();
    }
  });

  return (media: string) => {
    const listeners = new Set<Listener>();
    // The answer at creation is what the first resize is compared with.
    let last = matchesMedia(media, window);

    function check(): void {
      const matches = matchesMedia(media, window);
      // Only a flip is told: for `(min-width: 600px)`, going from 500 to 700 pixels calls the
      // listeners, and going on to 800 doesn't.
      if (matches !== last) {
        last = matches;
        const event = { type: 'change', media, matches } as const;
        list.onchange?.(event);
        for (const listener of [...listeners]) {
          listener(event);
        }
      }
    }

    const list = {
      media,
      // Worked out on every read, so it is right even before the resize event arrives.
      get matches() {
        return matchesMedia(media, window);
      },
      onchange: null as Listener | null,
      addListener(listener: Listener) {
        listeners.add(listener);
        // Both are sets, so adding a listener twice has no further effect.
        watched.add(check);
      },
      removeListener(listener: Listener) {
        listeners.delete(listener);
        // The shared check may go only with the last listener, as the others still depend on it.
        if (listeners.size === 0) {
          watched.delete(check);
        }
      },
      addEventListener: (_type: 'change', listener: Listener) => list.addListener(listener),
      removeEventListener: (_type: 'change', listener: Listener) => list.removeListener(listener),
    };
    return list;
  };
}

type Size = Pick<Window, 'innerWidth' | 'innerHeight'>;

function matchesMedia(media: string, size: Size): boolean {
  // A comma means "or". Empty text gives one empty query, which matches.
  return media
    .toLowerCase()
    .split(',')
    .some((query) => matchesQuery(query.trim(), size));
}

function matchesQuery(query: string, size: Size): boolean {
  const isNegated = /^not\s+/.test(query);
  const terms = query.replace(/^(not|only)\s+/, '').split(/\s+and\s+/);
  // "not" turns the whole conjunction round: `not screen and (min-width: 600px)` holds at 500
  // pixels, because one of its terms fails. "only" changes nothing.
  return isNegated !== terms.every((term) => matchesTerm(term.trim(), size));
}

/** A phone's screen. */
const features: Record<string, string> = {
  hover: 'none',
  'any-hover': 'none',
  pointer: 'coarse',
  'any-pointer': 'coarse',
  'prefers-color-scheme': 'light',
  'prefers-reduced-motion': 'no-preference',
  'display-mode': 'standalone',
};

function matchesTerm(term: string, size: Size): boolean {
  const feature = term.match(/^\((.*)\)$/)?.[1].trim();
  if (feature === undefined) {
    // Outside parentheses stands a media type, so `print` fails here.
    return term === '' || term === 'all' || term === 'screen';
  }

  const [, name, value] = feature.match(/^([\w-]+)\s*:\s*(.+)$/) ?? [];
  if (!name) {
    return matchesRange(feature, size);
  }
  if (name === 'orientation') {
    // A square window counts as portrait.
    return value === (size.innerWidth > size.innerHeight ? 'landscape' : 'portrait');
  }
  if (name.startsWith('min-')) {
    return compare(name.slice(4), '>=', value, size);
  }
  if (name.startsWith('max-')) {
    return compare(name.slice(4), '<=', value, size);
  }
  return name in features ? features[name] === value : compare(name, '=', value, size);
}

/** "width >= 600px" and "600px <= width < 1024px". */
function matchesRange(text: string, size: Size): boolean {
  // The captured operators stay in the result, so one comparison gives three parts and a double
  // one five.
  const parts = text.split(/\s*(<=|>=|<|>|=)\s*/);
  const mirrored: Record<string, string> = { '<=': '>=', '>=': '<=', '<': '>', '>': '<', '=': '=' };

  if (parts.length === 3) {
    const [left, operator, right] = parts;
    // With the value in front the operator has to be mirrored: `600px <= width` is compared as
    // width >= 600px.
    return /^[a-z]/.test(left)
      ? compare(left, operator, right, size)
      : compare(right, mirrored[operator], left, size);
  }
  if (parts.length === 5) {
    const [from, lower, name, upper, to] = parts;
    return compare(name, mirrored[lower], from, size) && compare(name, upper, to, size);
  }
  // A feature without a value asks whether there is any: `(pointer)` holds and `(hover)` doesn't.
  return text in features && features[text] !== 'none';
}

function compare(name: string, operator: string, value: string, size: Size): boolean {
  const actual = { width: size.innerWidth, height: size.innerHeight }[name];
  // Em and rem count 16 pixels each, so 40em is 640; the number before any other unit is taken as
  // pixels.
  const wanted = Number.parseFloat(value) * (/r?em$/.test(value) ? 16 : 1);
  // An unknown name or a value without a number fails the term instead of throwing.
  if (actual === undefined || Number.isNaN(wanted)) {
    return false;
  }
  switch (operator) {
    case '<':
      return actual < wanted;
    case '<=':
      return actual <= wanted;
    case '>':
      return actual > wanted;
    case '>=':
      return actual >= wanted;
    default:
      return actual === wanted;
  }
}
