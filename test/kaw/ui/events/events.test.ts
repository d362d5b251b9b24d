/*
 * Checks the event helpers without any controls: marks on wrapped events, the names of pseudo
 * events derived from key presses, and handlers bound to all events of the document. Real clicks
 * on the body drive the first and last parts, while the key cases pass plain objects to the name
 * lookup.
 */
import { describe, expect, it, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import jQuery from '../../../../src/kaw/ui/dom/jQuery.ts';
import createEvent from '../../../../src/kaw/ui/events/ControlEvent.ts';
import ControlEvents from '../../../../src/kaw/ui/events/ControlEvents.ts';
import PseudoEvents from '../../../../src/kaw/ui/events/PseudoEvents.ts';

describe('marks of events', () => {
  it('are seen by everybody who handles the same event of the document', () => {
    const seen: unknown[] = [];
    // The click bubbles, so this handler runs before the one on the document. jQuery wraps the
    // event anew for each element, so the mark has to be kept where both wrappers can find it.
    jQuery(document.body).on('click', (event: any) => event.setMark('by', 'body'));
    jQuery(document).on('click', (event: any) => {
      // A mark with a name does not count as the unnamed one: isMarked('by') is true here while
      // isMarked() stays false until setMarked() is called.
      seen.push(event.getMark('by'), event.isMarked('by'), event.isMarked());
      event.setMarked();
      seen.push(event.isMarked());
    });
    document.body.click();
    jQuery(document).add(document.body).off('click');
    expect(seen).toEqual(['body', true, false, true]);
  });

  it('tell whether the other handlers of an element are to be left out', () => {
    const event = createEvent('click');
    // Without an argument only the general flag is set; passing true also stops the remaining
    // handlers of the element.
    event.stopImmediatePropagation();
    expect([
      event.isImmediatePropagationStopped(),
      event.isImmediateHandlerPropagationStopped(),
    ]).toEqual([true, false]);
    event.stopImmediatePropagation(true);
    expect(event.isImmediateHandlerPropagationStopped()).toBe(true);
  });
});

describe('pseudo events', () => {
  const F4 = 115;
  // Right to left swaps next with previous and increase with decrease, but the Right key remains
  // 'kawright'. With Ctrl or Alt the arrow names end in 'modifiers', so a handler for the plain
  // key is not called. One press can yield several names, and their order is checked too.
  it.each([
    ['Right', { keyCode: 39 }, 'kawright kawnext kawincrease'],
    ['Right, from right to left', { keyCode: 39, rtl: true }, 'kawright kawprevious kawdecrease'],
    [
      'Ctrl+Up',
      { keyCode: 38, ctrlKey: true },
      'kawupmodifiers kawpreviousmodifiers kawincreasemodifiers dragrearranging',
    ],
    [
      'Alt+Down',
      { keyCode: 40, altKey: true },
      'kawdownmodifiers kawnextmodifiers kawdecreasemodifiers kawshow',
    ],
    ['F4', { keyCode: F4 }, 'kawshow kawhide'],
    ['Space', { keyCode: 32 }, 'kawspace kawselect'],
    ['Shift+Tab', { keyCode: 9, shiftKey: true }, 'kawtabprevious'],
    ['+', { keyCode: 187, key: '+', shiftKey: true }, 'kawplus'],
  ])('%s', (_key, { rtl = false, ...event }: any, expected) => {
    vi.spyOn(Localization, 'getRTL').mockReturnValue(rtl);
    expect(PseudoEvents.getNames({ type: 'keydown', ...event }).join(' ')).toBe(expected);
    // The same keys yield no names on release, so a pseudo event comes once per press and not
    // twice.
    expect(PseudoEvents.getNames({ type: 'keyup', ...event })).toEqual([]);
  });
});

describe('ControlEvents', () => {
  it('binds a handler to all events of the document, and nothing without one', () => {
    const handler = vi.fn();
    ControlEvents.bindAnyEvent(handler);
    // Null is accepted for binding and for unbinding, and must leave the real handler's
    // registration alone.
    ControlEvents.bindAnyEvent(null);
    document.body.click();
    document.body.dispatchEvent(new Event('paste', { bubbles: true }));
    expect(handler.mock.calls.map(([event]) => event.type)).toEqual(['click', 'paste']);
    ControlEvents.unbindAnyEvent(handler);
    ControlEvents.unbindAnyEvent(null);
    // This third event comes after unbinding, so the count has to stay at two.
    document.body.click();
    expect(handler).toHaveBeenCalledTimes(2);
  });
});
