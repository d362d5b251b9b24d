/*
 * Drives the polling of ResizeHandler and IntervalTrigger with fake timers. Element sizes come
 * from a mocked getBoundingClientRect, and time moves only when a test advances it. Polling stops
 * after a long time without activity and starts again when ActivityTracker is refreshed or the
 * window is resized.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import ActivityTracker from '../../../../src/kaw/ui/core/ActivityTracker.ts';
import { IntervalTrigger } from '../../../../src/kaw/ui/core/IntervalTrigger.ts';
import { RenderManager } from '../../../../src/kaw/ui/core/RenderManager.ts';
import ResizeHandler from '../../../../src/kaw/ui/core/ResizeHandler.ts';
import { Box, byId, create, startPage } from '../../../support/testControls.ts';

beforeEach(() => {
  startPage();
  vi.useFakeTimers();
  // Comes after the switch to fake timers, so that timers started by it can be advanced by the
  // tests.
  ActivityTracker.refresh();
});
afterEach(() => vi.useRealTimers());

describe('ResizeHandler', () => {
  let size = 0;
  const resized = vi.fn();
  // Gives all elements the new size, lets 250 ms pass for a check, and returns pairs of old and
  // new width. splice(0) empties the record, so each call returns only its own events.
  const grow = (width: number) => {
    size = width;
    vi.advanceTimersByTime(250);
    return resized.mock.calls.splice(0).map(([event]) => [event.oldSize.width, event.size.width]);
  };

  beforeEach(() => {
    size = 0;
    resized.mockReset();
    vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(
      () => ({ width: size, height: size }) as DOMRect,
    );
  });

  it('tells changes of a known size', () => {
    const box = create(Box, 'box');
    new RenderManager().render(box, byId('area'));
    const id = ResizeHandler.register(box, resized);
    // The calls run from left to right and build on each other. An unchanged size is not reported,
    // and neither is the fall from 20 to 0.
    expect([grow(0), grow(10), grow(10), grow(20), grow(0)]).toEqual([
      [],
      [[0, 10]],
      [],
      [[10, 20]],
      [],
    ]);
    ResizeHandler.deregister(id);
    ResizeHandler.deregister(id);
    ResizeHandler.deregister(null);
    expect(grow(30)).toEqual([]);
    expect(vi.getTimerCount()).toBe(0);
  });

  it('notices that the window changes after a long rest', () => {
    const id = ResizeHandler.register(byId('area'), resized);
    grow(10);
    vi.advanceTimersByTime(60_000);
    expect(vi.getTimerCount()).toBe(0);
    window.dispatchEvent(new Event('resize'));
    // The old width is still 10, so the size known before the rest was kept.
    expect(grow(20)).toEqual([[10, 20]]);
    ResizeHandler.deregister(id);
  });

  it('holds back what happens inside a suspended element', () => {
    const id = ResizeHandler.register(byId('area'), resized);
    ResizeHandler.suspend(document.body);
    expect(grow(10)).toEqual([]);
    ResizeHandler.resume(document.body);
    // No time has passed since resume, so the change held back is reported at once and not by the
    // next interval.
    expect(resized).toHaveBeenCalledTimes(1);
    resized.mockClear();
    expect(grow(10)).toEqual([]);
    ResizeHandler.deregister(id);
  });
});

describe('IntervalTrigger', () => {
  it('rests while nothing goes on in the page', () => {
    const trigger = new IntervalTrigger(100);
    const listener = { check: vi.fn() };
    trigger.addListener(listener.check, listener);
    trigger.addListener(listener.check, listener);
    vi.advanceTimersByTime(250);
    // The checks fall at 100 and 200 ms. Two calls instead of four show that the same function and
    // context are registered only once.
    expect(listener.check).toHaveBeenCalledTimes(2);
    expect(listener.check.mock.contexts[0]).toBe(listener);

    vi.advanceTimersByTime(60_000);
    expect(vi.getTimerCount()).toBe(0);
    listener.check.mockClear();
    ActivityTracker.refresh();
    vi.advanceTimersByTime(150);
    expect(listener.check).toHaveBeenCalledTimes(1);

    trigger.removeListener(listener.check, listener);
    expect(vi.getTimerCount()).toBe(0);
  });
});
