/*
 * Checks the scales that map values to positions or colours, and the dispatcher through which
 * parts of a chart announce events. Scales are functions with chained setters that change them in
 * place, so a copy is taken where the original must stay as it is.
 */
import { describe, expect, it } from 'vitest';
import createDispatcher from '../../../../../src/kaw/viz/classic/svg/createDispatcher.ts';
import scale from '../../../../../src/kaw/viz/classic/svg/scale.ts';

describe('scale', () => {
  it('maps numbers and dates between ends that run either way', () => {
    const y = scale.linear().domain([0, 200]).range([100, 0]);
    // 200 units run down 100 pixels, so 50 lies at 100 - 25 = 75. Values outside the domain go on
    // beyond the range: 250 gives -25.
    expect([y(50), y.invert(75), y(250)]).toEqual([75, 50, -25]);
    // A domain without width would mean dividing by zero; the answer is the start of the range.
    expect(y.copy().domain([5, 5])(7)).toBe(100);
    expect(y.domain([3, 187]).nice().domain()).toEqual([0, 200]);
    expect(y.ticks(4)).toEqual([0, 50, 100, 150, 200]);

    const day = new Date(2024, 0, 1);
    const x = scale
      .time()
      .domain([day, new Date(2024, 0, 3)])
      .range([0, 10]);
    expect([x(new Date(2024, 0, 2)), x.domain()[0]]).toEqual([5, day.getTime()]);
  });

  it('gives keys the values of a list over and over', () => {
    const colors = scale.ordinal<string>().domain(['a', 'b', 'a']).range(['red', 'blue']);
    // The domain drops the second "a", and the unknown "c" joins it as the third key, which wraps
    // around to the first colour.
    expect(['c', 'a', 'b', 'c'].map((key) => colors(key))).toEqual(['red', 'red', 'blue', 'red']);
    expect(colors.domain()).toEqual(['a', 'b', 'c']);
    expect(colors.rangeBand()).toBe(0);
  });

  it('parts an interval into bands, whichever way it runs', () => {
    // The interval is set before the keys, so the bands have to be worked out again when the
    // domain arrives. 120 pixels make three bands of 40, and the reversed interval puts the first
    // at 80. An unknown key gives NaN here and does not join.
    const bands = scale.ordinal().rangeBands([120, 0]).domain([0, 1, 2]);
    expect([bands(0), bands(2), bands(3)]).toEqual([80, 0, Number.NaN]);
    expect([bands.rangeBand(), bands.rangeExtent()]).toEqual([40, [0, 120]]);
    expect(bands.copy().range([7, 9, 30]).rangeExtent()).toEqual([7, 30]);
  });
});

describe('createDispatcher', () => {
  it('has a trigger for each event, and one listener for each name', () => {
    const calls: unknown[] = [];
    const dispatcher = createDispatcher('initialized', 'ready');
    // Taken off its dispatcher, the trigger still has to work.
    const { initialized } = dispatcher;
    dispatcher
      .on('initialized.a', () => calls.push('replaced'))
      .on('initialized.a', (size) => calls.push(size))
      .on('initialized.b', () => calls.push('b'));
    initialized(3);
    dispatcher.on('initialized.a', null).initialized(4);

    expect(calls).toEqual([3, 'b', 'b']);
    expect('relayout' in dispatcher).toBe(false);
    expect(() => (dispatcher as any).on('relayout.a', () => {})).toThrow('no event "relayout"');
    // Removing a listener of an unknown event is allowed, adding one is not.
    expect(() => (dispatcher as any).on('relayout.a', null)).not.toThrow();
  });
});
