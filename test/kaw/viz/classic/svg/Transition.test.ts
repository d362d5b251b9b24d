/*
 * Runs transitions on a fake clock and checks the values on the way, the end and what happens when
 * they are cut short. A transition works on each node separately, with its own delay and target,
 * and one started from another waits for it. Interrupting a node ends what runs there and what was
 * to follow. Several tests also make sure that no timer stays behind.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';

describe('Transition', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    // Vitest runs the returned function after each test. It interrupts everything below the
    // document element while the clock is still the fake one.
    return () => {
      NodeSelection.of(document.documentElement).interrupt();
      vi.useRealTimers();
    };
  });

  function createBars(...data: number[]) {
    const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
    document.body.append(svg);
    return NodeSelection.of(svg).selectAll('rect').join('rect', data, { x: 0 });
  }
  const valuesOf = (bars: NodeSelection<any, any>, name = 'x') =>
    bars.nodes().map((node) => node.getAttribute(name));

  it('takes each node to its own target in its own time', () => {
    const bars = createBars(10, 20);
    bars
      .transition()
      .delay((_, index) => index * 100)
      .duration(100)
      .ease((time) => time)
      .attr('x', (value) => value)
      .attr('fill', '#ff0000')
      .attr('y', null);

    // After about half of its 100 ms the first bar is near 5 of 10, and the second still waits for
    // its delay of 100 ms. Frames don't fall on exact times, hence the loose comparison.
    vi.advanceTimersByTime(51);
    expect(valuesOf(bars).map(Number)).toEqual([expect.closeTo(5, 0), 0]);
    vi.advanceTimersByTime(200);
    expect(valuesOf(bars)).toEqual(['10', '20']);
    expect(valuesOf(bars, 'fill')).toEqual(['#ff0000', '#ff0000']);
    expect(vi.getTimerCount()).toBe(0);
  });

  // A missing translate counts as 0, 0 and a missing scale as 1, so halfway to 3 is 2. The
  // rotation is not carried over, and the spacing follows the target text.
  it.each([
    ['', 'translate(10, 20)', 'translate(5, 10)'],
    ['translate(0 10)', 'translate(10, 20)', 'translate(5, 15)'],
    ['rotate(9)', 'translate(10,20) scale(3)', 'translate(5,10) scale(2)'],
  ])('moves from the transform "%s" to "%s"', (from, to, halfway) => {
    const bars = createBars(1).attr('transform', from);
    bars.transition().duration(100).attr('transform', to);

    vi.advanceTimersByTime(0);
    // Moving the clock by 33 ms and then running 17 more puts a frame at exactly 50 of 100 ms,
    // where the default easing is halfway too.
    vi.setSystemTime(Date.now() + 50 - 17);
    vi.advanceTimersByTime(17);
    expect(valuesOf(bars, 'transform')).toEqual([halfway]);
  });

  it('goes on with the next one, and gives way to a new one with all that was to follow', () => {
    const bars = createBars(1);
    const calls: unknown[] = [];
    const first = bars.transition().duration(100).attr('x', 10);
    const second = first.transition().duration(100).attr('x', 20);
    first.done((isComplete) => calls.push(['first', isComplete]));
    second.done((isComplete) => calls.push(['second', isComplete]));

    // At 150 ms the first has ended and the second is halfway. The new transition on the same bars
    // stops the second, which reports false, and x ends at 5 instead of 20.
    vi.advanceTimersByTime(150);
    expect(calls).toEqual([['first', true]]);
    bars
      .transition()
      .duration(10)
      .attr('x', 5)
      .on('end', ({ datum }) => calls.push(['third', datum]));
    vi.advanceTimersByTime(300);
    expect(calls).toEqual([
      ['first', true],
      ['second', false],
      ['third', 1],
    ]);
    expect(valuesOf(bars)).toEqual(['5']);
  });

  it('is done at once without nodes, and leaves no timer when a parent is interrupted', () => {
    const done = vi.fn();
    createBars().transition().done(done);
    // No time has passed yet, so an empty selection may not wait for a frame.
    expect(done).toHaveBeenCalledWith(true);

    const bars = createBars(1, 2);
    const after = bars.transition().done(done).transition().attr('x', 9);
    after.done(done);
    // The interruption starts at the parent of the bars and reaches the running transition as well
    // as the one waiting behind it. Both report false.
    NodeSelection.of(bars.node()!.parentElement!).interrupt();
    vi.advanceTimersByTime(1000);
    expect(done.mock.calls).toEqual([[true], [false], [false]]);
    expect(vi.getTimerCount()).toBe(0);
    expect(valuesOf(bars)).toEqual(['0', '0']);
  });

  it('logs a tween that fails, and moves the others on', () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const bars = createBars(1, 2);
    bars
      .transition()
      .tween(({ index }) => {
        // A throw stops this node completely, so its x stays 0 although that attribute has nothing
        // to do with the tween.
        if (index === 0) {
          throw new Error('no way');
        }
        return () => {};
      })
      .attr('x', 7);
    vi.advanceTimersByTime(1000);

    expect(valuesOf(bars)).toEqual(['0', '7']);
    expect(error).toHaveBeenCalledTimes(1);
    expect(vi.getTimerCount()).toBe(0);
  });
});
