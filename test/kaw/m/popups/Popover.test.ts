/*
 * Checks how a popover picks its side from given spaces, how it is placed from measured boxes, and
 * which events and moves of the focus go with opening and closing. `create` makes a popover with
 * two buttons and a log of its events; `open` also opens it, waits, and empties the log, so a test
 * that starts there sees only what follows. Tests of placing supply the boxes before they open the
 * popover, as it is positioned from them. The last test meets the popover as part of a toolbar.
 */
import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { Dialog } from '../../../../src/kaw/m/Dialog.ts';
import type { PlacementType } from '../../../../src/kaw/m/library.ts';
import { OverflowToolbar } from '../../../../src/kaw/m/OverflowToolbar.ts';
import { OverflowToolbarButton } from '../../../../src/kaw/m/OverflowToolbarButton.ts';
import { OverflowToolbarLayoutData } from '../../../../src/kaw/m/OverflowToolbarLayoutData.ts';
import { Popover } from '../../../../src/kaw/m/Popover.ts';
import PopupInstances from '../../../../src/kaw/m/PopupInstances.ts';
import chooseSide, { type Side } from '../../../../src/kaw/m/popover/chooseSide.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import { key, keyDown, keyUp, mouse, press, tap } from '../../../support/gestures.ts';
import {
  flush,
  focusedId,
  LIFE,
  own,
  page,
  record,
  show,
  supplyBoxes,
  useDevice,
  wait,
} from './page.ts';

/**
 * The given settings are spread last, so they can replace the two buttons. Log entries join the
 * event's name and the opener's id, as in 'beforeOpen opener'.
 */
function create(settings: Settings<Popover> = {}) {
  const content = [new Button('first'), new Button('last')];
  const popover = own(new Popover('p', { content, ...settings }));
  return { popover, log: record(popover, LIFE, 'openBy') };
}

async function open(settings?: Settings<Popover>) {
  const { popover, log } = create(settings);
  popover.openBy(page.opener);
  await flush();
  // Emptied in place, because the recorder goes on writing to this same array.
  log.length = 0;
  return { popover, log, style: popover.getDomRef()!.style };
}

describe('the side', () => {
  // the popover needs 110 pixels on each side
  it.each<[PlacementType, number[], Side, boolean?]>([
    ['Left', [500, 500, 500, 110], 'Left'],
    ['Left', [60, 40, 500, 20], 'Bottom'],
    ['Bottom', [500, 0, 30, 0], 'Top'],
    ['VerticalPreferedTop', [111, 0, 500, 0], 'Top', false],
    ['VerticalPreferredTop', [110, 0, 500, 0], 'Bottom'],
    ['VerticalPreferredBottom', [50, 0, 40, 0], 'Top'],
    ['PreferredTopOrFlip', [110, 0, 110, 0], 'Bottom', true],
    ['PreferredTopOrFlip', [100, 0, 5, 0], 'Top', false],
    ['PreferredRightOrFlip', [0, 100, 0, 105], 'Left', true],
    ['Horizontal', [0, 50, 0, 50], 'Right'],
    ['Auto', [500, 110, 0, 0], 'Right'],
    ['Auto', [500, 109, 0, 0], 'Top'],
    ['Auto', [20, 30, 40, 30], 'Bottom'],
    ['Auto', [30, 30, 30, 30], 'Left'],
  ])('of %s with the spaces %j is %s', (placement, [Top, Right, Bottom, Left], side, isFlipped) => {
    // The popover's 100 and the arrow's 10 make up the 110. `Auto` takes the right with exactly
    // 110, but the top when the right has 109. `PreferredTopOrFlip` wants more than 110 on its
    // preferred side, so with 110 above and below it flips to the bottom. Where nothing fits, the
    // larger space wins: `Auto` with 20, 30, 40 and 30 ends at the bottom.
    const area = { width: 800, height: 600 };
    const popover = { width: 100, height: 100 };
    const room = {
      spaces: { Top, Right, Bottom, Left },
      popover,
      area,
      usable: area,
      arrowOffset: 10,
    };
    const choice = chooseSide(placement, room, false);
    expect([choice?.side, choice?.flip?.isFlipped]).toEqual([side, isFlipped]);

    // With true as the last argument, left and right change places for all placements in the table
    // but `Left`. Top and Bottom have no entry in the map, so the lookup gives undefined and the
    // side itself is expected.
    const mirrored = placement === 'Left' ? side : { Left: 'Right', Right: 'Left' }[side as string];
    expect(chooseSide(placement, room, true)?.side).toBe(mirrored ?? side);
  });
});

