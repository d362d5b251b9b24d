/*
 * Runs an object header through its classic and its responsive layout and reads the result from
 * the page. Each test builds the header with show, which waits for the rendering, and the query
 * helpers then work on that one shared header. The responsive layout also depends on the kind of
 * device and the size of the window, which are global, so useScreen changes them and the clean-up
 * puts them back.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../src/kaw/base/Log.ts';
import { Button } from '../../../src/kaw/m/Button.ts';
import { IconTabBar } from '../../../src/kaw/m/IconTabBar.ts';
import { IconTabFilter } from '../../../src/kaw/m/IconTabFilter.ts';
import { ObjectAttribute } from '../../../src/kaw/m/ObjectAttribute.ts';
import { ObjectHeader } from '../../../src/kaw/m/ObjectHeader.ts';
import { ObjectMarker } from '../../../src/kaw/m/ObjectMarker.ts';
import { ObjectNumber } from '../../../src/kaw/m/ObjectNumber.ts';
import { ObjectStatus } from '../../../src/kaw/m/ObjectStatus.ts';
import { ProgressIndicator } from '../../../src/kaw/m/ProgressIndicator.ts';
import { Text } from '../../../src/kaw/m/Text.ts';
import type { Settings } from '../../../src/kaw/ui/base/declared.ts';
import Device from '../../../src/kaw/ui/Device.ts';
import { key, press } from '../../support/gestures.ts';
import { platform } from '../../support/platform.ts';

const { innerWidth, innerHeight } = window;
/**
 * A copy, because useScreen overwrites the flags in the device object itself.
 */
const system = { ...Device.system };
let header: ObjectHeader;

async function show(settings: Settings<ObjectHeader>): Promise<void> {
  header = new ObjectHeader({ title: 'Order', ...settings }).placeAt('content');
  await platform.flush();
}

async function useScreen(
  kind: 'phone' | 'tablet' | 'desktop',
  width: number,
  height = 900,
): Promise<void> {
  // Exactly one flag is set, and before the resize, so that a header already on the page meets the
  // new kind and the new size together.
  Object.assign(Device.system, { phone: false, tablet: false, desktop: false, [kind]: true });
  await resize(width, height);
}

/** The device tells of a turn with a delay. */
async function resize(width: number, height: number): Promise<void> {
  if (width !== window.innerWidth || height !== window.innerHeight) {
    platform.resize(width, height);
    await platform.clock.advance(60);
  }
}

const all = (selector: string) => [...header.getDomRef()!.querySelectorAll(selector)];
const attributes = (...texts: string[]) => texts.map((text) => new ObjectAttribute({ text }));
const markers = () => [new ObjectMarker({ type: 'Flagged' })];
const catchWarnings = () => vi.spyOn(Log, 'warning').mockImplementation(() => {});

afterEach(async () => {
  // The header goes first, so that it no longer reacts when the device and the window change back.
  header.destroy();
  Object.assign(Device.system, system);
  await resize(innerWidth, innerHeight);
  vi.restoreAllMocks();
});

