/*
 * Tests navigation bars, a button with a menu, and a helper that writes tags, all on fake timers
 * that are installed before the first control exists. Rendering, tooltips and menus wait for these
 * timers, so each step is followed by `pass`, which moves the clock and lets pending work finish,
 * before the DOM is read. Each test destroys its control at the end, since ids such as 'split' are
 * used again and the timers are shared.
 */
import { afterAll, expect, it, vi } from 'vitest';
import { CountingNavigationItem } from '../../../../../src/kaw/suite/ui/commons/CountingNavigationItem.ts';
import { SplitButton } from '../../../../../src/kaw/suite/ui/commons/SplitButton.ts';
import RenderUtils from '../../../../../src/kaw/suite/ui/commons/util/RenderUtils.ts';
import { VerticalNavigationBar } from '../../../../../src/kaw/suite/ui/commons/VerticalNavigationBar.ts';
import { NavigationItem } from '../../../../../src/kaw/ui/commons/NavigationItem.ts';
import { Control } from '../../../../../src/kaw/ui/core/Control.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { Menu } from '../../../../../src/kaw/ui/unified/Menu.ts';
import { MenuItem } from '../../../../../src/kaw/ui/unified/MenuItem.ts';
import { key, mouse, press } from '../../../../support/gestures.ts';

// the runtime counts on its timers, so they stay the same for all tests
vi.useFakeTimers();
afterAll(() => {
  vi.useRealTimers();
});

/**
 * The async variant also lets promises settle between timers. One millisecond is enough for a
 * rendering; longer values are for delays.
 */
const pass = (milliseconds = 1) => vi.advanceTimersByTimeAsync(milliseconds);
const tooltip = () => document.querySelector('.kawSuiteTvNavBarItemTltp')?.textContent;

it('goes where the user presses, also on the text inside a link', async () => {
  const selected: (string | undefined)[] = [];
  const bar = new VerticalNavigationBar({
    items: [
      new CountingNavigationItem('inbox', { text: 'Inbox', quantity: '12' }),
      new NavigationItem('sent', { text: 'Sent' }),
      new NavigationItem('spam', { text: 'Spam', enabled: false }),
    ],
    select: (event) => selected.push(event.getParameter('itemId')),
  }).placeAt('content');
  await pass();
  expect(bar.getDomRef()!.textContent).toBe('Inbox12SentSpam');

  // Presses an element inside the link, so the bar has to find the item from a descendant of it.
  press(document.querySelector('#inbox-text > *')!);
  press('spam');
  await pass();
  // The press on the disabled item has changed nothing: the inbox is still the current page, and
  // no third id is logged below.
  expect(document.getElementById('inbox')!.getAttribute('aria-current')).toBe('page');
  key('ENTER', 'sent');
  expect(selected).toEqual(['inbox', 'sent']);
  expect(bar.getSelectedItem()).toBe('sent');
  bar.destroy();
});

it('stays where the user is when places come before that, and nowhere once it is gone', async () => {
  const model = new JSONModel({ places: ['Inbox', 'Sent'] });
  // The places are plain strings, so the empty path binds the text to the whole entry.
  const template = new NavigationItem({ text: '{}' });
  const bar = new VerticalNavigationBar({ models: model, items: { path: '/places', template } });
  bar.placeAt('content');
  await pass();
  const current = () => bar.getDomRef()!.querySelector('[aria-current]')?.textContent;

  press(bar.getItems()[1]);
  // The steps build on one another: Sent moves from index 1 to 3, then to 0, and then disappears.
  // Keeping the index would make Drafts current after the first step.
  for (const [places, expected] of [
    [['News', 'Drafts', 'Inbox', 'Sent'], 'Sent'],
    [['Sent', 'News'], 'Sent'],
    [['News', 'Inbox', 'Spam'], undefined],
  ]) {
    model.setProperty('/places', places);
    await pass();
    expect(current()).toBe(expected);
  }
  bar.destroy();
});

const folder = (name: string, state = '') => ({ name, state });
const FOLDERS = [folder('In'), folder('Out', 'full')];
const numbered = (...names: string[]) => names.map((name, index) => ({ line: index + 1, name }));

// The second place is selected, and the model is then replaced. In the first row 'In' takes over
// the state 'full' from 'Out', so one equal field is not enough to recognise a place. In the two
// middle rows the old place is gone, and the one now at its index must not become current.
it.each([
  [
    'the state of which has moved on to another',
    FOLDERS,
    [folder('New'), folder('In', 'full'), folder('Out')],
    'Out',
  ],
  ['when as many others take the places', FOLDERS, [folder('Red'), folder('Blue')], undefined],
  ['when another one takes its place', FOLDERS, [folder('In'), folder('Sent')], undefined],
  ['which has got another number', numbered('In', 'Out'), numbered('New', 'In', 'Out'), 'Out'],
])('stays at a place, %s', async (_case, before, places, expected) => {
  const model = new JSONModel({ places: before });
  const template = new NavigationItem({ text: '{name}' });
  const bar = new VerticalNavigationBar({ models: model, items: { path: '/places', template } });
  bar.placeAt('content');
  await pass();
  press(bar.getItems()[1]);
  model.setProperty('/places', places);
  await pass();
  expect(bar.getDomRef()!.querySelector('[aria-current]')?.textContent).toBe(expected);
  bar.destroy();
});

