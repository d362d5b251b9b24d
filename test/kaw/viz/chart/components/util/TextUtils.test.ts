/*
 * Checks the measuring, shortening, wrapping and drawing of text, along with the style and bound
 * helpers beside it. TextUtils is one shared object whose operations installTextMeasuring
 * replaces, so the tests restore it after each run. Most cases replace the real font by a simple
 * rule, a character being as wide as the font size, which makes the expected widths countable by
 * hand: at 10px, "Revenue" is 70 wide.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Geometry from '../../../../../../src/kaw/ui/dom/Geometry.ts';
import BoundUtil from '../../../../../../src/kaw/viz/chart/components/util/BoundUtil.ts';
import StyleUtils from '../../../../../../src/kaw/viz/chart/components/util/StyleUtils.ts';
import TextUtils from '../../../../../../src/kaw/viz/chart/components/util/TextUtils.ts';
import { Selection } from '../../../../../../src/kaw/viz/framework/common/svg/Selection.ts';
import installTextMeasuring from '../../../../../../src/kaw/viz/host/installTextMeasuring.ts';

const style = { fontSize: '10px', fontWeight: 'bold', fontFamily: 'Arial' };
const css = StyleUtils.convertToCss(style);
/**
 * Copied while the module loads, before any test installs other operations, so that afterEach can
 * put these back.
 */
const ownOperations = { ...TextUtils };

afterEach(() => {
  // Clears up while the operations the test installed are still in place; the next line overwrites
  // them.
  TextUtils.destroy();
  Object.assign(TextUtils, ownOperations);
  vi.restoreAllMocks();
});

it('measures one box in the document and through the app, and leaves nothing behind', () => {
  // Flattens all results into one list so that both ways of measuring can be compared position by
  // position. For the last entry it matters just whether the width is positive.
  const measure = () => [
    ...Object.values(TextUtils.fastMeasure('Sales ', 12, 'bold', 'Arial', '1px')),
    ...Object.values(TextUtils.canvasMeasure('Sales', css)),
    TextUtils.superFastMeasure('Sales', '20px', 'normal', 'Arial').height,
    TextUtils.getTextBBox(Selection.create('text').text('Sales').node).width > 0 ? 1 : 0,
  ];
  // Has to run before the installation, which changes what the same calls do.
  const inDocument = measure();
  installTextMeasuring();

  expect(measure()).toEqual(inDocument.map((value) => expect.closeTo(value)));
  // Skips the width, which depends on the font at hand. The height of 14.4 is 1.2 times the font
  // size of 12.
  expect(inDocument.slice(1, 4)).toEqual([14.4, 0, -11.4]);
  TextUtils.destroy();
  expect(document.querySelector('svg')).toBeNull();
});

