/*
 * Drives a pagination scrollbar by direct calls and by mouse events, and checks thumb, track and
 * the events it sends. The helper draws a bar with given track and content sizes and hands out the
 * bar, its drawing and two listeners. One listener hears the bar's own offsets in pixels of
 * content, the other the position between 0 and 1 sent through the runtime.
 */
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { PaginationScrollbar } from '../../../../../src/kaw/viz/chart/components/scrollbar/PaginationScrollbar.ts';
import { Selection } from '../../../../../src/kaw/viz/framework/common/svg/Selection.ts';
import UADetector from '../../../../../src/kaw/viz/framework/common/util/UADetector.ts';
import { Runtime } from '../../../../../src/kaw/viz/framework/core/Runtime.ts';

function drawBar(track: number, content: number) {
  const runtime = Runtime._create();
  const bar = new PaginationScrollbar(runtime).setTrackSize(track).setContentSize(content);
  const group = Selection.create('g');
  const heard = vi.fn();
  const announced = vi.fn();

  // Both listeners are attached before the bar is drawn, so they would also hear an event sent
  // while it renders.
  bar.getDispatch().on('scroll', heard);
  runtime.eventDispatcher().on('scroll', announced);
  bar.render(group);
  onTestFinished(() => bar.destroy());
  return { bar, group, heard, announced, thumb: group.select('.v-m-scrollbarThumb')! };
}

beforeEach(() => {
  // The answer is pinned to a desktop, because a touch screen lets the thumb fade after a delay.
  vi.spyOn(UADetector, 'isMobile').mockReturnValue(false);
});

afterEach(() => {
  vi.restoreAllMocks();
});

describe('Scrollbar', () => {
  // The thumb is 200 * 200 / 800 = 50 long and can travel 150, while 600 of the content are
  // hidden, so one pixel of thumb moves four of content. A move of 10 gives -40, a move of 0 fires
  // nothing, and 500 is cut to the end at 150.
  it('turns the moves of its thumb into offsets of the content', () => {
    const { bar, heard, announced, thumb } = drawBar(200, 800);

    for (const delta of [10, 0, 500]) {
      bar._scroll(delta);
    }
    expect(heard.mock.calls.flat()).toEqual([
      { offset: -40, reachMax: false },
      { offset: -600, reachMax: true },
    ]);
    expect(announced).toHaveBeenLastCalledWith({ position: 1 });
    expect([thumb.attr('width'), thumb.attr('transform')]).toEqual(['50', 'translate(150, 0)']);
    expect([bar.isThumbOverTrack(1), bar.isThumbOverTrack(-1)]).toEqual([true, false]);
  });

  it('keeps a thumb that can be grasped', () => {
    // In proportion the thumb would be 100 * 100 / 10000 = 1 pixel long; the lower limit makes it
    // 20.
    expect(drawBar(100, 10_000).bar.getThumbSize()).toBe(20);
  });

  // With equal sizes the thumb has no way to go, and a position computed as 0 / 0 would be NaN.
  it('hides, and fires numbers, where there is nothing to scroll', () => {
    const { bar, heard, announced, thumb } = drawBar(200, 200);

    bar._scroll(5, true);
    expect(heard).toHaveBeenCalledWith({ offset: 0, reachMax: true });
    expect(announced).toHaveBeenCalledWith({ position: 0 });
    expect(thumb.attr('visibility')).toBe('hidden');
  });

  it('follows the mouse until it is released, and pages on the track', () => {
    const { bar, group, thumb } = drawBar(200, 800);
    const mouse = (target: EventTarget, type: string, clientX: number) =>
      target.dispatchEvent(new window.MouseEvent(type, { clientX }));

    // Moves and release go to the document, so a drag goes on when the pointer leaves the thumb.
    // From 5 to 35 makes 30, and the move after the release counts for nothing.
    mouse(thumb.node, 'mousedown', 5);
    mouse(document, 'mousemove', 35);
    mouse(document, 'mouseup', 35);
    mouse(document, 'mousemove', 90);
    expect(bar._thumbPosition).toBe(30);

    mouse(group.select('.v-m-scrollbarTrack')!.node, 'mousedown', 190);
    // A press beyond the thumb moves it by its own length, 30 + 50 = 80, and not to the pointer.
    expect(bar._thumbPosition).toBe(80);
  });

  it('fades on a touch screen', () => {
    vi.spyOn(UADetector, 'isMobile').mockReturnValue(true);
    const timer = vi.spyOn(window, 'setTimeout');
    const { thumb } = drawBar(200, 800);
    const [fade, delay] = timer.mock.calls[0];

    expect([thumb.attr('visibility'), delay]).toEqual(['visible', 1600]);
    // Calling the captured callback by hand spares the test the wait of 1600 milliseconds.
    fade();
    expect(thumb.attr('visibility')).toBe('hidden');
  });

  it('takes no room and removes its drawing while it does not exist', () => {
    const { bar, group } = drawBar(200, 800);

    bar.isExist(false).render();
    expect(group.children()).toEqual([]);
    expect(bar.getPreferredSize().height).toBe(0);
  });
});
