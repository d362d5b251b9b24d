/*
 * Two seeded random tests drive a `_Cache` list against the order store from `createOrders`. The
 * first retypes properties of one row while requests fail. The second mixes reads, creations,
 * deletions, updates and resets, and mirrors their effect in a `PlainList` that is compared with
 * the cache after each step. `delayAnswers` lets answers overtake each other. Once the random
 * steps are over, each test settles its outstanding work and compares the cache with the store, so
 * the injected failures have to be cleared before that last comparison.
 */
import { expect, it, vi } from 'vitest';
import type { SyncPromise } from '../../../../../../../../src/kaw/ui/base/SyncPromise.ts';
import { _Cache } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Cache.ts';
import { platform } from '../../../../../../../support/platform.ts';
import randomNumbers from '../../../../../../../support/randomNumbers.ts';
import { seeds } from '../../../../../../../support/seeds.ts';
import { createOrders } from '../../../../../../../support/v4Caches.ts';

/** Rows as a user sees them: those created in this list, then those of the server. */
class PlainList {
  created: string[] = [];
  /**
   * A deleted note is only hidden here and keeps its place in `created`, so a deletion that fails
   * can show it again where it was.
   */
  readonly deleted = new Set<string>();
  private readonly server: { Note: string }[];

  constructor(server: { Note: string }[]) {
    this.server = server;
  }

  get rows(): string[] {
    // The server array is held by reference and read anew each time. A created note that the
    // server also has is shown once, at its created position: created [c5] and server [n0, c5]
    // give [c5, n0].
    const others = this.server
      .map(({ Note }) => Note)
      .filter((note) => !this.created.includes(note));
    return [...this.created, ...others].filter((note) => !this.deleted.has(note));
  }
}

/** Answers come after a random time. */
function delayAnswers(random: (below: number) => number): void {
  // The real `send` has to be bound before the spy replaces it, or the mock would call itself.
  const send = platform.network.send.bind(platform.network);
  vi.spyOn(platform.network, 'send').mockImplementation(async (request) => {
    // The request goes out at once and only its answer is held back, so the service handles
    // requests in sending order while their answers may arrive in another.
    const answer = await send(request);
    await new Promise((resolve) => setTimeout(resolve, random(4)));
    return answer;
  });
}

it.each(seeds)('saves what was typed last, whatever fails: %i', async (seed) => {
  const random = randomNumbers(seed);
  delayAnswers(random);
  const row = { ID: '1', Note: '', Amount: '', Currency: '' };
  const { failures, finish, lock, requestor, store } = createOrders([row]);
  const cache = _Cache.create(requestor, 'Orders');
  await finish(cache.read(0, 1, 0, lock()));
  const groupId = random(2) ? '$auto' : 'g';
  const typed: Record<string, string> = {};
  const changes: SyncPromise<void>[] = [];

  for (let step = 0; step < 20; step++) {
    const name = ['Note', 'Amount', 'Currency'][random(3)];
    if (random(3)) {
      // The value is recorded before any request is made. It stays the expected one even if every
      // attempt to save it fails for a while.
      typed[name] = `${name}${step}`;
      const groupLock = lock(groupId, true);
      const onError = () => {};
      // `Promise.all` below rejects as soon as one update does, so a failed request must leave its
      // update waiting for another attempt instead of rejecting it.
      changes.push(cache.update(groupLock, name, typed[name], onError, "Orders('1')", "('1')"));
    }
    if (random(3) === 0) {
      // The draw cuts the list from the front: 0 queues 500, 0 and 412, while 2 queues just 412
      // and 3 queues nothing.
      failures.push(...[500, 0, 412].slice(random(4)));
    }
    if (random(2)) {
      // Changes parked for this group go back into it first, so that the batch submitted next
      // includes them.
      requestor.relocateAll(`$parked.${groupId}`, groupId);
      requestor.submitBatch(groupId).caught();
    }
    await new Promise((resolve) => setTimeout(resolve, random(5)));
    expect(cache.getValue("('1')")).toMatchObject(typed);
  }

  failures.length = 0;
  await finish(Promise.all(changes));
  expect(store.orders[0]).toMatchObject(typed);
  // Apart from the predicate, the cached row must equal the stored one, so no mark of a pending or
  // failed update may remain.
  expect(cache.getValue("('1')")).toEqual({
    ...store.orders[0],
    '@$zt5._': { predicate: "('1')" },
  });
  expect([cache.patches, cache.mChangeRequests, requestor.hasPendingChanges()]).toEqual([
    [],
    {},
    false,
  ]);
});

