/*
 * Exercises forms that are opened again while an earlier save of the same record still hangs. The
 * fake network holds back each POST by storing its resolver in `answers`, so a test decides when a
 * save is answered and what has been opened by then. The first two tests drive whole cards through
 * submits; the last one asks `savesUnderWay` directly.
 */
import { setTimeout } from 'node:timers/promises';
import { expect, it, vi } from 'vitest';
import { Card } from '../../../../../../src/kaw/ui/integration/widgets/Card.ts';
import savesUnderWay from '../../../../../../src/kaw/ui/integration/widgets/card/savesUnderWay.ts';
import { platform } from '../../../../../support/platform.ts';
import { BASE, manifestOf, place, show } from '../cards.ts';

const NOTE = `${BASE}/note`;
const fields = ['room', 'diet'];
/**
 * One address serves both reading and submitting, and each input is bound to the field of its own
 * name, so `room` shows `{/room}`.
 */
const manifest = manifestOf({
  type: 'Object',
  configuration: { actionHandlers: { submit: { url: NOTE } } },
  data: { request: { url: NOTE } },
  content: {
    groups: [{ items: fields.map((id) => ({ id, type: 'Input', value: `{/${id}}` })) }],
  } as object,
});

it.each(['root card', 'card by another address', 'child card'])(
  'a %s that is opened again during its save takes nothing back with the next one',
  async (kind) => {
    const record = { room: '1', diet: 'none' };
    const answers: (() => void)[] = [];
    platform.network.answerAll({
      [NOTE]: () => ({ json: { ...record } }),
      [`POST ${NOTE}`]: async ({ body }) => {
        await new Promise<void>((resolve) => answers.push(resolve));
        const text = new TextDecoder().decode(body as Uint8Array);
        // The merge runs after the held promise, so a read made while the save hangs still gets
        // the old values. The GET handler hands out a copy, which keeps earlier answers unaffected
        // by this change.
        return { json: Object.assign(record, Object.fromEntries(new URLSearchParams(text))) };
      },
    });
    const opener = await show(manifestOf({}));
    let count = 0;
    const create = () => {
      const settings = { parameters: { id: 7 }, baseUrl: BASE };
      if (kind === 'child card') {
        return opener._createChildCard({ ...settings, manifest });
      }
      if (kind === 'root card') {
        return new Card(settings).setManifest(manifest);
      }
      // as in the app
      const url = `${BASE}/${++count}/form`;
      // Each opening gets an address of its own, such as `/1/form` and then `/2/form`, so the two
      // cards share the address of their record but not that of their manifest.
      platform.network.answer(url, { json: manifest });
      return new Card().setManifest(url);
    };
    const open = async () => {
      const card = create();
      place(card);
      // Waits for the content and not for readiness, since the second card has to hold back until
      // `answers[0]` is called.
      await vi.waitFor(() => expect(card.getBaseContent()).toBeTruthy());
      // its data could have come by then
      await setTimeout(50);
      return card;
    };
    const save = async (card: Card, id: string, value: string) => {
      await vi.waitFor(() => expect(card.isReady()).toBe(true));
      card.setFormValues([{ id, value }]);
      card.triggerAction({ type: 'Submit' });
      // Counting after the trigger works because the POST handler runs later; were it to run at
      // once, the wait below would expect one save too many.
      const count = answers.length;
      await vi.waitFor(() => expect(answers.length).toBeGreaterThan(count));
      card.destroy();
    };

    await save(await open(), 'room', '2');
    const again = await open();
    // Released once the second form is open: had that form been filled earlier, it would still
    // hold room '1' and could send it back with the diet.
    answers[0]();
    await save(again, 'diet', 'soft');
    answers[1]();
    await platform.flush();
    expect(record).toEqual({ room: '2', diet: 'soft' });
  },
);

it('a form that is opened again over handed data sends its own after all that is still to go out', async () => {
  const sent: unknown[] = [];
  const answers: (() => void)[] = [];
  platform.network.answer(`POST ${NOTE}`, async ({ body }) => {
    sent.push(new URLSearchParams(new TextDecoder().decode(body as Uint8Array)).get('room'));
    await new Promise<void>((resolve) => answers.push(resolve));
    return { json: {} };
  });
  const handed = manifestOf({ ...manifest['kaw.card'], data: undefined });
  const opener = await show(manifestOf({}));
  const open = async () => {
    const card = opener._createChildCard({ manifest: handed, data: { line: { id: 1 } } });
    place(card);
    // Handed data leaves nothing to wait for, so the form gets ready although saves '1' and '2'
    // are unanswered.
    await vi.waitFor(() => expect(card.isReady()).toBe(true));
    return card;
  };
  const save = (card: Card, value: string) => {
    card.setFormValues([{ id: 'room', value }]);
    card.triggerAction({ type: 'Submit' });
  };

  const form = await open();
  save(form, '1');
  save(form, '2');
  form.destroy();
  save(await open(), '3');
  for (const index of [0, 1, 2]) {
    await vi.waitFor(() => expect(answers.length).toBeGreaterThan(index));
    answers[index]();
  }
  expect(sent).toEqual(['1', '2', '3']);
});

it('a save that hangs keeps nobody from the form for more than ten seconds, and from no other record', async () => {
  vi.useFakeTimers();
  const cards = [1, 1, 2].map((id) => new Card({ parameters: { id } }));
  // This promise never settles, so the wait of the second card can end by the timeout alone. The
  // card that saves is not held up by itself, nor is the one with id 2.
  savesUnderWay.add(cards[0], new Promise(() => {}));
  const waiting = cards.map((card) => savesUnderWay.whenAnswered(card));
  expect(waiting.map(Boolean)).toEqual([false, true, false]);
  await vi.advanceTimersByTimeAsync(10_000);
  await waiting[1];
});
