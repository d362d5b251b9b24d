/*
 * Checks what the platform's window answers about layout and its surroundings: boxes, text
 * lengths, computed styles, media queries, size observers, timeline entries and messages. One
 * platform is created when the module loads and serves all tests, so the body, the window size and
 * the address that one test leaves behind are still there for the next. Tests that depend on
 * markup or on a certain window size therefore set it first. As time is controlled, a test flushes
 * or advances the clock before it reads what is delivered later.
 */
import { afterAll, expect, it } from 'vitest';
import { createPlatform } from '../../platform/index.ts';

/**
 * Every character counts as 10 px wide whatever the font size, which makes the text widths below
 * plain multiples of 10.
 */
const platform = createPlatform({ time: 'controlled', characterWidth: 10 });
const { window } = platform;
const { document } = window;

afterAll(() => platform.close());

it.each([
  ['<rect x="1" y="2" width="3" height="4"/>', [1, 2, 3, 4]],
  ['<circle cx="5" cy="5" r="2"/>', [3, 3, 4, 4]],
  ['<polygon points="1,2 5,2 3,9"/>', [1, 2, 4, 7]],
  ['<path d="M0 0C0 10 10 10 10 0"/>', [0, 0, 10, 7.5]],
  ['<path d="M0 0q5 10 10 0h5v-5z"/>', [0, -5, 15, 10]],
  ['<path d="M10 0A10 10 0 0 1 -10 0"/>', [-10, 0, 20, 10]],
  ['<g><rect width="4" height="2" transform="translate(10 5) rotate(90)"/></g>', [8, 5, 2, 4]],
  [
    '<g><rect width="2" height="2"/><title>no box</title><g><rect x="8" width="2" height="2"/></g></g>',
    [0, 0, 10, 2],
  ],
  ['<text x="50" y="20" font-size="10"> ab  c </text>', [50, 10.5, 40, 12]],
  ['<text x="50" text-anchor="middle" style="font-size:10px">abcd</text>', [30, -9.5, 40, 12]],
  ['<text font-size="10">ab<tspan x="0" dy="2em">abc</tspan></text>', [0, -9.5, 30, 32]],
  ['<text font-size="10" y="20" dominant-baseline="central">ab</text>', [0, 14, 20, 12]],
  ['<g></g>', [0, 0, 0, 0]],
])('knows the box of %s', (markup, expected) => {
  document.body.innerHTML = `<svg>${markup}</svg>`;
  // The selector finds the first element inside the svg, which is the outermost one of the markup.
  const { x, y, width, height } = (document.querySelector('svg *') as SVGGraphicsElement).getBBox();
  [x, y, width, height].forEach((value, index) => {
    expect(value).toBeCloseTo(expected[index], 2);
  });
});

it('measures text as a whole and in part, with its letter spacing', () => {
  document.body.innerHTML =
    '<svg><text style="letter-spacing:1px">ab<tspan>cd</tspan> </text></svg>';
  const text = document.querySelector('text') as unknown as SVGTextContentElement;
  // Four letters at 10 plus 1 of spacing make 44; the space at the end does not count. The part
  // from index 1 takes b and c, 22, across the border of the tspan.
  expect(text.getComputedTextLength()).toBe(44);
  expect(text.getSubStringLength(1, 2)).toBe(22);
});

it('answers computed styles of text from inherited styles and attributes', () => {
  document.body.innerHTML = `<div style="font-size:20px;font-family:Any"><svg font-size="1.5em">
    <g font-weight="700" style="font-weight:300"><text text-anchor="end">a</text></g></svg></div>`;
  const style = window.getComputedStyle(document.querySelector('text')!);
  // 1.5em is taken from the 20px of the surrounding div. The weight shows that a style wins over
  // an attribute on the same element.
  expect(style).toMatchObject({ fontSize: '30px', fontFamily: 'Any', fontWeight: '300' });
  expect(style.getPropertyValue('text-anchor')).toBe('end');
  expect(window.getComputedStyle(document.body).fontSize).toBe('16px');
});

