/*
 * Takes Popup through opening, closing, stacking, focus handling and auto-close, with simple
 * controls as content. createPopup gives popups without durations and notes them for the clean-up;
 * openBox opens one whose field can take the focus. Popups share state: the stack of modal ones,
 * their layer, the area they are placed in and the external content. Tests that change such shared
 * settings take them back at the end. Time passes through wait, or through the timers of vitest
 * where the exact moment counts.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import EventBus from '../../../../src/kaw/ui/core/EventBus.ts';
import FocusHandler from '../../../../src/kaw/ui/core/FocusHandler.ts';
import { Popup } from '../../../../src/kaw/ui/core/Popup.ts';
import StaticArea from '../../../../src/kaw/ui/core/StaticArea.ts';
import Device from '../../../../src/kaw/ui/Device.ts';
import jQuery from '../../../../src/kaw/ui/dom/jQuery.ts';
import { platform } from '../../../support/platform.ts';
import {
  Box,
  byId,
  create,
  Field,
  nextRendering,
  rendered,
  show,
  startPage,
} from '../../../support/testControls.ts';

const popups: Popup[] = [];

/** A popup that opens and closes at once. */
function createPopup(content: any, modal = false, autoClose = false): Popup {
  const popup = new Popup(content, modal, false, autoClose).setDurations(0, 0);
  popups.push(popup);
  return popup;
}

/**
 * The field is named after the box, so list holds list-field. The parameter of is the element to
 * open at; if it lies inside another popup, the new one is treated as a child of that popup.
 */
function openBox(id: string, { modal = false, autoClose = false, of = undefined as any } = {}) {
  const box = create(Box, id, { content: [create(Field, `${id}-field`)] });
  const popup = createPopup(box, modal, autoClose);
  popup.open(0, 'begin top', 'begin bottom', of);
  return popup;
}

const getLayer = () => byId('kaw-ui-blocklayer-popup');
const wait = (time: number) => platform.clock.advance(time);

beforeEach(() => {
  startPage();
  document.body.insertAdjacentHTML('beforeend', '<input id="outside"><input id="elsewhere">');
  // Fixed to a desktop without touch, whatever the environment reports. The tests about touch set
  // touchEnabled on their popup.
  Device.system.desktop = true;
  Device.support.touch = false;
});

afterEach(() => {
  // splice(0) hands out the noted popups and empties the list in one step. Some tests have already
  // destroyed theirs, so destroying twice must be possible.
  for (const popup of popups.splice(0)) {
    popup.destroy();
  }
  vi.useRealTimers();
});