it.each(seeds)('shows what a plain list has, while answers come in any order: %i', async (seed) => {
  const random = randomNumbers(seed);
  delayAnswers(random);
  const rows = Array.from({ length: 10 + random(30) }, (_row, index) => ({
    ID: String(index),
    Note: `n${index}`,
  }));
  const { failures, finish, lock, requestor, store } = createOrders(rows);
  const cache = _Cache.create(requestor, 'Orders', random(3) ? { $count: true } : {});
  const plain = new PlainList(store.orders as typeof rows);
  const typed = new Map<string, string>();
  const work: SyncPromise<unknown>[] = [];
  // `caught` keeps a rejected creation or deletion from being reported as unhandled. The promise
  // itself stays in `work`, to be settled later.
  const start = (promise: SyncPromise<unknown>) => {
    promise.caught();
    work.push(promise);
  };

  // `frequencies` refers to these functions by index, so their order matters: 0 reads, 1 creates,
  // 2 deletes, 3 updates, 4 queues failures, 5 waits and 6 resets.
  const steps: ((groupId: string) => unknown)[] = [
    (groupId) => start(cache.read(random(40), random(12), random(3) * 5, lock(groupId))),
    (groupId) => {
      // `work` grows with each started call and never shrinks, so the note is unique. `PlainList`
      // depends on that, as it tells rows apart by their note.
      const note = `c${work.length}`;
      const isAtEnd = random(2) === 1;
      plain.created.splice(isAtEnd ? plain.created.length : 0, 0, note);
      const data = { Note: note };
      start(cache.create(lock(groupId, true), 'Orders', '', `($uid=${note})`, data, isAtEnd));
    },
    (groupId) => {
      // A row without an ID is not saved yet, and a gap in the list has no element; both are left
      // out.
      const saved = cache.aElements.filter((element) => element?.ID);
      const element = saved[random(saved.length)];
      if (!element) {
        return;
      }
      const { ID, Note } = element;
      const etagEntity = random(3) ? null : { '@odata.etag': 'old' };
      const path = String(cache.aElements.indexOf(element));
      plain.deleted.add(Note);
      start(
        cache._delete(lock(groupId, true), `Orders('${ID}')`, path, etagEntity, (index, offset) => {
          const createdIndex = plain.created.indexOf(Note);
          // A positive offset means that the row has come back, so it is shown again.
          if (offset > 0) {
            plain.deleted.delete(Note);
          }
          if (offset > 0 && createdIndex >= 0 && index !== undefined) {
            plain.created.splice(createdIndex, 1);
            const isVisible = (note: string) => !plain.deleted.has(note);
            // The index counts visible rows, but `created` also holds hidden ones. With [c1, c2,
            // c3], c1 hidden and c2 returning at index 0, the visible rest is [c3], so c2 goes
            // before c3 and behind c1.
            const before = plain.created.filter(isVisible)[index];
            const at = before === undefined ? plain.created.length : plain.created.indexOf(before);
            plain.created.splice(at, 0, Note);
          }
        }),
      );
    },
    () => {
      const loaded = cache.aElements.filter((element) => element?.Note);
      const element = loaded[random(loaded.length)];
      if (element) {
        const { predicate, transientPredicate } = element['@$zt5._'];
        const path = predicate ?? transientPredicate;
        const amount = `amount ${work.length}`;
        // all changes of an entity wait in one group
        const groupLock = lock('changes', true);
        typed.set(element.Note, amount);
        start(cache.update(groupLock, 'Amount', amount, () => {}, `Orders${predicate}`, path));
      }
    },
    () => failures.push(...[500, 0, 500].slice(random(4))),
    () => new Promise((resolve) => setTimeout(resolve, random(8))),
    async () => {
      // Everything must be settled before the reset. From then on, created rows are expected in
      // the order of the server, which is why `created` is emptied.
      await finish(Promise.allSettled(work));
      cache.reset([]);
      plain.created = [];
    },
  ];
  // reads and creations are the most frequent
  const frequencies = [0, 0, 0, 0, 1, 1, 1, 2, 2, 3, 3, 4, 5, 5, 5, 6];

  const compare = () => {
    const expected = plain.rows;
    const shown = cache.aElements.map((element) => element?.Note);
    // Rows not loaded yet are undefined and match themselves; each loaded one must have the note
    // that the plain list has at the same index.
    expect(shown).toEqual(
      shown.map((note, index) => (note === undefined ? note : expected[index])),
    );
  };
  for (let step = 0; step < 25; step++) {
    const groupId = ['g', 'h', `now${step}`][random(3)];
    await steps[frequencies[random(frequencies.length)]](groupId);
    // A group named `now…` is used in one step only and is therefore submitted at once, while `g`
    // and `h` may collect requests over several steps.
    if (random(3) === 0 || groupId.startsWith('now')) {
      requestor.submitBatch(groupId).caught();
    }
    compare();
  }

  await finish(Promise.allSettled(work));
  failures.length = 0;
  // Failures are cleared by now, so this read can load the whole list, and the comparison below
  // covers every row.
  await finish(cache.read(0, Number.POSITIVE_INFINITY, 0, lock()));
  expect(cache.aElements.map(({ Note }) => Note)).toEqual(plain.rows);
  const saved = store.orders.filter(({ Note }) => typed.has(Note));
  expect(saved.map(({ Amount }) => Amount)).toEqual(saved.map(({ Note }) => typed.get(Note)));
  expect(cache.aElements.$count ?? plain.rows.length).toBe(plain.rows.length);
  expect([cache.hasPendingChangesForPath(''), cache.getPendingRequestsPromise()]).toEqual([
    false,
    null,
  ]);
});