it('opens the tooltip of a link after two seconds, for ten seconds', async () => {
  const bar = new VerticalNavigationBar({
    items: [
      new NavigationItem('first', { text: 'First' }),
      new NavigationItem('second', { text: 'Second', tooltip: 'Tip' }),
    ],
  }).placeAt('content');
  await pass();

  mouse('mousemove', 'first');
  await pass(1500);
  mouse('mouseleave', 'first');
  // 2500 ms have passed since the pointer came, but it left after 1500, which must cancel the
  // pending tooltip.
  await pass(1000);
  expect(tooltip()).toBeUndefined();

  mouse('mousemove', 'first');
  await pass(1000);
  // A further move over the same item must not start the two seconds again, or nothing would be
  // open 1000 ms later. The item has no tooltip of its own, so its text is shown.
  mouse('mousemove', 'first');
  await pass(1000);
  expect(tooltip()).toBe('First');
  mouse('mouseleave', 'first');
  await pass();
  expect(tooltip()).toBeUndefined();

  mouse('mousemove', 'second');
  // Opened after 2000 ms and shown for 10,000, the tooltip closes at 12,000: it is still there at
  // 11,900 and gone at 12,100.
  await pass(11_900);
  expect(tooltip()).toBe('Tip');
  await pass(200);
  expect(tooltip()).toBeUndefined();

  // one that is still to open must not miss its item
  mouse('mousemove', 'second');
  bar.destroy();
  // Longer than both delays together, so a timer that was left behind would have fired by now; the
  // count shows that none is pending either.
  await pass(20_000);
  expect([tooltip(), vi.getTimerCount()]).toEqual([undefined, 0]);
});

it('offers one item of a menu on a button of its own, and follows its changes', async () => {
  const chosen: string[] = [];
  const createItem = (text: string, submenu?: Menu) =>
    new MenuItem({ text, submenu, select: () => chosen.push(text) });
  const [first, deep] = [createItem('First'), createItem('Deep')];
  const inner = createItem('Inner', new Menu({ items: [deep] }));
  const menu = new Menu({ items: [first, createItem('Outer', new Menu({ items: [inner] }))] });
  // The default item lies two submenus deep, below Outer and Inner, so the button has to find and
  // follow items on any level of this menu.
  const button = new SplitButton('split').setMenu(menu, deep).placeAt('content');
  await pass();

  const main = () => document.getElementById('split-defaultActionButton') as HTMLButtonElement;
  const text = () => main().querySelector('bdi')?.textContent;
  press(main());
  await pass();
  expect(chosen).toEqual(['Deep']);
  deep.setText('Renamed').setTooltip('Tip').setEnabled(false);
  await pass();
  expect([text(), main().title, main().disabled]).toEqual(['Renamed', 'Tip', true]);

  // With its item hidden, the button turns to the first item of the menu, and takes over that it
  // is enabled.
  deep.setVisible(false);
  await pass();
  expect([text(), main().disabled]).toEqual(['First', false]);
  // The button no longer stands for this item, so the new text must not reach it. Its own text and
  // state, set next, take precedence over those of First.
  deep.setText('Forgotten');
  button.setText('Own').setEnabled(false);
  await pass();
  expect([text(), main().disabled]).toEqual(['Own', true]);

  // Now both First and the default item are hidden. Outer and Inner remain visible but only lead
  // to submenus, and neither is taken: the button has no text, and pressing it selects nothing.
  first.setVisible(false);
  button.setMenu(menu, deep).setText('').setEnabled(true);
  await pass();
  press(main());
  expect([text(), chosen]).toEqual([undefined, ['Deep']]);
  button.destroy();
});

it('opens the menu with one press, and closes it with the next', async () => {
  const menu = new Menu({ items: [new MenuItem({ text: 'Item' })] });
  const button = new SplitButton('split', { menu }).placeAt('content');
  await pass();
  const pressArrow = async () => {
    press('split-menuButton');
    await pass(500);
    return menu.isOpen();
  };
  // The elements are evaluated from left to right, each press awaited before the next, so the
  // array is a sequence of open, closed, open.
  expect([await pressArrow(), await pressArrow(), await pressArrow()]).toEqual([true, false, true]);
  // Closes the menu without the button. The next press on the arrow must open it, and not count as
  // the one that closes.
  press(document.body);
  await pass(500);
  expect([menu.isOpen(), await pressArrow()]).toEqual([false, true]);
  button.destroy();
});

it('writes tags with escaped names, classes and values', async () => {
  const Writer: any = Control.extend('test.Writer', {
    renderer(rm: any, control: Control) {
      rm.write('<div').writeControlData(control).write('>');
      const utils = new RenderUtils(rm);
      utils.writeOpeningTag('p');
      // The quote in the class name and those in `lang` would end their attributes if they were
      // written as they are. `attributes` are written unescaped, so `&lt;` is read by the browser
      // as `<`; `escapedAttributes` are escaped on the way and come back unchanged.
      utils.writeOpeningTag('i', {
        classes: ['a', 'b"'],
        attributes: { title: '&lt;' },
        escapedAttributes: { lang: '"<"' },
      });
      utils.writeClosingTag('i');
      utils.writeClosingTag('p');
      rm.write('</div>');
    },
  });
  const control = new Writer().placeAt('content');
  await pass();
  const element = control.getDomRef().querySelector('p > i');
  expect([element.className, element.title, element.lang]).toEqual(['a b"', '<', '"<"']);
  expect(() => new RenderUtils().writeClosingTag('p')).toThrow('Render manager not defined');
  control.destroy();
});
