/*
 * Shows object cards from groups of items and checks both sides of them: the rendered controls,
 * and the values that itemsOf gives to the app. Most tests render a card from inline JSON, then
 * change a model, a filter or a form value and compare again. Changes of a bound property are read
 * back at once, while those that reload or rebuild content are flushed first. The shared errors
 * list shows whether a binding failed on the way.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { AvatarGroupItem } from '../../../../../src/kaw/f/AvatarGroupItem.ts';
import { Button } from '../../../../../src/kaw/m/Button.ts';
import { Image } from '../../../../../src/kaw/m/Image.ts';
import { Label } from '../../../../../src/kaw/m/Label.ts';
import { Link } from '../../../../../src/kaw/m/Link.ts';
import { RatingIndicator } from '../../../../../src/kaw/m/RatingIndicator.ts';
import type { ObjectContent } from '../../../../../src/kaw/ui/integration/cards/ObjectContent.ts';
import type {
  GroupSection,
  ObjectItem,
} from '../../../../../src/kaw/ui/integration/cards/object/sections.ts';
import type { CardAction, CardSection } from '../../../../../src/kaw/ui/integration/manifest.ts';
import type { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { BASE, errors, resolved } from '../widgets/cards.ts';
import { controlsOf, itemsOf, showItems, showObject } from './objectCards.ts';

/**
 * One photo is a relative file and the other an icon address. The first is resolved against the
 * base address of the card, the second has to stay as it is.
 */
const team = [
  { name: 'Ada', photo: 'ada.png' },
  { name: 'Bo', photo: 'kaw-icon://add' },
];
/**
 * The path makes "/order" the root of relative bindings, so "{title}" is "Order" and "team" has
 * two members. The absolute "/team" leads to the shorter list with Ada alone.
 */
const data = {
  json: { order: { title: 'Order', rating: 4, team }, team: [team[0]] },
  path: '/order',
};

const FORM: GroupSection[] = [{ items: [{ type: 'Input', id: 'name', value: '{name}' }] }];
/**
 * A filter that starts on "a" and can be moved to "b"; tests use its value as part of a data path.
 */
const WHO = { value: 'a', items: [{ key: 'a' }, { key: 'b' }] };

it('shows each kind of item, and gives the app its values as often as it asks', async () => {
  const card = await showItems(
    [
      { label: 'Title', value: '{title}', icon: { src: 'a.png' } },
      { label: 'Hidden', value: 'x', visible: 'false' },
      { label: 'No group', type: 'IconGroup' },
      { type: 'Status', value: 'Late', state: 'Error' },
      { type: 'RatingIndicator', value: '{rating}' },
      {
        type: 'NumericData',
        mainIndicator: { number: '{rating}' },
        sideIndicators: [{ title: 'Goal' }],
        details: 'Q1',
      },
      { type: 'Image', src: 'b.png', overlay: { title: 'Over {title}', textColor: 'red' } },
    ],
    { data },
  );
  // An IconGroup without a path still gives an empty list, and relative image addresses come back
  // with the base address in front.
  expect(itemsOf(card)).toMatchObject([
    { value: 'Order', showColon: true, icon: { src: `${BASE}/a.png` } },
    { visible: false },
    { items: [] },
    { value: 'Late' },
    { value: 4 },
    { mainIndicator: { number: 4 } },
    { src: `${BASE}/b.png`, overlay: { title: 'Over Order' } },
  ]);
  const root = card.getDomRef()!;
  expect(root.textContent).toMatch(/Title.*Order.*No group.*Late.*Goal.*Q1.*Over Order/);
  expect(root.textContent).not.toContain('Hidden');
  expect(root.querySelector<HTMLElement>('.kawUiIntImgWithOverlayLayout')?.style.color).toBe('red');

  // The values are read a second time after the change. The icon address must not get its base
  // address twice, and the new title has to be there without a flush.
  card.getModel<JSONModel>()!.setProperty('/order/title', 'Changed');
  expect(itemsOf(card)[0]).toMatchObject({ value: 'Changed', icon: { src: `${BASE}/a.png` } });
  expect(errors).toEqual([]);
});

