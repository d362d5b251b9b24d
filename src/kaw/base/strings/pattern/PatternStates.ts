/** The states of a pattern, each with those that follow it, and the pieces from which they are built. */

/** Start and end of each group, one after the other; the whole match comes first. */
export type Captures = readonly (number | undefined)[];

/** Answers where the text goes on, or nothing where it doesn't fit. */
export type Step = (text: string, position: number, captures: Captures) => number | undefined;

export type State = { readonly id: number } & (
  | { kind: 'end' }
  | { kind: 'fork'; first: State; second: State }
  | { kind: 'note'; note(captures: Captures, position: number): Captures; next: State }
  | { kind: 'look'; inner: State; isNegative: boolean; next: State }
  | { kind: 'step'; step: Step; next: State }
);

/** Makes the states of a piece, which lead to the next. What looks behind reads the text backwards. */
export type Build = (next: State, isBackward: boolean) => State;

type NewState<Known = State> = Known extends State ? Omit<Known, 'id'> : never;

export class PatternStates {
  /** Each piece of a pattern has at least one. */
  static readonly MAX_COUNT = 30_000;

  count = 0;

  add(state: NewState): State {
    if (this.count === PatternStates.MAX_COUNT) {
      throw new RangeError('The pattern is too long');
    }
    const id = this.count;
    this.count += 1;
    return { ...state, id };
  }

  step(read: (isBackward: boolean) => Step): Build {
    return (next, isBackward) => this.add({ kind: 'step', step: read(isBackward), next });
  }

  sequence(pieces: Build[]): Build {
    const backward = pieces.length > 0 ? pieces : [this.step(() => (_, position) => position)];
    const forward = backward.toReversed();
    return (next, isBackward) =>
      (isBackward ? backward : forward).reduce((state, build) => build(state, isBackward), next);
  }

  either(first: Build, second: Build): Build {
    return (next, isBackward) =>
      this.add({
        kind: 'fork',
        first: first(next, isBackward),
        second: second(next, isBackward),
      });
  }

  /**
   * The piece between `least` and `most` times: as often as it can, unless it is lazy. More rounds than
   * have to be must take some of the text; a piece that may take none notes the start of each at `place`.
   */
  repeat(
    piece: Build,
    [least, most]: readonly [number, number],
    isLazy: boolean,
    place: number | undefined,
  ): Build {
    const round = place === undefined ? piece : this.moving(piece, place);
    const fork = (more: State, enough: State) => {
      const [first, second] = isLazy ? [enough, more] : [more, enough];
      return this.add({ kind: 'fork', first, second });
    };

    return (next, isBackward) => {
      let state = next;
      if (most === Infinity) {
        state = fork(next, next);
        Object.assign(state, { [isLazy ? 'second' : 'first']: round(state, isBackward) });
      }
      for (let count = least; count < most && most < Infinity; count += 1) {
        state = fork(round(state, isBackward), next);
      }
      for (let count = 0; count < least; count += 1) {
        state = piece(state, isBackward);
      }
      return state;
    };
  }

  capture(group: number, piece: Build): Build {
    return (next, isBackward) => {
      const [first, last] = isBackward ? [1, 0] : [0, 1];
      const end = this.noteAt(2 * group + last, next);
      return this.noteAt(2 * group + first, piece(end, isBackward));
    };
  }

  /** What the groups have captured in one round is unknown to the next. */
  forget(groups: { from: number; to: number }, piece: Build): Build {
    const [from, to] = [2 * groups.from, 2 * groups.to];
    const note = (captures: Captures) =>
      captures.map((position, place) => (place >= from && place < to ? undefined : position));
    return from === to
      ? piece
      : (next, isBackward) => this.add({ kind: 'note', note, next: piece(next, isBackward) });
  }

  look(piece: Build, isBehind: boolean, isNegative: boolean): Build {
    return (next) => {
      const inner = piece(this.add({ kind: 'end' }), isBehind);
      return this.add({ kind: 'look', inner, isNegative, next });
    };
  }

  private moving(piece: Build, place: number): Build {
    const step: Step = (_, position, captures) =>
      captures[place] === position ? undefined : position;
    return (next, isBackward) =>
      this.noteAt(place, piece(this.add({ kind: 'step', step, next }), isBackward));
  }

  private noteAt(place: number, next: State): State {
    const note = (captures: Captures, position: number) =>
      Object.assign([...captures], { [place]: position });
    return this.add({ kind: 'note', note, next });
  }
}

export default PatternStates;
