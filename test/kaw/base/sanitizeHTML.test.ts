/*
 * Checks which markup survives sanitizeHTML, by comparing the returned text with the expected one.
 * Harmless markup must come back unchanged, while scripts, risky attributes and unlisted URLs are
 * taken out and the text around them stays. Further tests set bounds on the number of tags, the
 * depth, nested layout boxes and shadows, since markup without any script can still bring a
 * browser to a halt.
 */
import { expect, it } from 'vitest';
import sanitizeHTML from '../../../src/kaw/base/security/sanitizeHTML.ts';
import URLListValidator from '../../../src/kaw/base/security/URLListValidator.ts';

// Judgement falls on what a browser would make of the markup: the character reference in the href
// is a line feed, which browsers drop from URLs, and the CSS escape \72 is the letter r, which
// completes url. One refused declaration costs the whole style attribute, even a harmless colour
// beside it. Ids get a prefix so that they can't coincide with those of the page, and attributes
// that point at other elements are removed.
it.each([
  ['<p class="a">Text <b>bold</b><br></p>', '<p class="a">Text <b>bold</b><br></p>'],
  ['a<script>alert(1)</script>b', 'ab'],
  ['<img src="x.png" onerror="alert(1)">', '<img src="x.png">'],
  ['<img src="data:image/png;base64,AA==">', '<img src="data:image/png;base64,AA==">'],
  ['<a href="java&#10;script:alert(1)">x</a>', '<a>x</a>'],
  ['<a href="https://a.example/">x</a>', '<a href="https://a.example/">x</a>'],
  ['<b id="ok" data-kaw-ui="ok">x</b>', '<b id="user-content-ok">x</b>'],
  ['<b style="color: red">x</b>', '<b style="color: red">x</b>'],
  ['<b style="background: u\\72l(//a.example)">x</b>', '<b>x</b>'],
  ['<b style="background: image-set(\'//a.example\')">x</b>', '<b>x</b>'],
  ['<a style="position: fixed; inset: 0">x</a>', '<a>x</a>'],
  ['<b style="color:red;columns/**/:9">x</b>', '<b>x</b>'],
  ['<b style="text-shadow: 0 0 9em red, 0 0 9em red">x</b>', '<b>x</b>'],
  ['<b style="--a: grid; display: var(--a)">x</b>', '<b>x</b>'],
  ['<b style="color: inherit; background: inherit">x</b>', '<b>x</b>'],
  ['<label for="page--approve">Read more</label>', '<label>Read more</label>'],
  ['<p role="dialog" aria-modal="true" aria-owns="page--approve">x</p>', '<p role="dialog">x</p>'],
  [
    '<button popovertarget="user-content-a">x</button><p popover id="a">Log in</p>',
    '<button>x</button><p id="user-content-a">Log in</p>',
  ],
  [
    '<button command="show-modal" commandfor="user-content-a">x</button><dialog id="a"></dialog>',
    '<button>x</button><dialog id="user-content-a"></dialog>',
  ],
  // many of them within one another crash Chromium
  ['<Template><b>x</b></Template>', '&lt;Template&gt;<b>x</b>'],
  ['<style>* { display: none }</style><svg onload="alert(1)"></svg><i>x</i>', '<i>x</i>'],
])('keeps what is harmless in %s', (html, expected) => {
  expect(sanitizeHTML(html)).toBe(expected);
});

it('removes URLs that are not listed', () => {
  // One entry is enough to make the list binding. The list is shared, so it is emptied again at
  // the end.
  URLListValidator.add('https', 'listed.example');
  expect(sanitizeHTML('<a href="https://a.example/">x</a>')).toBe('<a>x</a>');
  URLListValidator.clear();
});

it('shows what follows very many tags as it is written, since a browser would read them for minutes', () => {
  // Tags at the start remain markup, and the last ones come out escaped, so no text is lost.
  const html = `${'<i>x</i>'.repeat(30_000)}<b>end</b>`;
  const clean = sanitizeHTML(html);
  expect(clean.startsWith('<i>x</i><i>x</i>')).toBe(true);
  expect(clean.endsWith('&lt;b&gt;end&lt;/b&gt;')).toBe(true);
});

it('leaves plain text of what lies so deep that the layout of a browser would crash', () => {
  const clean = sanitizeHTML(`${'<i>'.repeat(400)}deep`);
  // Of 400 nested elements the outer 100 remain, and the text of the innermost moves up into the
  // last of these.
  expect(clean).toBe(`${'<i>'.repeat(100)}deep${'</i>'.repeat(100)}`);
});

it('keeps three grids, flexible boxes or classes of the system within one another, of which a dozen hold the page', () => {
  // Builds from the inside out, so the first box is the outermost. The plain element around each
  // box shows that the limit counts boxes even when they aren't direct children of one another.
  const nest = (boxes: string[]) =>
    boxes.reduceRight((text, box) => `<b><i${box}>${text}</i></b>`, 'x');
  // The three kinds count together, and the upper case of GRID makes no difference.
  const boxes = [' style="display: GRID"', ' class="kawMFlexBox"', ' style="display: flex"'];
  // Of six nested boxes the outer three keep their attribute and the inner three lose it, though
  // the elements remain.
  expect(sanitizeHTML(nest([...boxes, ...boxes]))).toBe(nest([...boxes, '', '', '']));
});

it('keeps the shadows of a hundred boxes, and none of the hundreds that hold the page while it is painted', () => {
  const boxes = (count: number, style: string) => `<p style="${style}">x</p>`.repeat(count);
  const shadow = 'box-shadow: 0 0 9px red';
  // An ordinary amount of shadows must pass unchanged, as must the styles without shadow that
  // follow.
  const usual = boxes(100, shadow) + boxes(9, 'color: red; font-style: inherit');
  expect(sanitizeHTML(usual)).toBe(usual);
  // The limit applies to the whole text: among 600 boxes, the last has lost its style.
  expect(sanitizeHTML(boxes(600, shadow)).endsWith('<p>x</p>')).toBe(true);
  expect(sanitizeHTML(boxes(1, `${shadow}, 0 0 9px red`.repeat(100)))).toBe('<p>x</p>');
});