describe('opening and closing', () => {
  it('shows a control in the static area and tells when it is done', async () => {
    const popup = createPopup(create(Box, 'box', { text: 'hello' }));
    const log: string[] = [];
    popup.attachOpened(() => log.push(`opened ${popup.getOpenState()}`));
    popup.attachClosed(() => log.push(`closed ${popup.getOpenState()} ${popup.isOpen()}`));
    popup.setDurations(40, 40);
    // the fading goes by the clock, which now moves only while the test waits
    vi.useFakeTimers({ toFake: ['Date'] });

    popup.open();
    expect([popup.getOpenState(), popup.isOpen()]).toEqual(['OPENING', true]);
    expect(StaticArea.contains(byId('box'))).toBe(true);
    expect(byId('box').textContent).toBe('hello');
    // Opening again while the first opening runs has no effect: the log ends up with one opened
    // entry.
    popup.open();
    await vi.waitUntil(() => log.length === 1, { interval: 5 });
    popup.close();
    // A second close, even with duration 0, neither cuts short the running one nor reports twice.
    popup.close(0);
    expect([popup.getOpenState(), popup.isOpen()]).toEqual(['CLOSING', true]);
    await vi.waitUntil(() => log.length === 2, { interval: 5 });
    expect(byId('box').style.display).toBe('none');
    expect(log).toEqual(['opened OPEN', 'closed CLOSED false']);
  });

  it('does not render its content without end where the static area has left the page', () => {
    // Outside the document the rendered content is not found where a popup would look for it.
    // Trying again each time would never end, so the test limits the number of renderings and does
    // not ask for an exact one.
    StaticArea.getDomRef().remove();
    const errors = vi.spyOn(Log, 'error').mockImplementation(() => {});
    openBox('box', { autoClose: true });

    expect(errors).not.toHaveBeenCalled();
    expect(rendered.filter((id) => id === 'box').length).toBeLessThan(5);
  });

  it('closes for good when asked to while it opens', async () => {
    const popup = createPopup(create(Box, 'box'), true);
    const opened = vi.fn();
    popup.attachOpened(opened);
    let finishOpening = () => {};
    // This animation does not end by itself. It hands its done callback to the test, which decides
    // when the opening is finished.
    popup.setAnimations((_root, _duration, done) => (finishOpening = done), null);
    popup.open(100);
    popup.close(0);
    // The callback comes after the request to close. It must not turn the popup to OPEN or report
    // it as opened, and the layer has to go as well.
    finishOpening();
    expect(popup.getOpenState()).toBe('CLOSED');
    expect(opened).not.toHaveBeenCalled();
    expect(getLayer().style.display).toBe('none');

    // Kept aside, because the second opening overwrites finishOpening. The outdated callback must
    // not complete the new opening, so the state stays OPENING.
    const finishFirst = finishOpening;
    popup.open(100);
    finishFirst();
    expect(popup.getOpenState()).toBe('OPENING');
  });

  it('closes once when it is destroyed on its way out', async () => {
    const popup = createPopup(create(Box, 'box'));
    const closed = vi.fn();
    popup.attachClosed(closed);
    popup.open();
    popup.close(100);
    await wait(20);
    // Closing has run for 20 of its 100. destroy has to finish it, and the closed event may come
    // once, not from both.
    popup.destroy();
    expect(closed).toHaveBeenCalledTimes(1);
  });

  it('shows an element of the document that stands nowhere yet, and takes it away again', () => {
    const element = document.createElement('span');
    const popup = createPopup(element);
    popup.open();
    expect(StaticArea.contains(element)).toBe(true);
    popup.close();
    // The element had no place in the document before, so there is none to return it to.
    expect(element.isConnected).toBe(false);
  });

  it('follows changes of its content while it is open, and shows the newest when it opens again', async () => {
    const box = create(Box, 'box', { text: 'one' });
    // The box gets a parent on the page, which holds it as a dependent without rendering it. It is
    // the popup that brings it to the screen.
    await show(create(Box, 'owner').addDependent(box));
    const popup = createPopup(box);
    popup.open();
    box.setText('two');
    await nextRendering();
    expect(byId('box').textContent).toBe('two');
    // Rendering writes the element anew, so the position set by the popup has to survive it or be
    // applied again.
    expect(byId('box').style.position).toBe('absolute');
    popup.close();
    // A change while the popup is closed must neither reveal the content nor get lost: the next
    // opening shows it.
    box.setText('three');
    await nextRendering();
    expect(byId('box').style.display).toBe('none');
    popup.open();
    expect(byId('box').textContent).toBe('three');
    expect(byId('box').style.display).toBe('block');

    popup.close();
    // The same control now goes into the page itself. The display style that the popup set has to
    // be gone, or the control would stay hidden there.
    await show(box);
    expect(byId('area').contains(byId('box'))).toBe(true);
    expect(byId('box').style.display).toBe('');
  });

  it('places content that has nothing to show at first, or no size', async () => {
    const box = create(Box, 'box', { visible: false });
    const popup = createPopup(box);
    // An invisible box has no element to place. The position has to be applied once the first real
    // rendering brings one.
    popup.open(0, 'left top', 'left top', window, null, 'none');
    box.setVisible(true);
    await nextRendering();
    expect(byId('box').style.left).toBe('0px');

    popup.setPosition('center top', 'left+100 top', window, null, 'none');
    // The box is centred on 100. Without a width its left edge lies at 100px; with 60px half of
    // that, 30, is subtracted, which gives 70px. No rendering announces the new width, so the
    // popup has to notice it by itself within the time waited.
    expect(byId('box').style.left).toBe('100px');
    byId('box').style.width = '60px';
    await wait(250);
    expect(byId('box').style.left).toBe('70px');
  });

  it.each([
    ['throws', 'onAfterRendering'],
    ['closes it', 'onAfterRendering'],
    ['closes it when it gets the focus', 'onfocusin'],
  ])('can open again after a content that %s', (kind, hook) => {
    const box = create(Box, 'box', { content: [create(Field, 'field')] });
    const popup = createPopup(box, true);
    // Breaks into the middle of an opening, during the rendering or when the focus arrives, either
    // with an exception or by closing the popup from inside.
    const delegate = {
      [hook]() {
        if (kind === 'throws') {
          throw new Error('no such thing');
        }
        popup.close();
      },
    };
    box.addDelegate(delegate);
    const open = () => popup.open();
    if (kind === 'throws') {
      expect(open).toThrow('no such thing');
    } else {
      open();
    }
    // An entry left on the stack would keep the layer over the page with no open popup to remove
    // it.
    expect([popup.getOpenState(), Popup.blStack.length]).toEqual(['CLOSED', 0]);
    expect(byId('box').style.display).toBe('none');
    box.removeDelegate(delegate);
    popup.open();
    expect(popup.getOpenState()).toBe('OPEN');
  });

  it.each([
    ['has no parent', false],
    ['belongs to a control of the page', true],
  ])('leaves nothing behind of content that %s', async (_kind, hasParent) => {
    const owner = create(Box, 'owner');
    await show(owner);
    // Counts what could pile up with each popup: elements in the document, subscriptions to the
    // event bus, content of the static area and entries on the stack of modal popups.
    const measure = () => [
      document.getElementsByTagName('*').length,
      EventBus.getInstance()._subscriptions.size,
      StaticArea.getUIArea().getContent().length,
      Popup.blStack.length,
    ];
    const openAndDestroy = () => {
      const box = create(Box, 'box', { content: [create(Field, 'field')] });
      if (hasParent) {
        owner.addDependent(box);
      }
      const popup = createPopup(box, true, true).setExtraContent([byId('outside')]);
      popup.open();
      popup.close(50);
      popup.destroy();
      box.destroy();
    };
    // The first round may create things that are kept for reuse, such as the common layer. The
    // measure is taken after it, and the second round must add nothing.
    openAndDestroy();
    const start = measure();
    openAndDestroy();
    expect(measure()).toEqual(start);
    // The number of elements is left out, as the page is not empty. The other three must be zero
    // and not merely stay the same.
    expect(start.slice(1)).toEqual([0, 0, 0]);
  });
});

