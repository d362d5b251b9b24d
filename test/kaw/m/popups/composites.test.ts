/*
 * Uses controls that bring their own popup, such as the responsive popover, the action sheet and
 * the menu button, and a few others such as the panel, then reads texts, ARIA attributes, focus
 * and logged events. The first suite runs on desktop and on phone, where the popup behind a
 * control takes another form but has to give the same results. Events are gathered in logs so that
 * the tests can also show which ones must not come.
 */
import { describe, expect, it, vi } from 'vitest';
import { ActionSheet } from '../../../../src/kaw/m/ActionSheet.ts';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { Dialog } from '../../../../src/kaw/m/Dialog.ts';
import { Menu } from '../../../../src/kaw/m/Menu.ts';
import { MenuButton } from '../../../../src/kaw/m/MenuButton.ts';
import { MenuItem } from '../../../../src/kaw/m/MenuItem.ts';
import { Panel } from '../../../../src/kaw/m/Panel.ts';
import { ResponsivePopover } from '../../../../src/kaw/m/ResponsivePopover.ts';
import { SegmentedButton } from '../../../../src/kaw/m/SegmentedButton.ts';
import { SegmentedButtonItem } from '../../../../src/kaw/m/SegmentedButtonItem.ts';
import { SelectDialogBase } from '../../../../src/kaw/m/SelectDialogBase.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import { Toolbar } from '../../../../src/kaw/m/Toolbar.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, press } from '../../../support/gestures.ts';
import { flush, focusedId, LIFE, own, page, record, show, useDevice } from './page.ts';

describe.each(['desktop', 'phone'] as const)('on a %s', (kind) => {
  it('a responsive popover shows its settings in the form that suits', async () => {
    useDevice(kind);
    const model = new JSONModel({ title: 'One' });
    const popover = own(
      new ResponsivePopover('r', {
        models: model,
        title: '{/title}',
        content: new Text({ text: '{/title}' }),
        endButton: new Button({ text: 'End' }),
        beginButton: new Button({ text: 'Begin' }),
      }),
    );
    const log = record(popover, LIFE, 'openBy');
    popover.openBy(page.opener);
    // Changed after opening, so both bindings must still be live inside the inner popup: 'Two'
    // appears as the title and as the content. Begin comes before End, although the settings name
    // them the other way round.
    model.setProperty('/title', 'Two');
    await flush();
    expect(popover.getDomRef()?.textContent).toMatch(/^Two.*TwoBeginEnd$/);
    expect(popover._oControl instanceof Dialog).toBe(kind === 'phone');
    if (kind === 'phone') {
      press('r-closeButton');
    } else {
      key('ESCAPE');
    }
    await flush();
    expect([log, focusedId()]).toEqual([LIFE.map((name) => `${name} opener`), 'opener']);
  });

  it('an action sheet numbers its visible buttons, and closes with a press', async () => {
    useDevice(kind);
    const pressed = vi.fn();
    const buttons = ['b10', 'hidden', 'b1'].map(
      (id) => new Button(id, { visible: id !== 'hidden', press: pressed }),
    );
    const sheet = own(new ActionSheet('s', { buttons })).openBy(page.opener);
    await flush();
    sheet.addButton(new Button());
    await flush();
    // The hidden button does not count and the one added while the sheet is open does, which makes
    // b1 the second of three. The cancel button of a phone stays out of the count.
    const description = document.getElementById('b1')?.getAttribute('aria-describedby') ?? '';
    expect([
      document.getElementById(description)?.textContent,
      !!sheet.getDomRef('cancelBtn'),
    ]).toEqual(['2 of 3', kind === 'phone']);
    press('b1');
    await flush();
    expect([pressed.mock.calls.length, sheet.isOpen(), focusedId()]).toEqual([1, false, 'opener']);
  });
});

