/*
 * Checks the scroll bar by the records it hands to its callback: the start of the content, the
 * start of the thumb and the percentage. A new bar for 400 pixels of content in a view of 100 is
 * set up before each test, but rendered by the test itself, which may change its properties first.
 * Calls, drags and clicks all end in the same list of records. Content positions are negative,
 * since the content moves against the thumb.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import ScrollBar, { type ScrollRecord } from '../../../../../src/kaw/viz/classic/util/ScrollBar.ts';
import { useDevice } from '../../../../support/chartInput.ts';

let parent: NodeSelection<any, any>;
let records: ScrollRecord[];
let bar: ScrollBar;

beforeEach(() => {
  useDevice('mouse');
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  parent = NodeSelection.of(document.body.appendChild(svg));
  records = [];
  bar = new ScrollBar();
  bar.setProperties({ size: 100, contentSize: 400, onScroll: (record) => records.push(record) });
  // Runs after each test, so the bar is also destroyed where a test has already done so and drawn
  // it again.
  return () => {
    bar.destroy();
    svg.remove();
  };
});

const thumb = () => parent.select('.v-scrollbarThumb');
const pointer = (type: string, clientY: number) =>
  new MouseEvent(type, { clientY, bubbles: true, cancelable: true });

it.each([
  [400, 300],
  // the thumb is longer than its share
  [5000, 4900],
])('moves a content of %s pixels from end to end', (contentSize, hidden) => {
  bar.setProperties({ contentSize }).render(parent);

  // The argument is a distance from the present position, not a target. Both ends limit it, so -10
  // stays at 0 and 1000 stops at the end.
  bar.scrollTo(-10);
  bar.scrollTo(1000);
  expect(records).toEqual([
    { start: 0, thumbStart: 0, startPct: 0 },
    { start: -hidden, thumbStart: bar._maxScrollPosition, startPct: 100 },
  ]);
  // Half the way back from the end, hence 50 percent.
  bar.scrollTo(-bar._maxScrollPosition / 2);
  expect(records[2]).toMatchObject({ start: -hidden / 2, startPct: 50 });
});

it('goes by steps for wheel and keys, and by pixels for a drag', () => {
  bar.render(parent);
  bar.scrollTo(20);
  // The size of these steps does not come from the argument: -3 by wheel moves the thumb by 2.5,
  // and an arrow key moves it by 1.5 even with 0. A drag takes its -3 as pixels, and NaN leaves no
  // record.
  bar.scrollTo(-3, { moveType: 'wheelmove' });
  bar.scrollTo(0, { moveType: 'downarrow' });
  bar.scrollTo(-3, { moveType: 'mousedrag' });
  bar.scrollTo(Number.NaN);

  expect(records.map(({ thumbStart }) => thumbStart)).toEqual([20, 17.5, 19, 16]);
  expect(records.flatMap(({ option }) => option ?? [])).toEqual([{ moveType: 'mousedrag' }]);
});

it('follows the finger on a touch screen', () => {
  useDevice('touch');
  bar.render(parent);
  bar.scrollTo(10);
  // On touch the distance is in pixels of content. With a mouse, 10 pixels of thumb would move it
  // by 40.
  expect(records[0].start).toBe(-10);
});

it('is dragged by its thumb, and turns a page where it is clicked', () => {
  bar.render(parent);
  thumb().select('rect').node()!.dispatchEvent(pointer('mousedown', 5));
  window.dispatchEvent(pointer('mousemove', 15));
  window.dispatchEvent(pointer('mousemove', 12));
  window.dispatchEvent(pointer('mouseup', 12));
  window.dispatchEvent(pointer('mousemove', 50));
  // The thumb has 75 pixels to go for 300 of hidden content, so each counts four times: 10 give
  // -40, and back at 7 it is -28. The move after the release adds nothing.
  expect(records.map(({ start }) => start)).toEqual([-40, -28]);

  parent.select('.v-scrollbarSlot').node()!.dispatchEvent(pointer('click', 90));
  // One page is the size of the view: -28 - 100 = -128.
  expect(records[2].start).toBe(-128);
});

it('leaves nothing when it ends in the middle of a drag, and can be drawn anew', () => {
  const remove = vi.spyOn(window, 'removeEventListener');
  bar.render(parent);
  thumb().node()!.dispatchEvent(pointer('mousedown', 5));
  bar.destroy();
  // The drag was never released, so this move would still arrive if the listener on the window had
  // stayed.
  window.dispatchEvent(pointer('mousemove', 15));

  expect([records, parent.selectAll('g').size()]).toEqual([[], 0]);
  expect(remove).toHaveBeenCalled();
  bar.setProperties({ contentSize: 200 }).render(parent);
  // Half of 200 pixels is visible, so the thumb takes half of the 100.
  expect(thumb().select('rect').attr('height')).toBe('50');
});

it('keeps the content in its place when there is more of it, and gives way when there is less', () => {
  bar.render(parent);
  bar.scrollTo(1000);
  bar.setProperties({ contentSize: 600 }).render(parent);
  // The content stays at -300 without a new record, although the thumb now stands for a smaller
  // share.
  expect([records.length, bar._contentStartPos]).toEqual([1, -300]);

  // 90 pixels fit into the view of 100, so the content returns to its start, which is reported,
  // and the thumb is hidden.
  bar.setProperties({ contentSize: 90 }).render(parent);
  expect(records[1]).toEqual({ start: 0, thumbStart: 0, startPct: 0 });
  expect(thumb().attr('visibility')).toBe('hidden');
});