describe('placing', () => {
  const size = { width: 200, height: 100 };
  const arrow = { width: 16, height: 16 };
  const at = (x: number, y: number) =>
    supplyBoxes({ opener: { x, y, width: 40, height: 20 }, p: size, 'p-arrow': arrow });

  it.each<[PlacementType, number, string, string]>([
    ['Bottom', 300, '329px', 'kawMPopoverArrUp'],
    ['VerticalPreferredTop', 300, 'bottom 477px', 'kawMPopoverArrDown'],
    ['VerticalPreferredTop', 50, '79px', 'kawMPopoverArrUp'],
    ['PreferredTopOrFlip', 50, '59px', 'kawMPopoverArrUp'],
  ])('%s for an opener at %i starts at %s', async (placement, y, top, arrowClass) => {
    // The opener's middle is at 300 + 20 = 320, so a popover 200 wide starts at 220, and the
    // arrow, 16 wide, at 100 - 8 = 92 within it.
    at(300, y);
    const { popover, style } = await open({ placement });
    const { className, style: arrowStyle } = popover.getDomRef('arrow')!;
    // Above its opener the popover is held by its bottom edge and has no top, hence the second
    // form of the value.
    expect([style.left, style.top || `bottom ${style.bottom}`]).toEqual(['220px', top]);
    expect([className, arrowStyle.left]).toEqual([`kawMPopoverArr ${arrowClass}`, '92px']);
  });

  it('keeps its margin at the edge, and the arrow off the corner', async () => {
    // Centred on the opener, the popover would start at 20 - 100 = -80; the margin makes that 11.
    // The arrow would then belong at 20 - 11 - 8 = 1, and is held at 8.
    at(0, 300);
    const { popover, style } = await open({ placement: 'Bottom', contentWidth: '50%' });
    expect([style.left, popover.getDomRef('arrow')!.style.left]).toEqual(['11px', '8px']);
    expect(popover.getDomRef('cont')!.style.width).toBe(`${window.innerWidth / 2}px`);
  });

  it('is resized at the corner away from the opener, without closing meanwhile', async () => {
    at(300, 100);
    const { popover } = await open({ placement: 'Bottom', resizable: true, contentHeight: '80px' });
    const root = popover.getDomRef()!;
    expect(root.classList).toContain('kawMPopoverResizeHandleBottomRight');

    // Dragging by 30 and 40 gives 200 + 30 = 230 and 80 + 40 = 120. Closing by itself is off from
    // the first move until the button is released, and the move after the release changes nothing.
    mouse('mousedown', root.querySelector('.kawMPopoverResizeHandle'), { clientX: 0, clientY: 0 });
    mouse('mousemove', document.body, { clientX: 30, clientY: 40 });
    expect(popover.oPopup.getAutoClose()).toBe(false);
    mouse('mouseup', document.body);
    mouse('mousemove', document.body, { clientX: 90, clientY: 90 });
    const { width, height } = popover.getDomRef('cont')!.style;
    expect([width, height, popover.oPopup.getAutoClose()]).toEqual(['230px', '120px', true]);
  });
});