describe('in the app, with characters as wide as the font is high', () => {
  beforeEach(() => {
    vi.spyOn(Geometry, 'textWidth').mockImplementation(
      (text, { size }) => [...text].length * Number.parseFloat(size),
    );
    installTextMeasuring();
  });

  it('asks once for a text in a font until the chart is done', () => {
    // The word is also a property that plain objects inherit, so a careless cache lookup would
    // find something before anything was measured. Its 11 characters at 12px give 132.
    TextUtils.canvasMeasure('constructor', 12, 'bold', 'Arial');
    expect(TextUtils.canvasMeasure('constructor', '12px', 'bold', 'Arial')).toEqual({
      width: 132,
      height: 14.4,
    });
    expect(TextUtils.measureInCanvas('a', '12px', 'bold', '')).toBeUndefined();
    // The sizes 12 and "12px" share one measurement, and the call without a font family adds none.
    expect(Geometry.textWidth).toHaveBeenCalledOnce();

    TextUtils.destroy();
    TextUtils.canvasMeasure('constructor', 12, 'bold', 'Arial');
    expect(Geometry.textWidth).toHaveBeenCalledTimes(2);
  });

  it('keeps the measures of different texts apart, and safe from their callers', () => {
    // Overwrites the returned width to show that a caller cannot spoil what later calls get.
    TextUtils.fastMeasure('Q1', '9px', 'bold', 'Arial').width = 0;

    expect(TextUtils.fastMeasure('Q1', '9px', 'bold', 'Arial').width).toBe(18);
    // "Q1" at 9px and "Q" at 19px read the same once text and size are joined, so a cache key
    // needs something between them.
    expect(TextUtils.fastMeasure('Q', '19px', 'bold', 'Arial').width).toBe(19);
  });

  // Three dots take 30, so 69 holds "Rev..." at 60, and 39 cannot hold even one letter with dots
  // and shows nothing. A postfix is kept whole and uses up room: "R...(K)" fills 70. With
  // dropsStumps a remnant like "Rev..." is dropped, "Revenue..." is not. The emoji are cut between
  // characters, never inside a surrogate pair.
  it.each([
    ['Revenue', 70, {}, '', 'Revenue', 70],
    ['Revenue', 69, {}, '', 'Rev...', 60],
    ['Revenue', 39, {}, '', '', 0],
    ['Revenue', 0, {}, '', '', 0],
    ['Revenue', 70, {}, '(K)', 'R...(K)', 70],
    ['Revenue', 80, { reverseDots: true }, '(K)', '(K)...Re', 80],
    ['Net sales', 70, { hasLetterSpacing: true }, '', 'Ne...', 70],
    ['Revenue', 69, { dropsStumps: true }, '', '', 0],
    ['Revenue growth', 100, { dropsStumps: true }, '', 'Revenue...', 100],
    ['😀😀😀😀😀😀', 55, {}, '', '😀😀...', 50],
  ])('fits %s into %d with %j %s', (text, max, options, postfix, shown, realLength) => {
    const target = Selection.create('text').text('old').node;
    const result = TextUtils.ellipsis(
      text,
      target,
      max,
      css,
      { ...options, needRealLength: true },
      postfix,
    );

    expect(result).toEqual({ text: shown, realLength });
    expect(target.firstChild?.textContent ?? '').toBe(shown);
    // A shortened text leaves its full form, postfix included, in a title; one that fits or
    // vanishes has no title.
    expect(target.querySelector('title')?.textContent).toBe(
      shown.includes('...') ? text + postfix : undefined,
    );
  });

  it('finds the longest start of a text whose characters differ in width', () => {
    vi.mocked(Geometry.textWidth).mockImplementation(
      (text) => text.replaceAll('W', 'wwwww').length,
    );

    // The dots leave 7 of 10, enough for six narrow letters but not for a W of 5 as well. In the
    // next line they leave 10 of 13, exactly two Ws. A guess from the average width would miss
    // both.
    expect(TextUtils.ellipsis('iiiiiiWWWW', null, 10, css)).toBe('iiiiii...');
    expect(TextUtils.ellipsis('WWWiiiiiiiii', null, 13, css)).toBe('WW...');
  });

  it('cuts a long text of characters without a width after few measurements, none of them of the whole', () => {
    const measure = vi.mocked(Geometry.textWidth);
    measure.mockImplementation((text) => text.replaceAll('\u200b', '').length);
    // Forgets earlier calls but keeps the implementation, so the counts below belong to the one
    // ellipsis call.
    measure.mockClear();

    const shown = TextUtils.ellipsis(`ab${'\u200b'.repeat(5000)}${'c'.repeat(60)}`, null, 50, css);
    expect(shown).toMatch(/^ab.*\.\.\.$/);
    expect(measure.mock.calls.length).toBeLessThan(50);
    // The text has 5062 characters, so this limit proves that it was never measured in one piece.
    expect(Math.max(...measure.mock.calls.map(([text]) => text.length))).toBeLessThan(2000);
  });

  it('fits a text into the chord of a circle, in the font of its element', () => {
    const label = Selection.create('text', { 'font-size': '10px' }).node;
    TextUtils.ellipsisInCircle('A long label', label, 50, 34);
    // The size of 10px comes from the label's own attribute, so these six characters are 60 wide.
    expect(label.firstChild?.textContent).toBe('A l...');

    TextUtils.ellipsisInCircle('A long label', label, 50, 45);
    // Further out no room is left, and the text of the earlier call has to disappear too.
    expect(label.textContent).toBe('');
  });

  // A delimiter stays at the end of its line and counts towards the width: "aa bb " is 60. When
  // the lines run out, the last takes the rest uncut and beyond is true, as for "bb cc dd", 80
  // wide in a room of 50. A single word that is too wide stops the wrapping early. Without
  // delimiters a line may break between any two characters.
  it.each([
    ['aa bb cc', ' ', 60, 2, ['aa bb ', 'cc'], [60, 20], false],
    [' aa -bb cc dd', ' -', 50, 2, ['aa -', 'bb cc dd'], [40, 50], true],
    ['aaaaaa b', ' ', 30, 3, ['aaaaaa b'], [40], true],
    ['ab😀d', '', 20, 5, ['ab', '😀d'], [20, 20], false],
    ['aa bb', ' ', 30, 1, ['aa bb'], [30], true],
    ['aa bb', ' ', null, 1, ['aa bb'], [50], true],
    ['  ', ' ', 30, 2, ['  '], [0], false],
  ])(
    'wraps %j at %j into %s',
    (text, delimiters, width, maxLines, lines, lineWidthArray, beyond) => {
      expect(TextUtils.wrapText(text, delimiters, width, maxLines, style)).toEqual({
        lines,
        lineWidthArray,
        beyond,
        maxWidth: Math.max(...lineWidthArray),
      });
    },
  );

  it('draws wrapped lines in place of earlier ones: centred, from the right, or shortened', () => {
    const label = Selection.create('text');
    const draw = (text: string, options?: { isRTL?: boolean }) => {
      TextUtils.drawWrappedText(label, text, ' ', 2, 70, 12, style, options);
      return label.children().map((child) => [child.text(), child.attr('x'), child.attr('y')]);
    };

    // The second line would need 90 of 70 and is shortened; a further child without a position
    // then holds the whole text.
    expect(draw('aa bb cccc dddd', {})).toEqual([
      ['aa bb ', '0', '0'],
      ['cccc...', '0', '12'],
      ['aa bb cccc dddd', null, null],
    ]);
    // Without options the lines are centred in 70: (70 - 60) / 2 is 5 and (70 - 20) / 2 is 25.
    // From right to left both stand at 10, what the widest line leaves free.
    expect(draw('aa bb cc')).toEqual([
      ['aa bb ', '5', '0'],
      ['cc', '25', '12'],
    ]);
    expect(draw('aa bb cc', { isRTL: true }).map(([, x]) => x)).toEqual(['10', '10']);
    expect(label.node.outerHTML).not.toContain('undefined');
  });
});