it('shows the stars of a rating that the service has written as a text', async () => {
  const card = await showItems(
    [
      { type: 'RatingIndicator', value: '{given}', maxValue: '{most}' },
      { type: 'RatingIndicator', value: '4' },
    ],
    { data: { json: { given: '3.5', most: '7' } } },
  );
  // The texts "3.5" and "7" must reach the control as numbers. The second item names no maximum
  // and gets 5.
  const stars = controlsOf(card, RatingIndicator).map((one) => [one.getValue(), one.getMaxValue()]);
  expect(stars).toEqual([
    [3.5, 7],
    [4, 5],
  ]);
  expect(errors).toEqual([]);
});

it('shows a number of the data in a tooltip too', async () => {
  // The empty braces bind the whole entry, here the number 2024. The tooltip takes a text, so the
  // number has to be converted on the way or the binding would fail.
  const items: ObjectItem[] = [{ type: 'ButtonGroup', path: 'years', template: { text: '{}' } }];
  const card = await showItems(items, { data: { json: { years: [2024] } } });
  const button = controlsOf(card, Button).find((each) => each.getText() === '2024');
  expect([button?.getTooltip(), errors]).toEqual(['2024', []]);
});

// A relative path starts at "/order" and finds two names, an absolute one starts at the root and
// finds one. The third row first resolves to "team" and then counts as relative; a path that leads
// nowhere gives an empty list.
it.each([
  ['team', '', ['Ada', 'Bo']],
  ['/team', '', ['Ada']],
  ['{parameters>/list/value}', '', ['Ada', 'Bo']],
  ['extra>/team', 'extra>', ['Named']],
  ['missing', '', []],
])('finds the list at %s as its controls do', async (path, model, names) => {
  // The prefix names the model: an empty one gives "{name}" and "extra>" gives "{extra>name}".
  const name = `{${model}name}`;
  const card = await showItems(
    [
      { type: 'ButtonGroup', path, template: { text: name } },
      { type: 'IconGroup', path, template: { icon: { alt: name } } },
      { type: 'ComboBox', id: 'who', item: { path, template: { key: name, title: name } } },
    ],
    {
      data,
      configuration: { parameters: { list: { value: 'team' } } },
      header: { data: { name: 'extra', json: { team: [{ name: 'Named' }] } } },
    },
  );
  expect(itemsOf(card).map((item) => item.items)).toEqual([
    names.map((text) => ({ text })),
    names.map((alt) => ({ icon: { alt } })),
    names.map((key) => ({ key, title: key })),
  ]);
});

// Each row puts the same data, with its path, into another part of the manifest: the card itself
// or its content.
it.each<[string, (data: object) => CardSection]>([
  ['card', (data) => ({ data })],
  ['content', (data) => ({ content: { data, groups: FORM } })],
])('shows in a form the record to which a filter leads by the path of the %s', async (_, place) => {
  // The filter value is part of the path, which therefore moves from "/a" to "/b" and takes the
  // form from Ada to Bo.
  const data = { json: { a: { name: 'Ada' }, b: { name: 'Bo' } }, path: '/{filters>/who/value}' };
  const card = await showObject(
    { groups: FORM },
    { configuration: { filters: { who: WHO } }, ...place(data) },
  );
  card.setFilterValue('who', 'b');
  await platform.flush();
  expect(itemsOf(card)).toMatchObject([{ value: 'Bo' }]);
});

// Moving the filter changes the second list alone. The first keeps its options from "/a", and the
// typed note must survive the change, although the content depends on the filter.
it('keeps what is typed, and has the options of each list, when a filter leads to another list', async () => {
  const template = { key: '{name}', title: '{name}' };
  const card = await showItems(
    [
      { type: 'ComboBox', id: 'fixed', item: { path: '/a', template } },
      { type: 'ComboBox', id: 'filtered', item: { path: '/{filters>/who/value}', template } },
      { type: 'Input', id: 'note' },
    ],
    {
      configuration: { filters: { who: WHO } },
      data: { json: { a: [{ name: 'Ada' }], b: [{ name: 'Bo' }] } },
    },
  );
  card.setFormValues([{ id: 'note', value: 'typed' }]);
  card.setFilterValue('who', 'b');
  await platform.flush();
  expect(itemsOf(card)).toMatchObject([
    { items: [{ title: 'Ada' }] },
    { items: [{ title: 'Bo' }] },
    { value: 'typed' },
  ]);
});

