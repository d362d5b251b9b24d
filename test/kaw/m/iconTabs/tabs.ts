/** Tab bars for tests, on a desktop. A tab's key is also its text; every item of a strip is 100 px wide. */
import { beforeEach, onTestFinished, vi } from 'vitest';
import { IconTabBar } from '../../../../src/kaw/m/IconTabBar.ts';
import { IconTabFilter } from '../../../../src/kaw/m/IconTabFilter.ts';
import { IconTabSeparator } from '../../../../src/kaw/m/IconTabSeparator.ts';
import tabTree, { type TabItem } from '../../../../src/kaw/m/iconTabs/tabTree.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import Device from '../../../../src/kaw/ui/Device.ts';
import Geometry from '../../../../src/kaw/ui/dom/Geometry.ts';
import { platform } from '../../../support/platform.ts';

/**
 * Counted once for each overflow button that is visible, when the strip is measured in showBar.
 */
const BUTTON_WIDTH = 50;

// Vitest runs the function returned here after each test, so what is changed below lasts for one
// test.
beforeEach(() => {
  // Taken before the spy is set: the mock falls back to it for other elements, and would call
  // itself without end if it asked Geometry.boxOf instead.
  const { boxOf } = Geometry;
  // A copy, because Object.assign below writes into the shared object itself.
  const system = { ...Device.system };
  Object.assign(Device.system, { phone: false, desktop: true });
  vi.spyOn(Geometry, 'boxOf').mockImplementation((element) =>
    element.matches('.kawMITBItem, .kawMITBSelectItem')
      ? { x: 0, y: 0, width: 100, height: 100 }
      : boxOf(element),
  );
  return () => {
    Object.assign(Device.system, system);
    vi.restoreAllMocks();
    vi.useRealTimers();
  };
});

/** "a|b(xy)" is the tab a, a separator, and the tab b with two sub-tabs. */
export function parse(outline: string): TabItem[] {
  // For "a|b(xy)" the matches are "a", "|" and "b" with "xy" below it. The brackets take word
  // characters alone, so an outline has one level of sub-tabs. A tab without brackets gets '' and
  // so an empty list, which ends the recursion.
  return [...outline.matchAll(/([\w|])(?:\((\w*)\))?/g)].map(([, key, below = '']) =>
    key === '|'
      ? new IconTabSeparator()
      : new IconTabFilter({
          key,
          text: key,
          items: parse(below),
          content: new Text({ text: `about ${key}` }),
        }),
  );
}

export function outlineOf(items: TabItem[]): string {
  // The way back from parse: sub-tabs are written in brackets, and "(…)" is left out for a tab
  // without a list.
  const write = (tab: IconTabFilter) =>
    tab.getKey() + (tab._hasList() ? `(${outlineOf(tabTree.itemsOf(tab))})` : '');
  return items.map((item) => (tabTree.isFilter(item) ? write(item) : '|')).join('');
}

export async function place<Placed extends Control>(control: Placed): Promise<Placed> {
  control.placeAt(document.body.appendChild(document.createElement('div')));
  // Registered before the wait, so that the control is also destroyed when the flush fails.
  onTestFinished(() => control.destroy());
  await platform.flush();
  return control;
}

export async function showBar(outline: string, settings: Settings<IconTabBar> = {}, width = 0) {
  const events: string[] = [];
  const bar = new IconTabBar({ items: parse(outline), ...settings });
  bar.attachSelect((event) =>
    events.push(`${event.getParameter('previousKey')}>${event.getParameter('key')}`),
  );
  const header = (await place(bar))._getIconTabHeader();
  const texts = (selector: string) =>
    Array.from(bar.getDomRef()!.querySelectorAll(selector), (each) => each.textContent || '|');

  // Read anew at each access, as buttons come and go while the strip is laid out. With a width of
  // 300 and one visible button it gives 250; with the default 0 it stays 0.
  Object.defineProperty(header.getDomRef('head'), 'offsetWidth', {
    get: () => width && width - BUTTON_WIDTH * texts('.kawMITHOverflowVisible').length,
  });
  // The first layout ran before the width above was in place, so the strip is filled once more.
  header._setItemsForStrip();
  return {
    bar,
    header,
    events,
    tab: (key: string) => header._findItemByKey(key)!,
    more: header._overflow.getButton('end'),
    outline: () => outlineOf(tabTree.itemsOf(header)),
    // Characters outside printable ASCII, such as those of icon fonts, are taken out before the
    // texts are joined.
    strip: () =>
      texts('.kawMITBItem:not([hidden])')
        .map((text) => text.replace(/[^ -~]/g, ''))
        .join(' '),
    /** The key, the marked tab of the strip, and the content. */
    state: () => [
      bar.getSelectedKey(),
      texts('.kawMITBSelected[aria-selected="true"] .kawMITBText').join(),
      bar.getDomRef('content')!.textContent,
    ],
  };
}

/** Of the open list. */
export function rows(): HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>('li.kawMITBSelectItem')];
}

export function rowTexts(): string {
  return rows()
    .map((row) => row.textContent || '|')
    .join('');
}
