/*
 * Checks the drawing helpers on small SVG elements: selections that join data to children, path
 * building and thinning, and coordinate changes between groups. An event dispatcher is tested
 * last; like the selections, it keeps one listener under each namespaced name.
 */
import { describe, expect, it, vi } from 'vitest';
import Selection from '../../../../../src/kaw/viz/framework/common/svg/Selection.ts';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import SVG from '../../../../../src/kaw/viz/framework/common/util/SVG.ts';
import EventDispatcher from '../../../../../src/kaw/viz/framework/event/EventDispatcher.ts';

describe('selections', () => {
  it('keeps one child for each datum, reusing those that are there', () => {
    const root = Selection.create('g');
    // This child has no datum, and its class merely begins like 'bar'. The joins below must
    // neither reuse nor remove it.
    root.append('rect', { class: 'bars' });
    const [first] = root.join('rect', 'bar', ['a', 'b', 'c']);
    const again = root.join('rect', 'bar', ['x', 'y']);

    expect(again[0].node).toBe(first.node);
    // The second join has two data for three bars, so the third bar is removed and the first two
    // take the new data.
    expect(root.children().map((child) => child.datum())).toEqual([undefined, 'x', 'y']);
  });

  it("leaves a point's context alone when its parent has a datum", () => {
    const root = Selection.create('g').datum('series');
    // The names a and b are paired with 1 and 2 by position, and the pair of c and 3 is added to
    // the same object.
    DataGraphics.setContext(root.ensure('path', 'point').node, [
      [
        ['a', 'b'],
        [1, 2],
      ],
      ['c', 3],
    ]);

    expect(root.select('.point')!.datum()).toEqual({ a: 1, b: 2, c: 3 });
    // Asking for the point again finds the existing element. It must not pass the parent's datum
    // 'series' down over the context.
    expect(root.ensure('path', 'point').datum()).toEqual({ a: 1, b: 2, c: 3 });
  });

  it('writes no attribute for a missing value', () => {
    // Undefined skips y on creation and removes the fill that was already written. The x of 0 is
    // kept.
    const text = Selection.create('text', { x: 0, y: undefined, fill: 'red' }).attr(
      'fill',
      undefined,
    );
    expect(text.node.outerHTML).toBe('<text x="0"></text>');
  });

  it('has one listener under each name', () => {
    const [replaced, kept] = [vi.fn(), vi.fn()];
    // The second listener under click.a replaces the first, and null removes click.b. One event
    // therefore reaches 'kept' once, through click.a.
    const { node } = Selection.create('g')
      .on('click.a', replaced)
      .on('click.a', kept)
      .on('click.b', kept)
      .on('click.b', null);

    node.dispatchEvent(new Event('click'));
    expect([replaced.mock.calls.length, kept.mock.calls.length]).toEqual([0, 1]);
  });
});

describe('paths', () => {
  it('starts anew after a gap', () => {
    const points = [[0, 0], [10, 5], null, [20, 3]];
    // The null ends the line, and the next point begins a new piece with M instead of being joined
    // by L.
    expect(SVG.generatePath({ points, isHorizontal: false })).toBe('M0,0L10,5M20,3');
  });

  it.each([false, true])(
    'thins a dense line and keeps its extremes (horizontal: %s)',
    (isHorizontal) => {
      // Swaps the two coordinates for the horizontal case. Doing it to the input and again to the
      // output lets both directions share the same expectations.
      const turned = (point: readonly number[]) => (isHorizontal ? point.toReversed() : point);
      // The values stay below 100 except for a spike of 900, which thinning must not lose.
      const values = Array.from({ length: 1001 }, (_, index) =>
        index === 555 ? 900 : (index * 37) % 100,
      );
      const thinned = SVG.simplifyPoints(
        values.map((value, index) => turned([index / 100, value])),
        { isHorizontal },
      ).map((point) => turned(point!));

      // The 1001 points lie 0.01 apart from 0 to 10 and are gathered at the 11 whole positions.
      // The spike at 5.55 therefore shows up at 6.
      expect(new Set(thinned.map(([position]) => position)).size).toBe(11);
      expect(thinned.length).toBeLessThanOrEqual(41);
      expect(thinned).toContainEqual([6, 900]);
      expect(thinned.at(-1)).toEqual([10, values.at(-1)]);
    },
  );

  it('maps between the coordinates of two groups', () => {
    const svg = new Selection(document.body).append('svg');
    const inner = svg.append('g').translate(10, 20).append('g').translate(1, 2);
    const other = svg.append('g', { transform: 'scale(2)' });
    const flat = svg.append('g', { transform: 'scale(0)' });

    // The inner group is moved by 11 and 22 in all. Seen from a group scaled by 2, this halves to
    // 5.5 and 11, and the scale becomes 0.5.
    expect(SVG.getTransformToElement(inner.node, other.node)).toMatchObject({
      a: 0.5,
      e: 5.5,
      f: 11,
    });
    // A scale of 0 has no inverse, so no mapping into that group exists.
    expect(() => SVG.getTransformToElement(inner.node, flat.node)).toThrow('not invertible');
    svg.remove();
  });
});

it('fires the listeners of all namespaces of a type, the latest of each name', () => {
  // Each listener notes its name and the data, so the list shows both who was called and in which
  // order.
  const heard: string[] = [];
  const hear = (who: string) => (data: string) => heard.push(who + data);
  const bus = new EventDispatcher()
    .on('x.a', hear('old'))
    .on('x.b', hear('b'))
    .on('x.a', hear('a'));

  // The second x.a has taken the place of 'old' and runs after x.b, in the order of the last
  // registrations. Removing or firing an unknown type does nothing and keeps the chain going.
  bus.fire('x', 1).off('x.a').off('unknown').fire('x', 2).fire('unknown');
  bus.destroy();
  // After destroy no listener is left, so the 3 is heard by nobody.
  bus.fire('x', 3);
  expect(heard).toEqual(['b1', 'a1', 'b2']);
});
