/*
 * Checks the moving of tabs by drag and by Ctrl with a key, within the strip, within a list and
 * between the two. Each case compares the outline, which shows order and nesting, with what the
 * strip or the rows display. Several checks run before platform.flush, so the elements must
 * already have moved by then. Drags need the nesting limit and the bar's own tabs respected, and
 * key moves stay among siblings.
 */
import { expect, it, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import { key, mouse, press, type Target } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { parse, rows, rowTexts, showBar } from './tabs.ts';

const REORDER = { enableTabReordering: true, maxNestingLevel: 1 };
const CTRL = { ctrlKey: true };
/**
 * The same number serves as x and y, so a drag need not know whether its target lies in the strip
 * or in a list.
 */
const PLACES = { before: 10, on: 50, after: 90 };

function drag(from: Target, place: keyof typeof PLACES, to: Target): void {
  const point = { clientX: PLACES[place], clientY: PLACES[place] };
  mouse('dragstart', from);
  // As in a browser, a drop follows only where dragover was cancelled; a refused target leaves
  // just the dragend at the source.
  if (mouse('dragover', to, point).defaultPrevented) {
    mouse('drop', to, point);
  } else {
    mouse('dragend', from);
  }
}

function useRTL(isRTL: boolean): void {
  vi.spyOn(Localization, 'getRTL').mockReturnValue(isRTL);
}

// Before and after swap sides in RTL, so the left edge of c puts a behind it: 'bca'. A drop on a
// tab nests only if the level allows it; at level 0, a lands after b instead.
it.each([
  ['a', 'before', 'c', 1, false, 'bac'],
  ['a', 'after', 'c', 1, false, 'bca'],
  ['c', 'before', 'a', 1, false, 'cab'],
  ['a', 'before', 'c', 1, true, 'bca'],
  ['a', 'on', 'c', 1, false, 'bc(a)'],
  ['a', 'on', 'a', 1, false, 'abc'],
  ['a', 'on', 'b', 0, false, 'bac'],
] as const)('drops %s %s %s, nesting %i, RTL %s', async (from, place, to, level, isRTL, after) => {
  useRTL(isRTL);
  const { tab, outline, strip, state } = await showBar('abc', {
    ...REORDER,
    maxNestingLevel: level,
  });
  expect(tab(from).getDomRef()?.getAttribute('draggable')).toBe('true');
  drag(tab(from), place, tab(to));

  // A nested tab leaves the strip, so 'bc(a)' is expected there as 'b c'.
  expect([outline(), strip()]).toEqual([after, [...after.replace('(a)', '')].join(' ')]);
  await platform.flush();
  expect(state()).toEqual(['a', after.includes('(') ? 'c' : 'a', 'about a']);
});

it('drags within a list and out of it, but not too deep nor into another bar', async () => {
  const other = await showBar('pq', REORDER);
  const { tab, outline } = await showBar('ab(xyz)', REORDER);
  drag(tab('a'), 'after', other.tab('p'));
  press(tab('b').getDomRef('expandIcon'));
  await platform.flush();

  // Both drags are refused: x below y would be a second level of nesting, and b cannot go into its
  // own list.
  drag(rows()[0], 'on', rows()[1]);
  drag(tab('b'), 'after', rows()[1]);
  expect([outline(), other.outline()]).toEqual(['ab(xyz)', 'pq']);
  drag(rows()[0], 'before', rows()[2]);
  expect([outline(), rowTexts()]).toEqual(['ab(yxz)', 'yxz']);
  await platform.flush();
  press(tab('b').getDomRef('expandIcon'));
  await platform.flush();
  drag(rows()[2], 'before', tab('a'));
  await platform.flush();
  expect([outline(), rowTexts()]).toEqual(['zab(yx)', '']);
});

it('opens the overflow under a drag that rests on it, unless the selected tab is dragged', async () => {
  const { tab, more } = await showBar('abcd', REORDER, 250);
  const rest = async (dragged: string) => {
    vi.useFakeTimers();
    mouse('dragstart', tab(dragged));
    mouse('dragover', more);
    vi.advanceTimersByTime(1000);
    mouse('dragend', tab(dragged));
    // Pending timers run out before the real clock returns, so that nothing from one drag is left
    // for the next.
    vi.runOnlyPendingTimers();
    vi.useRealTimers();
    await platform.flush();
    return rowTexts();
  };
  expect([await rest('a'), await rest('b')]).toEqual(['', 'cd']);
});

it.each([
  ['ARROW_RIGHT', false, 'acbd'],
  ['ARROW_RIGHT', true, 'bacd'],
  ['HOME', false, 'bacd'],
  ['END', false, 'acdb'],
] as const)('moves a tab of the strip with %s, RTL %s', async (name, isRTL, after) => {
  useRTL(isRTL);
  const { tab, outline } = await showBar('abcd', REORDER);
  const element = tab('b').getDomRef()!;
  element.focus();
  key(name, element, CTRL);

  // The element is moved rather than replaced, so it keeps the focus while its position is
  // renumbered: 'acbd' makes b the third.
  expect([outline(), document.activeElement]).toEqual([after, element]);
  expect(element.getAttribute('aria-posinset')).toBe(String(after.indexOf('b') + 1));
});

it('moves tabs among their siblings without a rendering', async () => {
  const { bar, header, tab, outline, strip, state } = await showBar('a|b(xyz)c', REORDER);
  const rendered = vi.fn();
  press(tab('b').getDomRef('expandIcon'));
  await platform.flush();
  // The delegates are added once the list is open, so its first rendering does not count.
  for (const control of [bar, header, tab('b')._popover!.list]) {
    control.addEventDelegate({ onAfterRendering: rendered });
  }

  key('END', rows()[0], CTRL);
  expect(rows().map((row) => row.textContent + row.getAttribute('aria-posinset'))).toEqual([
    'y1',
    'z2',
    'x3',
  ]);
  key('ESCAPE');
  await platform.flush();
  drag(tab('a'), 'after', tab('c'));
  key('ARROW_LEFT', undefined, CTRL);
  await platform.flush();
  expect([outline(), strip(), state()]).toEqual(['|b(yzx)ac', '| b a c', ['a', 'a', 'about a']]);
  expect(rendered).not.toHaveBeenCalled();
});

it('passes over invisible tabs, and backwards over those in the overflow', async () => {
  const { tab, outline } = await showBar('aibcd', REORDER, 250);
  tab('i').setVisible(false);
  await platform.flush();
  tab('a').focus();

  const outlines = (['ARROW_RIGHT', 'ARROW_RIGHT', 'ARROW_LEFT'] as const).map((name) => {
    key(name, undefined, CTRL);
    return outline();
  });
  // The first step takes a past i and b at once. The second puts it behind c, which is in the
  // overflow, so the way back passes c and b together and ends at 'iabcd'.
  expect(outlines).toEqual(['ibacd', 'ibcad', 'iabcd']);
});

it('keeps a row out of the group before it, and the rows of sub-tabs below their tab', async () => {
  const { tab, more, outline } = await showBar('abc(x)d(iyz)', REORDER, 250);
  tab('i').setVisible(false);
  tab('y').addItem(parse('p')[0]);
  tab('z').addItem(parse('q')[0]);
  await platform.flush();
  press(more);
  await platform.flush();
  // Row 3 is y, the first visible tab below d. With only the invisible i before it, it stays put
  // instead of joining x below c.
  key('ARROW_UP', rows()[3], CTRL);
  expect([outline(), rowTexts()]).toEqual(['abc(x)d(iy(p)z(q))', 'cxdypzq']);

  key('ESCAPE');
  await platform.flush();
  tab('a').destroy();
  tab('b').destroy();
  await platform.flush();
  press(tab('d').getDomRef('expandIcon'));
  await platform.flush();
  // y takes its sub-tab p along, below z and q, so the next plain arrow leads from y to p.
  key('ARROW_DOWN', rows()[0], CTRL);
  key('ARROW_DOWN');
  expect([rowTexts(), document.activeElement?.textContent]).toEqual(['zqyp', 'p']);
});

it('moves rows with their sub-tabs, among their siblings only', async () => {
  const { more, outline } = await showBar('abc(xyz)d', REORDER, 250);
  press(more);
  await platform.flush();
  const move = async (row: number, name: 'HOME' | 'ARROW_UP' | 'ARROW_DOWN') => {
    const element = rows()[row];
    element.focus();
    key(name, element, CTRL);
    await platform.flush();
    expect(document.activeElement).toBe(element);
    return [outline(), rowTexts()];
  };

  // c is the first row and does not move up past b, which is in the strip. z, at row 3, is the
  // last below c and does not move down past d, but HOME takes it before x.
  expect(await move(0, 'ARROW_UP')).toEqual(['abc(xyz)d', 'cxyzd']);
  expect(await move(3, 'ARROW_DOWN')).toEqual(['abc(xyz)d', 'cxyzd']);
  expect(await move(3, 'HOME')).toEqual(['abc(zxy)d', 'czxyd']);
  expect(await move(0, 'ARROW_DOWN')).toEqual(['abdc(zxy)', 'dczxy']);
});
