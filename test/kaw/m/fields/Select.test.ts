/*
 * Drives a select as a user would, with presses, keys and typed letters, and checks what it shows,
 * which events it fires and which key it holds or writes to a model. Moving and committing are
 * kept apart: arrows and letters alter the shown item at once, while a change is expected after
 * the choice is confirmed or the field is left. Hence several tests leave the field before they
 * read the log. Pickers and bindings react with a delay, so the waits between the steps belong to
 * the order a test needs.
 */
import { describe, expect, it, vi } from 'vitest';
import { Label } from '../../../../src/kaw/m/Label.ts';
import { Select } from '../../../../src/kaw/m/Select.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, keyDown, keyUp, press, tap, type } from '../../../support/gestures.ts';
import { flush, show, useDevice, wait } from '../popups/page.ts';
import { boundItems, entries, itemsOf, leave, listen, settle, textsOf } from './fields.ts';

/**
 * Four of the six entries can be chosen: the dash makes Bremen a disabled item and the hash makes
 * South a heading. The settings are spread last, so a test's own items replace these. With no
 * selectedKey the select starts at Berlin, its first item. The log begins after the focus has been
 * set.
 */
async function cities(settings: Settings<Select> = {}) {
  const items = itemsOf('Berlin', 'Bonn', '-Bremen', '#South', 'Munich', 'Bamberg');
  const select = await show(new Select({ items, ...settings }));
  select.focus();
  return { select, items, log: listen(select, 'change', 'liveChange') };
}

const label = (select: Select) => select.getDomRef('labelText')?.textContent;

describe('choosing', () => {
  it.each([
    ['desktop', press, 'kaw.m.Popover'],
    ['phone', tap, 'kaw.m.Dialog'],
  ] as const)('on a %s commits the pressed item once', async (device, choose, picker) => {
    useDevice(device);
    const { select, items, log } = await cities();
    choose(select);
    await settle();
    expect(select.getPicker().getMetadata().getName()).toBe(picker);
    expect(textsOf('[role=dialog] [role=option]')).toEqual(['Berlin', 'Bonn', 'Munich', 'Bamberg']);
    expect(select.getFocusDomRef()?.getAttribute('aria-activedescendant')).toBe(items[0].getId());

    // The entry at index 3 is the heading South. Pressing it must neither choose anything nor
    // close the list.
    choose(items[3]);
    expect(select.isOpen()).toBe(true);
    press(items[4]);
    await settle();
    expect([select.isOpen(), label(select), select._hasFocus()]).toEqual([false, 'Munich', true]);
    await leave();
    expect(log).toEqual(['change Munich']);
  });

  // Escape takes END back to Berlin, where ARROW_UP has nowhere to go. Two steps down then pass
  // Bonn and reach Munich, because Bremen and South are skipped. The log is still empty at that
  // point, as the arrows alone commit nothing.
  it('with the arrows is committed on leaving, and taken back by Escape', async () => {
    const { select, log } = await cities();
    key('END');
    key('ESCAPE');
    key('ARROW_UP');
    key('ARROW_DOWN');
    key('ARROW_DOWN');
    expect([label(select), log]).toEqual(['Munich', []]);
    await leave();
    expect(log).toEqual(['change Munich']);
  });

  it('opens with Space, unless Escape comes between, and commits with Enter', async () => {
    const { select, log } = await cities();
    keyDown('SPACE');
    key('ESCAPE');
    keyUp('SPACE');
    expect(select.isOpen()).toBe(false);
    key('SPACE');
    await settle();
    key('PAGE_DOWN');
    key('ENTER');
    await settle();
    expect([select.isOpen(), log]).toEqual([false, ['change Bamberg']]);
  });

  // The search goes on from the current item and wraps round. From Berlin, three times b gives
  // Bonn, Bamberg and Berlin, passing the disabled Bremen. With "be", the b leads to Bonn and the
  // e narrows it to Berlin. The u of "mu" stays on Munich and so fires no second event; s would
  // fit just the heading.
  it.each([
    ['bbb', ['Bonn', 'Bamberg', 'Berlin']],
    ['be', ['Bonn', 'Berlin']],
    ['mu', ['Munich']],
    ['s', []],
  ])('by the letters %s goes to %j', async (letters, reached) => {
    const { log } = await cities();
    type(letters);
    expect(log).toEqual(reached.map((text) => `liveChange ${text}`));
  });

  it.each([
    ['new z', 'New Zealand', false],
    ['new ', 'New York', false],
    ['b ', 'Berlin', true],
  ])('takes %j for %s: a space opens the list where no name goes on with it', async (...given) => {
    const [letters, text, isOpen] = given;
    const { select } = await cities({
      items: itemsOf('Bonn', 'Berlin', 'New York', 'New Zealand'),
    });
    type(letters);
    expect([label(select), select.isOpen()]).toEqual([text, isOpen]);
  });

  // After the arrow the typed "new" must be forgotten. Otherwise the space would continue it to
  // "new " and lead back to New York instead of opening the list.
  it('opens the list at the item to which an arrow has led from a typed one', async () => {
    const { select } = await cities({ items: itemsOf('New York', 'Oslo') });
    type('new');
    key('ARROW_DOWN');
    type(' ');
    expect([label(select), select.isOpen()]).toEqual(['Oslo', true]);
  });

  it('begins a new search after a pause', async () => {
    const { select } = await cities();
    vi.useFakeTimers();
    type('m');
    // Were the m still remembered, "mb" would fit no item and Munich would stay.
    vi.advanceTimersByTime(1000);
    type('b');
    expect(label(select)).toBe('Bamberg');
  });

  it.each<[string, (select: Select) => unknown]>([
    ['Enter', () => key('ENTER')],
    ['Escape', () => key('ESCAPE')],
    ['a visit elsewhere', (select) => leave().then(() => select.focus())],
  ])('begins a new search after %s', async (_, interrupt) => {
    const { select } = await cities();
    type('mu');
    await interrupt(select);
    type('bo');
    expect(label(select)).toBe('Bonn');
  });

  it('is not possible in a read-only select', async () => {
    const { select } = await cities({ editable: false });
    press(select);
    type('m');
    key('ARROW_DOWN');
    expect([select.isOpen(), label(select)]).toEqual([false, 'Berlin']);
  });
});

