/** What applications draw their own nodes with. */
import { expect, it, vi } from 'vitest';
import { Node } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Node.ts';
import jQuery from '../../../../../../src/kaw/ui/dom/jQuery.ts';

/**
 * One node that is never put into a graph serves the whole file. The table below calls its methods
 * while the module loads, so it has to be made first.
 */
const node = new Node('n');

// A width of 0 is written but a null height is left out, and empty styles vanish. In the path, the
// top edge stops at 9 - 2 = 7 to leave room for the rounded corner.
it.each([
  [
    node._renderControl('g', { id: 'a"b', class: 'x  y', width: 0, height: null }, false),
    '<g id="a&quot;b" width="0" class="x y">',
  ],
  [node._renderSpanText({ x: 1 }, 'a<b'), '<text x="1"><tspan>a&lt;b</tspan></text>'],
  [
    node._renderHtmlElement('div', { top: '1px', left: '' }, { title: 't' }),
    '<div title="t" style="top:1px;">',
  ],
  [node._convertToStyle({ color: 'red' }, 'top:0'), 'style="color:red;top:0"'],
  [node._convertToStyle(null, 'top:0'), ''],
  [node._renderIcon({ icon: 'kaw-icon://unknown' }), ''],
  [
    node._renderRoundRectPath({ x: 0, y: 0, width: 9, height: 5, topRight: 2 }),
    'M0,0 L7,0 A2,2 0 0,1 9,2 L9,5 L0,5 L0,0',
  ],
])('writes markup from which nothing breaks out: %s', (markup, expected) => {
  expect(markup).toBe(expected);
});

it('makes a picture of what was parsed as a part of a page', () => {
  const [parsed] = jQuery.parseHTML(
    '<g><clippath id="c"><rect width="5"></rect></clippath><text>a</text></g>',
  );
  // The HTML parser puts elements in the HTML namespace and writes their names in lower case, so
  // both the namespace and the capital in clipPath have to be restored.
  const picture = node._convertToSvg(jQuery(parsed as Element) as JQuery);
  expect(picture.outerHTML).toBe(
    '<g><clipPath id="c"><rect width="5"></rect></clipPath><text>a</text></g>',
  );
  expect(picture.querySelector('rect')!.namespaceURI).toBe('http://www.w3.org/2000/svg');
});

// With 10 units a character, the whole text takes 80. A width of 50 leaves 20 beside the three
// dots, hence "ab..."; without dots, five letters fit. The dots stay even where they are too wide
// themselves.
it.each([
  [{ width: 100 }, 'abcdefgh', false],
  [{ width: 50 }, 'ab...', true],
  [{ width: 50, dots: false }, 'abcde', true],
  [{ width: 60, suffix: '!' }, 'ab...!', true],
  [{ width: 5 }, '...', true],
])('fits a text into a width: %o', (options, expected, isShortened) => {
  // A plain function is needed, as an arrow function would not receive the measured element as
  // `this`.
  vi.spyOn(SVGElement.prototype as SVGTextElement, 'getBBox').mockImplementation(function (
    this: Element,
  ) {
    return new DOMRect(0, 0, this.textContent!.length * 10, 10);
  });
  const element = node._createElement('text', { x: 10 });
  expect(node._createText(element, { text: 'abcdefgh', hCenter: true, ...options })).toBe(
    isShortened,
  );
  // A text that fits is centred at 10 + 100 / 2 = 60, while a shortened one keeps its x of 10.
  expect([element.textContent, element.getAttribute('x')]).toEqual([
    expected,
    isShortened ? '10' : '60',
  ]);
});
