/**
 * Reads the source of a regular expression into states. The engine has the first word on it, and says
 * which units of a text an atom such as "[a-z]" stands for.
 */
import { type Build, PatternStates, type State, type Step } from './PatternStates.ts';

/**
 * The longer escapes stand before the single "\\." so that "\x41" is read as one atom and not as
 * "\x" followed by "41".
 */
const ATOM = /\[(?:\\.|[^\]\\])*\]|\\(?:x[\da-f]{2}|u[\da-f]{4}|c[a-z]|0[0-7]{0,2}|.)|./isy;
/**
 * Escapes and classes are matched only to be skipped: in "\((a)[(]" there are three hits, but just
 * the middle one begins with "(" and counts as a group.
 */
const CAPTURING = /\\.|\[(?:\\.|[^\]\\])*\]|\((?!\?)|\(\?<(?![=!])([^>]+)>/gs;
const OPENING = /\((?:\?(?:(<?[=!])|:|<([^>]+)>))?/y;
const QUANTIFIER = /(?:([*+?])|\{(\d+)(?:(,)(\d*))?\})(\??)/y;
const REFERENCE = /\\(?:([1-9]\d*)|k<([^>]+)>)/y;

const COUNTS: Record<string, readonly [least: number, most: number]> = {
  '*': [0, Infinity],
  '+': [1, Infinity],
  '?': [0, 1],
};

/**
 * Each note on a capture copies the whole list, so the cost of a search grows with the number of
 * groups.
 */
const MAX_GROUPS = 100;

export class PatternReader {
  readonly states = new PatternStates();
  readonly groupCount: number;
  readonly names: ReadonlyMap<string, number>;
  /**
   * Settled only once `read` is through. It makes a search tell branches apart by their captures
   * too.
   */
  hasReferences = false;
  /** Whether there is a match only where the text begins. */
  readonly isAnchored: boolean;

  private readonly source: string;
  private readonly flags: string;
  private position = 0;
  private group = 0;
  /** Those in what a search captures. Behind the groups, a loop may have one. */
  private places: number;

  /** Throws the engine's error for what is no expression. */
  constructor(source: string, flags: string) {
    // The result is dropped, but the methods below rely on this check: they take closed brackets
    // and complete escapes for granted.
    new RegExp(source, flags);
    this.source = source;
    this.flags = flags;
    // A "|" anywhere, even in a group, makes this false, as "^a|b" can match further on. With "m",
    // "^" also fits behind a line break.
    this.isAnchored = /^\^[^|]*$/.test(source) && !flags.includes('m');

    const groups = [...source.matchAll(CAPTURING)].filter(([text]) => text.startsWith('('));
    this.groupCount = groups.length;
    this.names = new Map(groups.flatMap(([, name], index) => (name ? [[name, index + 1]] : [])));
    this.places = 2 * groups.length + 1;
    if (groups.length > MAX_GROUPS) {
      throw new RangeError('The pattern has too many groups');
    }
  }

  /**
   * To be called once, as `position` and `group` are never set back. Reading only nests builders;
   * the states arise in the last line, from the end of the pattern to its start.
   */
  read(): State {
    const whole = this.states.capture(0, this.readAlternatives());
    return whole(this.states.add({ kind: 'end' }), false);
  }

  private readAlternatives(): Build {
    const pieces: Build[] = [];
    // A ")" is left for `readGroup` to take. For "a|b|c" the method calls itself behind each "|",
    // which gives a fork of "a" and a fork of "b" and "c", so the left one is tried first.
    while (this.position < this.source.length && !/[|)]/.test(this.source[this.position])) {
      pieces.push(this.readPiece());
      if (pieces.length > PatternStates.MAX_COUNT) {
        throw new RangeError('The pattern is too long');
      }
    }
    const sequence = this.states.sequence(pieces);
    return this.take(/\|/y) ? this.states.either(sequence, this.readAlternatives()) : sequence;
  }

  /** An atom with its quantifier. */
  private readPiece(): Build {
    const from = this.group + 1;
    // This must come before `readUnit`, whose pattern would also accept "(", "^" or "\b" as a
    // plain atom.
    const special = this.readSpecial();
    const atom = special ?? this.readUnit();
    const quantifier = this.take(QUANTIFIER);
    if (!quantifier) {
      return atom;
    }
    const [, sign, least, comma, most, lazy] = quantifier;
    // "{2,5}" gives 2 and 5, "{2,}" gives 2 and Infinity, and "{2}" gives 2 and 2.
    const counts = COUNTS[sign] ?? [Number(least), Number(comma ? most || Infinity : least)];
    // The groups opened within the atom: for the second piece of "(a)(b(c))*", `from` is 2 and the
    // end, which is excluded, is 4.
    const round = this.states.forget({ from, to: this.group + 1 }, atom);
    // With two groups, places 0 to 5 are in use, so the first such loop gets 6. Loops inside the
    // atom already have theirs.
    this.places += special ? 1 : 0;
    return this.states.repeat(round, counts, !!lazy, special && this.places);
  }

  /** What may fit without taking any of the text. */
  private readSpecial(): Build | undefined {
    const opening = this.take(OPENING);
    if (opening) {
      return this.readGroup(opening);
    }
    const group = this.readReference();
    if (group) {
      return this.referTo(group);
    }
    return this.readAnchor();
  }

  private readGroup([opening, look]: RegExpExecArray): Build {
    // `OPENING` takes just the "(" of a kind it doesn't know, which leaves the "?" as the next
    // character.
    if (opening === '(' && this.source[this.position] === '?') {
      throw new SyntaxError(`The pattern "${this.source}" has a group of an unknown kind`);
    }
    const isCapturing = !look && opening !== '(?:';
    this.group += isCapturing ? 1 : 0;
    // Kept apart because groups inside raise `this.group` further: in "((a)b)" the outer one stays
    // 1.
    const { group } = this;
    const inner = this.readAlternatives();
    this.take(/\)/y);

    if (look) {
      return this.states.look(inner, look.startsWith('<'), look.endsWith('!'));
    }
    return isCapturing ? this.states.capture(group, inner) : inner;
  }

  /** A number that no group has is the code of a character. */
  private readReference(): number | undefined {
    const start = this.position;
    const [, digits, name] = this.take(REFERENCE) ?? [];
    const group = name ? this.names.get(name) : Number(digits);
    if (group && group <= this.groupCount) {
      this.hasReferences = true;
      return group;
    }
    // Gives back what was taken, so that `readUnit` can read the same characters again.
    this.position = start;
    return undefined;
  }

  /** A group that has captured nothing fits everywhere. */
  private referTo(group: number): Build {
    const ignoresCase = this.flags.includes('i');
    const fold = (text: string) => (ignoresCase ? text.toUpperCase() : text);

    return this.states.step((isBackward) => (text, position, captures) => {
      const [from, to] = captures.slice(2 * group, 2 * group + 2);
      const captured = from === undefined || to === undefined ? '' : text.slice(from, to);
      const end = position + (isBackward ? -1 : 1) * captured.length;
      // At the edges of the text the slice is shorter than what was captured: two characters
      // looked for backwards from position 1 give an end of -1 and a slice of one, which doesn't
      // fit.
      const found = text.slice(Math.max(Math.min(position, end), 0), Math.max(position, end));
      return fold(found) === fold(captured) ? end : undefined;
    });
  }

  private readAnchor(): Build | undefined {
    const isMultiline = this.flags.includes('m');
    const breaksLine = (unit: string | undefined) =>
      unit === undefined || (isMultiline && /[\n\r\u2028\u2029]/.test(unit));
    const isInWord = (unit: string | undefined) => unit !== undefined && /\w/.test(unit);
    const holds: Record<string, (before?: string, after?: string) => boolean> = {
      '^': (before) => breaksLine(before),
      $: (_, after) => breaksLine(after),
      '\\b': (before, after) => isInWord(before) !== isInWord(after),
      '\\B': (before, after) => isInWord(before) === isInWord(after),
    };

    const [anchor] = this.take(/\\b|\\B|[$^]/y) ?? [];
    return anchor === undefined
      ? undefined
      : this.states.step(
          () => (text, position) =>
            holds[anchor](text[position - 1], text[position]) ? position : undefined,
        );
  }

  private readUnit(): Build {
    const [atom] = this.take(ATOM)!;
    // The engine judges one UTF-16 unit at a time, so classes, "i" and "s" keep its own meaning.
    // "m" concerns anchors alone.
    const unit = new RegExp(`^(?:${atom})$`, this.flags.replace('m', ''));
    return this.states.step((isBackward): Step => {
      // From position 3, reading forwards tests unit 3 and goes on at 4; backwards it tests unit 2
      // and goes on at 2.
      const [before, move] = isBackward ? [1, -1] : [0, 1];
      return (text, position) => {
        const found = text[position - before];
        return found !== undefined && unit.test(found) ? position + move : undefined;
      };
    });
  }

  /**
   * Patterns given here need the flag "y", else they could match further on. Setting `lastIndex`
   * each time lets readers share the constants, and without a match the position stays.
   */
  private take(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = this.position;
    const match = pattern.exec(this.source);
    this.position += match?.[0].length ?? 0;
    return match;
  }
}

export default PatternReader;
