/** Forms that open from the rows of a list, whose user waits neither for a save nor for the list to be read again. */
import { setImmediate } from 'node:timers/promises';
import { expect, it, vi } from 'vitest';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';
import randomNumbers from '../support/randomNumbers.ts';
import refreshingExtension from '../support/refreshingExtension.ts';
import { seeds } from '../support/seeds.ts';

interface Shift {
  id: string;
  version: number;
  note: string;
  /** The service makes "PT0S" of none. */
  hours: string | null;
  crew: { name: string };
}

const dist = useBuild();
const HOST = 'https://shifts.example/';
const FIELDS = ['note', 'hours', 'name'] as const;
const OPENINGS = 12;
/**
 * Polls every millisecond, so that the user acts almost as soon as a card appears, and gives up
 * after a minute.
 */
const PATIENCE = { interval: 1, timeout: 60_000 };

const list = {
  'kaw.app': { id: 'test.shifts' },
  'kaw.card': {
    type: 'List',
    extension: './Own',
    data: { request: { url: 'shifts' } },
    header: { title: 'Shifts', actions: [{ type: 'Custom' }] },
    content: {
      item: {
        title: '{id}',
        description: '{note}, {crew/name}',
        actions: [{ type: 'ShowCard', parameters: { manifest: 'form', data: { shift: '{}' } } }],
      },
    },
  },
};

/**
 * The submit handler sends all three fields, whichever one was typed in. Note and name come from
 * the data given by the list, hours from the form's own model, so both ways of reading a field are
 * tried.
 */
const form = {
  'kaw.app': { id: 'test.shift' },
  'kaw.card': {
    type: 'Object',
    configuration: {
      actionHandlers: {
        submit: {
          url: 'shifts/{shift>/id}',
          parameters: {
            note: '{shift>/note}',
            hours: '{form>/hours}',
            name: '{shift>/crew/name}',
          },
        },
      },
    },
    header: { title: '{shift>/id}' },
    content: {
      groups: [
        {
          items: [
            { id: 'note', type: 'TextArea', value: '{shift>/note}' },
            { id: 'hours', type: 'Duration', value: '{shift>/hours}' },
            { id: 'name', type: 'Input', value: '{shift>/crew/name}' },
          ],
        },
      ],
    },
    footer: { actionsStrip: [{ text: 'Save', actions: [{ type: 'Submit' }] }] },
  },
};

it.each(seeds)('open with what was saved last, and send nothing older: %i', async (seed) => {
  const { app } = await startApp(dist, PLATFORMS[0], 'real');
  const { network } = app.platform;
  const random = randomNumbers(seed);
  // Lets a random number of event loop turns pass, from none to one fewer than the argument, so
  // that the seed decides how answers and user actions interleave.
  const wait = async (turns: number) => {
    for (let left = random(turns); left > 0; left--) {
      await setImmediate();
    }
  };

  const shifts = ['a', 'b'].map(
    (id): Shift => ({ id, version: 1, note: `old ${id}`, hours: null, crew: { name: id } }),
  );
  // What the user expects to be saved in the end. It starts with the values an untouched form
  // would send, hence "PT0S" for hours that are null.
  const typed = shifts.map(({ note, crew }) => ({ note, hours: 'PT0S', name: crew.name }));
  network.answerAll({
    [`${HOST}card`]: { json: list },
    [`${HOST}form`]: { json: form },
    [`${HOST}Own.js`]: refreshingExtension,
    [`${HOST}shifts`]: async () => {
      // The copy is taken before the wait, so the answer can be out of date when it arrives.
      // Without it, a save during the wait would change the very objects being returned, and no
      // list would ever be old.
      const json = structuredClone(shifts);
      await wait(40);
      return { json };
    },
  });
  for (const shift of shifts) {
    network.answer(`POST ${HOST}shifts/${shift.id}`, async ({ body }) => {
      await wait(40);
      const sent = new URLSearchParams(new TextDecoder().decode(body as Uint8Array));
      // Changes the record in place, since the list's answer and the final comparison read the
      // same objects.
      Object.assign(shift, {
        version: shift.version + 1,
        note: sent.get('note'),
        hours: sent.get('hours'),
        crew: { name: sent.get('name') },
      });
      // The record has changed but the form does not know yet. A list read in this gap already has
      // the new values.
      await wait(40);
      return { json: {} };
    });
  }

  await app.call('refreshCard', 'list', `${HOST}card`);
  for (let opening = 1; opening <= OPENINGS; opening++) {
    const row = random(shifts.length);
    // Counted before the press, because forms of earlier openings stay in the record of calls.
    const count = app.received('showCard').length;
    app.platform.call('performAction', 'list', `/kaw.card/content/groups/0/items/${row}`);
    await vi.waitUntil(() => app.received('showCard').length > count, PATIENCE);
    const { cardId } = app.received('showCard').at(-1)!;
    await vi.waitUntil(() => app.manifestOf(cardId)?.['kaw.card'].content?.groups, PATIENCE);

    for (let saves = 1 + random(2); saves > 0; saves--) {
      const field = FIELDS[random(3)];
      // Grows with each save and never repeats: the third opening gives 4 and 5 for two saves, or
      // just 5 for one.
      const number = 2 * opening - saves;
      typed[row][field] = field === 'hours' ? `PT${number}H` : `${field} ${number}`;
      app.platform.call('updateForm', cardId, field, { value: typed[row][field] });
      await wait(10);
      // Not awaited, so a second save can start, or the form be destroyed, while this one is still
      // under way.
      app.platform.call('performAction', cardId, '/kaw.card/footer/actionsStrip/0');
      await wait(10);
    }
    app.platform.call('destroyCard', cardId);
    if (!random(3)) {
      app.platform.call('performAction', 'list', '/kaw.card/header');
    }
    await wait(40);
  }
  await app.platform.flush();

  const saved = shifts.map(({ note, hours, crew }) => ({
    note,
    hours: hours ?? 'PT0S',
    name: crew.name,
  }));
  // A form that opened with old values would send them back in the fields the user left alone. If
  // "note 3" was saved and the next form changed only the hours, a stale note would overwrite it
  // and differ here.
  expect(saved).toEqual(typed);
});
