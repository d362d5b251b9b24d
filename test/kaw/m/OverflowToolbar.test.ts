/*
 * Tests which children an overflow toolbar keeps, which it moves into its overflow area, and where
 * the focus goes meanwhile. Children have known widths and the overflow button is measured as a
 * fixed 40, so an expected layout can be worked out by adding widths; shown reads the toolbar back
 * as a short string. A test typically changes something, waits for a rendering and compares. While
 * the overflow area is open it keeps its controls, whatever the width of the toolbar, and they go
 * back once it closes.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../src/kaw/base/Log.ts';
import { ActionSheet } from '../../../src/kaw/m/ActionSheet.ts';
import { AssociativeOverflowToolbar } from '../../../src/kaw/m/AssociativeOverflowToolbar.ts';
import { Button } from '../../../src/kaw/m/Button.ts';
import { DatePicker } from '../../../src/kaw/m/DatePicker.ts';
import { Dialog } from '../../../src/kaw/m/Dialog.ts';
import { Input } from '../../../src/kaw/m/Input.ts';
import type { OverflowToolbarPriority } from '../../../src/kaw/m/library.ts';
import { Menu } from '../../../src/kaw/m/Menu.ts';
import { MenuItem } from '../../../src/kaw/m/MenuItem.ts';
import { OverflowToolbar } from '../../../src/kaw/m/OverflowToolbar.ts';
import Controls from '../../../src/kaw/m/OverflowToolbarAssociativePopoverControls.ts';
import { OverflowToolbarButton } from '../../../src/kaw/m/OverflowToolbarButton.ts';
import { OverflowToolbarLayoutData } from '../../../src/kaw/m/OverflowToolbarLayoutData.ts';
import { OverflowToolbarMenuButton } from '../../../src/kaw/m/OverflowToolbarMenuButton.ts';
import { Select } from '../../../src/kaw/m/Select.ts';
import { VBox } from '../../../src/kaw/m/VBox.ts';
import { Item } from '../../../src/kaw/ui/core/Item.ts';
import Device from '../../../src/kaw/ui/Device.ts';
import Geometry from '../../../src/kaw/ui/dom/Geometry.ts';
import { press, type Target } from '../../support/gestures.ts';
import { Box, byId, nextRendering, show, startPage } from '../../support/testControls.ts';

const BUTTON_WIDTH = 40;

/** Children are 100 wide, and named a, b, c and so on. */
type Child = OverflowToolbarPriority | [priority: OverflowToolbarPriority, group: number];

/**
 * The ids come from six letters, so up to six children get a short name. A width of 0 leaves the
 * toolbar without one, and a bare priority means group 0, which ties nothing together.
 */
function createToolbar(
  width: number,
  children: Child[],
  ToolbarClass = OverflowToolbar,
): OverflowToolbar {
  const content = children.map((child, index) => {
    const [priority, group] = typeof child === 'string' ? [child, 0] : child;
    const layoutData = new OverflowToolbarLayoutData({ priority, group });
    return new Button('abcdef'[index], { text: 'Do', width: '100px', layoutData });
  });
  return new ToolbarClass('t', { width: width ? `${width}px` : '', content });
}

/** The children that stand in the toolbar; "…" is the overflow button. */
const shown = () =>
  [...byId('t').children]
    .map(({ id }) => ({ 't-overflowButton': '…', 't-overflowButtonClone': '' })[id] ?? id)
    .join('');

beforeEach(() => {
  startPage();
  Device.system.phone = false;
  // Taken before the spy replaces it, so that other elements are still measured by the original
  // function.
  const { boxOf } = Geometry;
  vi.spyOn(Geometry, 'boxOf').mockImplementation((element) =>
    element.id.includes('overflowButton')
      ? { x: 0, y: 0, width: BUTTON_WIDTH, height: 0 }
      : boxOf(element),
  );
});
afterEach(() => vi.restoreAllMocks());

