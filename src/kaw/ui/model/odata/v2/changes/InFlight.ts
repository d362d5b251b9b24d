/**
 * Knows which values are on their way to the server. Such a value is no longer the server's old one,
 * though the answer is not there yet: going back to the old one is a change then, too. And it knows
 * which reads have been overtaken by a change: their answers may tell of the time before it.
 */
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import type { Entity } from '../entities/EntityStore.ts';
import type { RequestRecord } from '../requests/types.ts';

/** What the server has accepted. */
export interface AcceptedChange {
  key: string;
  /** A call is that of a function which has answered with the entity. */
  kind: 'call' | 'creation' | 'update' | 'deletion';
  /** The values that an update has left. */
  data?: Entity;
}

interface Flight {
  landed: Promise<void>;
  land(): void;
}

export class InFlight {
  private readonly counts = new Map<string, number>();
  private readonly flights = new Map<RequestRecord, Flight>();
  private readonly reads = new Map<RequestRecord, AcceptedChange[]>();

  /** Notes a read, or the change of an entity, when it is sent. */
  start(request: RequestRecord): void {
    if (request.method === 'GET') {
      this.reads.set(request, []);
    }
    if (request.key) {
      this.add(`/${request.key}`, request.data, 1);
    } else if (request.method === 'GET') {
      return;
    }
    let land = () => {};
    const landed = new Promise<void>((resolve) => {
      land = resolve;
    });
    this.flights.set(request, { landed, land });
  }

  /** The request has its answer, or will have none. Answers the changes that have overtaken a read. */
  land(request: RequestRecord): AcceptedChange[] {
    const overtaking = this.reads.get(request) ?? [];
    this.reads.delete(request);
    this.flights.get(request)?.land();
    this.flights.delete(request);
    return overtaking;
  }

  /** Nobody knows whether the reads that are under way were served before the change. */
  accept(change: AcceptedChange): void {
    for (const overtaking of this.reads.values()) {
      overtaking.push(change);
    }
  }

  /** Settles when no change of these entities is under way; nothing if that is so already. */
  whenLanded(keys: string[]): Promise<unknown> | undefined {
    return this.whenOver(({ key }) => keys.includes(key!));
  }

  /** The same for the deletion of one of them. */
  whenDeleted(keys: string[]): Promise<unknown> | undefined {
    return this.whenOver(({ deletedKey }) => !!deletedKey && keys.includes(deletedKey));
  }

  /** Those that are under way, deletions too. */
  getChanges(): RequestRecord[] {
    return [...this.flights.keys()];
  }

  /** Settles when the change has its answer, or will have none; nothing if that is so already. */
  whenAnswered(change: RequestRecord): Promise<void> | undefined {
    return this.flights.get(change)?.landed;
  }

  /** Of the entities whose deletion is under way. */
  getDeletedKeys(): string[] {
    return [...this.flights.keys()].flatMap(({ deletedKey }) => deletedKey ?? []);
  }

  /** Counts the values of a payload, up or down. */
  add(path: string, payload: unknown, step: 1 | -1): void {
    if (!isPlainObject(payload)) {
      const count = (this.counts.get(path) ?? 0) + step;
      if (count > 0) {
        this.counts.set(path, count);
      } else {
        this.counts.delete(path);
      }
      return;
    }
    for (const [name, value] of Object.entries(payload)) {
      if (name !== '__metadata') {
        this.add(`${path}/${name}`, value, step);
      }
    }
  }

  /** These values have arrived, or never will. */
  release(path: string, payload: unknown): void {
    this.add(path, payload, -1);
  }

  /** Whether the value at the path is on its way to the server. */
  has(path: string): boolean {
    return this.counts.has(path);
  }

  private whenOver(isMeant: (request: RequestRecord) => boolean): Promise<unknown> | undefined {
    const flights = [...this.flights].filter(([request]) => isMeant(request));
    return flights.length ? Promise.all(flights.map(([, { landed }]) => landed)) : undefined;
  }
}
export default InFlight;
