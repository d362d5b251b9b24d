/**
 * A regular expression for patterns that data may have named. It finds what the engine's own finds, but
 * a search that would hold the thread ends with an error.
 */
import { PatternReader } from './pattern/PatternReader.ts';
import type { Captures, State } from './pattern/PatternStates.ts';

/** A place in the pattern and in the text from where the search goes on. */
type Branch = [state: State, position: number, captures: Captures];

/** The branches that were tried, by their keys. */
interface Tried {
  has(key: number | string): boolean;
  add(key: number | string): unknown;
}

/** What a search may cost: some tenths of a second on a phone. */
const MAX_STEPS = 1_000_000;
/** The most bytes for marks, which cost less than a set. */
const MAX_MARKS = 16_000_000;

export class BoundedPattern {
  private readonly source: string;
  private readonly reader: PatternReader;
  private readonly start: State;
  private steps = 0;

  /** Of the flags it knows "i", "m" and "s". */
  constructor(source: string, flags = '') {
    this.source = source;
    this.reader = new PatternReader(source, flags);
    this.start = this.reader.read();
  }

  test(text: string): boolean {
    return this.exec(text) !== null;
  }

  /**
   * The first match, in the form of the engine's own. It may be another of those at the same place if a
   * loop is around something lazy that can be empty.
   */
  exec(text: string, from = 0): RegExpExecArray | null {
    const tried = this.createTried(text);
    this.steps = 0;

    const end = this.reader.isAnchored ? 0 : text.length;
    for (let index = from; index <= end; index += 1) {
      const captures = this.follow([this.start, index, []], text, tried);
      if (captures) {
        return this.describe(captures, text, index);
      }
    }
    return null;
  }

  /** Every match, each behind the one before. */
  *execAll(text: string): Generator<RegExpExecArray, undefined> {
    for (let match = this.exec(text); match; ) {
      yield match;
      match = this.exec(text, match.index + (match[0].length || 1));
    }
  }

  /**
   * Tries the branches in the engine's order. Whether a state leads to a match depends on nothing but
   * the position, so none is tried there twice: the cost grows with the text, and not with the number
   * of ways through the pattern. Only a pattern with references has to mind what was captured.
   */
  private follow(start: Branch, text: string, tried: Tried): Captures | undefined {
    const { states, hasReferences } = this.reader;
    const branches = [start];

    for (let branch = branches.pop(); branch; branch = branches.pop()) {
      const [state, position, captures] = branch;
      const place = position * states.count + state.id;
      const key = hasReferences ? `${place} ${captures}` : place;
      if (tried.has(key)) {
        continue;
      }
      tried.add(key);
      this.steps += (1 + captures.length) * (hasReferences ? 5 : 1);
      if (this.steps > MAX_STEPS) {
        throw new RangeError(`The search for the pattern "${this.source}" takes too long`);
      }

      if (state.kind === 'end') {
        return captures;
      }
      if (state.kind === 'fork') {
        branches.push([state.second, position, captures], [state.first, position, captures]);
      } else if (state.kind === 'note') {
        branches.push([state.next, position, state.note(captures, position)]);
      } else if (state.kind === 'look') {
        const found = this.follow([state.inner, position, captures], text, new Set());
        if (!found === state.isNegative) {
          branches.push([state.next, position, found ?? captures]);
        }
      } else {
        const end = state.step(text, position, captures);
        if (end !== undefined) {
          branches.push([state.next, end, captures]);
        }
      }
    }
    return undefined;
  }

  private createTried(text: string): Tried {
    const { states, hasReferences } = this.reader;
    const size = (text.length + 1) * states.count;
    if (hasReferences || size > MAX_MARKS) {
      return new Set();
    }
    const marks = new Uint8Array(size);
    return {
      has: (key: number) => marks[key] === 1,
      add: (key: number) => {
        marks[key] = 1;
      },
    };
  }

  private describe(captures: Captures, text: string, index: number): RegExpExecArray {
    const { groupCount, names } = this.reader;
    const groupAt = (group: number) =>
      captures[2 * group + 1] === undefined
        ? undefined
        : text.slice(captures[2 * group], captures[2 * group + 1]);
    const groups = Array.from({ length: groupCount }, (_, group) => groupAt(group + 1) as string);
    const named = Array.from(names, ([name, group]) => [name, groupAt(group)]);

    return Object.assign([groupAt(0)!, ...groups] as [string, ...string[]], {
      index,
      input: text,
      groups: named.length > 0 ? Object.fromEntries(named) : undefined,
    });
  }
}

export default BoundedPattern;