describe('the layout of an overflow toolbar', () => {
  // Three children need 300. At 298 one has to go, and then two plus the button, 240, fit; at 239
  // they do not, so another goes. Equal priorities leave from the end. At 290, "d" goes first as
  // Low, then "c" as the last High, and it takes "a" along because the group counts as High. At
  // 390, dropping the lone Low "b" is enough, as 300 and 40 fit.
  it.each<[string, number, Child[], string]>([
    ['moves nothing while its width is unknown', 0, ['High', 'Low', 'AlwaysOverflow'], 'ab…'],
    ['tolerates one pixel', 299, ['High', 'High', 'High'], 'abc'],
    ['begins at the end', 298, ['High', 'High', 'High'], 'ab…'],
    ['makes room for the overflow button', 239, ['High', 'High', 'High'], 'a…'],
    ['counts the button of what always overflows', 238, ['High', 'High', 'AlwaysOverflow'], 'a…'],
    ['needs no button for what disappears', 300, ['Disappear', 'Low', 'High', 'High'], 'bcd'],
    ['goes by priority', 250, ['Disappear', 'Low', 'High', 'High'], 'cd…'],
    [
      'moves a group together, by its highest priority',
      290,
      [['Low', 1], 'High', ['High', 1], 'Low'],
      'b…',
    ],
    [
      'keeps a group for its highest priority',
      390,
      [['Low', 1], 'Low', ['High', 1], ['High', 0]],
      'acd…',
    ],
    ['keeps what never overflows', 50, ['High', 'NeverOverflow'], 'b…'],
  ])('%s', async (_name, width, children, expected) => {
    await show(createToolbar(width, children));
    expect(shown()).toBe(expected);
  });

  it.each([false, true])(
    'follows its width, its children and their layout data; asynchronous: %s',
    async (asyncMode) => {
      const toolbar = createToolbar(0, ['High', 'High', 'High']).setAsyncMode(asyncMode);
      const [a, b, c] = toolbar.getContent() as Button[];
      // Each step starts from the state that the last one left. Once the priority of "a" is Low,
      // for example, "b" and "c" with the button need 240 of 250, so "a" leaves in place of "c".
      const steps: [() => unknown, string][] = [
        [() => toolbar.setWidth('250px'), 'ab…'],
        [() => (a.getLayoutData() as OverflowToolbarLayoutData).setPriority('Low'), 'bc…'],
        [() => b.setVisible(false), 'ac'],
        [() => c.setWidth('200px'), 'c…'],
        [() => toolbar.setWidth('600px'), 'ac'],
        [() => toolbar.insertContent(new Button('d', { width: '500px' }), 0), 'd…'],
        [() => toolbar.getContent()[0].destroy(), 'ac'],
        [() => toolbar.removeAllContent(), ''],
      ];
      await show(toolbar);
      for (const [change, expected] of steps) {
        change();
        await nextRendering();
        expect(shown(), String(change)).toBe(expected);
      }
    },
  );

  it('tells its sizes once, and lays out nothing for changes that leave them alone', async () => {
    const toolbar = createToolbar(150, ['High', 'NeverOverflow']);
    const heard: unknown[] = [];
    for (const name of ['_minWidthChange', '_contentSizeChange', '_controlWidthChanged']) {
      toolbar.attachEvent(name, (event) => heard.push({ ...event.getParameters(), id: name }));
    }
    await show(toolbar);
    (toolbar.getContent()[1] as Button).setType('Accept');
    (toolbar.getContent()[1].clone() as Button).setText('A copy');
    toolbar.invalidate();
    await nextRendering();
    // The minimum is the child that never overflows, 100, plus 40 for the button. Each event is
    // expected once, in spite of the changes and the second rendering; the text went to a clone,
    // which must not concern this toolbar.
    expect(heard).toEqual([
      { id: '_minWidthChange', minWidth: 100 + BUTTON_WIDTH },
      { id: '_contentSizeChange', contentSize: 201 },
      { id: '_controlWidthChanged' },
    ]);
  });

  it('makes room for a select that widens when its items arrive', async () => {
    const toolbar = createToolbar(260, ['High', 'High']);
    const select = new Select('s');
    // The mock from beforeEach is fetched first, because the next one takes its place and must
    // still give the overflow button its 40.
    const boxOf = vi.mocked(Geometry.boxOf).getMockImplementation()!;
    vi.spyOn(Geometry, 'boxOf').mockImplementation((element) =>
      element.id === 's'
        ? { x: 0, y: 0, width: select.getItems().length ? 110 : 60, height: 0 }
        : boxOf(element),
    );
    await show(toolbar.insertContent(select, 0));
    expect(shown()).toBe('sab');
    select.addItem(new Item({ text: 'Hydrographic' }));
    await nextRendering();
    // At 60 the select and the two buttons fill the 260 exactly. At 110 they need 310, so "b"
    // goes, and 110, 100 and 40 make 250, which fits.
    expect(shown()).toBe('sa…');
  });

  it('prepares a button for the overflow area, and takes that back', async () => {
    const button = new OverflowToolbarButton('a', {
      text: 'Add',
      tooltip: 'Add',
      icon: 'kaw-icon://add',
      width: '100px',
    });
    const toolbar = new OverflowToolbar('t', { width: '50px', content: button });
    await show(toolbar);
    // In the overflow area the button shows its text and drops a tooltip that says the same; back
    // in the toolbar the icon stands alone and the tooltip returns.
    expect([button._getText(), button._getTooltip()]).toEqual(['Add', '']);
    toolbar.setWidth('100px');
    await nextRendering();
    expect([byId('a-content'), byId('a').title]).toEqual([null, 'Add']);
  });

  it('reports a control that only claims to say how it overflows', () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const Claiming = Box.extend('test.Claiming', {
      metadata: { interfaces: ['kaw.m.IOverflowToolbarContent'] },
      renderer: {},
    });
    // One control lacks the method altogether, the other has it but returns nothing; both lead to
    // undefined and an error in the log.
    const controls = [
      new Claiming(),
      Object.assign(new Claiming(), { getOverflowToolbarConfig() {} }),
    ];
    expect(controls.map((control) => Controls.getControlConfig(control))).toEqual([
      undefined,
      undefined,
    ]);
    expect(error).toHaveBeenCalledTimes(2);
  });
});