describe('modal popups', () => {
  it('share one layer, which stays under the topmost of those that are open', () => {
    const changes: boolean[] = [];
    const listener = (event: any) => changes.push(event.visible);
    Popup.attachBlockLayerStateChange(listener);
    const [lower, upper] = [create(Box, 'lower'), create(Box, 'upper')].map((box) =>
      createPopup(box, true),
    );
    lower.setModal(true, 'low').open();
    upper.setModal(true, 'up high').open();
    // The layer lies two below the z-index of the popup it belongs to, under its content and above
    // the popups beneath.
    const layerOf = (popup: Popup) => [String(popup._iZIndex - 2), 'block'];
    const layer = () => [getLayer().style.zIndex, getLayer().style.display];
    expect(layer()).toEqual(layerOf(upper));
    expect(getLayer().className).toBe('kawUiBLy up high');

    lower.close();
    expect(layer()).toEqual(layerOf(upper));
    // Opened again, the lower popup becomes the topmost, and the layer follows it. When it closes,
    // the layer returns to the upper one together with that one's class.
    lower.open();
    expect(layer()).toEqual(layerOf(lower));
    lower.close();
    expect(layer()).toEqual(layerOf(upper));
    expect(getLayer().className).toBe('kawUiBLy up high');

    upper.setModal(false);
    expect(getLayer().style.display).toBe('none');
    upper.setModal(true);
    upper.close();
    expect(getLayer().style.display).toBe('none');
    // Moving between popups is no change of visibility. The four events are the first opening,
    // setModal(false), setModal(true) and the last closing.
    expect(changes).toEqual([true, false, true, false]);
    Popup.detachBlockLayerStateChange(listener);
  });

  it('keep the focus in the topmost one', async () => {
    openBox('lower', { modal: true });
    openBox('upper', { modal: true });
    expect(document.activeElement).toBe(byId('upper-field'));
    byId('outside').focus();
    // The focus does get out at first and is fetched back a moment later.
    await wait(5);
    expect(document.activeElement).toBe(byId('upper-field'));
  });

  it.each(['upper first', 'lower first'])('give the focus back, %s', (order) => {
    byId('outside').focus();
    const both = [openBox('lower', { modal: true }), openBox('upper', { modal: true })];
    if (order === 'upper first') {
      both[1].close();
      expect(document.activeElement).toBe(byId('lower-field'));
      both[0].close();
    } else {
      // The upper popup found the focus in a field that is hidden once the lower one has closed.
      // When it closes itself, the focus must go to where the lower one had found it.
      both[0].close();
      expect(document.activeElement).toBe(byId('upper-field'));
      both[1].close();
    }
    expect(document.activeElement).toBe(byId('outside'));
  });

  it('let the focus come back without scrolling, also into their child popups', async () => {
    await show(create(Field, 'page-field'));
    openBox('dialog', { modal: true });
    openBox('list', { autoClose: true, of: byId('dialog-field') });
    // The list lies outside the dialog in the document but was opened from a field in it, so it
    // counts as part of it. The field on the page is in no popup and is focused in the usual way.
    for (const [id, preventScroll] of [
      ['dialog-field', true],
      ['list-field', true],
      ['page-field', undefined],
    ]) {
      const info = FocusHandler.getControlFocusInfo(id as string)!;
      // The spread copies the top level only, so whatever is written into the nested info can be
      // read through the original as well.
      FocusHandler.restoreFocus({ ...info, patching: true });
      expect(info.info.preventScroll).toBe(preventScroll);
    }
  });

  it('keep the way through the groups of the page inside', () => {
    const fields = ['a', 'b'].map((id) =>
      create(Field, id).data('kaw-ui-fastnavgroup', 'true', true),
    );
    const popup = createPopup(create(Box, 'box', { content: fields }), true);
    popup.setNavigationMode('SCOPE').setInitialFocusId('b').open();
    const key = { key: 'F6', keyCode: 117, bubbles: true, cancelable: true };
    // Each field is a group of its own, and F6 goes to the next one. Since b is the last in the
    // popup, the way leads round to a and not out to the page.
    byId('b').dispatchEvent(new KeyboardEvent('keydown', key));
    expect(document.activeElement).toBe(byId('a'));
  });

  it('cover the area in which popups are shown', () => {
    byId('outside').style.cssText = 'left: 5px; top: 6px; width: 70px; height: 80px';
    Popup.setWithinArea('outside');
    openBox('dialog', { modal: true });
    const { left, top, width, height } = getLayer().style;
    expect([left, top, width, height]).toEqual(['5px', '6px', '70px', '80px']);
    // The area applies to all popups, so leaving it set would move those of later tests.
    Popup.setWithinArea();
  });

  it('let users select text in the topmost one only', () => {
    const isBlocked = (element: Element) => element.classList.contains('kawUiUserNotSelectable');
    const lower = openBox('lower', { modal: true });
    const upper = openBox('upper', { modal: true });
    const blocked = () => [document.documentElement, byId('lower'), byId('upper')].map(isBlocked);
    // The document element is marked as long as a modal popup is open, and of the popups the one
    // below the topmost. Closing the upper one therefore frees the lower one, while the page stays
    // marked until the last closes.
    expect(blocked()).toEqual([true, true, false]);
    upper.close();
    expect(blocked()).toEqual([true, false, false]);
    lower.close();
    expect(blocked()).toEqual([false, false, false]);
  });
});

