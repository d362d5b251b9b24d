/*
 * Checks the layout that containers give to their content: the three areas of a bar, the styles of
 * flex items, the room for a fixed area and the finding of a scroll delegate. The bar is tested
 * with made-up widths in place of measured ones, so its arithmetic can be followed exactly; the
 * other containers are rendered and read as they are.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Localization from '../../../src/kaw/base/i18n/Localization.ts';
import { Bar } from '../../../src/kaw/m/Bar.ts';
import { FlexItemData } from '../../../src/kaw/m/FlexItemData.ts';
import { HBox } from '../../../src/kaw/m/HBox.ts';
import library from '../../../src/kaw/m/library.ts';
import { ScrollContainer } from '../../../src/kaw/m/ScrollContainer.ts';
import { SimpleFixFlex } from '../../../src/kaw/m/SimpleFixFlex.ts';
import { Text } from '../../../src/kaw/m/Text.ts';
import type { Settings } from '../../../src/kaw/ui/base/declared.ts';
import Geometry from '../../../src/kaw/ui/dom/Geometry.ts';
import { byId, nextRendering, show, startPage } from '../../support/testControls.ts';

beforeEach(startPage);
afterEach(() => vi.restoreAllMocks());

describe('Bar', () => {
  const absolute = (side: string, offset: number, width: number) => ({
    position: 'absolute',
    [side]: `${offset}px`,
    width: `${width}px`,
  });
  const squeezed = { visibility: 'hidden', width: '0px' };
  // Collects just the inline styles that are set, so an empty object means that the bar left the
  // area alone.
  const styleOf = ({ style }: HTMLElement) =>
    Object.fromEntries([...style].map((name) => [name, style.getPropertyValue(name)]));

  // The widths are those of the bar, left, middle and right. In a bar of 300 a centred middle of
  // 120 spans 90 to 210. A left side of 100 reaches into that, so the middle gets the gap instead:
  // offset 100, width 300 - 100 - 60 = 140. From right to left the sides are swapped, and the left
  // offset is the 60 of the right area. If both sides exceed the bar, the middle is hidden and the
  // right area goes first: 300 - 150 leaves 150 for the left.
  it.each<[string, number[], Settings<Bar> & { isRTL?: true }, object[]]>([
    ['of unknown width', [0, 100, 120, 60], { titleAlignment: 'Start' }, [{}, {}, {}]],
    ['with room', [300, 50, 120, 60], {}, [{}, {}, {}]],
    [
      'whose middle collides on the left',
      [300, 100, 120, 60],
      {},
      [{}, absolute('left', 100, 140), {}],
    ],
    [
      'whose middle collides on the right',
      [300, 20, 120, 100],
      {},
      [{}, absolute('left', 20, 180), {}],
    ],
    [
      'whose title starts',
      [300, 50, 120, 60],
      { titleAlignment: 'Start' },
      [{}, absolute('left', 50, 190), {}],
    ],
    [
      'from right to left',
      [300, 100, 120, 60],
      { isRTL: true },
      [{}, absolute('left', 60, 140), {}],
    ],
    [
      'with a flexible middle',
      [300, 50, 10, 60],
      { enableFlexBox: true, isRTL: true },
      [{}, absolute('right', 50, 190), {}],
    ],
    ['whose sides do not fit', [300, 200, 120, 150], {}, [{ width: '150px' }, squeezed, {}]],
    [
      'whose right side does not fit',
      [300, 50, 120, 350],
      {},
      [{ width: '0px' }, squeezed, { width: '300px' }],
    ],
  ])('%s', async (_name, widths, { isRTL, ...settings }, expected) => {
    const ids = ['b', 'b-BarLeft', 'b-BarPH', 'b-BarRight'];
    vi.spyOn(Localization, 'getRTL').mockReturnValue(!!isRTL);
    // Each width is found by the position of the element's id in ids, which must therefore keep
    // the order of the widths in the table; other elements measure 0.
    vi.spyOn(Geometry, 'boxOf').mockImplementation(({ id }) => ({
      x: 0,
      y: 0,
      height: 0,
      width: widths[ids.indexOf(id)] ?? 0,
    }));
    await show(
      new Bar('b', {
        contentLeft: new Text(),
        contentMiddle: new Text(),
        contentRight: new Text(),
        ...settings,
      }),
    );
    expect(ids.slice(1).map(byId).map(styleOf)).toEqual(expected);
  });
});

describe('HBox', () => {
  it('keeps the styles of a bare item that is rendered by itself', async () => {
    const item = new Text('t', { layoutData: new FlexItemData({ growFactor: 2 }) });
    await show(new HBox({ renderType: 'Bare', items: item }));
    // A bare item has no wrapper, so the grow factor sits on the text's own element, which a later
    // rendering of the text alone writes again.
    expect(byId('t').style.flexGrow).toBe('2');
    item.setText('New');
    await nextRendering();
    expect(byId('t').style.flexGrow).toBe('2');
  });
});

describe('SimpleFixFlex', () => {
  // A height given in pixels becomes the padding that keeps the flexible content below the fixed
  // area; 'auto' gives no number to reserve, so no padding is set.
  it.each([
    ['48px', '48px'],
    ['auto', ''],
  ] as const)('makes room for a fixed area of the height %s', async (height, padding) => {
    await show(
      new SimpleFixFlex('f', { fixContent: new HBox({ height }), flexContent: new Text('t') }),
    );
    expect(byId('f').style.paddingTop).toBe(padding);
    expect(byId('f-flexContentContainer').contains(byId('t'))).toBe(true);
  });
});

describe('ScrollContainer', () => {
  it('is the scroll delegate of what it holds, not of itself', async () => {
    const text = new Text();
    const container = new ScrollContainer('s', {
      vertical: true,
      content: new HBox({ items: text }),
    });
    await show(container);
    expect(byId('s').className).toContain('kawMScrollContVH');
    // The text is found through the box between it and the container, so the search climbs over
    // more than one parent. It starts above the control that is asked about, which is why the
    // container, having no scrolling parent, gets undefined.
    expect(library.getScrollDelegate(text)).toBe(container._oScroller);
    expect(library.getScrollDelegate(container)).toBeUndefined();
  });
});
