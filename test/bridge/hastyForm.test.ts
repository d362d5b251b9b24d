/** A form for the record that a filter names, whose user waits for no answer of a server that often fails. */
import { setImmediate } from 'node:timers/promises';
import { expect, it } from 'vitest';
import type { NetworkRequest } from '../../platform/Network.ts';
import type { ReceivedManifest } from '../../tools/NativeApp.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';
import randomNumbers from '../support/randomNumbers.ts';
import refreshingExtension from '../support/refreshingExtension.ts';
import { seeds } from '../support/seeds.ts';

const dist = useBuild();
const HOST = 'https://notes.example/';
const RECORDS = ['1', '2', '3'];
/**
 * Limits the user's actions and also the texts per record. An action types at most one text, so
 * the numbers never go beyond the options that the combo boxes offer.
 */
const STEPS = 60;

const LANGUAGES = ['en', 'de'];
/**
 * The first key is preselected, so the card starts with record 1 in English.
 */
const toFilter = (keys: string[]) => ({
  type: 'Select',
  value: keys[0],
  items: keys.map((key) => ({ key })),
});

/** The two ways in which a manifest can name the value of a filter. */
const SPELLINGS = [
  (filter: string) => `{filters>/${filter}/value}`,
  (filter: string) => `{{filters.${filter}}}`,
];

/** The record is that of the content, of the whole card, or of the header. */
const PLACES = ['content', 'card', 'header'] as const;

/** Each text that a record can have is an option, and its own key. */
const items = RECORDS.flatMap((of) => [
  `old ${of}`,
  ...Array.from({ length: STEPS }, (_step, index) => `new ${of} ${index + 1}`),
]).map((text) => ({ key: text, title: text }));

/** A field of the form, and the part of its value that is saved. */
const FIELDS = [
  { toField: (value: string) => ({ type: 'Input', value }), saved: '' },
  { toField: (value: string) => ({ type: 'ComboBox', value, items }), saved: '/key' },
  { toField: (selectedKey: string) => ({ type: 'ComboBox', selectedKey, items }), saved: '/key' },
];

/**
 * Builds one variant of the card. The header has a request of its own in every variant, and its
 * title shows which record that request or the card's data brought.
 */
function createManifest(
  toValue: (filter: string) => string,
  place: (typeof PLACES)[number],
  { toField, saved }: (typeof FIELDS)[number],
) {
  const url = `notes/${toValue('of')}`;
  const data = { request: { url, parameters: { lang: toValue('lang') } } };
  // Data in the header is given a name, so bindings need its prefix: "{record>/note}" there,
  // "{note}" elsewhere.
  const [name, prefix] = place === 'header' ? ['record', 'record>/'] : [undefined, ''];
  const note = { id: 'note', ...toField(`{${prefix}note}`) };
  const parameters = { note: `{form>/note${saved}}` };
  // The second item shows the record's own key. The test reads it back to learn whose text the
  // form holds, which can differ from the filter while an answer is under way.
  const groups = [{ items: [note, { value: `{${prefix}of}` }] }];
  return {
    'kaw.app': { id: 'test.hasty' },
    'kaw.card': {
      type: 'Object',
      extension: './Own',
      configuration: {
        filters: { of: toFilter(RECORDS), lang: toFilter(LANGUAGES) },
        actionHandlers: { submit: { url, parameters } },
      },
      ...(place === 'card' && { data }),
      header: { title: `{${prefix}of}`, data: { name, ...data } },
      content: { groups, ...(place === 'content' && { data }) },
      footer: {
        actionsStrip: [
          { text: 'Send', actions: [{ type: 'Submit' }] },
          { text: 'Refresh', actions: [{ type: 'Custom' }] },
        ],
      },
    },
  };
}

