/**
 * The changes that the server has taken, and what was read of their consequences, each leading to the next. An answer
 * that was on its way meanwhile can have the state before them, so a request remembers the last change of its time, and
 * what came since is found from there. What no request remembers is forgotten.
 */
import type { SavedChange } from '../../ModelInterface.ts';
import type { Entity } from '../cache/types.ts';

export interface OvertakingChange extends Pick<SavedChange, 'data' | 'formerETag'> {
  /** Under which the entity is known, from the root of the service. */
  urls: string[];
  /** Those of the data that have become others by the change. */
  news: Entity;
  /** Whether it was read again, and may be older than what was asked for later. */
  isRead?: boolean;
}

interface Link {
  /** Absent for the beginning. */
  change?: OvertakingChange;
  /** The number of the batch that has brought the change. */
  sending?: number;
  next?: Link;
}

export interface ReadStart {
  last: Link;
  /** What comes with the same batch is read after its changes. */
  sending: number;
}

export class SavedChanges {
  private last: Link = {};
  private readonly starts = new WeakMap<object, ReadStart>();

  note(change: OvertakingChange, sending: number): void {
    const link = { change, sending };
    this.last.next = link;
    this.last = link;
  }

  begin(sending: number): ReadStart {
    return { last: this.last, sending };
  }

  /** The answer to what was sent then. */
  takeAnswer(answer: unknown, start: ReadStart | undefined): void {
    if (start && typeof answer === 'object' && answer !== null) {
      this.starts.set(answer, start);
    }
  }

  /** A part of the answer goes on without the rest. */
  takePart(answer: object, part: unknown): void {
    this.takeAnswer(part, this.starts.get(answer));
  }

  /** What the answer may lack. It is asked once: forms keep their answer, and would keep all later changes with it. */
  findMissed(answer: object): OvertakingChange[] {
    const start = this.starts.get(answer);
    this.starts.delete(answer);
    const missed: Required<Link>[] = [];
    // what was read with or behind a change that the answer may lack is later than that
    let later = (start?.sending ?? 0) + 1;
    for (let link = start?.last.next; link; link = link.next) {
      const { change, sending } = link as Required<Link>;
      if (change.isRead ? sending >= later : sending !== start!.sending) {
        missed.push(link as Required<Link>);
        later = change.isRead ? later : Math.min(later, sending);
      }
    }
    // an answer can come after that to a later change
    missed.sort((a, b) => a.sending - b.sending);
    return missed.map(({ change }) => change);
  }
}
export default SavedChanges;