describe('the overflow area', () => {
  async function pressAndWait(target: Target) {
    press(target);
    await nextRendering();
  }
  const isOpen = (toolbar: OverflowToolbar) => toolbar.getAggregation('_popover')?.isOpen();

  // While the width is unknown, only what is bound to overflow is in the area. At 150, "b" and the
  // button take 140, so the Low "c" joins it. "d" disappears and is shown in neither place.
  it.each([
    [0, ['a']],
    [150, ['a', 'c']],
  ])('of a toolbar %i wide shows %j, and closes after a press', async (width, ids) => {
    const toolbar = createToolbar(width, ['AlwaysOverflow', 'High', 'Low', 'Disappear']);
    const [a] = toolbar.getContent() as Button[];
    await show(toolbar);
    await pressAndWait('t-overflowButton');
    expect([...byId('t-popover').querySelectorAll('button')].map(({ id }) => id)).toEqual(ids);
    await pressAndWait(a);
    expect([isOpen(toolbar), toolbar._getOverflowButton().getPressed()]).toEqual([false, false]);

    (a.getLayoutData() as OverflowToolbarLayoutData).setCloseOverflowOnInteraction(false);
    await nextRendering();
    await pressAndWait('t-overflowButton');
    await pressAndWait(a);
    expect(isOpen(toolbar)).toBe(true);
  });

  it('shows the text of a menu button, and closes after a choice from its menu', async () => {
    const menu = new Menu({ items: new MenuItem({ text: 'Mail' }) });
    const settings = { text: 'Send', icon: 'kaw-icon://add', width: '100px', menu };
    const content = new OverflowToolbarMenuButton('a', settings);
    const toolbar = new OverflowToolbar('t', { width: '50px', content });
    await show(toolbar);
    await pressAndWait('t-overflowButton');
    await pressAndWait('a-internalBtn');
    // The press on the menu button opens its menu, which must not close the area; the choice in
    // that menu does.
    expect([isOpen(toolbar), byId('a-internalBtn-content').textContent]).toEqual([true, 'Send']);
    await pressAndWait(document.querySelector('[role=menuitem]'));
    expect(isOpen(toolbar)).toBe(false);
  });

  it('stays as long as what one of its buttons has opened', async () => {
    const copy = new Button({ text: 'Copy' });
    const sheet = new ActionSheet({ buttons: copy });
    const toolbar = createToolbar(150, ['AlwaysOverflow']);
    const [a] = toolbar.getContent() as Button[];
    a.attachPress(() => void sheet.openBy(a));
    await show(toolbar);
    await pressAndWait('t-overflowButton');
    await pressAndWait(a);
    // A press on "a" would otherwise close the area, but the sheet that it opened holds the area
    // until a choice is made there.
    expect([sheet.isOpen(), isOpen(toolbar)]).toEqual([true, true]);
    await pressAndWait(copy);
    expect([sheet.isOpen(), isOpen(toolbar)]).toEqual([false, false]);
  });
});

