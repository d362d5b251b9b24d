/*
 * Random steps on a list of orders run over a network that can hold or fail requests, while
 * PlainList keeps track of the rows a user should see. Creations, deletions and refreshes are
 * reported to it as they happen, and typed notes the last amount entered for a row under its Note,
 * which therefore has to be unique. PlainList is given store.orders itself, not a copy, and works
 * out its rows when asked. At the end all is saved without trouble, and rows, length, $count and
 * stored amounts are compared.
 */
import { afterEach, expect, it, vi } from 'vitest';
import Log from '../../../../../../../src/kaw/base/Log.ts';
import type { Context } from '../../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import { Random } from '../../../../../../../tools/steady/Random.ts';
import { HeldNetwork } from '../../../../../../support/HeldNetwork.ts';
import { openOrders } from '../../../../../../support/openOrders.ts';
import { seeds } from '../../../../../../support/seeds.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

/** Rows as a user sees them: created ones stand together, at the end where the first of them came. */
class PlainList {
  /**
   * Notes stay in here once the deletion has succeeded; a failed one takes them out again.
   */
  readonly deleted = new Set<string>();
  private created: string[] = [];
  private isAtEnd = false;
  private isOrderOpen = false;
  /** A list that could not be read again leaves created rows where they were. */
  private arePlacesOpen = false;
  private readonly server: { Note: string }[];

  constructor(server: { Note: string }[]) {
    this.server = server;
  }

  create(note: string, isAtEnd: boolean): void {
    // The first created row settles the side for the whole group; for later ones isAtEnd picks the
    // end within it. With c1 at the end and then c2 at the start, the rows are the others, c2, c1.
    if (this.created.length === 0) {
      this.isAtEnd = isAtEnd;
    }
    this.created.splice(isAtEnd ? this.created.length : 0, 0, note);
  }

  /** Created rows that are saved are then where the server has them. */
  refresh(refreshed: Promise<void>): void {
    // Emptied at once, without waiting for the answer. If the refresh fails, places stay open for
    // the rest of the run.
    this.created = [];
    refreshed.catch(() => {
      this.arePlacesOpen = true;
    });
  }

  forget(note: string): void {
    // If no created row is left after this, the next one settles the side anew.
    this.created = this.created.filter((each) => each !== note);
  }

  /** A created row whose deletion fails need not come back to just its place among the others. */
  comeBack(note: string): void {
    this.deleted.delete(note);
    // Matters only while the row still counts as created; after a refresh its place is that of the
    // server. Once open, the order stays open.
    this.isOrderOpen ||= this.created.includes(note);
  }

  private follow(shown: string[]): void {
    if (this.isOrderOpen) {
      // Takes over the shown order among created rows. They must still stand together on their
      // side, and the other rows keep their strict order.
      this.created.sort((a, b) => shown.indexOf(a) - shown.indexOf(b));
    }
  }

  compare(shown: string[]): void {
    this.follow(shown);
    // With open places both sides are sorted, so a missing, surplus or doubled row is still
    // noticed.
    const order = (notes: string[]) => (this.arePlacesOpen ? notes.toSorted() : notes);
    expect(order(shown)).toEqual(order(this.rows));
  }

  get rows(): string[] {
    // Created rows that are already saved are in the server's array too and would otherwise be
    // listed twice.
    const others = this.server
      .map(({ Note }) => Note)
      .filter((note) => !this.created.includes(note));
    const rows = this.isAtEnd ? [...others, ...this.created] : [...this.created, ...others];
    return rows.filter((note) => !this.deleted.has(note));
  }
}

// in the last one, a list that has read only a later row gets a new one, and can't be read again then
const tried = [...new Set([...seeds, 7039])];