describe('popups in popups', () => {
  it('stay when controls beside their reference change, and when everything is rendered', async () => {
    const text = create(Box, 'text', { text: 'old' });
    const box = create(Box, 'dialog', { content: [text, create(Field, 'opener')] });
    const dialog = createPopup(box, true);
    dialog.open();
    const list = openBox('list', { autoClose: true, of: byId('opener') });
    expect(dialog.getChildPopups()).toContain('list');

    // Only a neighbour of the opener is rendered here. The list must not take this for the loss of
    // the element it was opened at.
    text.setText('new');
    await nextRendering();
    expect(byId('text').textContent).toBe('new');
    expect(list.isOpen()).toBe(true);
    create(Box, 'hidden').placeAt('kaw-ui-static');
    await nextRendering();
    expect(list.isOpen()).toBe(true);

    // Now the content that holds the opener is rendered itself, and the list must survive this as
    // well.
    box.setText('new');
    await nextRendering();
    expect([dialog.isOpen(), list.isOpen()]).toEqual([true, true]);
    dialog.close();
    expect([list.isOpen(), dialog.getChildPopups()]).toEqual([false, []]);
  });

  it('close with the popup around them', () => {
    const outer = openBox('outer');
    const inner = openBox('inner', { of: byId('outer-field') });
    outer.close();
    expect(inner.isOpen()).toBe(false);
  });

  it('come to the front together', () => {
    const outer = openBox('outer');
    const inner = openBox('inner', { of: byId('outer-field') });
    const other = openBox('other');
    expect([outer, inner, other].map((popup) => popup.isTopmost())).toEqual([false, false, true]);
    // Raising the inner popup lifts the outer one with it. The inner one stays on top of both, and
    // the outer one now lies above the unrelated third, as its z-index shows.
    inner._increaseMyZIndex('', '', {});
    expect([outer, inner, other].map((popup) => popup.isTopmost())).toEqual([false, true, false]);
    expect(Number(byId('outer').style.zIndex)).toBeGreaterThan(other._iZIndex);
  });
});