it('writes styles as CSS and reads them back', () => {
  const merged = StyleUtils.buildParentStyle(
    { fontSize: '12px', color: 'red' },
    { fontSize: '', color: '#000' },
  );

  // An empty value does not override the earlier style, a set one does. The colour is written as
  // fill, and null entries are left out.
  expect(StyleUtils.convertToCss({ ...merged, fontStyle: null })).toBe('fill:#000;font-size:12px');
  expect(TextUtils.parseStyle('Font-Size: 12px;font-family:Arial')).toEqual({
    FontSize: ' 12px',
    FontFamily: 'arial',
  });
  // The function is handed to map on its own, so it must work without its object as this.
  expect([12, '700', 'bold'].map(TextUtils.validateFontStyle)).toEqual(['12px', '700', 'bold']);
});

it('gives a group one bound of its own, beneath its content', () => {
  const group = Selection.create('g');
  BoundUtil.drawBound(group.append('g'), 1, 1);
  BoundUtil.drawBound(group, 5, 5);
  BoundUtil.drawBound(group, 20, 10, { x: 3 });

  expect(BoundUtil.drawBound(group, -1, 10)).toBeNull();
  // The second bound replaces the first, and the refused negative one leaves it standing. The
  // bound inside the nested group is not mistaken for the group's own; that group follows as the
  // child without a width.
  expect(group.children().map((child) => child.attr('width'))).toEqual(['20', null]);
});
