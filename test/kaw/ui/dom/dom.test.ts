/*
 * Checks small DOM helpers for containment, scrolling from right to left, rem sizes, scrollbars,
 * scripts, ARIA references and focus. Before each test the body is reset to an outer element with
 * an inner one. Where a result depends on layout, the tests define sizes by stubs or own
 * properties. The import of ScrollRTL has no name, as it is needed only for the methods it adds to
 * jQuery.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import whenReady from '../../../../src/kaw/ui/dom/_ready.ts';
import containsOrEquals from '../../../../src/kaw/ui/dom/containsOrEquals.ts';
import denormalizeScrollBeginRTL from '../../../../src/kaw/ui/dom/denormalizeScrollBeginRTL.ts';
import Focusable from '../../../../src/kaw/ui/dom/Focusable.ts';
import getScrollbarSize from '../../../../src/kaw/ui/dom/getScrollbarSize.ts';
import includeScript from '../../../../src/kaw/ui/dom/includeScript.ts';
import jQuery from '../../../../src/kaw/ui/dom/jquery/Aria.ts';
import '../../../../src/kaw/ui/dom/jquery/ScrollRTL.ts';
import Rem from '../../../../src/kaw/ui/dom/Rem.ts';

const byId = (id: string) => document.getElementById(id)!;

beforeEach(() => {
  document.body.innerHTML = '<div id="outer"><p id="inner"></p></div>';
});

it('finds elements inside others and in themselves', () => {
  const [outer, inner] = [byId('outer'), byId('inner')];
  // An element counts as inside itself, but the document does not, and null on either side gives
  // false.
  const pairs: [any, any][] = [
    [outer, outer],
    [outer, inner],
    [inner, outer],
    [document, document],
    [document, window],
    [outer, null],
    [null, outer],
  ];
  expect(pairs.map(([container, node]) => containsOrEquals(container, node))).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
    false,
  ]);
});

it('denormalizeScrollBeginRTL answers nothing without an element', () => {
  expect(denormalizeScrollBeginRTL(30, null)).toBeUndefined();
  // The sign of the result is left open; only the distance of 30 is fixed.
  expect(Math.abs(denormalizeScrollBeginRTL(30, byId('outer'))!)).toBe(30);
});

it('tells how far a right-to-left element was scrolled from either end', () => {
  const box = Object.assign(byId('outer'), { scrollLeft: 0 });
  // Own properties hide the getters of the prototype. A content of 500 in a view of 200 leaves a
  // range of 300, so 30 from the right end means 270 from the left.
  Object.defineProperties(box, { scrollWidth: { value: 500 }, clientWidth: { value: 200 } });
  box.scrollLeft = denormalizeScrollBeginRTL(30, box)!;
  expect([jQuery(box).scrollRightRTL(), jQuery(box).scrollLeftRTL()]).toEqual([30, 270]);
  expect(jQuery().scrollLeftRTL()).toBeUndefined();
});

it('turns sizes in rem into pixels', () => {
  // With the root font at 16px, 0.5rem is 8 and 2 is 32; a plain number is taken as rem.
  expect([Rem.toPx('0.5rem'), Rem.toPx(2)]).toEqual([8, 32]);
  // The new size has to count at once, so the font size must not be remembered between calls.
  document.documentElement.style.fontSize = '20px';
  expect(Rem.toPx('0.5rem')).toBe(10);
  document.documentElement.style.fontSize = '';
});

it('whenReady is settled in a loaded document', async () => {
  await expect(whenReady()).resolves.toBeUndefined();
});

describe('getScrollbarSize', () => {
  it('keeps only sizes that are known', () => {
    // With the inner sizes at 0, the stubbed outer sizes come out as the scrollbar sizes.
    vi.spyOn(Element.prototype, 'scrollWidth', 'get').mockReturnValue(0);
    vi.spyOn(Element.prototype, 'scrollHeight', 'get').mockReturnValue(0);
    const width = vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(0);
    const height = vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(15);
    expect(getScrollbarSize()).toEqual({ width: 0, height: 15 });
    // The width of 0 was not kept, so the next call measures again and gets 12. From then on 12 is
    // remembered.
    width.mockReturnValue(12);
    expect(getScrollbarSize()).toEqual({ width: 12, height: 15 });
    expect(getScrollbarSize('wide')).toEqual({ width: 12, height: 15 });
    width.mockReturnValue(20);
    height.mockReturnValue(20);
    expect(getScrollbarSize().width).toBe(12);
    // Sizes are kept for each class name. Forcing a new measurement for 'wide' gives 20 there and
    // leaves the size without a class at 12.
    expect(getScrollbarSize('wide', true).width).toBe(20);
    expect(getScrollbarSize().width).toBe(12);
    // A boolean as the only argument forces a new measurement without a class.
    expect(getScrollbarSize(true).width).toBe(20);
    // The elements added for measuring are gone again; only the outer one is left.
    expect(document.body.children).toHaveLength(1);
  });
});

describe('includeScript', () => {
  it('settles when the script has run or failed, and keeps its query to itself', async () => {
    const load = (type: string) => {
      const url = 'https://cards.example/widget.js?token=secret';
      const loaded = includeScript({ url, id: 'widget', attributes: { 'data-x': '1' } });
      const scripts = document.head.querySelectorAll('#widget');
      // The element is in the head as soon as the call returns, so the event can be sent before
      // the promise is awaited. The second round uses the same id and still finds one script, as
      // the former one is replaced.
      scripts[0].dispatchEvent(new Event(type));
      expect([scripts.length, scripts[0].getAttribute('data-x')]).toEqual([1, '1']);
      return loaded;
    };
    await expect(load('load')).resolves.toBeUndefined();
    const error = await load('error').catch((reason) => reason);
    // The message has the URL without its query, so the token does not end up in logs.
    expect(error.message).toBe(
      "includeScript: 'https://cards.example/widget.js' could not be loaded",
    );
  });
});

it('ids are added to and removed from the ARIA references of wrapped elements', () => {
  const $inner = jQuery('#inner');
  const labels = () => byId('inner').getAttribute('aria-labelledby');
  // Adding a a second time changes nothing, and the flag true puts an id in front of the others.
  $inner.addAriaLabelledBy('a').addAriaLabelledBy('b').addAriaLabelledBy('a');
  $inner.addAriaLabelledBy('first', true);
  expect(labels()).toBe('first a b');
  $inner.removeAriaLabelledBy('a').removeAriaLabelledBy('x');
  expect(labels()).toBe('first b');
  $inner.addAriaDescribedBy('d').removeAriaDescribedBy('d');
  // Removing the last id removes the attribute as well, so no empty reference stays.
  expect(byId('inner').hasAttribute('aria-describedby')).toBe(false);
});

describe('Focusable', () => {
  // An element can be ruled out by its ancestors too: by a disabled fieldset or a hidden parent. A
  // tabindex of -1 still allows focus but takes the element out of the tab order.
  it.each([
    ['<input id="x">', true, true],
    ['<input id="x" disabled>', false, false],
    ['<fieldset disabled><button id="x"></button></fieldset>', false, false],
    ['<input id="x" type="hidden">', false, false],
    ['<a id="x"></a>', false, false],
    ['<a id="x" href="#"></a>', true, true],
    ['<p id="x" tabindex="0"></p>', true, true],
    ['<p id="x" tabindex="-1"></p>', true, false],
    ['<p style="display: none"><input id="x"></p>', false, false],
    ['<p hidden><input id="x"></p>', false, false],
    ['<p style="visibility: hidden"><input id="x"></p>', false, false],
  ])('%s: focusable %s, tabbable %s', (markup, isFocusable, isTabbable) => {
    document.body.innerHTML = markup;
    const node = byId('x');
    expect([Focusable.isFocusable(node), Focusable.isTabbable(node)]).toEqual([
      isFocusable,
      isTabbable,
    ]);
  });

  it('finds the first and the last focusable element inside another one', () => {
    byId('outer').innerHTML = '<i></i><input id="a"><input id="b"><input id="c" disabled>';
    expect(Focusable.firstFocusableDomRef(byId('outer'))!.id).toBe('a');
    expect(Focusable.lastFocusableDomRef(byId('outer'))!.id).toBe('b');
    // The search covers descendants only, so the input itself is not found.
    expect(Focusable.firstFocusableDomRef(byId('a'))).toBeNull();
  });
});

it('measures an element without adding others, which could scroll the page', () => {
  const element = document.body.appendChild(document.createElement('div'));
  element.style.width = '9px';
  const changes = new MutationObserver(() => {});
  // Observing starts after the element has been added and styled, so only changes made by
  // outerWidth are recorded. takeRecords fetches them at once, which is why the callback can stay
  // empty.
  changes.observe(document, { childList: true, subtree: true });
  jQuery(element).outerWidth();
  expect(changes.takeRecords()).toEqual([]);
  changes.disconnect();
  element.remove();
});