it.each(tried)('a list shows what a plain one has, whatever fails: %i', async (seed) => {
  // The failures are provoked, so their log entries are kept quiet; afterEach restores the log.
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const random = new Random(seed, 0);
  const network = new HeldNetwork((below) => random.below(below));
  // after that the entity is another one than the client knows
  network.losesAnswers = false;
  const { model, store, failures } = openOrders(5 + random.below(20));
  const plain = new PlainList(store.orders as { Note: string }[]);
  const typed = new Map<string, string>();
  const list = model.bindList('/Orders', null, [], [], { $count: true });
  const count = model.bindProperty('$count', list.getHeaderContext()).initialize();
  const show = () => list.getContexts(0, 12);
  list.attachRefresh(show).attachChange(show).initialize();
  await network.finish();
  network.trouble = random.pick([0, 3, 8]);

  const ignore = () => {};
  const pick = () => random.pick(list.aContexts.filter((row) => row !== undefined));
  const pickSaved = () => {
    const row = pick();
    // A transient or deleted row gives undefined instead of another pick, and the step then does
    // nothing.
    return row?.isTransient() || row?.isDeleted() ? undefined : row;
  };
  // What fails while the first finish runs is submitted again with failures and trouble switched
  // off. The former trouble is put back at the end for the steps that follow.
  const saveAll = async () => {
    const { trouble } = network;
    await network.finish();
    failures.length = 0;
    network.trouble = 0;
    const submitted = model.submitBatch('$auto');
    await network.finish();
    await submitted;
    network.trouble = trouble;
  };
  const refresh = () => {
    // Pending changes rule out a refresh, so rows not yet saved are not dropped from the plain
    // list.
    if (!list.hasPendingChanges()) {
      plain.refresh(list.requestRefresh());
    }
  };
  const edit = (row: Context | undefined, amount: string) => {
    if (!row) {
      return;
    }
    // Noted even if the request fails, because the amount stays pending and has to reach the store
    // with a later save.
    typed.set(row.getProperty('Note'), amount);
    row.setProperty('Amount', amount, undefined, true).catch(ignore);
  };
  const remove = (row: Context | undefined) => {
    if (!row) {
      return;
    }
    // Read before the deletion, as both outcomes need the note afterwards.
    const note: string = row.getProperty('Note');
    plain.deleted.add(note);
    row.delete().then(
      () => plain.forget(note),
      () => plain.comeBack(note),
    );
  };

  // The number says how often a step is entered into the draw: the frequencies add up to 19, so a
  // creation comes up in 3 of 19 cases. The failures step queues a tail of its three values: all
  // of them, the last two, or just the last 500.
  const steps: [frequency: number, step: (index: number) => unknown][] = [
    [2, () => list.getContexts(random.below(20), 5)],
    [
      3,
      (index) => {
        const isAtEnd = random.oneIn(2);
        list.create({ Note: `c${index}` }, random.oneIn(2), isAtEnd);
        plain.create(`c${index}`, isAtEnd);
      },
    ],
    [2, () => remove(pickSaved())],
    [1, (index) => edit(pick(), `amount ${index}`)],
    [1, () => failures.push(...[500, 0, 500].slice(random.below(3)))],
    [3, () => network.letThrough(random.below(4))],
    [2, () => network.finish()],
    [
      1,
      () => {
        const row = pickSaved();
        if (row && !row.hasPendingChanges()) {
          row.requestRefresh('$auto', random.oneIn(2)).catch(ignore);
        }
      },
    ],
    [
      1,
      () => {
        const path = random.pick(['Note', 'Customer', '']);
        pickSaved()?.requestSideEffects([path]).catch(ignore);
      },
    ],
    [1, () => void list.getHeaderContext()!.requestSideEffects(['Note']).catch(ignore)],
    [1, refresh],
    [1, () => saveAll().then(refresh)],
  ];
  const frequent = steps.flatMap(([frequency, step]) =>
    Array.from({ length: frequency }, () => step),
  );
  for (let index = 0; index < 25; index++) {
    // Waits only for steps that return a promise. Edits and deletions return nothing and stay
    // under way while the next steps run.
    await random.pick(frequent)(index);
    const inOrder = list.getContextsInViewOrder(0, 100);
    // A row's own index must match its place in view order; places without a row are skipped.
    const wrong = inOrder.filter((row, position) => row && row.getIndex() !== position);
    expect(wrong).toEqual([]);
  }

  await saveAll();
  // saveAll has put the former trouble back, which could disturb the last read.
  network.trouble = 0;
  const reading = list.requestContexts(0, 100);
  await network.finish();
  const rows = await reading;
  const notes: string[] = rows.map((row) => row.getProperty('Note'));
  plain.compare(notes);
  expect([list.getLength(), count.getValue()]).toEqual([plain.rows.length, plain.rows.length]);
  expect([list.hasPendingChanges(), model.hasPendingChanges()]).toEqual([false, false]);
  // Starts from the store, so amounts typed into rows that were deleted since are not asked for.
  const saved = store.orders.filter(({ Note }) => typed.has(Note));
  expect(saved.map(({ Amount }) => Amount)).toEqual(saved.map(({ Note }) => typed.get(Note)));
});
