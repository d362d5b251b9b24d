import Rem from '../dom/Rem.ts';
import handlers from './handlers.ts';
import log from './log.ts';

/**
 * Named ranges of the window's width. A range set divides the width at its points; whoever attaches a
 * handler to the set is told when the window gets into another of its ranges.
 */

type Unit = 'px' | 'em' | 'rem';

/** What handlers are given. `to` is left out for the last range, `name` when the set has no names. */
export interface RangeInfo {
  from: number;
  to?: number;
  unit: Unit;
  name?: string;
}

interface RangeSetDefinition {
  points: readonly number[];
  unit?: string;
  /** One for each range. */
  names?: readonly string[] | null;
  /** Whether the root element gets no class for the current range. */
  noClasses?: boolean;
}

interface RangeQuery {
  query: string;
  from: number;
  /** -1 for the last range, which is open. */
  to: number;
  media: MediaQueryList | null;
}

interface RangeSet {
  name: string;
  unit: Unit;
  points: readonly number[];
  names: readonly string[] | null;
  noClasses: boolean;
  queries: RangeQuery[];
  timer?: ReturnType<typeof setTimeout>;
  currentquery: RangeQuery | null;
  listener: () => void;
}

type Handler = (range: RangeInfo) => void;

const RANGESETS = { KAW_STANDARD: 'Std', KAW_STANDARD_EXTENDED: 'StdExt' } as const;

const predefined: Readonly<Record<string, RangeSetDefinition>> = {
  [RANGESETS.KAW_STANDARD]: {
    points: [600, 1024],
    names: ['Phone', 'Tablet', 'Desktop'],
  },
  [RANGESETS.KAW_STANDARD_EXTENDED]: {
    points: [600, 1024, 1440],
    names: ['Phone', 'Tablet', 'Desktop', 'LargeDesktop'],
  },
};

const DEFAULT_SET = RANGESETS.KAW_STANDARD;
const COMPONENT = 'DEVICE.MEDIA';

const rangeSets = new Map<string, RangeSet>();

const media = {
  RANGESETS,
  _predefinedRangeSets: predefined,

  /** Defines a range set and starts to watch it. A predefined set needs its name only. */
  initRangeSet(
    name: string = DEFAULT_SET,
    points: readonly number[] = [],
    unit?: string,
    names?: readonly string[] | null,
    noClasses?: boolean,
  ): void {
    if (rangeSets.has(name)) {
      log('info', `Range set ${name} has already been initialized`, COMPONENT);
      return;
    }
    const definition = isPredefined(name) ? predefined[name] : { points, unit, names, noClasses };
    const set = createRangeSet(name, definition);

    rangeSets.set(name, set);
    for (const { media: list } of set.queries) {
      listen(list, set.listener);
    }
    set.listener();
  },

  removeRangeSet(name: string): void {
    const set = rangeSets.get(name);
    if (!set) {
      log('info', `RangeSet ${name} not found, thus could not be removed.`, COMPONENT);
      return;
    }
    if (isPredefined(name)) {
      log('warn', 'Cannot remove default rangeset - no action taken.', COMPONENT);
      return;
    }

    clearTimeout(set.timer);
    for (const { media: list } of set.queries) {
      stopListening(list, set.listener);
    }
    removeRangeClass(set);
    handlers.detachAll(eventOf(name));
    rangeSets.delete(name);
  },

  hasRangeSet: (name: string): boolean => rangeSets.has(name),

  /** The handler is called whenever another range of the set (the standard set by default) applies. */
  attachHandler(handler: Handler, listener?: object | null, name: string = DEFAULT_SET): void {
    if (isPredefined(name) && !rangeSets.has(name)) {
      media.initRangeSet(name);
    }
    handlers.attach(eventOf(name), handler, listener);
  },

  detachHandler(handler: Handler, listener?: object | null, name: string = DEFAULT_SET): void {
    handlers.detach(eventOf(name), handler, listener);
  },

  /** Whether the window's width lies in the range, both bounds included. Negative bounds are open. */
  matches(from: number, to: number, unit: Unit = 'px'): boolean {
    const factor = unit === 'px' ? 1 : Rem.toPx(1);
    const width = window.innerWidth;

    return (from < 0 || from * factor <= width) && (to < 0 || width <= to * factor);
  },

  /** For platforms whose media queries tell nobody when they change. */
  checkAfterResize(): void {
    for (const set of rangeSets.values()) {
      if (!set.queries.some((query) => canListen(query.media))) {
        set.listener();
      }
    }
  },
};

const isPredefined = (name: string): boolean => Object.hasOwn(predefined, name);
const eventOf = (name: string): string => `media_${name}`;
const classPrefix = (set: RangeSet): string => `kawUiMedia-${set.name}-`;

function createRangeSet(name: string, definition: RangeSetDefinition): RangeSet {
  const { points, names, noClasses = false } = definition;
  const unit = (definition.unit?.toLowerCase() ?? 'px') as Unit;
  const queries = [0, ...points].map((from, index) => createQuery(from, points[index] ?? -1, unit));
  const set: RangeSet = {
    name,
    unit,
    points,
    names: names?.length === queries.length ? names : null,
    noClasses,
    queries,
    currentquery: null,
    listener() {
      clearTimeout(set.timer);
      set.timer = setTimeout(() => announceRange(set), 0);
    },
  };
  return set;
}

function createQuery(from: number, to: number, unit: Unit): RangeQuery {
  const conditions = [
    from > 0 && `(min-width:${from}${unit})`,
    to > 0 && `(max-width:${to}${unit})`,
  ];
  const query = ['all', ...conditions.filter(Boolean)].join(' and ');

  return { query, from, to, media: window.matchMedia?.(query) ?? null };
}

/** Tells the handlers when the window has come into another range of the set. */
function announceRange(set: RangeSet): void {
  // a window of unknown size is in no range
  const matching = window.innerWidth
    ? set.queries.filter(({ from, to }) => media.matches(from, to, set.unit))
    : [];
  // on a point two ranges match, and the wider one counts
  const query = matching.at(-1);
  if (!query || query === set.currentquery) {
    return;
  }

  set.currentquery = query;
  const name = set.names?.[set.queries.indexOf(query)];
  if (name && !set.noClasses) {
    removeRangeClass(set);
    document.documentElement.classList.add(classPrefix(set) + name);
  }
  handlers.call(eventOf(set.name), {
    from: query.from,
    unit: set.unit,
    ...(query.to >= 0 && { to: query.to }),
    ...(name && { name }),
  });
}

function removeRangeClass(set: RangeSet): void {
  const { classList } = document.documentElement;
  classList.remove(...[...classList].filter((name) => name.startsWith(classPrefix(set))));
}

// older platforms know only the methods that came before event targets

function canListen(list: MediaQueryList | null): boolean {
  return !!list && ('addEventListener' in list || 'addListener' in list);
}

function listen(list: MediaQueryList | null, listener: () => void): void {
  if (list?.addEventListener) {
    list.addEventListener('change', listener);
  } else {
    list?.addListener?.(listener);
  }
}

function stopListening(list: MediaQueryList | null, listener: () => void): void {
  if (list?.removeEventListener) {
    list.removeEventListener('change', listener);
  } else {
    list?.removeListener?.(listener);
  }
}

export default media;