describe('MenuButton', () => {
  // Both logs start empty and are filled by the item's `press` and the button's `defaultAction`,
  // so a test can tell which of the two a click led to.
  async function create() {
    const item = new MenuItem('save', { text: 'Save' });
    const button = await show(
      new MenuButton('mb', { text: 'File', menu: new Menu({ items: item }) }),
    );
    return {
      button,
      presses: record(item, ['press']),
      defaults: record(button, ['defaultAction']),
    };
  }

  it('opens and closes its menu in turn', async () => {
    const { button } = await create();
    // The state is read right after each press, without a flush, so the menu and `aria-expanded`
    // have to change within the press itself.
    const states = [1, 2, 3].map(() => {
      press('mb-internalBtn');
      return [
        button.getMenu()?.isOpen(),
        button.getFocusDomRef()?.getAttribute('aria-expanded'),
      ].join();
    });
    expect(states).toEqual(['true,true', 'false,false', 'true,true']);
  });

  it.each([
    ['ENTER', 'Regular', 'mb-internalBtn'],
    ['SPACE', 'Regular', 'mb-internalBtn'],
    ['ENTER', 'Split', 'mb-internalBtn-arrowButton'],
  ] as const)('starts at the first item after %s only: %s', async (name, mode, pressed) => {
    const { button } = await create();
    button.setButtonMode(mode);
    await flush();
    document.getElementById(pressed)!.focus();
    key(name);
    await flush();
    expect(focusedId()).toBe('save-unifiedmenu');

    // Choosing the item closes the menu, so the next press opens it again. That opening comes from
    // the pointer and must leave the focus off the item, even though the one before came from a
    // key.
    press('save-unifiedmenu');
    await flush();
    press(pressed);
    await flush();
    expect(button.getMenu()?.isOpen()).toBe(true);
    expect(focusedId()).not.toBe('save-unifiedmenu');
  });

  it('when split, shows and repeats the last choice unless it has only a default action', async () => {
    const { button, presses, defaults } = await create();
    const text = () => button.getDomRef('internalBtn-textButton-content')?.textContent;
    // The choice is made while the button is still regular, and has to be remembered when it is
    // split: the text turns to 'Save', and Enter presses the item a second time without a default
    // action.
    press('mb-internalBtn');
    press('save-unifiedmenu');
    button.setButtonMode('Split');
    await flush();
    key('ENTER', 'mb-internalBtn');
    expect([text(), presses.length, defaults.length]).toEqual(['Save', 2, 0]);

    // From here the last choice no longer counts: the text is 'File' again and the text part fires
    // `defaultAction`. Alt with the down arrow still opens the menu, at its first item.
    button.setUseDefaultActionOnly(true);
    await flush();
    press('mb-internalBtn-textButton');
    key('ARROW_DOWN', 'mb-internalBtn', { altKey: true });
    expect([text(), defaults.length, focusedId()]).toEqual(['File', 1, 'save-unifiedmenu']);
  });
});

it('a segmented button tells only changes, and passes over what is disabled', async () => {
  const items = ['a', 'b', 'c'].map(
    (id) => new SegmentedButtonItem(id, { text: id, enabled: id !== 'b' }),
  );
  const button = await show(new SegmentedButton({ items }));
  const log = record(button, ['selectionChange'], 'item');
  // Pressing the disabled b does nothing, and a is selected already, so neither is logged. The
  // arrow then skips b, and Space selects c, the one change.
  press('b');
  press('a');
  key('ARROW_RIGHT');
  key('SPACE');
  expect([log, button.getSelectedItem()]).toEqual([['selectionChange c'], 'c']);
});

it('a panel folds by its header, or with a toolbar by its button, and tells who did it', async () => {
  const log: boolean[][] = [];
  const panel = await show(new Panel('p', { expandable: true, headerText: 'Title' }));
  panel.attachExpand((event) =>
    log.push([event.getParameter('expand'), event.getParameter('triggeredByInteraction')]),
  );
  // Entries hold the new state and whether the user caused it. This press logs true, true. Setting
  // true again changes nothing, so only the false after it is logged, as false, false. With a
  // toolbar a press on the header has no effect, while the button logs true, true. Once the panel
  // cannot be expanded, setting false logs nothing.
  press('p-title');
  panel.setExpanded(true).setExpanded(false).setHeaderToolbar(new Toolbar());
  await flush();
  press('p-header');
  expect(panel.getDomRef('content')?.style.display).toBe('none');
  press('p-expandButton');
  await flush();
  expect(panel.getDomRef('expandButton')?.getAttribute('aria-expanded')).toBe('true');
  panel.setExpandable(false).setExpanded(false);
  expect(log).toEqual([
    [true, true],
    [false, false],
    [true, true],
  ]);
});

it('a select dialog is described by its selection once, and only while there is one', () => {
  const picker = own(new (class extends SelectDialogBase {})());
  picker._oDialog = own(new Dialog());
  const counts = ['One', 'Two', ''].map((text) => {
    // The text belongs to the class and is shared by its dialogs. A second text must not add a
    // second reference, and an empty one takes the reference away, hence 1, 1, 0.
    SelectDialogBase.getSelectionIndicatorInvisibleText().setText(text);
    picker.updateDialogAriaDescribedBy();
    return picker._oDialog.getAriaDescribedBy().length;
  });
  expect(counts).toEqual([1, 1, 0]);
});

it('numbers the buttons of an action sheet anew when one of them hides', async () => {
  const buttons = [new Button(), new Button('last')];
  own(new ActionSheet({ buttons })).openBy(page.opener);
  await flush();
  // Hidden while the sheet is open, so the description of the other button has to go from '2 of 2'
  // to '1 of 1'.
  buttons[0].setVisible(false);
  await flush();
  expect(document.getElementById('last')?.nextElementSibling?.textContent).toBe('1 of 1');
});
