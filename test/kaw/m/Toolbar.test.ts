/*
 * Checks how a toolbar sizes its children, moves the focus with the arrow keys and reports
 * presses. The tests render real controls into a fresh page and read classes, styles and ids from
 * the DOM. The keyboard tests use focusAfter, where each key starts from the element that the one
 * before it left focused, so the order of the keys is part of the check.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../src/kaw/base/Log.ts';
import { Button } from '../../../src/kaw/m/Button.ts';
import { CheckBox } from '../../../src/kaw/m/CheckBox.ts';
import { Input } from '../../../src/kaw/m/Input.ts';
import { OverflowToolbarLayoutData } from '../../../src/kaw/m/OverflowToolbarLayoutData.ts';
import { Select } from '../../../src/kaw/m/Select.ts';
import { Text } from '../../../src/kaw/m/Text.ts';
import { Toolbar } from '../../../src/kaw/m/Toolbar.ts';
import { ToolbarLayoutData } from '../../../src/kaw/m/ToolbarLayoutData.ts';
import { ToolbarSpacer } from '../../../src/kaw/m/ToolbarSpacer.ts';
import type { Control } from '../../../src/kaw/ui/core/Control.ts';
import { type KeyName, key, press } from '../../support/gestures.ts';
import { byId, nextRendering, show, startPage } from '../../support/testControls.ts';

const focusAfter = (name: KeyName) => {
  key(name);
  return document.activeElement?.id;
};

beforeEach(startPage);
afterEach(() => vi.restoreAllMocks());

describe('Toolbar', () => {
  const data = (shrinkable: boolean) => new ToolbarLayoutData({ shrinkable, maxWidth: '2rem' });

  // A text shrinks unless its layout data forbids it, and a button does not unless its width is
  // relative or its layout data allows it. A fixed width such as 5rem outweighs the permission in
  // the layout data.
  it.each<[string, () => Control, boolean]>([
    ['a text', () => new Text(), true],
    ['a text whose layout data forbids it', () => new Text({ layoutData: data(false) }), false],
    ['a button', () => new Button(), false],
    ['a button of a relative width', () => new Button({ width: '50%' }), true],
    ['a button whose layout data allows it', () => new Button({ layoutData: data(true) }), true],
    [
      'a button of a fixed width',
      () => new Button({ width: '5rem', layoutData: data(true) }),
      false,
    ],
  ])('knows whether %s shrinks', async (_name, create, shrinks) => {
    const child = create();
    await show(new Toolbar({ content: child }));
    expect(child.getDomRef()?.classList.contains(Toolbar.shrinkClass)).toBe(shrinks);
    // The maximum width comes from the layout data alone, so it is set on children that do not
    // shrink as well.
    expect(child.getDomRef()?.style.maxWidth).toBe(child.getLayoutData() ? '2rem' : '');
  });

  it('keeps the limits of a child that renders by itself', async () => {
    const child = new Button({ layoutData: data(true) });
    await show(new Toolbar({ content: child }));
    // The new text renders the button without its toolbar, and the limit set by the toolbar must
    // survive that.
    child.setText('Again');
    await nextRendering();
    expect(child.getDomRef()?.style.maxWidth).toBe('2rem');
  });

  it('leaves the keys for up and down to a select', async () => {
    const [select, box] = [new Select(), new CheckBox()];
    await show(new Toolbar({ content: [select, box] }));
    select.focus();
    // The down key leaves the focus on the select, which needs it to change its value, and only
    // the right key moves on to the check box.
    expect((['ARROW_DOWN', 'ARROW_RIGHT'] as const).map(focusAfter)).toEqual(
      [select, box].map((control) => control.getFocusDomRef()?.id),
    );
  });

  it('leads arrow keys past what cannot take the focus, and stops at its ends', async () => {
    const content = [new Button('a'), new Text(), new Button({ enabled: false }), new Button('b')];
    await show(new Toolbar({ content }));
    content[0].focus();
    // From a, left stays at the start, right skips the text and the disabled button to reach b,
    // down stays at the end, and up returns to a.
    expect(
      (['ARROW_LEFT', 'ARROW_RIGHT', 'ARROW_DOWN', 'ARROW_UP'] as const).map(focusAfter),
    ).toEqual(['a', 'b', 'b', 'a']);
  });

  // An arrow leaves the field only when the caret can go no further that way: left at 0, or right
  // at 4, the length of 'text'. A selection from 0 to 4 keeps the focus on left although it starts
  // at 0, since that key first has to collapse it.
  it.each<[number, number, KeyName, string]>([
    [2, 2, 'ARROW_LEFT', 'field-inner'],
    [0, 0, 'ARROW_LEFT', 'a'],
    [0, 0, 'ARROW_RIGHT', 'field-inner'],
    [0, 4, 'ARROW_LEFT', 'field-inner'],
    [4, 4, 'ARROW_RIGHT', 'b'],
  ])(
    'with the selection %i to %i in a field, %s leads to %s',
    async (start, end, name, expected) => {
      await show(
        new Toolbar({
          content: [new Button('a'), new Input('field', { value: 'text' }), new Button('b')],
        }),
      );
      byId('field-inner').focus();
      (byId('field-inner') as HTMLInputElement).setSelectionRange(start, end);
      expect(focusAfter(name)).toBe(expected);
    },
  );

  it('is pressed as a whole while it is active, but not through a child that is pressed itself', async () => {
    const pressed = vi.fn();
    await show(
      new Toolbar('t', {
        active: true,
        press: pressed,
        content: [new Text('text'), new Button('b')],
      }),
    );
    // The button handles this press itself, so the toolbar's handler must not hear of it; the one
    // on the text does reach the toolbar, with the text as its source.
    press('b');
    press('text');
    expect([byId('t').hasAttribute('role'), byId('t').classList.contains('kawMTBFocused')]).toEqual(
      [false, true],
    );
    // The toolbar has been marked as focused by the press before, so the key names the toolbar
    // itself as the source.
    key('ENTER');
    expect(pressed.mock.calls.map(([event]) => event.getParameter('srcControl').getId())).toEqual([
      'text',
      't',
    ]);
  });

  it('disables its content, and is one group of fast navigation also as a copy', async () => {
    const copy = new Toolbar('t', { enabled: false, content: new Button('b') }).clone('copy');
    await show(copy);
    expect([byId('b-copy').hasAttribute('disabled'), byId('t-copy').getAttribute('role')]).toEqual([
      true,
      'toolbar',
    ]);
    // The mark for fast navigation is held as custom data; a length of 1 shows that cloning does
    // not add it a second time.
    expect([
      byId('t-copy').getAttribute('data-kaw-ui-fastnavgroup'),
      copy.getCustomData().length,
    ]).toEqual(['true', 1]);
  });

  it("refuses a toolbar's layout data for a spacer", () => {
    // The layout data is dropped with a warning instead of an exception, so the spacer ends up
    // with none.
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const spacer = new ToolbarSpacer({ layoutData: new OverflowToolbarLayoutData() });
    expect([spacer.getLayoutData(), warning.mock.calls.length]).toEqual([null, 1]);
  });
});
