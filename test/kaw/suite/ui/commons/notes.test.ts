import { expect, it, onTestFinished, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import URLListValidator from '../../../../../src/kaw/base/security/URLListValidator.ts';
import { NoteTaker } from '../../../../../src/kaw/suite/ui/commons/NoteTaker.ts';
import { NoteTakerCard } from '../../../../../src/kaw/suite/ui/commons/NoteTakerCard.ts';
import type { Settings } from '../../../../../src/kaw/ui/base/declared.ts';
import { Element as ControlElement } from '../../../../../src/kaw/ui/core/Element.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { Sorter } from '../../../../../src/kaw/ui/model/Sorter.ts';
import { key, press, type } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';

const NOTES = [
  { header: 'Old', body: 'with FOO', tags: ['b', ''], timestamp: new Date(1000), thumbUp: true },
  { header: 'Mid', body: 'bar', tags: ['a', 'B'], timestamp: new Date(2000), thumbDown: true },
  { header: 'New', body: 'baz', timestamp: new Date(3000) },
];

let events: [string, any][];

async function show(settings: Settings<NoteTaker>): Promise<NoteTaker> {
  events = [];
  const taker = new NoteTaker('taker', settings).placeAt('content');
  for (const name of ['addCard', 'editCard', 'deleteCard'] as const) {
    taker.attachEvent(name, (event) => events.push([name, event.getParameters()]));
  }
  onTestFinished(() => {
    taker.destroy();
  });
  await platform.flush();
  return taker;
}

const showCards = () => show({ cards: NOTES.toReversed().map((note) => new NoteTakerCard(note)) });

const titles = (taker: NoteTaker) => taker.getCards().map((card) => card.getHeader());

async function write(id: string, text: string): Promise<void> {
  ControlElement.getElementById<any>(id)!.focus();
  type(text);
  await platform.flush();
}

async function pressAll(...ids: string[]): Promise<void> {
  for (const id of ids) {
    press(id);
    await platform.flush();
  }
}

/** Presses a button of the open question. */
async function answer(text: string): Promise<void> {
  const buttons = [...document.querySelectorAll('.kawMMessageBox button')];
  press(buttons.find((button) => button.textContent?.includes(text)));
  await platform.flush();
}

it('puts a new note before those without a time', async () => {
  const taker = await show({ cards: ['A', 'B'].map((header) => new NoteTakerCard({ header })) });
  await write('taker-feeder-text', 'text');
  await pressAll('taker-feeder-add-button');
  expect(titles(taker)).toEqual(['', 'A', 'B']);
});

it('adds what the user has written, with its tags, and makes room for the next note', async () => {
  const taker = await showCards();
  await write('taker-feeder-title', 'A {b}');
  expect((document.getElementById('taker-feeder-add-button') as HTMLButtonElement).disabled).toBe(
    true,
  );
  await write('taker-feeder-text', 'text');
  key('ESCAPE'); // takes nothing back
  await pressAll('taker-feeder-thumb-down-button', 'taker-feeder-tag-button');
  type(' x  a x');
  await pressAll('taker-feeder-selectTag-apply');
  taker.setNextCardUid(7);
  await pressAll('taker-feeder-add-button');

  expect(titles(taker)).toEqual(['A {b}', 'New', 'Mid', 'Old']);
  const [card] = taker.getCards();
  const note = { title: 'A {b}', body: 'text', tags: ['x', 'a'], thumbDown: true, uid: 7, card };
  expect(events).toEqual([['addCard', expect.objectContaining(note)]]);
  expect(taker._feeder.getTitle() + taker._feeder._oBody.getValue()).toBe('');
  expect(taker._feeder._selectedTags).toEqual([]);
  expect(taker.getAllTags()).toEqual(['B', 'a', 'b', 'x']);
});

it('completes the word that is being typed with a tag from the list', async () => {
  const taker = await showCards();
  await pressAll('taker-feeder-tag-button');
  type('alpha be');
  const [item] = document.querySelectorAll('#taker-feeder-selectTag-list li');
  press(item);
  const field = document.getElementById('taker-feeder-inputTag-inner') as HTMLInputElement;
  expect(field.value).toBe('alpha B ');

  // Escape leaves the tags as they were
  key('ESCAPE');
  expect(taker._feeder._bTagPopupOpen).toBe(false);
  expect(document.activeElement?.id).toBe('taker-feeder-tag-button');
});

it.each([
  [{ tags: ['a'] }, ['Mid']],
  [{ tags: ['A'] }, []],
  [{ search: ['foo', 'BAZ'] }, ['New', 'Old']],
  [{ thumbUp: true }, ['Old']],
  [{ thumbUp: true, thumbDown: true, tags: ['b'] }, ['Old']],
])('shows the notes that pass %j', async (criteria, expected) => {
  const taker = await showCards();
  taker.setFilterCriteria(criteria);
  expect(titles(taker)).toEqual(expected);
  taker.setFilterCriteria(null);
  expect(titles(taker)).toEqual(['New', 'Mid', 'Old']);
});

it('tells at its button what is searched for, though that looks like a binding', async () => {
  const taker = await showCards();
  await pressAll('taker-filter-search-button');
  type('{= 1}');
  key('ENTER');
  await platform.flush();
  expect(titles(taker)).toEqual([]);
  expect(document.getElementById('taker-filter-search-button')!.title).toContain('{= 1}');
});

it('filters records by what they say, also after one was added', async () => {
  const cards = NOTES.map(({ header: title, ...note }) => ({ ...note, title }));
  const model = new JSONModel({ cards });
  const taker = await show({
    models: model,
    cards: {
      path: '/cards',
      template: new NoteTakerCard({ header: '{title}', body: '{body}', tags: '{tags}' }),
    },
    addCard: (event) => {
      const { title, body, tags, timestamp } = event.getParameters() as any;
      model.setProperty('/cards', [
        ...model.getProperty('/cards'),
        { title, body, tags, timestamp },
      ]);
    },
  });
  await pressAll('taker-filter-search-button');
  type(' foo   more ');
  key('ENTER');
  expect(titles(taker)).toEqual(['Old']);
  expect(taker.getAllTags()).toEqual(['b']);

  await write('taker-feeder-text', 'and more');
  await pressAll('taker-feeder-add-button');
  expect(taker.getCards().map((card) => card.getBody())).toEqual(['and more', 'with FOO']);
  expect(events[0][1]).not.toHaveProperty('card');
});

it('filters records that the application loads anew', async () => {
  const load = () => ({ cards: NOTES.map(({ header: title, ...note }) => ({ ...note, title })) });
  const model = new JSONModel(load());
  const template = new NoteTakerCard({ header: '{title}', body: '{body}', tags: '{tags}' });
  const taker = await show({
    filterCriteria: { tags: ['a'] },
    models: model,
    cards: { path: '/cards', template },
  });
  expect(titles(taker)).toEqual(['Mid']);
  const reload = async () => {
    model.setData(load());
    await platform.flush();
  };
  taker.setFilterCriteria({ tags: ['b'] });
  await reload();
  expect(titles(taker)).toEqual(['Old']);
  taker.setFilterCriteria(null);
  await reload();
  expect(titles(taker)).toEqual(['Old', 'Mid', 'New']);
});

it('still offers the tag it filters by when the notes of another record lack that', async () => {
  const model = new JSONModel({ cards: [{ title: 'Old', tags: ['a'] }] });
  const template = new NoteTakerCard({ header: '{title}', tags: '{tags}' });
  const taker = await show({ models: model, cards: { path: '/cards', template } });
  taker.setFilterCriteria({ tags: ['a'] });
  model.setData({ cards: ['Other', 'Third'].map((title) => ({ title, tags: ['b'] })) });
  await platform.flush();
  expect(titles(taker)).toEqual([]);
  await pressAll('taker-filterTag-button');
  const ticks = '#taker-filterTag-list li [role="checkbox"][aria-checked="true"]';
  expect(document.querySelector(ticks)?.closest('li')?.textContent).toContain('a');
});

it('shows records that were stored while another filter hid them', async () => {
  const model = new JSONModel({ cards: [] });
  const template = new NoteTakerCard({ header: '{title}', tags: '{tags}' });
  const taker = await show({ models: model, cards: { path: '/cards', template } });
  taker.setFilterCriteria({ tags: ['a'] });
  taker.setFilterCriteria(null);
  await platform.flush();

  model.setData({ cards: [{ title: 'Stored', tags: ['b'], isFiltered: true }] });
  await platform.flush();
  expect(titles(taker)).toEqual(['Stored']);
});

it('forgets hidden cards that the application destroys', async () => {
  const taker = await showCards();
  const [card] = taker.getCards();
  taker.setFilterCriteria({ tags: ['a'] });
  card.destroy();
  taker.setFilterCriteria(null);
  expect(titles(taker)).toEqual(['Mid', 'Old']);
  taker.setFilterCriteria({ tags: ['a'] });
  taker.destroyCards().setFilterCriteria(null);
  expect(titles(taker)).toEqual([]);
});

it('applies the ticked tags when their panel has closed', async () => {
  const taker = await showCards();
  await pressAll('taker-filterTag-button');
  const items = [...document.querySelectorAll('#taker-filterTag-list li')];
  press(items.find((item) => item.textContent?.includes('b')));
  expect(titles(taker)).toHaveLength(3);
  await pressAll('taker-filterTag-apply');
  await expect.poll(() => titles(taker)).toEqual(['Old']);
});

it('saves an edit, asks before one is lost, and can be opened again', async () => {
  const taker = await showCards();
  const card = taker.getCards()[2];
  const id = (suffix: string) => card.getId(suffix);
  taker.setFilterCriteria({ tags: ['b'] });
  await pressAll(id('edit-button'));
  await write(id('overlayBody'), ' <i>');
  key('ESCAPE');
  await answer('No');
  await pressAll(id('saveButton'));

  expect(events).toEqual([['editCard', expect.objectContaining({ title: 'Old', thumbUp: true })]]);
  expect(card.getBody()).toContain('<i>');
  expect(document.getElementById(id('overlay'))?.innerHTML).toContain('&lt;i&gt;');

  await pressAll(id('editButton'), id('closeButton'));
  await answer('No');
  expect(card._overlay.container.isOpen()).toBe(true);
  await pressAll(id('overlay-close'));
  await answer('Yes');
  await expect.poll(() => card._overlay.container.isOpen()).toBe(false);

  await pressAll(id('edit-button'));
  expect(document.getElementById(id('overlayBody-inner'))).not.toBeNull();
  taker.setFilterCriteria(null);
  expect(titles(taker)).toEqual(['Old', 'New', 'Mid']);
});

it('deletes a note for good once the user has agreed', async () => {
  const taker = await showCards();
  const card = taker.getCards()[1];
  taker.setFilterCriteria({ thumbDown: true });
  await pressAll(card.getId('delete-button'));
  await answer('Yes');
  expect(events).toEqual([['deleteCard', expect.objectContaining({ title: 'Mid' })]]);
  expect(card.isDestroyed()).toBe(true);
  taker.setFilterCriteria(null);
  expect(titles(taker)).toEqual(['New', 'Old']);
});

it('saves and deletes the note that the user has opened, also when others come and go', async () => {
  const record = (uid: number) => ({ uid, title: `Note ${uid}`, body: 'text' });
  const model = new JSONModel({ cards: [1, 2, 3].map(record) });
  const template = new NoteTakerCard({ uid: '{uid}', header: '{title}', body: '{body}' });
  const taker = await show({ models: model, cards: { path: '/cards', template } });
  const replace = async (...uids: number[]) => {
    model.setProperty('/cards', uids.map(record));
    await platform.flush();
  };
  const id = (suffix: string) => taker.getCards()[1].getId(suffix);

  await pressAll(id('edit-button'));
  await write(id('overlayBody'), 'typed ');
  await replace(4, 1, 2, 3);
  await replace(2);
  await pressAll(taker.getCards()[0].getId('saveButton'));
  expect(events).toEqual([
    ['editCard', expect.objectContaining({ uid: 2, title: 'Note 2', body: 'typed text' })],
  ]);
  const shown = document.getElementById(taker.getCards()[0].getId('overlay'))!;
  expect(shown.textContent).not.toContain('typed');
  // a second edit goes on from the first one, which the service has not confirmed yet
  await pressAll(taker.getCards()[0].getId('editButton'));
  await write(taker.getCards()[0].getId('overlayBody'), 'more ');
  await pressAll(taker.getCards()[0].getId('saveButton'));
  expect(events[1]).toEqual(['editCard', expect.objectContaining({ body: 'more typed text' })]);
  model.setProperty('/cards/0/body', 'more typed text');
  await platform.flush();
  expect(shown.textContent).toContain('more typed text');
  taker.getCards()[0]._overlay.close();
  await platform.flush();

  await replace(1, 2, 3);
  await pressAll(id('delete-button'));
  await replace(4, 1, 2, 3);
  await answer('Yes');
  expect(events[2]).toEqual(['deleteCard', expect.objectContaining({ uid: 2 })]);
});

it('saves what the user has changed, and all else as others have saved it meanwhile', async () => {
  const model = new JSONModel({ cards: [{ uid: 1, title: 'Ice', body: 'a\r\nb', tags: ['a'] }] });
  const texts = { header: '{title}', body: '{body}', tags: { path: 'tags' } };
  const template = new NoteTakerCard({ uid: '{uid}', ...texts, thumbUp: '{thumbUp}' });
  const taker = await show({ models: model, cards: { path: '/cards', template } });
  const id = (suffix: string) => taker.getCards()[0].getId(suffix);
  const others = async (note: object) => {
    model.setProperty('/cards', [{ uid: 1, ...note }]);
    await platform.flush();
  };

  await pressAll(id('edit-button'));
  await write(id('overlayCardTitle'), 'More ');
  await others({ title: 'Snow', body: 'theirs', tags: ['b'], thumbUp: true });
  await others({ title: 'Snow', body: 'theirs, too', tags: ['b'], thumbUp: true });
  await pressAll(id('saveButton'));
  const saved = { title: 'More Ice', body: 'theirs, too', tags: ['b'], thumbUp: true };
  expect(events).toEqual([['editCard', expect.objectContaining(saved)]]);

  // the service has refused that, and the next try begins with it
  await others({ title: 'Snow', body: 'between', tags: ['b'], thumbUp: true });
  await pressAll(id('editButton'));
  await others({ title: 'Snow', body: 'theirs', tags: ['b'], thumbUp: true });
  await pressAll(id('saveButton'));
  expect(events[1]).toEqual(['editCard', expect.objectContaining({ ...saved, body: 'theirs' })]);

  // now it has taken that, and others have put it back
  await others({ ...saved, body: 'theirs' });
  await others({ ...saved, title: 'Snow', body: 'theirs' });
  await pressAll(id('editButton'), id('saveButton'));
  expect(events[2]).toEqual(['editCard', expect.objectContaining({ title: 'Snow' })]);
});

it.each([0, 1])('keeps what is typed in note %i of 2 when somebody deletes it', async (index) => {
  const records = [{ body: 'text' }, { body: 'other' }];
  const model = new JSONModel({ cards: index === 0 ? records : records.toReversed() });
  const template = new NoteTakerCard({ body: '{body}' });
  const taker = await show({ models: model, cards: { path: '/cards', template } });
  const card = taker.getCards()[index];
  await pressAll(card.getId('edit-button'));
  await write(card.getId('overlayBody'), 'typed ');

  model.setProperty('/cards', records.slice(1));
  await platform.flush();
  await pressAll(taker._feeder._oAddButton.getId());
  expect(events).toEqual([['addCard', expect.objectContaining({ body: 'typed text' })]]);
});

it('keeps what the service has refused, also when the notes move or one is gone', async () => {
  const record = (uid: number) => ({ id: uid, title: `Note ${uid}`, body: 'text' });
  const model = new JSONModel({ cards: [1, 2, 3].map(record) });
  const template = new NoteTakerCard({ uid: '{id}', header: '{title}', body: '{body}' });
  const taker = await show({ models: model, cards: { path: '/cards', template } });
  const replace = async (...uids: number[]) => {
    model.setProperty('/cards', uids.map(record));
    await platform.flush();
  };
  const id = (suffix: string) =>
    taker
      .getCards()
      .find((card) => card.getUid() === 2)!
      .getId(suffix);

  await pressAll(id('edit-button'));
  await write(id('overlayBody'), 'typed ');
  await pressAll(id('saveButton'), id('closeButton'));
  await write('taker-feeder-title', 'Next');
  await replace(4, 1, 2, 3);
  await pressAll(id('edit-button'), id('saveButton'));
  expect(events[1]).toEqual(['editCard', expect.objectContaining({ body: 'typed text' })]);

  await replace(); // while the application loads them
  expect(taker._feeder.getBody()).toBe('');
  await replace(1, 2, 3);
  await pressAll(id('edit-button'), id('saveButton'));
  await replace(1, 3);
  expect(taker._feeder.getBody()).toBe('typed text');
});

it.each([
  { saver: 'its user', inWindow: undefined },
  { saver: 'somebody else', inWindow: 'typed text' },
])(
  'moves a note that $saver saves, and puts no copy of it into the form for a new one',
  async ({ inWindow }) => {
    const record = (id: number, time = id) => ({ id, time, body: 'text' });
    const model = new JSONModel({ cards: [record(1), record(2)] });
    const template = new NoteTakerCard({ uid: '{id}', body: '{body}' });
    const cards = { path: '/cards', template, sorter: new Sorter('time', true) };
    const taker = await show({ models: model, cards });
    const save = () => model.setProperty('/cards', [record(1, 3), record(2)]);
    taker.attachEditCard(save);
    const card = taker.getCards()[1];
    await pressAll(card.getId('edit-button'));
    await write(card.getId('overlayBody'), 'typed ');

    if (inWindow) {
      save();
      await platform.flush();
    } else {
      await pressAll(card.getId('saveButton'));
    }
    const body = ControlElement.getElementById<any>(card.getId('overlayBody'));
    expect(taker.getCards()[0]).toBe(card);
    expect([taker._feeder.getBody(), body.getValue?.()]).toEqual(['', inWindow]);
  },
);

it('leaves alone what was saved when the filter no longer finds it', async () => {
  const model = new JSONModel({ cards: [{ body: 'old' }, { body: 'old, too' }] });
  const template = new NoteTakerCard({ body: '{body}' });
  const taker = await show({ models: model, cards: { path: '/cards', template } });
  taker.setFilterCriteria({ search: ['old'] });
  const [card] = taker.getCards();
  await pressAll(card.getId('edit-button'));
  ControlElement.getElementById<any>(card.getId('overlayBody'))!.setValue('new');
  await pressAll(card.getId('saveButton'));
  model.setData({ cards: [{ body: 'new' }, { body: 'old, too' }] });
  taker._filter();
  await platform.flush();
  expect([taker.getCards().length, taker._feeder.getBody()]).toEqual([1, '']);
});

it('does not keep what is typed in a note that the user deletes', async () => {
  const taker = await showCards();
  const [card] = taker.getCards();
  await pressAll(card.getId('edit-button'));
  await write(card.getId('overlayBody'), 'typed ');
  await pressAll(card.getId('deleteButton'));
  await answer('Yes');
  expect([taker.getCards().length, taker._feeder.getBody()]).toEqual([2, '']);
});

it('makes links of addresses that are allowed, and leaves everything else as text', () => {
  URLListValidator.add('https', 'good.example');
  onTestFinished(() => URLListValidator.clear());
  const card = new NoteTakerCard().setBody(
    'x<y "javascript:alert(1)"  https://good.example/?a=1&b="2. http://bad.example a@b.example',
  );
  onTestFinished(() => card.destroy());
  const content = document.createElement('div');
  content.innerHTML = card._getFormattedBody();
  expect(content.textContent).toBe(card.getBody());
  expect([...content.querySelectorAll('a')].map((link) => link.getAttribute('href'))).toEqual([
    'https://good.example/?a=1&b="2',
    'mailto:a@b.example',
  ]);

  card.setAttachmentFilename('f').setAttachmentUrl('https://bad.example/f');
  expect(card._prepareAttachmentPanel().getItems()[1].isA('kaw.m.Link')).toBe(false);
});

/** Lets the user write a note, and choose a file for it. */
async function attachFile(status: number, body = 'answer'): Promise<NoteTaker> {
  platform.network.answer('POST /files', { status, body });
  const taker = await show({ attachmentUploadUrl: '/files', attachmentName: 'file' });
  await write('taker-feeder-text', 'text');

  const input = taker._feeder._attachment.uploader.oFileUpload!;
  const transfer = new DataTransfer();
  transfer.items.add(new File(['content'], 'a.txt'));
  input.files = transfer.files;
  input.dispatchEvent(new Event('change', { bubbles: true }));
  return taker;
}

it('adds no file that the user has removed again', async () => {
  const taker = await attachFile(200);
  const removed = vi.fn();
  taker.attachAttachmentDelete((event) => removed(event.getParameter('filename')));
  await expect.poll(() => document.getElementById('taker-feeder-attachment-delete')).not.toBeNull();
  await pressAll('taker-feeder-attachment-delete');
  expect(removed.mock.calls).toEqual([['a.txt']]);
  expect(document.activeElement?.id).toBe('taker-feeder-attach-button');

  await pressAll('taker-feeder-add-button');
  expect(taker.getCards().map((card) => card.getAttachmentFilename())).toEqual(['']);
});

it.each([
  [200, '<p>Thank you', 'a.txt', '/files/1'],
  [200, '<input type="password">', '', undefined],
  [507, 'full', '', undefined],
])(
  'adds the file of a note only where the server has it: %s %s',
  async (status, body, name, url) => {
    const log = vi.spyOn(Log, 'error').mockReturnValue();
    const taker = await attachFile(status, body);
    const { button } = taker._feeder._attachment;
    taker.attachAttachmentUploadComplete((event) => {
      expect(event.getParameter('response')).toBe(body);
      taker.setNextCardAttachmentUrl('/files/1');
    });
    expect([button.getEnabled(), taker._feeder._oAddButton.getEnabled()]).toEqual([false, false]);
    await expect.poll(() => taker._feeder._oAddButton.getEnabled()).toBe(true);
    await pressAll('taker-feeder-add-button');

    const [card] = taker.getCards();
    expect(card.getAttachmentFilename()).toBe(name);
    expect(card.getDomRef()?.querySelector('a')?.getAttribute('href')).toBe(url);
    expect(button.getEnabled()).toBe(true);
    expect(log).toHaveBeenCalledTimes(status === 200 ? 0 : 1);
    log.mockRestore();
  },
);
