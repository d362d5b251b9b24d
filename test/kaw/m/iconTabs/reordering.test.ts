import { expect, it, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import { key, mouse, press, type Target } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { rows, rowTexts, showBar } from './tabs.ts';

const REORDER = { enableTabReordering: true, maxNestingLevel: 1 };
const CTRL = { ctrlKey: true };
const PLACES = { before: 10, on: 50, after: 90 };

function drag(from: Target, place: keyof typeof PLACES, to: Target): void {
  const point = { clientX: PLACES[place], clientY: PLACES[place] };
  mouse('dragstart', from);
  if (mouse('dragover', to, point).defaultPrevented) {
    mouse('drop', to, point);
  } else {
    mouse('dragend', from);
  }
}

function useRTL(isRTL: boolean): void {
  vi.spyOn(Localization, 'getRTL').mockReturnValue(isRTL);
}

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

  expect([outline(), document.activeElement]).toEqual([after, element]);
  expect(element.getAttribute('aria-posinset')).toBe(String(after.indexOf('b') + 1));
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

  expect(await move(0, 'ARROW_UP')).toEqual(['abc(xyz)d', 'cxyzd']);
  expect(await move(3, 'ARROW_DOWN')).toEqual(['abc(xyz)d', 'cxyzd']);
  expect(await move(3, 'HOME')).toEqual(['abc(zxy)d', 'czxyd']);
  expect(await move(0, 'ARROW_DOWN')).toEqual(['abdc(zxy)', 'dczxy']);
});