describe('the focus in an overflow toolbar', () => {
  // At 250 the toolbar shows "a", "b" and the button. A width of 150 leaves "a" and the button,
  // and 300 shows all three children without it, which decides whether the focused element is
  // still there after the rendering.
  it.each<[string, string, (toolbar: OverflowToolbar, children: Button[]) => unknown, string]>([
    ['stays with a child that stays', 'a', (toolbar) => toolbar.setWidth('150px'), 'a'],
    [
      'goes to the button when its child leaves',
      'b',
      (toolbar) => toolbar.setWidth('150px'),
      't-overflowButton',
    ],
    [
      'stays with the button through a new layout',
      't-overflowButton',
      (_, [a]) => a.setText('Undo'),
      't-overflowButton',
    ],
    [
      'goes to the last child when the button leaves',
      't-overflowButton',
      (toolbar) => toolbar.setWidth('300px'),
      'c',
    ],
    [
      'goes to the last field then, and not to its icon',
      't-overflowButton',
      (toolbar) => toolbar.addContent(new DatePicker('date')).setWidth('900px'),
      'date-inner',
    ],
    ['goes on from a child that is disabled', 'a', (_, [a]) => a.setEnabled(false), 'b'],
    [
      'goes to the button from the last child',
      'b',
      (_, [, b]) => b.setEnabled(false),
      't-overflowButton',
    ],
    [
      'is not taken back from elsewhere',
      'a',
      (_, [a]) => {
        a.setText('Undo');
        byId('other').focus();
      },
      'other',
    ],
  ])('%s', async (_name, start, change, expected) => {
    const toolbar = createToolbar(250, ['High', 'High', 'High']);
    await show(toolbar, new Button('other'));
    byId(start).focus();
    change(toolbar, toolbar.getContent() as Button[]);
    await nextRendering();
    expect(document.activeElement?.id).toBe(expected);
  });
});

it('leaves the focus in a field of the overflow area that closes when the toolbar has widened', async () => {
  const toolbar = createToolbar(150, ['High', 'High', 'High']);
  const field = new Input('field', { width: '100px' });
  await show(toolbar.insertContent(field, 1));
  press('t-overflowButton');
  await nextRendering();
  field.focus();
  toolbar.setWidth('900px');
  await nextRendering();
  // Everything fits by now, but the open area has kept the field. Closing it moves the field into
  // the toolbar, and the focus must go along.
  toolbar._area.close();
  await nextRendering();
  expect(document.activeElement?.id).toBe('field-inner');
});

it('has the focus when a dialog from its overflow area closes after the toolbar has widened', async () => {
  const toolbar = createToolbar(150, ['High', 'High', 'High']);
  await show(toolbar);
  byId('t-overflowButton').focus();
  const dialog = new Dialog().open();
  await nextRendering();
  // The button that had the focus when the dialog opened vanishes here, so the dialog cannot give
  // the focus back to it on closing, and the last child gets it instead.
  toolbar.setWidth('900px');
  await nextRendering();
  dialog.close();
  await nextRendering();
  expect(document.activeElement?.id).toBe('c');
  dialog.destroy();
});

// Each change calls for a new layout, which must not move the field while the area is open, as
// that would cost the user the focus.
it.each<[string, (toolbar: OverflowToolbar) => unknown]>([
  ['the toolbar widens', (toolbar) => toolbar.setWidth('400px')],
  ['the toolbar narrows', (toolbar) => toolbar.setWidth('50px')],
  ['another child gets a late text', (toolbar) => (toolbar.getContent()[0] as Button).setText('4')],
])('lets the user type on in the open overflow area while %s', async (_name, change) => {
  const toolbar = createToolbar(150, ['High']);
  const field = new Input('field', { width: '100px' });
  await show(toolbar.addContent(field).addContent(new Button({ width: '100px' })));
  press('t-overflowButton');
  await nextRendering();
  field.focus();
  change(toolbar);
  await nextRendering();
  expect([document.activeElement?.id, byId('t-popover').contains(byId('field'))]).toEqual([
    'field-inner',
    true,
  ]);

  toolbar.setWidth('400px');
  // This press closes the area, and with 300 needed of 400 the field returns to the toolbar.
  press('t-overflowButton');
  await nextRendering();
  expect(byId('t').contains(byId('field'))).toBe(true);
});

describe('AssociativeOverflowToolbar', () => {
  it('lays out controls that it does not own', async () => {
    const toolbar = createToolbar(250, ['High', 'High', 'High'], AssociativeOverflowToolbar);
    const [a, b, c] = toolbar.getContent();
    // The box owns the three buttons as dependents and the toolbar merely refers to them, so their
    // parent stays the box.
    const owner = new VBox({ items: toolbar, dependents: [a, b, c] });
    await show(owner);
    expect([shown(), a.getParent() === owner]).toEqual(['ab…', true]);

    // Inserting a control that is already there moves it to the new place instead of listing it
    // twice.
    toolbar.insertContent(c, 0);
    await nextRendering();
    expect(shown()).toBe('ca…');
    a.destroy();
    expect(toolbar.getContent().map((child) => child.getId())).toEqual(['c', 'b']);
    // For mere references, destroying the content means letting go of it: the list is empty and
    // "b" lives on.
    toolbar.destroyContent();
    expect([toolbar.getContent(), b.isDestroyed()]).toEqual([[], false]);
  });
});