it('fires the actions of links, buttons, avatars and the content, each with its own data', async () => {
  // The braces in the enabled text belong to the card's expression binding, not to a JavaScript
  // template. Where there is no name, as for the link and the content, the comparison with "Ada"
  // holds and the action is enabled.
  const actions = (who: string): CardAction[] => [
    { type: 'Custom', enabled: "{= ${name} !== 'Ada' }", parameters: { who } },
  ];
  const items: ObjectItem[] = [
    { label: 'Link', value: 'Open', actions: actions('link {title}') },
    {
      type: 'ButtonGroup',
      path: 'team',
      template: { icon: '{photo}', text: 'Call', actions: actions('button {name}') },
    },
    {
      type: 'IconGroup',
      path: 'team',
      template: { icon: { src: '{photo}' }, actions: actions('icon {name}') },
    },
  ];
  const card = await showObject({ groups: [{ items }], actions: actions('content') }, { data });
  const fired: unknown[] = [];
  card.attachAction((event) => fired.push(event.getParameter('parameters').who));

  // Ada's button is disabled, so the one for Bo at index 1 is pressed. Both avatars are pressed,
  // yet just the one for Bo may fire.
  const buttons = controlsOf(card, Button).filter((button) => button.getText() === 'Call');
  for (const control of [
    controlsOf(card, Link)[0],
    buttons[1],
    ...controlsOf(card, AvatarGroupItem),
  ]) {
    press(control);
  }
  // Takes the focus off the last pressed item, so that the following press and keys concern the
  // content itself.
  (document.activeElement as HTMLElement).blur();
  press(card.getBaseContent());
  card.getBaseContent()!.focus();
  key('ENTER');
  key('SPACE');

  // The three entries of the content come from its press, Enter and Space. Had a press on an inner
  // control also fired the content's action, there would be more.
  expect(fired).toEqual(['link Order', 'button Bo', 'icon Bo', ...Array(3).fill('content')]);
  expect(buttons.map((button) => button.getEnabled())).toEqual([false, true]);
  expect(itemsOf(card)[1].items).toMatchObject([
    { icon: `${BASE}/ada.png` },
    { icon: 'kaw-icon://add' },
  ]);
});

// A script address gives an empty link. A question mark in a mail address and an ampersand in a
// subject are encoded as %3F and %26, so neither can add further fields to the mail.
it.each<[ObjectItem, string]>([
  [{ type: 'link', value: 'https://a.example' }, 'https://a.example'],
  [{ type: 'link', value: 'Text', url: '{/script}' }, ''],
  [{ type: 'email', value: 'a@b.example' }, 'mailto:a@b.example'],
  [
    { type: 'email', value: 'a@b.example?cc=x', emailSubject: '{/subject}' },
    'mailto:a@b.example%3Fcc=x?subject=A%26bcc%3Dx',
  ],
  [{ type: 'email', emailSubject: 'Hi' }, 'mailto:?subject=Hi'],
  [{ type: 'phone', value: '+49 1' }, 'tel:+49 1'],
])('links %j to "%s"', async (item, href) => {
  const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
  const json = { script: 'javascript:alert(1)', subject: 'A&bcc=x' };
  const card = await showItems([item], { data: { json } });

  expect(controlsOf(card, Link)[0].getHref()).toBe(href);
  // The values given to the app must not carry the script address either.
  expect(JSON.stringify(itemsOf(card))).not.toContain('javascript');
  expect(warning.mock.calls[0][0]).toContain(`'${item.type}' is deprecated`);
});

// The same label control is read three times: hidden while its text is empty, shown once that is
// "Late", and hidden again with its item.
it('shows a label for as long as it has a text and its item is visible', async () => {
  const json = { label: '', shown: true };
  const card = await showItems([{ label: '{/label}', visible: '{/shown}', value: 'x' }], {
    data: { json },
  });
  const [label] = controlsOf(card, Label);
  const seen = [label.getVisible()];

  card.getModel<JSONModel>()!.setProperty('/label', 'Late');
  seen.push(label.getVisible());
  card.getModel<JSONModel>()!.setProperty('/shown', false);
  expect([...seen, label.getVisible()]).toEqual([false, true, false]);
});