describe('opening and closing', () => {
  it('takes the focus, keeps the Tab key inside, and gives the focus back', async () => {
    const { popover, log } = create({ title: 'Title', endButton: new Button('end') });
    // The second call comes while the first is still opening and must add no events; the same goes
    // for `close` after Escape below.
    popover.openBy(page.opener).openBy(page.opener);
    await flush();
    expect([focusedId(), popover.getDomRef()!.getAttribute('aria-labelledby')]).toEqual([
      'first',
      'p-title',
    ]);
    // The elements at both ends send the focus round: the first leads to the last button, the last
    // to the end button, which comes ahead of the content.
    popover.getDomRef('firstfe')!.focus();
    expect(focusedId()).toBe('last');
    popover.getDomRef('lastfe')!.focus();
    expect(focusedId()).toBe('end');

    key('ESCAPE');
    popover.close();
    await flush();
    expect([log, focusedId()]).toEqual([LIFE.map((name) => `${name} opener`), 'opener']);
  });

  it('gives the focus back to where it was, and no longer keeps it inside while it closes', async () => {
    // The focus is put on a button other than the opener, to show that it returns to where it was
    // and not to the opener.
    (await show(new Button('other'))).focus();
    const { popover } = await open({ modal: true });
    popover.close();
    await wait(1);
    expect(focusedId()).toBe('other');
  });

  it('leaves the way back for the focus to a dialog that outlasts it', async () => {
    const { popover } = await open();
    // The dialog opens while the focus is in the popover, which then closes first. The dialog's
    // own way back is gone by then, so it has to take over the popover's.
    own(new Dialog()).open();
    popover.close();
    await flush();
    key('ESCAPE');
    await flush();
    expect(focusedId()).toBe('opener');
  });

  it('closes for one opener before it opens for another', async () => {
    const other = await show(new Button('other'));
    const { popover, log } = await open();
    popover.openBy(other, true);
    await flush();
    expect(log).toEqual([
      'beforeClose opener',
      'afterClose opener',
      'beforeOpen other',
      'afterOpen other',
    ]);
    PopupInstances.closeAllPopovers();
    await flush();
    expect(popover.isOpen()).toBe(false);
  });

  it.each([
    ['open', ['afterClose opener', 'afterOpen opener']],
    ['closed', ['afterClose opener']],
  ])('ends %s when that is the last call during closing', async (last, events) => {
    const { popover, log } = await open();
    // Opening during a closing fires `beforeOpen` at once, ahead of the pending `afterClose`. A
    // further `close` takes the opening back, so no `afterOpen` follows.
    popover.close().openBy(page.opener);
    if (last === 'closed') {
      popover.close();
    }
    await wait(180);
    expect(log).toEqual(['beforeClose opener', 'beforeOpen opener', ...events]);
  });

  it('fires each event once after an opening that it has refused', async () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { popover, log } = create();
    // The first opener is not rendered, so that opening ends after `beforeOpen`. Anything it left
    // attached would show as a second `afterOpen` in the log.
    popover.openBy(own(new Button('nowhere'))).openBy(page.opener);
    await flush();
    expect(error.mock.calls[0][0]).toContain("isn't rendered yet");
    expect(log).toEqual(['beforeOpen nowhere', 'beforeOpen opener', 'afterOpen opener']);
  });

  it.each(['desktop', 'phone'] as const)(
    'closes by itself on a %s when the user turns away',
    async (kind) => {
      useDevice(kind);
      const other = await show(new Button());
      const { log } = await open();
      (kind === 'phone' ? tap : press)(other);
      await flush();
      // A popover that closes by itself fires no `beforeClose`, unlike one closed by Escape or by
      // `close`.
      expect(log).toEqual(['afterClose opener']);
    },
  );

  it('leaves an Escape alone that is used or takes back a Space, and hears one from outside', async () => {
    const { popover, log } = await open();
    // The last button marks its key events as used, so the first Escape is not the popover's. The
    // second comes while Space is held and only cancels that press. The third is sent to the
    // opener, outside the popover, and closes it.
    popover.getContent()[1].addEventDelegate({ onkeydown: (event) => event.setMarked() });
    key('ESCAPE', 'last');
    keyDown('SPACE');
    key('ESCAPE');
    keyUp('SPACE');
    expect(log).toEqual([]);
    key('ESCAPE', page.opener);
    expect(log).toEqual(['beforeClose opener']);
  });
});

it('serves as the overflow area of a toolbar, which gets its controls back', async () => {
  const pressed = vi.fn();
  const layoutData = new OverflowToolbarLayoutData({ priority: 'AlwaysOverflow' });
  const button = new OverflowToolbarButton('b', {
    icon: 'kaw-icon://add',
    text: 'Add',
    layoutData,
    press: pressed,
  });
  const toolbar = await show(new OverflowToolbar('t', { content: button }));

  press('t-overflowButton');
  await flush();
  expect([focusedId(), button.getDomRef()!.closest('.kawMPopover')?.textContent]).toEqual([
    'b',
    'Add',
  ]);
  press(button);
  await flush();
  expect([pressed.mock.calls.length, focusedId()]).toEqual([1, 't-overflowButton']);
  expect(toolbar._getOverflowButton().getPressed()).toBe(false);

  layoutData.setPriority('High');
  await flush();
  // Searching by attribute finds every element with this id, so a copy left behind in the popover
  // would show up as a second parent.
  const elements = [...document.querySelectorAll('[id="b"]')];
  expect(elements.map((element) => element.parentElement?.id)).toEqual(['t']);
});
