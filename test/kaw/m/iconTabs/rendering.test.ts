/*
 * Checks what the tab strip and its lists put into the document: roles, positions, labels, density
 * class and list width. The cases set up a bar or a header, then read attributes from the DOM,
 * following id references to the texts behind them. Spies that steer the rendering are installed
 * before the controls are placed, so that the first rendering already sees them.
 */
import { expect, it, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import { IconTabHeader } from '../../../../src/kaw/m/IconTabHeader.ts';
import { IconTabSeparator } from '../../../../src/kaw/m/IconTabSeparator.ts';
import { Toolbar } from '../../../../src/kaw/m/Toolbar.ts';
import { press } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { parse, place, rows, showBar } from './tabs.ts';

/** What a screen reader finds behind the ids of an attribute. */
function read(element: Element | null, attribute: string): (string | undefined)[] {
  // A missing attribute gives an empty list, while an id without an element gives undefined, so a
  // dangling reference shows up in the comparison.
  const ids = element?.getAttribute(attribute)?.split(' ') ?? [];
  return ids.map((id) => document.getElementById(id)?.textContent);
}

it('describes the strip and counts only its visible tabs', async () => {
  const ariaTexts = { headerLabel: 'Steps', headerDescription: 'Of the order' };
  const { header, tab } = await showBar('a|ib(x)', { ariaTexts });
  tab('i').setVisible(false);
  header.addItem(new IconTabSeparator({ icon: 'kaw-icon://decline' }));
  await platform.flush();
  const head = header.getDomRef('head')!;
  // Absent attributes drop out of the joined text, so a plain separator yields just its role. With
  // i invisible, b is 2 of 2, and separators do not count.
  const items = [...head.children].map((item) =>
    ['role', 'aria-posinset', 'aria-setsize', 'aria-label']
      .flatMap((name) => item.getAttribute(name) ?? [])
      .join(' '),
  );

  expect(items).toEqual(['tab 1 2', 'separator', 'tab 2 2', 'img Next step']);
  expect([header.getDomRef()?.getAttribute('aria-label'), read(head, 'aria-describedby')]).toEqual([
    'Steps',
    ['Of the order', expect.stringContaining('subtabs')],
  ]);
});

it.each([
  [false, 'x (5)'],
  [true, '(5) x'],
])('labels a row by its text and the meaning of its colour, RTL %s', async (isRTL, text) => {
  vi.spyOn(Localization, 'getRTL').mockReturnValue(isRTL);
  const { tab } = await showBar('a(x)');
  tab('x').setCount('5').setIconColor('Critical');
  press(tab('a').getDomRef('expandIcon'));
  await platform.flush();
  expect(read(rows()[0], 'aria-labelledby')).toEqual([text, 'Critical']);
});

// Inherit follows the class set on the bar around the header, while Compact and Cozy decide for
// themselves whatever that class is.
it.each([
  ['Compact', '', true],
  ['Inherit', '', false],
  ['Inherit', 'kawUiSizeCompact', true],
  ['Cozy', 'kawUiSizeCompact', false],
] as const)('in the density %s below "%s" is compact: %s', async (tabDensityMode, outer, is) => {
  const { bar, header } = await showBar('a', { tabDensityMode });
  bar.addStyleClass(outer).rerender();
  expect(header.getDomRef()?.classList.contains('kawUiSizeCompact')).toBe(is);
});

it('in a tool header keeps an invisible selection, and has lists as wide as their tabs', async () => {
  const header = new IconTabHeader({ items: parse('a(x)b'), selectedKey: 'b' });
  const toolbar = new Toolbar({ content: header });
  vi.spyOn(header, '_isInsideToolHeader').mockReturnValue(true);
  await place(toolbar);
  const [first, second] = header.getTabFilters();
  second.setVisible(false);
  await platform.flush();
  press(first.getDomRef('expandIcon'));
  await platform.flush();

  const popover = document.querySelector<HTMLElement>('.kawMITBFilterPopoverInToolHeader');
  // The key stays 'b' although its tab is invisible, where a header in a bar would move on to a
  // visible tab.
  expect([header.getSelectedKey(), popover?.style.minWidth]).toEqual(['b', '100px']);
});