describe('the classic layout', () => {
  const rows = () =>
    all('.kawMOHAttrRow').map((row) => [...row.children].map((cell) => cell.className));

  it('pairs attributes and statuses that have something to show', async () => {
    const warning = catchWarnings();
    await show({
      attributes: attributes('', 'A'),
      markers: markers(),
      firstStatus: new ObjectStatus({ text: 'Hidden', visible: false }),
      secondStatus: new ObjectStatus({ text: 'Open' }),
      statuses: [new Button('stray'), new ObjectStatus(), new ProgressIndicator()],
    });
    // The marker, the status "Open" and the progress indicator have something to show, and so does
    // the attribute "A", which makes three rows. The hidden and the empty status drop out
    // silently, whereas the button, which is no status, is warned about.
    expect(rows()).toEqual([
      ['kawMOHAttr', 'kawMOHStatusFixedWidth kawMObjStatusMarker'],
      ['kawMOHStatus'],
      ['kawMOHAttr', 'kawMOHStatusFixedWidth'],
    ]);
    expect(warning.mock.calls.map(([text]) => text)).toEqual([
      expect.stringContaining('kaw.m.Button with id "stray"'),
    ]);
    expect(
      document.getElementById(all('[role=region]')[0].getAttribute('aria-labelledby')!)!
        .textContent,
    ).toBe('Order');
  });

  it.each([false, true])(
    'shows an attribute that it had left out (responsive: %s)',
    async (responsive) => {
      const [attribute] = attributes('A');
      await show({ responsive, attributes: [attribute] });
      attribute.setText('');
      header.invalidate();
      await platform.flush();
      expect(attribute.getDomRef()).toBeNull();

      // The attribute has no element on the page now, so its new text can appear only if the
      // header renders again, and this time nothing invalidates the header by hand.
      attribute.setText('B');
      await platform.flush();
      expect(attribute.getDomRef()?.textContent).toBe('B');
    },
  );

  it('has title, number and first attribute only when condensed', async () => {
    await show({
      condensed: true,
      intro: 'Intro',
      number: '7',
      attributes: attributes('A', 'B'),
      statuses: [new ObjectStatus({ text: 'Open' })],
    });
    expect(all('.kawMOHC.kawMOHBgSolid.kawContrastPlus')[0].textContent).toBe('Order7A');
  });

  it.each([
    [1, 1],
    [2, 0],
  ])('sets off %i additional numbers by %i separators', async (count, marks) => {
    await show({
      additionalNumbers: Array.from({ length: count }, () => new ObjectNumber()),
      numberTextDirection: 'RTL',
    });
    // The text direction set on the header has to reach each additional number. A single number
    // also brings a separator and a class of its own, so the same figure is expected for both.
    const selectors = [
      '.additionalOHNumberDiv > [dir=rtl]',
      '.additionalOHNumberSeparatorDiv',
      '.kawMOHOnlyANumber',
    ];
    expect(selectors.map((selector) => all(selector).length)).toEqual([count, marks, marks]);
  });
});

describe('the responsive layout', () => {
  // These are 81 characters with spaces after the 49th and the 79th, so a cut at a word leaves 49
  // or 79 of them.
  const long = `${'x'.repeat(49)} ${'y'.repeat(29)} z`;

  // A long title is cut at a word, after 79 characters on the tablet and 49 on the phone. With
  // markers its last word stands outside the wrappable part, as "4711" does, while "Order A" is
  // kept whole outside it.
  it.each<['phone' | 'tablet', string, boolean, string, string]>([
    ['tablet', long, false, `${long.slice(0, 79)}...`, ''],
    ['tablet', long.slice(0, 79), false, long.slice(0, 79), ''],
    ['phone', long, false, `${'x'.repeat(49)}...`, ''],
    ['tablet', long, true, `${'x'.repeat(49)} `, `${'y'.repeat(29)}...`],
    ['tablet', 'Sales Order 4711', true, 'Sales Order ', '4711'],
    ['tablet', 'Order A', true, '', 'Order A'],
    ['tablet', 'Order', true, '', 'Order'],
  ])('on a %s divides "%s" (markers: %s)', async (kind, title, isMarked, wrappable, rest) => {
    await useScreen(kind, 700);
    await show({ responsive: true, title, markers: isMarked ? markers() : [] });
    expect([
      header.getDomRef('titletxtwrap')!.textContent,
      header.getDomRef('txt')!.textContent,
    ]).toEqual([wrappable, wrappable + rest]);
  });

  it('deals the states into the columns that the screen has room for', async () => {
    const columns = () => all('.kawMOHRStates > div').map((column) => column.textContent);
    await useScreen('desktop', 1200);
    await show({
      responsive: true,
      attributes: attributes(...'ABCD'),
      statuses: [new ObjectStatus({ text: 'E' })],
    });
    // Five states go into three columns as 2, 2 and 1, and into two as 3 and 2, so the earlier
    // columns fill first.
    expect(columns()).toEqual(['AB', 'CD', 'E']);

    await useScreen('desktop', 700);
    expect(columns()).toEqual(['ABC', 'DE']);

    header.destroyAttributes().addAttribute(attributes('A')[0]);
    await useScreen('desktop', 1200);
    expect([columns(), all('.kawMOHRStatesOneOrThree').length]).toEqual([['A', 'E'], 0]);

    // The same two states move from two columns into one, although the width stays at 1200.
    header.setFullScreenOptimized(true);
    await platform.flush();
    expect([columns(), all('.kawMOHRStatesOneOrThree').length]).toEqual([['AE'], 1]);
  });

  it('takes the header of a tab bar in, for as long as it has the bar', async () => {
    const items = [...'ABC'].map(
      (text) => new IconTabFilter({ key: text, text, content: [new Text({ text: `in ${text}` })] }),
    );
    const bar = new IconTabBar({ items, selectedKey: 'B' });
    const tabs = bar._getIconTabHeader();
    await show({ responsive: true, headerContainer: bar });
    // The tabs stand in the header's own part of the markup and the rest of the bar follows as the
    // next element, so one control is drawn in two places.
    expect([header._iCountVisTabs, all('.kawMOHRNoBorder > .kawMOHRTabsITB > *')]).toEqual([
      3,
      [tabs.getDomRef()],
    ]);
    expect(all('.kawMOHR + .kawMITB')[0].textContent).toBe('in B');

    press(items[2]);
    await platform.flush();
    expect(bar.getDomRef()!.textContent).toBe('in C');

    // No item has this key, so the first one is selected. The upper case must reach the tabs
    // although they stand outside the bar's own element.
    bar.setSelectedKey('unknown').setUpperCase(true);
    await platform.flush();
    expect(all('.kawMITBTextUpperCase .kawMITBSelected')).toEqual([items[0].getDomRef()]);

    bar.placeAt('content');
    await platform.flush();
    expect([bar.getDomRef()!.contains(tabs.getDomRef()), all('.kawMOHRTabs')]).toEqual([true, []]);
    // The bar left the header when it was placed on the page, so destroying the header in the
    // clean-up would not reach it.
    bar.destroy();
  });

  it('warns of a missing title and of a container that it does not know', async () => {
    const warning = catchWarnings();
    await show({ responsive: true, title: '', headerContainer: new Button() });
    // The container is refused while it is being set and the title is missed later, at the
    // rendering, hence this order.
    expect(warning.mock.calls.map(([text]) => text)).toEqual([
      expect.stringMatching(
        /^The control .*Button.* is not supported for aggregation "headerContainer"$/,
      ),
      "The title shouldn't be empty!",
    ]);
  });
});