it('answers element boxes from inline sizes, positions and transforms, else 0', () => {
  document.body.innerHTML = `
    <div width="320px" height="180px">
      <p style="width:50%;left:5px;top:7px"><svg width="9"><g transform="scale(2)">
        <rect x="1" y="2" width="3" height="4"/></g></svg></p>
    </div><div hidden></div>`;
  const box = (selector: string) => {
    const { x, y, width, height } = document.querySelector(selector)!.getBoundingClientRect();
    return [x, y, width, height];
  };
  expect(box('div')).toEqual([0, 0, 320, 180]);
  expect(box('p')).toEqual([5, 7, 160, 0]);
  // The paragraph's offset of 5 and 7 is added to the scaled position: 5 + 2 * 1 = 7 and 7 + 2 * 2
  // = 11. The size doubles to 6 by 8.
  expect(box('rect')).toEqual([7, 11, 6, 8]);
  expect(document.querySelector('p')!.getClientRects()).toHaveLength(1);
  expect(document.querySelector('[hidden]')!.getClientRects()).toHaveLength(0);
});

it('follows sizes in per cent through many levels', () => {
  // The tags are never closed, so the parser nests all 60 and the last one found is the innermost.
  document.body.innerHTML = '<div style="width:100%;height:100%">'.repeat(60);
  const innermost = [...document.querySelectorAll('div')].at(-1)!;
  expect(innermost.offsetWidth).toBe(window.innerWidth);
});

it('tells media query listeners and size observers of a changed window', async () => {
  const changes: unknown[] = [];
  // The comma means "or", and print does not match here, so the first half decides.
  const query = window.matchMedia('(min-width: 600px) and (orientation: landscape), print');
  query.addEventListener('change', ({ matches }) => changes.push(matches));
  const observer = new window.ResizeObserver(([{ contentRect }]) =>
    changes.push(contentRect.width),
  );
  // Narrow and upright, the window starts without a match. The observer then reports its first
  // width, 412, on observing, before any further resize.
  platform.resize(412, 915);
  observer.observe(document.body);
  await platform.flush();
  for (const [width, height] of [
    [800, 600],
    [900, 600],
    [500, 900],
  ]) {
    platform.resize(width, height);
    await platform.flush();
  }
  // 800 by 600 turns the query true, and its listener is told before the observer. At 900 the
  // query stays true, so just the width arrives; 500 by 900 turns it false again.
  expect(changes).toEqual([412, true, 800, 900, false, 500]);
  observer.disconnect();
});

// The window is 500 px wide: 37.5em is 600 px at 16 px each, the upper bound of a range includes
// 500, and "not" turns the whole query round.
it.each([
  ['(max-width: 37.5em)', true],
  ['(width >= 501px)', false],
  ['(400px < width <= 500px)', true],
  ['not all and (min-width: 400px)', false],
  ['(prefers-color-scheme: dark)', false],
])('evaluates the media query %s', (query, expected) => {
  platform.resize(500, 900);
  expect(window.matchMedia(query).matches).toBe(expected);
});

it('lets scripts write the query, the timeline and messages to the window', async () => {
  // Writing the query changes the address in place; the window and its document stay in use.
  window.location.search = 'enableTrace=true';
  expect(window.location.href).toBe('https://cards.example/?enableTrace=true');

  const { performance } = window as any;
  performance.mark('start');
  // The clock moves by exactly 40, so the measure can be compared without a tolerance.
  await platform.clock.advance(40);
  performance.measure('work', 'start');
  performance.addEntry({ name: 'u', entryType: 'resource', startTime: 5, duration: 1, size: 7 });
  expect(performance.getEntriesByType('resource')).toMatchObject([{ name: 'u', size: 7 }]);
  expect(performance.getEntriesByName('work')[0].duration).toBe(40);

  const messages: unknown[] = [];
  window.addEventListener('message', ({ data, origin }) => messages.push([data, origin]));
  window.postMessage('for us', 'https://cards.example');
  window.postMessage('for others', 'https://other.example');
  // Messages arrive later, not during postMessage. The one addressed to another origin must not
  // come through.
  await platform.flush();
  expect(messages).toEqual([['for us', 'https://cards.example']]);
});
