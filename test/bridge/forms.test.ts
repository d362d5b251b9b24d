/*
 * Follows forms from typing to the server, on each platform with a fresh app and a server that
 * accepts entries unless a test answers otherwise. Input arrives through updateForm, a press of
 * the footer's button through performAction, and the tests then compare what was sent with the
 * state of the card. Calls on app are awaited until they are through, while calls on app.platform
 * are left running, to let presses, edits and closings overlap with a save. The aim throughout is
 * that typed input is sent once, unaltered, and not lost when a card closes, changes or is
 * refused.
 */
import { setTimeout } from 'node:timers/promises';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { AnswerRecord, NetworkRequest } from '../../platform/Network.ts';
import type { NativeApp, ReceivedManifest } from '../../tools/NativeApp.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const EXAMPLE = 'https://files.example/form/manifest.json';
const TARGET = 'https://time.example/entries';

describe.each(PLATFORMS)('on %s', (name) => {
  let app: NativeApp;
  let logged: string[];

  beforeEach(async () => {
    ({ app, logged } = await startApp(dist, name));
    app.platform.network.answer(`POST ${TARGET}`, { json: {} });
  });

  const content = () => app.manifestOf('a')?.['kaw.card'].content;
  const items = (): ReceivedManifest[] => content().groups[0].items;
  const field = (id: string) => items().find((item) => item.id === id);
  // Pairs each field that has a message with its text, so an empty list means that no field
  // complains.
  const messages = () =>
    items().flatMap((item) => (item.messageText ? [[item.id, item.messageText]] : []));
  const sent = () =>
    app.platform.network.requests
      .filter(({ url }) => url === TARGET)
      .map(({ headers, body }) => ({ headers, body: textOf(body) }));
  // The path names the first button of the footer, so each card that is submitted this way needs
  // its button in that place.
  const submit = () => app.call('performAction', 'a', '/kaw.card/footer/actionsStrip/0');

  it('holds the example back until it is valid, and tells the app why', async () => {
    await app.call('refreshCard', 'a', EXAMPLE);
    expect(field('project')).toMatchObject({
      label: 'Project',
      selectedKey: 'P-200',
      value: 'Supplier portal',
      items: [{ key: 'P-100', title: 'Warehouse move' }, {}, {}],
    });
    // The required duration is still empty here, but a field is not blamed before the user edits
    // it or tries to submit.
    expect(messages()).toEqual([]);

    await app.call('updateForm', 'a', 'ticket', { value: 'T-1' });
    expect(field('ticket')).toMatchObject({ value: 'T-1', messageType: 'Error' });
    await submit();
    // Editing the ticket marked just that field. The attempt to submit checks the rest as well, so
    // the missing duration is reported too, and nothing goes out.
    expect([messages(), sent()]).toEqual([
      [
        ['duration', 'Enter a duration.'],
        ['ticket', 'Enter the ticket as T- and four digits.'],
      ],
      [],
    ]);

    const edits = {
      project: { key: 'P-300' },
      day: { value: { option: 'date', values: ['2027-01-13'] } },
      duration: { value: 'PT1H30M' },
      ticket: { value: 'T-4711' },
      note: { value: 'See {/employee}' },
    };
    for (const [id, input] of Object.entries(edits)) {
      const before = app.received('updatedManifest').length;
      await app.call('updateForm', 'a', id, input);
      // One edit makes one manifest. The id stands in the comparison so that a failure tells which
      // field broke the rule.
      expect([id, app.received('updatedManifest').length - before]).toEqual([id, 1]);
    }
    await submit();

    expect(content().formData).toMatchObject({
      project: { type: 'ComboBox', value: { key: 'P-300', value: 'Training' } },
      duration: { type: 'Duration', value: 'PT1H30M' },
    });
    // The combo box keeps key and text in the form data but submits the key alone, and the day
    // goes out as a plain date. The braces in the note are sent as typed, not resolved against the
    // data.
    expect(sent().map(({ body }) => JSON.parse(body))).toEqual([
      {
        project: 'P-300',
        day: '2027-01-13',
        duration: 'PT1H30M',
        ticket: 'T-4711',
        note: 'See {/employee}',
      },
    ]);
    expect([messages(), logged]).toEqual([[], []]);
  });

  it('submits a form without data, with a typed placeholder as the text that it is', async () => {
    app.platform.network.answer('https://time.example/token', {
      headers: { 'X-CSRF-Token': 'secret' },
    });
    const configuration = {
      destinations: { time: { defaultUrl: 'https://time.example' } },
      csrfTokens: { t: { data: { request: { url: '{{destinations.time}}/token' } } } },
      actionHandlers: {
        submit: { url: '{{destinations.time}}/entries', headers: { token: '{{csrfTokens.t}}' } },
      },
    };
    const fields = ['note', 'old'].map((id) => ({ id, type: 'Input', value: 'Old' }));
    await app.call('refreshCard', 'a', {
      'kaw.app': { id: 'test.note' },
      'kaw.card': {
        type: 'Object',
        configuration,
        content: { groups: [{ items: fields }] },
        footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] },
      },
    });

    // The first two placeholders would have a value here, the token and the address of the server,
    // and the third has none. In typed text they must neither be filled in nor fail.
    const note = '{{csrfTokens.t}} {{destinations.time}} {{destinations.none}}';
    await app.call('updateForm', 'a', 'note', { value: note });
    await app.call('updateForm', 'a', 'old', { value: '' });
    await submit();

    const [{ headers, body }] = sent();
    expect(items().map((item) => item.value)).toEqual([note, '']);
    // A field that the user has emptied is sent as an empty text. Left out, the server could not
    // tell that the old value is gone.
    expect(Object.fromEntries(new URLSearchParams(body))).toEqual({ note, old: '' });
    expect([headers.token, logged]).toEqual(['secret', []]);

    // the server was faster than the second half of a double tap
    await submit();
    expect(sent()).toHaveLength(1);
    // Moves the clock of the app past the time in which a second press counts as part of a double
    // tap, so that the next one is a press of its own.
    await app.platform.clock.advance(1000);

    app.platform.network.answer(`POST ${TARGET}`, { status: 500 });
    app.platform.call('performAction', 'a', '/kaw.card/footer/actionsStrip/0');
    await submit();
    const strip = () => app.manifestOf('a')!['kaw.card'].messageStrip;
    // The two presses made one request, which adds up to two with the earlier one, and the failure
    // shows in the strip.
    expect([sent().length, strip()]).toMatchObject([2, { type: 'Error' }]);
    // the server has taken it, if without a word
    const type = { 'Content-Type': 'application/json' };
    // The answer claims to be JSON but has no body. It must still count as saved, which clears the
    // error of the attempt before.
    app.platform.network.answer(`POST ${TARGET}`, { status: 202, headers: type });
    await submit();
    expect([sent().length, strip()]).toEqual([3, undefined]);
    app.platform.network.answer(`POST ${TARGET}`, { json: {} });

    // what is typed while a form is on its way is saved after it, however often it is sent
    for (const value of ['first', 'first', 'second', 'second']) {
      app.platform.call('updateForm', 'a', 'old', { value });
      app.platform.call('performAction', 'a', '/kaw.card/footer/actionsStrip/0');
    }
    await app.platform.flush();
    const saved = sent()
      .slice(3)
      .map((request) => new URLSearchParams(request.body).get('old'));
    // The first three requests are skipped. Of the four presses that follow, the repeated ones
    // carry nothing new, so each value is sent once and in the order in which it was typed.
    expect(saved).toEqual(['first', 'second']);

    const hasRun = (control: string) => !!app.platform.window.kaw.ui.require(`kaw/m/${control}`);
    // The form has inputs and nothing else, so the controls for the other kinds of fields must not
    // have been run.
    expect(['Input', 'ComboBox', 'DatePicker', 'TimePicker'].filter(hasRun)).toEqual(['Input']);
  });

  it('sends each press of a button on a card without a form', async () => {
    await app.call('refreshCard', 'a', {
      'kaw.app': { id: 'test.counter' },
      'kaw.card': {
        type: 'List',
        data: { json: [{ name: 'Bolts' }] },
        configuration: { actionHandlers: { submit: { url: TARGET, parameters: { taken: 1 } } } },
        content: { item: { title: '{name}' } },
        footer: { actionsStrip: [{ text: '+1', actions: [{ type: 'Submit' }] }] },
      },
    });
    await submit();
    await submit();
    // Without a form there is no input that could be unchanged, so two presses are two orders and
    // both are sent.
    expect(sent().map(({ body }) => body)).toEqual(['taken=1', 'taken=1']);
  });

  describe('that is saved and closed with one press', () => {
    // Builds a new manifest at each call, so a test may change its own copy. The button submits
    // and then hides the card, and the required note keeps an empty form from being sent.
    const toManifest = (filters = {}, data?: object) => ({
      'kaw.app': { id: 'test.close' },
      'kaw.card': {
        type: 'Object',
        data,
        configuration: { filters, actionHandlers: { submit: { url: TARGET } } },
        content: {
          groups: [
            {
              items: [
                { id: 'note', type: 'Input', value: '{/note}', validations: [{ required: true }] },
              ],
            },
          ],
        },
        footer: {
          actionsStrip: [{ text: 'Save', actions: [{ type: 'Submit' }, { type: 'HideCard' }] }],
        },
      },
    });
    const open = (filters = {}, data?: object) =>
      app.call('refreshCard', 'a', toManifest(filters, data));
    const type = (value: string) => app.call('updateForm', 'a', 'note', { value });
    // Two counts: requests that reached the server and times that the app was told to hide a card.
    const outcome = () => [sent().length, app.received('hideCard').length];

    const FORM = 'https://time.example/form';
    const openList = () => {
      const actions = [{ type: 'ShowCard', parameters: { manifest: FORM } }];
      return app.call('refreshCard', 'list', {
        'kaw.app': { id: 'test.list' },
        'kaw.card': {
          type: 'List',
          header: { title: 'Notes', actions },
          content: { items: [{ title: 'Note' }] },
        },
      });
    };

    it('closes only once the form is saved', async () => {
      await open();
      await submit();
      expect(outcome()).toEqual([0, 0]);

      await type('typed');
      const page = (body: string) => ({ headers: { 'Content-Type': 'text/html' }, body });
      const login = page('<html><form><input name="secret" type="password">');
      const passedOn = page('<script>location="//login.example/?response_type=code"</script>');
      const mislabelled = { ...login, headers: { 'Content-Type': 'application/json' } };
      const error = { json: { error: { message: 'Too late' } } };
      const ended = { json: { message: 'Please "sign in"', errorCode: 7, error: true } };
      const errors = { json: { errors: [{ message: 'Too late' }], data: { save: null } } };
      // Most of these come without a failing status: a login page, a redirect by script, HTML
      // labelled as JSON, and JSON that reports an error. None of them means that the form was
      // saved.
      const refusals = [{ status: 500 }, login, passedOn, mislabelled, error, ended, errors];
      for (const refusal of refusals) {
        app.platform.network.answer(`POST ${TARGET}`, refusal);
        await submit();
      }
      // Seven refusals make seven requests, so each press tries again with the same input, and the
      // card stays open after all of them.
      expect(outcome()).toEqual([7, 0]);

      app.platform.network.answer(`POST ${TARGET}`, page('<html>Thank you'));
      submit();
      await submit();
      // A page that only says thanks counts as success. The two presses before it share one
      // request, the eighth, and close the card once.
      expect(outcome()).toEqual([8, 1]);
      logged.length = 0;
    });

    // A field called error is no proof of a failure. In the first case it returns what the form
    // itself sent under that name, in the second it holds a code for no error.
    it.each([
      ['its field "error"', 'Lamp broken', { parameters: { error: '{form>/note}' } }],
      ['word that there is none', '00000', {}],
    ])('closes where the server answers with %s', async (_title, error, settings) => {
      const manifest = toManifest();
      const { submit: handler } = manifest['kaw.card'].configuration.actionHandlers;
      Object.assign(handler, settings);
      await app.call('refreshCard', 'a', manifest);
      app.platform.network.answer(`POST ${TARGET}`, { json: { error, id: 1 } });
      await type('Lamp broken');
      await submit();
      expect(outcome()).toEqual([1, 1]);
    });

    it('stays open with what its user types while the server takes the form, until that is sent as well', async () => {
      await open();
      await type('13 lifts');
      app.platform.network.answer(`POST ${TARGET}`, () => {
        // The edit falls between sending and answering, so the server has 13 lifts while the field
        // says 14. Closing now would lose the later text.
        app.platform.call('updateForm', 'a', 'note', { value: '14 lifts' });
        return { json: {} };
      });
      await submit();
      expect(outcome()).toEqual([1, 0]);

      await submit();
      expect(sent().at(-1)?.body).toContain('14');
      expect(outcome()).toEqual([2, 1]);
    });

    it('stays open while a changed filter holds the form back', async () => {
      const url = 'https://time.example/day';
      app.platform.network.answer(url, { json: { hours: 8 } });
      const items = ['1', '2'].map((key) => ({ key, title: key }));
      await open({ day: { value: '1', items } }, { request: { url: `${url}?of={{filters.day}}` } });
      await type('typed');

      // This call is not awaited, so the press comes while the data for the new day is still to be
      // loaded. The form must then be neither sent nor closed.
      app.platform.call('setFilterValue', 'a', 'day', '2');
      await submit();
      expect(outcome()).toEqual([0, 0]);

      // also if that comes while the server takes the form before it
      app.platform.network.answer(`POST ${TARGET}`, () => {
        app.platform.call('updateForm', 'a', 'note', { value: 'typed meanwhile' });
        app.platform.call('setFilterValue', 'a', 'day', '1');
        app.platform.call('performAction', 'a', '/kaw.card/footer/actionsStrip/0');
        return { json: {} };
      });
      await type('typed');
      await submit();
      const { messageStrip } = app.manifestOf('a')!['kaw.card'];
      // The first form was taken, hence one request. The second press came with a pending filter
      // and was held back, so the card stays open and the strip tells the user.
      expect([outcome(), messageStrip?.type]).toEqual([[1, 0], 'Error']);
    });

    it('shows no empty form where its server answers with a text', async () => {
      const url = 'https://time.example/note';
      const headers = { 'Content-Type': 'text/plain' };
      app.platform.network.answer(url, { headers, body: 'Down for maintenance' });
      await open({}, { request: { url } });
      await submit();
      // Text in place of JSON leaves the fields without their record. An empty form could
      // overwrite it when saved, so an error stands there and the press sends nothing.
      expect([content().message.type, outcome()]).toEqual(['error', [0, 0]]);
      expect(logged.splice(0).join()).toContain('in place of JSON');
    });

    it.each(['card', 'child card'])(
      'shows what was saved to a user who opens the %s again before the server has answered',
      async (kind) => {
        const url = 'https://time.example/note';
        // Holds the state of the server: the note is read from here and changes when the pending
        // save is answered.
        let note = 'old';
        let answer: (() => void) | undefined;
        app.platform.network.answerAll({
          [url]: () => ({ json: { note } }),
          [FORM]: { json: toManifest({}, { request: { url } }) },
          [`POST ${TARGET}`]: async () => {
            await new Promise<void>((resolve) => {
              // Hands the end of the request to the test, which decides when the server answers.
              // It also shows that the request has arrived.
              answer = resolve;
            });
            note = 'typed';
            return { json: {} };
          },
        });
        await openList();
        const openForm = async () => {
          await (kind === 'card'
            ? app.call('refreshCard', 'a', FORM)
            : app.call('performAction', 'list', '/kaw.card/header'));
          // A child card has the id that the app was last told to show. When no card was shown
          // that way, it is the card a.
          return app.received('showCard').at(-1)?.cardId ?? 'a';
        };

        const former = await openForm();
        await app.call('updateForm', former, 'note', { value: 'typed' });
        app.platform.call('performAction', former, '/kaw.card/footer/actionsStrip/0');
        await vi.waitFor(() => expect(answer).toBeDefined());

        app.platform.call('destroyCard', former);
        const isOpen = openForm();
        // Waits in real time, so that a reopened card that doesn't wait for the save would already
        // have read the old note.
        await setTimeout(50);
        answer!();
        const { content } = app.manifestOf(await isOpen)!['kaw.card'];
        // The reopened card shows the saved text, and reopening has not sent the form a second
        // time.
        expect([content.groups[0].items[0].value, sent().length]).toEqual(['typed', 1]);
      },
    );

    it('is told of by the card below where it is refused after its user has closed it', async () => {
      app.platform.network.answer(FORM, { json: toManifest() });
      await openList();
      await app.call('performAction', 'list', '/kaw.card/header');
      const [{ cardId }] = app.received('showCard');
      app.platform.network.answer(`POST ${TARGET}`, () => {
        app.platform.call('destroyCard', cardId);
        return { status: 500 };
      });
      await app.call('updateForm', cardId, 'note', { value: 'typed' });
      await app.call('performAction', cardId, '/kaw.card/footer/actionsStrip/0');
      // The form can no longer show its error, because it was closed before the refusal came. The
      // list that opened it has to tell the user instead.
      expect(app.manifestOf('list')!['kaw.card'].messageStrip?.type).toBe('Error');
      logged.length = 0;
    });

    it('says no more that a record was refused once what was typed there meanwhile is saved', async () => {
      app.platform.network.answer(`POST ${TARGET}`, ({ body }) =>
        textOf(body).includes('second') ? { json: {} } : { status: 500 },
      );
      await open({}, { json: { id: 7 } });
      await type('first');
      // The first text is on its way when the second is typed and submitted. The server refuses
      // the first and takes the second, whose success must clear the message about the record.
      app.platform.call('performAction', 'a', '/kaw.card/footer/actionsStrip/0');
      app.platform.call('updateForm', 'a', 'note', { value: 'second' });
      await submit();
      expect([sent().length, app.manifestOf('a')?.['kaw.card'].messageStrip]).toEqual([
        2,
        undefined,
      ]);
      logged.length = 0;
    });
  });

  it('saves what a field can not show as it came, until the user edits that field', async () => {
    // Each value has something that its field can't show: more hours than a day, seconds, a date
    // in another notation, a line break. Reading them back from the fields would change them.
    const given = {
      stay: 'PT38H30M',
      pause: 'PT1H0M5S',
      day: '31.12.2026',
      note: 'one line\nand another',
    };
    const type = { stay: 'Duration', pause: 'Duration', day: 'DateRange', note: 'Input' };
    const fields = Object.entries(type).map(([id, kind]) => ({
      id,
      type: kind,
      value: `{/${id}}`,
    }));
    const parameters = {
      stay: '{form>/stay}',
      pause: '{form>/pause}',
      day: '{form>/day/range/startLocalDate}',
      note: '{form>/note}',
    };
    await app.call('refreshCard', 'a', {
      'kaw.app': { id: 'test.stay' },
      'kaw.card': {
        type: 'Object',
        configuration: { actionHandlers: { submit: { url: TARGET, parameters } } },
        data: { json: given },
        content: { groups: [{ items: [...fields, { id: 'other', type: 'Input' }] }] },
        footer: { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] },
      },
    });
    const save = async () => {
      await submit();
      return Object.fromEntries(new URLSearchParams(sent().at(-1)!.body));
    };

    await app.call('updateForm', 'a', 'other', { value: 'typed' });
    // an app that has forgotten the input changes nothing
    await app.call('updateForm', 'a', 'stay');
    // An edit of another field has made the form worth sending, yet the four untouched values go
    // out exactly as the data gave them.
    expect(await save()).toEqual(given);

    const edited = { stay: 'PT2H', pause: 'PT0S', day: '2027-01-04', note: 'one line' };
    for (const [id, value] of Object.entries(edited)) {
      await app.call('updateForm', 'a', id, { value });
    }
    // After an edit the new value replaces the given one, also for PT0S, a duration of zero that
    // must not be taken for no input.
    expect(await save()).toEqual(edited);
  });

  // Apart from the first, a moment is the list of requests asked so far, at whose last one the
  // card is destroyed or replaced. With three operations for each of four moments this makes
  // twelve cases.
  const MOMENTS = ['in the same turn', 'token', 'token,notes', 'token,notes,token'];
  it.each(
    MOMENTS.flatMap((moment) => [
      [moment, 'destroyCard', ''],
      [moment, 'refreshCard', 'https://note.example/card'],
      [moment, 'refreshCard', EXAMPLE],
    ]),
  )('sends a form once and whole, also after (%s) %s %s', async (moment, operation, next) => {
    const configuration = {
      csrfTokens: { t: { data: { request: { url: 'token' } } } },
      actionHandlers: {
        submit: { url: 'notes', headers: { 'X-CSRF-Token': '{{csrfTokens.t}}' } },
      },
    };
    const content = { groups: [{ items: [{ id: 'note', type: 'Input' }] }] };
    const footer = { actionsStrip: [{ text: 'Send', actions: [{ type: 'Submit' }] }] };
    const asked: string[] = [];
    const saved: unknown[] = [];
    const serve =
      (path: string, answer: (request: NetworkRequest) => AnswerRecord) =>
      (request: NetworkRequest) => {
        asked.push(path);
        // The joined list matches the moment once, as it grows with each request, so the operation
        // runs a single time, before the answer is given.
        if (asked.join() === moment) {
          app.platform.call(operation, 'a', next);
        }
        return answer(request);
      };
    app.platform.network.answerAll({
      'https://note.example/card': {
        json: {
          'kaw.app': { id: 'test.note' },
          'kaw.card': { type: 'Object', configuration, content, footer },
        },
      },
      'https://note.example/token': serve('token', () => ({
        headers: { 'X-CSRF-Token': `secret ${asked.length}` },
      })),
      'POST https://note.example/notes': serve('notes', ({ headers, body }) => {
        // The first token is treated as expired. The answer asks for a new one, so the form takes
        // four requests even when its card is gone after the first.
        if (headers['x-csrf-token'] === 'secret 1') {
          return { status: 403, headers: { 'X-CSRF-Token': 'Required' } };
        }
        saved.push([headers['X-KAW-CARD-ID'], textOf(body)]);
        return { json: {} };
      }),
    });

    await app.call('refreshCard', 'a', 'https://note.example/card');
    await app.call('updateForm', 'a', 'note', { value: 'Milk' });
    app.platform.call('performAction', 'a', '/kaw.card/footer/actionsStrip/0');
    // Here the card is destroyed or replaced straight after the press, without waiting for a
    // request to go out.
    if (moment === MOMENTS[0]) {
      app.platform.call(operation, 'a', next);
    }
    await app.platform.flush();
    expect(asked).toEqual(['token', 'notes', 'token', 'notes']);
    // One entry means that the server took the note once, in full and under the id of the card
    // that sent it.
    expect([saved, logged]).toEqual([[['a', 'note=Milk']], []]);
    expect(app.manifestOf('a')).toMatchObject({ 'kaw.card': { content: { groups: [{}] } } });
  });
});

/**
 * A request may hold its body as text or as bytes. Both are read here as text, so that tests can
 * compare them alike.
 */
function textOf(body: NetworkRequest['body']): string {
  return typeof body === 'string' ? body : new TextDecoder().decode(body!);
}