it.each(seeds)(
  'shows and saves each text with the record that it was typed for, and loses none: %i',
  async (seed) => {
    const { app } = await startApp(dist, PLATFORMS[0]);
    const random = randomNumbers(seed);
    // Any 18 consecutive seeds from a multiple of 18 cover every combination. Seed 8, for example,
    // takes the first spelling, the header and the second field.
    const manifest = createManifest(
      SPELLINGS[seed % 2],
      PLACES[seed % 3],
      FIELDS[Math.floor(seed / 6) % 3],
    );
    const pick = <Value>(values: Value[]) => values[random(values.length)];
    const send = (operation: string, ...args: unknown[]) =>
      app.platform.call(operation, 'a', ...args);
    const press = (index: number) =>
      send('performAction', `/kaw.card/footer/actionsStrip/${index}`);
    const shown = () => app.manifestOf('a')?.['kaw.card'];
    // Gives the note and the record's key, or an empty list when the content has no groups, so
    // both are then undefined.
    const readForm = ({ content }: ReceivedManifest): string[] =>
      content.groups?.[0].items.map(
        ({ selectedKey, value }: ReceivedManifest) => selectedKey ?? value,
      ) ?? [];

    const notes = new Map(RECORDS.map((of) => [of, `old ${of}`]));
    // Out of 20, so a quarter of the requests for notes fail until this is set to 0.
    let troubles = 5;
    let steps = STEPS;
    // Counted across all records, which makes a higher number mean a later text whatever record it
    // belongs to.
    let typed = 0;
    // Positions in the list of received manifests at which the card was loaded anew.
    const refreshes: number[] = [];
    const actions = [
      () => send('setFilterValue', 'of', pick(RECORDS)),
      () => send('setFilterValue', 'lang', pick(LANGUAGES)),
      () => {
        // The text names the record on show, not the one the filter asks for, just as a user types
        // into what is on the screen.
        const of = readForm(shown())[1];
        const text = `new ${of} ${++typed}`;
        return of && send('updateForm', 'note', { key: text, value: text });
      },
      () => press(0),
      () => press(1),
      () => {
        if (!random(4)) {
          // The length before the call is the index of the next manifest to arrive, so it has to
          // be taken first.
          refreshes.push(app.received('updatedManifest').length);
          send('refreshCard', `${HOST}card`);
        }
      },
    ];
    const act = () => {
      // Nothing is done, and no step used up, before the card has a manifest.
      for (let count = shown() ? random(3) : 0; count > 0 && steps > 0; count--) {
        steps--;
        pick(actions)();
      }
    };

    const serve = async ({ method, url, body }: NetworkRequest) => {
      for (let turns = random(8); turns > 0; turns--) {
        await setImmediate();
      }
      // The user acts while this request is still unanswered, so a filter can change or a text be
      // typed before its result arrives.
      act();
      // Decided before the note is stored, so a failed save leaves the record as it was and the
      // card still owes the text.
      if (random(20) < troubles) {
        return { status: 500 };
      }
      // One character is enough, as the keys are single digits: "notes/2?lang=de" gives "2".
      const of = /notes\/(.)/.exec(url)![1];
      if (method === 'POST') {
        notes.set(
          of,
          new URLSearchParams(new TextDecoder().decode(body as Uint8Array)).get('note')!,
        );
      }
      // Reads the note only now, so the answer includes any save that was stored during the delay.
      return { json: { id: of, of, note: notes.get(of) } };
    };
    app.platform.network.answerAll({
      [`${HOST}card`]: { json: manifest },
      [`${HOST}Own.js`]: refreshingExtension,
      ...Object.fromEntries(
        RECORDS.flatMap((of) => [
          [`POST ${HOST}notes/${of}`, serve],
          ...LANGUAGES.map((lang) => [`${HOST}notes/${of}?lang=${lang}`, serve]),
        ]),
      ),
    });

    await app.call('refreshCard', 'a', `${HOST}card`);
    while (steps > 0) {
      act();
      await app.platform.flush();
    }
    // From here on the server answers every request, so the card has to recover from earlier
    // failures for each record.
    troubles = 0;
    for (const of of RECORDS) {
      await app.call('setFilterValue', 'a', 'of', of);
      press(1);
      await app.platform.flush();
      // The title proves that the chosen record arrived, and the single group that the content is
      // a form again.
      expect([shown().header.title, shown().content.groups?.length]).toEqual([of, 1]);
    }

    // each text has a higher number than those before it
    let latest = new Map<string, number>();
    for (const [index, { manifest }] of app.received('updatedManifest').entries()) {
      const card = JSON.parse(manifest)['kaw.card'];
      const [note, of] = readForm(card);
      if (refreshes.includes(index)) {
        // Loading the card anew may drop a text that was not saved. With "new 1 12" only typed,
        // the form may go back to "old 1", which would otherwise count as a loss.
        latest = new Map();
      }
      if (of) {
        // Compares with the filter value of the same manifest: while it is 2, "new 2 14" fits and
        // "new 1 13" does not.
        expect(note).toMatch(new RegExp(`^(old|new) ${card.configuration.filters.of.value}\\b`));
        // "new 2 14" gives 14, while "old 2" has no third word and gives 0.
        const number = Number(note.split(' ')[2] ?? 0);
        expect(number).toBeGreaterThanOrEqual(latest.get(of) ?? 0);
        latest.set(of, number);
      }
    }
    // The same rule for the server's side: no text may have been saved to a record other than the
    // one it was typed for.
    for (const [of, note] of notes) {
      expect(note).toMatch(new RegExp(`^(old|new) ${of}\\b`));
    }
  },
);
