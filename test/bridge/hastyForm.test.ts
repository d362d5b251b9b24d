/** A form for the record that a filter names, whose user waits for no answer of a server that often fails. */
import { setImmediate } from 'node:timers/promises';
import { expect, it } from 'vitest';
import type { NetworkRequest } from '../../platform/Network.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';
import randomNumbers from '../support/randomNumbers.ts';
import { seeds } from '../support/seeds.ts';

const dist = useBuild();
const HOST = 'https://notes.example/';
const RECORDS = ['1', '2', '3'];

const EXTENSION = `kaw.ui.define(['kaw/ui/integration/Extension'], (Extension) =>
  Extension.extend('test.hasty.Own', {
    init() {
      Extension.prototype.init.call(this);
      this.attachAction((event) => event.getParameter('type') === 'Custom' && this.getCard().refreshData());
    },
  }),
);`;

const data = { request: { url: 'notes/{filters>/of/value}' } };
const MANIFEST = {
  'kaw.app': { id: 'test.hasty' },
  'kaw.card': {
    type: 'Object',
    extension: './Own',
    configuration: {
      filters: { of: { type: 'Select', value: '1', items: RECORDS.map((key) => ({ key })) } },
      actionHandlers: { submit: { url: 'notes/{filters>/of/value}' } },
    },
    header: { title: '{of}', data },
    content: { data, groups: [{ items: [{ id: 'note', type: 'Input', value: '{note}' }] }] },
    footer: {
      actionsStrip: [
        { text: 'Send', actions: [{ type: 'Submit' }] },
        { text: 'Refresh', actions: [{ type: 'Custom' }] },
      ],
    },
  },
};

it.each(seeds)(
  'shows and saves each text with the record that it was typed for: %i',
  async (seed) => {
    const { app } = await startApp(dist, PLATFORMS[0]);
    const random = randomNumbers(seed);
    const pick = <Value>(values: Value[]) => values[random(values.length)];
    const send = (operation: string, ...args: unknown[]) =>
      app.platform.call(operation, 'a', ...args);
    const press = (index: number) =>
      send('performAction', `/kaw.card/footer/actionsStrip/${index}`);
    const shown = () => app.manifestOf('a')?.['kaw.card'];

    const notes = new Map(RECORDS.map((of) => [of, `old ${of}`]));
    let troubles = 5;
    let steps = 60;
    const actions = [
      () => send('setFilterValue', 'of', pick(RECORDS)),
      () =>
        shown().content.groups &&
        send('updateForm', 'note', { value: `new ${shown().configuration.filters.of.value}` }),
      () => press(0),
      () => press(1),
      () => random(4) || send('refreshCard', `${HOST}card`),
    ];
    const act = () => {
      for (let count = shown() ? random(3) : 0; count > 0 && steps > 0; count--) {
        steps--;
        pick(actions)();
      }
    };

    const serve = async ({ method, url, body }: NetworkRequest) => {
      for (let turns = random(8); turns > 0; turns--) {
        await setImmediate();
      }
      act();
      if (random(20) < troubles) {
        return { status: 500 };
      }
      const of = url.slice(-1);
      if (method === 'POST') {
        notes.set(
          of,
          new URLSearchParams(new TextDecoder().decode(body as Uint8Array)).get('note')!,
        );
      }
      return { json: { of, note: notes.get(of) } };
    };
    app.platform.network.answerAll({
      [`${HOST}card`]: { json: MANIFEST },
      [`${HOST}Own.js`]: EXTENSION,
      ...Object.fromEntries(
        RECORDS.flatMap((of) =>
          ['GET', 'POST'].map((method) => [`${method} ${HOST}notes/${of}`, serve]),
        ),
      ),
    });

    await app.call('refreshCard', 'a', `${HOST}card`);
    while (steps > 0) {
      act();
      await app.platform.flush();
    }
    troubles = 0;
    for (const of of RECORDS) {
      await app.call('setFilterValue', 'a', 'of', of);
      press(1);
      await app.platform.flush();
      expect([shown().header.title, shown().content.groups?.length]).toEqual([of, 1]);
    }

    const cards = app
      .received('updatedManifest')
      .map(({ manifest }) => JSON.parse(manifest)['kaw.card']);
    const texts = cards.flatMap(({ configuration, content }) =>
      content.groups ? [[configuration.filters.of.value, content.groups[0].items[0].value]] : [],
    );
    for (const [of, note] of [...texts, ...notes]) {
      expect(note).toMatch(new RegExp(`^(old|new) ${of}$`));
    }
  },
);
