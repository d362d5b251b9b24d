/*
 * Opens a small popup against a reference element of known place and size and reads the resulting
 * styles. The tests cover alignment with offsets, right-to-left layout, wrong arguments, a
 * bounding area, and what happens when the reference moves or vanishes. A new popup is made before
 * each test and destroyed afterwards. Text direction and bounding area are global and have to be
 * set back.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import { Popup } from '../../../../../src/kaw/ui/core/Popup.ts';
import { byId, startPage } from '../../../../support/testControls.ts';

const SIZE = 'position: absolute; width: 100px; height: 20px;';

let popup: Popup;

/**
 * Replaces the earlier reference by a new element with the same id, which is also how a new
 * rendering is imitated below.
 */
function showReference(left: number, top: number): HTMLElement {
  byId('reference')?.remove();
  document.body.insertAdjacentHTML(
    'beforeend',
    `<div id="reference" style="${SIZE} left: ${left}px; top: ${top}px"></div>`,
  );
  return byId('reference');
}

/** The left and the top side, or the right one where the popup is aligned by that. */
function getPlace() {
  const { left, right, top } = (popup.getContent() as HTMLElement).style;
  return [left || `right ${right}`, top];
}

beforeEach(() => {
  startPage();
  const content = document.createElement('div');
  content.style.cssText = 'width: 40px; height: 10px';
  popup = new Popup(content);
});

afterEach(() => {
  popup.destroy();
  Localization.setRTL(false);
});

describe('the position of a popup', () => {
  // the window is 412 pixels wide
  it.each([
    ['begin top', 'begin bottom', '0 0', false, ['50px', '80px']],
    ['begin top', 'begin bottom', '5 -10', false, ['55px', '70px']],
    ['begin+5 top-10', 'begin bottom', undefined, false, ['55px', '70px']],
    ['end bottom', 'end top', '-4 4', false, ['right 266px', '54px']],
    ['begin top', 'begin bottom', '0 0', true, ['right 262px', '80px']],
    ['begin+10 top', 'end top', undefined, true, ['right 372px', '60px']],
    ['begin+5 top', 'center bottom', undefined, true, ['right 307px', '80px']],
  ])('%s at %s, shifted by %s, right to left: %s', (my, at, offset, isRTL, expected) => {
    Localization.setRTL(isRTL);
    // With 'end bottom' at 'end top', the right edge of the reference is 50 + 100 = 150, so 412 -
    // 150 = 262 from the right, and shifting by -4 gives 266. The top is 60 - 10 + 4 = 54.
    popup.open(0, my, at, showReference(50, 60), offset, 'none');
    expect(getPlace()).toEqual(expected);
  });

  it('reads offsets back, and drops those that are given twice', () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    popup.setPosition('begin+10 top', 'end top', window, '5 5');
    // The offset within 'begin+10' wins, and the separate '5 5' is dropped with a single warning.
    expect(popup._getPositionOffset()).toEqual(['+10']);
    expect(warning).toHaveBeenCalledTimes(1);
    popup.setPosition('end bottom', 'end top', window, '-4 4');
    expect(popup._getPositionOffset()).toEqual(['-4', '+4']);
    warning.mockRestore();
  });

  it('only complains about arguments of wrong types', () => {
    const assertion = vi.spyOn(console, 'assert').mockImplementation(() => {});
    const wrong: any = 5;
    popup.open(0, wrong, 'left top', wrong, wrong, wrong);
    popup.setPosition('left top', 'left top', window, null, null, wrong);
    // Four wrong arguments go to open and one to setPosition. Calls whose condition holds are
    // filtered out, as console.assert is also called for those.
    expect(assertion.mock.calls.filter(([holds]) => !holds)).toHaveLength(5);
    expect(getPlace()).toEqual(['0px', '0px']);
    assertion.mockRestore();
  });

  it.each([
    [{ left: 10, top: 20 }, ['10px', '20px'], false],
    [{ left: '1rem', top: '50%' }, ['1rem', '50%'], true],
    [{ right: 10, top: 20 }, ['right 10px', '20px'], true],
  ])('can be given as %j', (at, expected, isReported) => {
    const assertion = vi.spyOn(console, 'assert').mockImplementation(() => {});
    popup.open(0, 'begin top', at);
    expect(assertion.mock.calls.some(([holds]) => !holds)).toBe(isReported);
    // Reopening without arguments must use the position given before, even one that was reported.
    popup.close(0);
    popup.open(0);
    expect(getPlace()).toEqual(expected);
    expect((popup.getContent() as HTMLElement).style.display).not.toBe('none');
  });

  it('bounds the popup by an area', () => {
    showReference(200, 60);
    // At the window's corner the popup would be at 0, 0; fitting it into the area moves it to the
    // area's corner at 200, 60.
    Popup.setWithinArea('reference');
    popup.open(0, 'left top', 'left top', window, null, 'fit');
    expect(getPlace()).toEqual(['200px', '60px']);
    // The area applies to popups in general, so it has to be cleared for the tests that follow.
    Popup.setWithinArea();
  });
});

describe('following the reference', () => {
  it('keeps the popup at a reference that moves or is rendered anew, and closes it with that', () => {
    popup.open(0, 'left top', 'left bottom', showReference(50, 60), null, 'none', true);
    byId('reference').style.left = '70px';
    popup.checkDocking();
    expect(getPlace()).toEqual(['70px', '80px']);
    // The old element is gone, so the popup has to find the new one by its id: top 100 plus height
    // 20 gives 120.
    showReference(90, 100);
    popup.checkDocking();
    expect(getPlace()).toEqual(['90px', '120px']);
    byId('reference').remove();
    popup.checkDocking();
    expect(popup.getOpenState()).toBe('CLOSING');
  });

  it('asks a handler, closes, or leaves the popup where it is', () => {
    const handler = vi.fn();
    const reference = showReference(50, 60);
    popup.open(0, 'left top', 'left bottom', reference, null, 'none', handler);
    popup.checkDocking();
    expect(handler).not.toHaveBeenCalled();
    reference.style.top = '61px';
    popup.checkDocking();
    const [{ lastOfRect, currentOfRect }] = handler.mock.calls[0];
    expect([lastOfRect.top, currentOfRect.top]).toEqual([60, 61]);

    popup.setFollowOf(null);
    expect(popup.getFollowOf()).toBe(false);
    // The reference is at 61 by now, no longer where it was on opening. The check that follows
    // must not count this as a move; only the jump to 99 closes the popup.
    popup.setFollowOf(Popup.CLOSE_ON_SCROLL);
    popup.checkDocking();
    expect(popup.getOpenState()).toBe('OPEN');
    reference.style.top = '99px';
    popup.checkDocking();
    expect(popup.getOpenState()).toBe('CLOSING');
  });

  it('is not disturbed by sizes that nobody knows', () => {
    document.body.insertAdjacentHTML('beforeend', '<i id="unknown"></i>');
    // The element has no set size, yet the offsets and 'flipfit' still calculate with it. The
    // popup must stay open, and NaN must not get into its styles.
    popup.open(0, 'end top', 'end bottom', byId('unknown'), '3 3', 'flipfit', true);
    popup.checkDocking();
    expect(popup.getOpenState()).toBe('OPEN');
    expect(getPlace().join()).not.toContain('NaN');
  });
});
