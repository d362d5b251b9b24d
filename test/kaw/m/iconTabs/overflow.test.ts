/*
 * Checks how a strip too narrow for its tabs shares them with the overflow lists, and how focus,
 * selection and badges follow. Bars come from outlines such as 'abc(x)d', where brackets hold the
 * sub-tabs of the tab before them. Awaiting platform.flush lets an action take effect; without it,
 * the next action meets the state in between.
 */
import { expect, it, vi } from 'vitest';
import { BadgeCustomData } from '../../../../src/kaw/m/BadgeCustomData.ts';
import type { IconTabFilter } from '../../../../src/kaw/m/IconTabFilter.ts';
import { InvisibleMessage } from '../../../../src/kaw/ui/core/InvisibleMessage.ts';
import Device from '../../../../src/kaw/ui/Device.ts';
import { key, press } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { rows, rowTexts, showBar } from './tabs.ts';

// Four tabs just fit into 400 px; at 399, d gives way to More. A selected e displaces c and d, and
// a selected x keeps its parent d in the strip. With StartAndEnd the numbers count hidden tabs per
// side: of seven at 300 px, c and d stay between +2 and +3.
it.each([
  ['End', 'abcd', 'a', 0, 'a b c d'],
  ['End', 'abcd', 'a', 400, 'a b c d'],
  ['End', 'abcd', 'a', 399, 'a b c More'],
  ['End', 'abcde', 'e', 350, 'a b e More'],
  ['End', 'abc|d(x)', 'x', 350, 'a | d More'],
  ['End', 'ab|cd', 'a', 350, 'a b More'],
  ['StartAndEnd', 'abcdef', 'a', 350, 'a b c +3'],
  ['StartAndEnd', 'abcdef', 'f', 350, '+3 d e f'],
  ['StartAndEnd', 'abcd|e', 'd', 350, '+3 d | e'],
  ['StartAndEnd', 'abcdefg', 'd', 300, '+2 c d +3'],
  ['StartAndEnd', 'abcdef', 'c', 300, '+1 b c +3'],
] as const)(
  '%s: %s at %s in %i px',
  async (tabsOverflowMode, outline, selectedKey, width, shown) => {
    const { strip } = await showBar(outline, { tabsOverflowMode, selectedKey }, width);
    expect(strip()).toBe(shown);
  },
);

it('brings a tab that is chosen in the overflow into the strip, with the focus', async () => {
  const { tab, strip, state, more } = await showBar('abc(x)d', {}, 250);
  tab('b').focus();
  key('ARROW_RIGHT');
  expect(document.activeElement).toBe(more.getDomRef());
  key('ARROW_RIGHT');
  await platform.flush();
  expect(rowTexts()).toBe('cxd');
  // Positions count among siblings, strip included: c is third after a and b, x is first below c.
  expect(rows().map((row) => row.getAttribute('aria-posinset'))).toEqual(['3', '1', '4']);

  press(rows()[1]);
  await platform.flush();
  expect([strip(), state()]).toEqual(['a c More', ['x', 'c', 'about x']]);
  expect(document.activeElement).toBe(tab('c').getDomRef());
});

it('lists the tabs of the strip too on a phone', async () => {
  Device.system.phone = true;
  const { tab, more } = await showBar('abcd', {}, 250);
  press(more);
  await platform.flush();
  expect(rowTexts()).toBe('abcd');

  press(document.querySelector('.kawMITBFilterPopover button'));
  await platform.flush();
  expect([rowTexts(), document.activeElement]).toEqual(['', tab('a').getDomRef()]);
});

it('opens a list again that is still closing, and keeps no rows of a closed one', async () => {
  const { more } = await showBar('abcd', {}, 250);
  press(more);
  await platform.flush();
  key('ESCAPE');
  // No flush follows the ESCAPE, so this press comes before the closing is over.
  press(more);
  await platform.flush();
  expect(document.activeElement).toBe(rows()[0]);

  press(more);
  key('ESCAPE', rows()[0]);
  await platform.flush();
  expect(more._popover?.list.getItems()).toEqual([]);
});

it('tells of badges that are out of sight, until their tab has been selected for a while', async () => {
  const { header, tab, more } = await showBar('ab(x)c(y)d', {}, 250);
  const announce = vi
    .spyOn(InvisibleMessage.getInstance(), 'announce')
    .mockImplementation(() => {});
  const hasBadge = (owner: IconTabFilter) =>
    !!owner.getDomRef()?.querySelector('.kawMBadgeIndicator:not(.kawMBadgeAnimationRemove)');
  const badges = () => [tab('b'), more].map(hasBadge);

  // y sits below c, which is in the overflow, so More carries its badge; x sits below b, which is
  // in the strip, so b does.
  tab('y').addCustomData(new BadgeCustomData());
  expect(badges()).toEqual([false, true]);
  tab('x').addCustomData(new BadgeCustomData());
  header.rerender();
  expect(badges()).toEqual([true, true]);

  // The fake clock must be in place before the selection starts the delay, which ends at exactly
  // 3000 ms.
  vi.useFakeTimers();
  header.setSelectedKey('x');
  vi.advanceTimersByTime(2999);
  expect(badges()).toEqual([true, true]);
  vi.advanceTimersByTime(1);
  expect(badges()).toEqual([false, true]);

  tab('a').addCustomData(new BadgeCustomData());
  expect(tab('a').getDomRef()?.getAttribute('aria-labelledby')).toContain(tab('a').getId('badge'));
  expect(
    announce.mock.calls.map(([text]) => text.replace('There is news in the tab ', '')),
  ).toEqual(['y under More', 'x under b', 'a']);
});