describe.each([false, true])('presses (responsive: %s)', (responsive) => {
  it('come from the parts that are active', async () => {
    const pressed: string[] = [];
    await show({
      responsive,
      intro: 'Intro',
      icon: 'kaw-icon://flag',
      showTitleSelector: true,
      titlePress: () => pressed.push('title'),
      introPress: () => pressed.push('intro'),
      iconPress: () => pressed.push('icon'),
      titleSelectorPress: () => pressed.push('selector'),
    });
    const pressAll = () => {
      for (const part of [
        responsive ? 'titletxtwrap' : 'titleText',
        'intro',
        'img',
        'titleArrow',
      ]) {
        press(header.getDomRef(part));
      }
    };
    pressAll();
    // Nothing but the selector is active yet. The splice hands over the first round and empties
    // the list for the second.
    expect(pressed.splice(0)).toEqual(['selector']);

    header.setTitleActive(true).setIntroActive(true).setIconActive(true);
    await platform.flush();
    // One more rendering must neither lose the handlers nor attach them twice, as each press below
    // is expected once. The last two "title" entries come from Enter and Space.
    header.rerender();
    pressAll();
    header.focus();
    key('ENTER');
    key('SPACE');
    expect(pressed).toEqual(['title', 'intro', 'icon', 'selector', 'title', 'title']);
  });

  it('lead to the address of the title, unless it is a script', async () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const link = () => ['href', 'target', 'rel'].map((name) => all('a')[0].getAttribute(name));
    await show({
      responsive,
      titleActive: true,
      titleHref: '/order',
      titleTarget: '_blank',
      titleLevel: 'H3',
    });
    expect([link(), all('h3').length]).toEqual([['/order', '_blank', 'noopener noreferrer'], 1]);

    header.setTitleHref('javascript:go').rerender();
    // The javascript scheme costs the link all three attributes, not just the address.
    expect(link()).toEqual([null, null, null]);
  });
});