describe('the key', () => {
  // The select starts at Bonn. An unknown key such as rome is kept while Bonn is still shown,
  // unless resetOnMissingKey sends it to the first item. The log is spread into the compared
  // array, so an unwanted change event makes it longer and fails the test.
  it.each([
    ['', {}, 'berlin', 'Berlin'],
    ['', { forceSelection: false }, '', ''],
    ['rome', {}, 'rome', 'Bonn'],
    ['rome', { resetOnMissingKey: true }, 'berlin', 'Berlin'],
    ['munich', {}, 'munich', 'Munich'],
  ])('%j with %j becomes %j and shows %j, and is no change', async (given, settings, ...result) => {
    const { select, log } = await cities({ selectedKey: 'bonn', ...settings });
    select.setSelectedKey(given);
    await leave();
    expect([select.getSelectedKey(), label(select), ...log]).toEqual(result);
  });

  it('waits for bound items, and follows its entry when they change', async () => {
    const model = new JSONModel({ key: 'bonn', items: [] });
    const select = await show(
      new Select({ models: model, selectedKey: '{/key}', items: boundItems() }),
    );
    select.getPicker();
    const states = [];
    // In the last round no item has the key bonn. The label becomes empty, but the select must not
    // fall back to Kiel and write that into the model.
    for (const texts of [['Berlin', 'Bonn'], ['Bonn', 'Ulm'], ['Kiel']]) {
      model.setProperty('/items', entries(...texts));
      await flush();
      states.push(`${model.getProperty('/key')} ${label(select)}`);
    }
    expect(states).toEqual(['bonn Bonn', 'bonn Bonn', 'bonn ']);
  });

  it.each(['rome', '', null])('%j of a model stays as it is until the user picks', async (city) => {
    const model = new JSONModel({ cities: ['bonn', city] });
    // Starting from a key that is found gives the select a former choice, Bonn, which must not
    // linger when the binding moves to a key without an item.
    const { select } = await cities({ models: model, selectedKey: '{/cities/0}' });
    select.bindProperty('selectedKey', '/cities/1');
    await flush();
    await leave();
    expect([label(select), model.getProperty('/cities/1')]).toEqual(['', city]);

    select.focus();
    key('ARROW_DOWN');
    await leave();
    expect([label(select), model.getProperty('/cities/1')]).toEqual(['Berlin', 'berlin']);
  });

  it('is still reported as a change where the items move before the user leaves', async () => {
    const model = new JSONModel({ items: entries('Berlin', 'Bonn') });
    const { log } = await cities({ models: model, items: boundItems() });
    key('ARROW_DOWN');
    // Bonn moves to index 0, where the selection stood when the user came. Comparing positions
    // would therefore miss the change.
    model.setProperty('/items', entries('Bonn', 'Berlin'));
    await flush();
    await leave();
    expect(log).toEqual(['change Bonn']);
  });

  it('survives in a copy', async () => {
    const { select } = await cities({ selectedKey: 'bonn' });
    const copy = await show(select.clone());
    expect(copy.getSelectedItem()).toBe(copy.getItems()[1]);
  });
});

it('shows its value state under the field, or in the open picker', async () => {
  const { select } = await cities({ valueState: 'Error', valueStateText: 'Too far' });
  await wait(110);
  expect(textsOf('.kawMValueStateMessage')).toEqual(['Too far']);
  key('F4');
  await settle();
  expect(textsOf('.kawMValueStateMessage')).toEqual([]);
  expect(textsOf('.kawMValueStateHeaderError')).toEqual(['Too far']);
  expect(select.getFocusDomRef()?.getAttribute('aria-invalid')).toBe('true');
});

it('takes the focus when its label is pressed', async () => {
  const name = await show(new Label({ text: 'City' }));
  const select = await show(new Select({ ariaLabelledBy: [name] }));
  press(name);
  expect(select._hasFocus()).toBe(true);
});