it('tries the fallback of an image, once', async () => {
  const card = await showItems([{ type: 'Image', src: 'gone.png', fallbackSrc: 'spare.png' }]);
  const [image] = controlsOf(card, Image);
  image.fireError();
  expect(image.getSrc()).toBe(`${BASE}/spare.png`);

  // A second failure, now of another source, must leave that source alone; falling back again
  // could loop if the spare image failed too.
  image.setSrc('other.png').fireError();
  expect(image.getSrc()).toBe('other.png');
});

// The same empty order gives a message for a plain item, but an input can be filled in without
// data, so the form stays. Once a title arrives, the message has to give way to the item.
it('says that there is no data, unless it has a form to show', async () => {
  const empty = { data: { json: { order: {} }, path: '/order' } };
  const card = await showItems([{ value: '{title}' }], empty);
  const form = await showItems([{ id: 'a', type: 'Input' }], empty);
  expect(resolved(card).content).toMatchObject({ message: { title: 'No data available' } });
  expect(itemsOf(form)).toHaveLength(1);

  card.getModel<JSONModel>()!.setProperty('/order/title', 'Here');
  await platform.flush();
  expect(itemsOf(card)).toMatchObject([{ value: 'Here' }]);
});

it('lets groups flow between those that stretch, and marks their rows by the width', async () => {
  const card = await showObject({
    groups: [
      { title: 'Late', visible: '{= !!${widgetInfo>/late} }' },
      { alignment: 'Stretch' },
      {},
      {},
      {},
      {},
      {},
    ],
  });
  const content = card.getBaseContent() as ObjectContent;
  // Calls the resize handler directly with made-up widths and turns the classes into marks: "_"
  // for a group with space beside it, "|" for one without, and "L" for the last row. The slice
  // drops the stretched group, as the hidden first one is not rendered.
  const marksAt = (width: number, former = 800) => {
    content._onResize({ size: { width, height: 1 }, oldSize: { width: former, height: 1 } });
    const groups = [...content.getDomRef()!.querySelectorAll('.kawFCardObjectGroup')].slice(1);
    return groups
      .map(
        ({ className }) =>
          (/Space/.test(className) ? '_' : '|') + (/Last/.test(className) ? 'L' : ''),
      )
      .join(' ');
  };

  // The three parts are the groups before the stretched one, that group itself, and the five that
  // flow after it.
  expect(content._layout?.root.getItems()).toHaveLength(3);
  // At 600 the five groups stand in threes, so the fourth and fifth form the last row. A width of
  // 0 keeps those marks, and at 100 each group has a row to itself.
  expect([marksAt(800), marksAt(600), marksAt(0), marksAt(100)]).toEqual([
    '| | | | |L',
    '_ _ | _L _L',
    '_ _ | _L _L',
    '| | | | |L',
  ]);

  expect(content.getDomRef()?.textContent).toBe('');
  card.getModel<JSONModel>('widgetInfo')!.setData({ late: true });
  await platform.flush();
  expect(content.getDomRef()?.textContent).toBe('Late');
});

// "Odd" is not a state the control accepts, so that one binding fails. The failure must be logged
// once and must not keep either item from showing its value.
it('is not lost to a value that does not fit, also where the data is there before it', async () => {
  const card = await showItems(
    [
      { type: 'Status', value: 'Open', state: '{/state}' },
      { id: 'name', type: 'Input', value: '{/name}' },
    ],
    { data: { json: { state: 'Odd', name: 'Ada' } } },
  );
  expect(itemsOf(card).map((item) => item.value)).toEqual(['Open', 'Ada']);
  expect(errors).toEqual(['A binding has failed on the data of the card']);
});

it('gives the app the keys of options as texts, as the selected one is', async () => {
  const item = { template: { key: '{id}', title: '{name}' } };
  // The selected key and the id are both the number 0, which is falsy. It must still count as a
  // key and come back as the text "0" on both sides, so that the app can compare them.
  const card = await showItems([{ id: 'c', type: 'ComboBox', selectedKey: 0, item }], {
    data: { json: [{ id: 0, name: 'Ada' }] },
  });
  expect(itemsOf(card)).toMatchObject([{ selectedKey: '0', items: [{ key: '0' }] }]);
});