describe('auto-close', () => {
  const openNested = () => {
    const outer = openBox('outer', { autoClose: true });
    const inner = openBox('inner', { autoClose: true, of: byId('outer-field') });
    return [outer, inner];
  };

  // The focus in a child counts as inside its parent, but not the other way round: going to the
  // outer field closes the inner popup and keeps the outer one.
  it.each([
    ['outside', [false, false]],
    ['outer-field', [true, false]],
    ['inner-field', [true, true]],
  ])('leaves open what holds the focus when it goes to %s', async (id, expected) => {
    const nested = openNested();
    expect(document.activeElement).toBe(byId('inner-field'));
    byId(id).focus();
    await wait(10);
    expect(nested.map((popup) => popup.isOpen())).toEqual(expected);
  });

  it('waits for the time of closing, and for the focus to come back', () => {
    vi.useFakeTimers();
    // The closing duration of 30 is also the time before an auto-close begins. The focus returns
    // after 29, and the 40 that follow show that the pending close was dropped. In the second
    // attempt 45 have passed: the wait ended at 30, and the fading would end at 60, so the state
    // is CLOSING.
    const popup = openBox('box', { autoClose: true }).setDurations(0, 30);
    byId('outside').focus();
    vi.advanceTimersByTime(29);
    byId('box-field').focus();
    vi.advanceTimersByTime(40);
    expect(popup.getOpenState()).toBe('OPEN');
    byId('outside').focus();
    vi.advanceTimersByTime(45);
    expect(popup.getOpenState()).toBe('CLOSING');
    vi.runAllTimers();
    expect(popup.getOpenState()).toBe('CLOSED');
  });

  it('counts extra and external content as inside', async () => {
    const popup = openBox('box', { autoClose: true });
    // Extra content belongs to this popup alone, whereas external content is a selector registered
    // for all popups.
    popup.setExtraContent([byId('outside')]);
    Popup.addExternalContent('#elsewhere');
    for (const id of ['outside', 'elsewhere']) {
      byId(id).focus();
      await wait(5);
      expect(popup.isOpen()).toBe(true);
    }
    Popup.removeExternalContent('#elsewhere');
    // The outside field is still extra content, so the focus starts from a place that counts as
    // inside. Moving on to the other one now closes the popup, since its selector is no longer
    // registered.
    byId('outside').focus();
    byId('elsewhere').focus();
    await wait(5);
    expect(popup.isOpen()).toBe(false);
  });

  it('goes by presses on touch devices', async () => {
    const popup = createPopup(create(Box, 'box'), false, true);
    // Set before opening, so that presses decide instead of the focus.
    popup.touchEnabled = true;
    popup.open();
    const press = (id: string) => byId(id).dispatchEvent(new Event('mousedown', { bubbles: true }));
    press('box');
    expect(popup.isOpen()).toBe(true);
    // The mark is put on the event while it is still at the pressed element. It bubbles on from
    // there, so a later handler can see the mark and leave the popup open.
    const keepOpen = (event: any) => event.setMark('cancelAutoClose', true);
    jQuery(byId('elsewhere')).on('mousedown', keepOpen);
    press('elsewhere');
    expect(popup.isOpen()).toBe(true);
    press('outside');
    expect(popup.isOpen()).toBe(false);
  });

  it('shields the page from the mouse events that follow a touch', async () => {
    const popup = createPopup(create(Box, 'box'), false, true);
    popup.touchEnabled = true;
    // Shields are recognised by having no id, and their z-index is given relative to the popup: 1
    // is directly above it, -1 directly below.
    const getShields = () =>
      [...StaticArea.getDomRef().children]
        .map((element) => element as HTMLElement)
        .filter(({ id }) => !id)
        .map(({ style }) => Number(style.zIndex) - popup._iZIndex);
    popup.open();
    // After a touch the browser sends mouse events to the same spot, the click being the last. The
    // shield takes them in place of the new content and goes away with that click.
    expect(getShields()).toEqual([1]);
    // the last of them
    byId('box').click();
    expect(getShields()).toEqual([]);
    popup.close();
    // On closing, the shield lies below the popup, so it covers the page where the popup
    // disappears.
    expect(getShields()).toEqual([-1]);
    // by a mouse, after whose click nothing follows
    byId('elsewhere').addEventListener('click', () => popup.open(), { once: true });
    byId('elsewhere').click();
    expect([popup.isOpen(), getShields()]).toEqual([true, []]);
    popup.close();
    // Destroyed right after closing, before a click could take the shield away, so destroy has to
    // do it.
    popup.destroy();
    expect(getShields()).toEqual([]);
  });
});
