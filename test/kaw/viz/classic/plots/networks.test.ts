/*
 * Tests a network diagram from the inside out: the graph that merges pairs into nodes and links,
 * the layout that places the nodes by forces, and the drawn plot with its selection and dragging.
 * The graph numbers its nodes, its links refer to these numbers, and the layout writes x and y
 * onto the same node objects. Tests of the layout call its inner steps themselves and need
 * _prepare before the first step. Fake timers are in use throughout, so a drag moves on only when
 * a test advances the clock.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import NetworkBundle from '../../../../../src/kaw/viz/classic/modules/manifests/Network.ts';
import BasicLayout from '../../../../../src/kaw/viz/classic/modules/network/basicLayout.ts';
import Graph, { type GraphNode } from '../../../../../src/kaw/viz/classic/modules/network/graph.ts';
import installTextMeasuring from '../../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { crosstable } from '../../../../support/classicData.ts';
import { type DrawnPlot, drawPlot } from '../../../../support/classicPlots.ts';

beforeEach(() => {
  vi.useFakeTimers();
  installTextMeasuring();
  // The function that is returned here runs after each test, so no fake clock is left behind.
  return () => vi.useRealTimers();
});

type Pair = [source: any, target: any];
const SIZE = { width: 400, height: 300 };
/**
 * A ring of four members with e hanging on a. The nodes are numbered by first appearance, so a to
 * e are 0 to 4.
 */
const CIRCLE: Pair[] = [
  ['a', 'b'],
  ['b', 'c'],
  ['c', 'd'],
  ['d', 'a'],
  ['a', 'e'],
];

/**
 * Both ends of the pairs become labels of one axis, so row n holds pair n. The dataset has no
 * measure at all.
 */
function drawNetwork(pairs: Pair[], properties = {}): DrawnPlot {
  const dataset = crosstable(
    [{ From: pairs.map(([one]) => one), To: pairs.map(([, one]) => one) }],
    [],
  );
  return drawPlot(NetworkBundle, { dataset, properties, size: SIZE });
}

/**
 * Nodes are found by their text, so the labels have to differ. The places are read from the
 * transform at each call, which is why a test calls this again after a drag.
 */
function nodesOf({ root }: DrawnPlot): Map<string, { x: number; y: number; node: SVGElement }> {
  const nodes = root.selectAll<SVGElement>('.v-datapoint').nodes();
  return new Map(
    nodes.map((node) => {
      const [x, y] = node
        .getAttribute('transform')!
        .match(/[\d.]+/g)!
        .map(Number);
      return [node.textContent!, { x, y, node }];
    }),
  );
}

const graphOf = (pairs: Pair[]) => {
  const graph = new Graph();
  for (const [row, pair] of pairs.entries()) {
    // Both ends are added before their link, each with the row it came from. Gaps are handed over
    // too, since leaving them out is up to the graph.
    for (const key of pair) {
      graph.addNode({ key, ctx: { path: { dii: row } }, info: null });
    }
    graph.addLink(...pair);
  }
  return graph;
};

describe('the graph', () => {
  // In the case of numbers and texts, 1 and '1' are one node. The first pair is therefore a member
  // with itself and has no link, and the other two are the same link in both directions. The last
  // case would fail if members were looked up in a plain object, where such names already exist.
  it.each<[string, Pair[], string, string]>([
    [
      'a pair in both directions',
      [
        ['A', 'B'],
        ['B', 'A'],
      ],
      'A B',
      '0-1',
    ],
    ['a member with itself', [['A', 'A']], 'A', ''],
    [
      'gaps',
      [
        ['A', null],
        [undefined, 'B'],
      ],
      'A B',
      '',
    ],
    [
      'numbers and their texts',
      [
        [1, '1'],
        [1, 2],
        ['2', '1'],
      ],
      '1 2',
      '0-1',
    ],
    ['names of built-in members', [['__proto__', 'constructor']], '__proto__ constructor', '0-1'],
  ])('has %s once', (_, pairs, nodes, links) => {
    const graph = graphOf(pairs);
    expect(graph.nodes.map(({ key }) => key).join(' ')).toBe(nodes);
    expect(graph.links.map(({ source, target }) => `${source}-${target}`).join(' ')).toBe(links);
  });

  it('knows all places of a member, and its neighbours', () => {
    const graph = graphOf(CIRCLE);
    // In the ring, a occurs in rows 0, 3 and 4, and its neighbours b, d and e are numbers 1, 3 and
    // 4.
    expect(graph.nodes[0].ctx.map(({ path }) => path.dii)).toEqual([0, 3, 4]);
    expect(graph.getRelatedNodes(0)).toEqual([1, 3, 4]);
  });
});

describe('the layout', () => {
  const layoutOf = (places: number[][]) => {
    // Paired with null, each node enters the graph without a link, so the nodes act on each other
    // without any pull along links.
    const graph = graphOf(places.map((_, index) => [`n${index}`, null]));
    const layout = new BasicLayout({ _graph: graph, _width: 300, _height: 200 });
    // The places are set before the test calls _prepare, so the layout starts from these and not
    // from places of its own.
    for (const [index, [x, y]] of places.entries()) {
      Object.assign(graph.nodes[index], { x, y });
    }
    return { layout, nodes: graph.nodes as Required<GraphNode>[] };
  };

  it('finds the same forces through groups of nodes as node by node', () => {
    const places = [
      [10, 10],
      [30, 12],
      [200, 30],
      [60, 170],
      [61, 172],
    ];
    const { layout, nodes } = layoutOf(places);
    // Without gravity only the push between the nodes is left. A _theta of 0 keeps groups from
    // being taken for a single node, so the sum has to be as exact as the one worked out below.
    layout._gravity = layout._theta = 0;
    layout._prepare();
    // The first call returns the step function, the second runs one step.
    layout._tick()();

    for (const [index, { x, y }] of nodes.entries()) {
      const [fromX, fromY] = places[index];
      const others = places.filter((_, other) => other !== index);
      // The push along an axis is the difference in place over the squared distance, times a
      // constant. For the first two nodes that is -20 * 2.97 / 404 = -0.147 along x, so the first
      // is pushed to the left, away from the second.
      const forceAlong = (axis: number) =>
        others.reduce((force, place) => {
          const square = (fromX - place[0]) ** 2 + (fromY - place[1]) ** 2;
          return force + ((places[index][axis] - place[axis]) * 0.099 * 30) / square;
        }, 0);
      expect(x - fromX).toBeCloseTo(0.9 * forceAlong(0), 6);
      expect(y - fromY).toBeCloseTo(0.9 * forceAlong(1), 6);
    }
  });

  it('parts nodes that lie on each other', () => {
    // Nodes in one place have no distance and so no direction to be pushed in. The smallest of the
    // three distances is checked, so no pair may stay together.
    const { layout, nodes } = layoutOf([
      [50, 50],
      [50, 50],
      [50, 50],
    ]);
    layout._prepare();
    layout._forceDirectedPlacement();
    const [a, b, c] = nodes;
    expect(
      Math.min(
        ...[
          [a, b],
          [b, c],
          [a, c],
        ].map(([one, other]) => Math.hypot(one.x - other.x, one.y - other.y)),
      ),
    ).toBeGreaterThan(10);
  });

  it('cools down by itself', () => {
    const layout = new BasicLayout({ _graph: graphOf(CIRCLE), _width: 200, _height: 200 });
    layout._prepare();
    const tick = layout._tick();
    let steps = 0;
    // A step returns true when the layout has come to rest. That last one isn't counted, so 298
    // steps are followed by a final one that leaves _alpha at 0.
    while (!tick()) {
      steps += 1;
    }
    expect([steps, layout._alpha]).toEqual([298, 0]);
  });
});

describe('a network', () => {
  it('spreads its nodes over the plot, in the same way each time', () => {
    const nodes = nodesOf(drawNetwork(CIRCLE));
    const places = [...nodes.values()];

    expect([...nodes.keys()]).toEqual(['a', 'b', 'c', 'd', 'e']);
    expect(places.every(({ x, y }) => x > 0 && x < SIZE.width && y > 0 && y < SIZE.height)).toBe(
      true,
    );
    // Each node is compared with those after it, so each pair is measured once. The last one has
    // none to compare with, and there the 1000 decides.
    for (const [index, one] of places.entries()) {
      const distances = places.slice(index + 1).map(({ x, y }) => Math.hypot(x - one.x, y - one.y));
      expect(Math.min(...distances, 1000)).toBeGreaterThan(40);
    }
    // A second drawing has to give exactly the same places, so the layout can't start from places
    // that differ between runs.
    const again = [...nodesOf(drawNetwork(CIRCLE)).values()];
    expect(again.map(({ x, y }) => [x, y])).toEqual(places.map(({ x, y }) => [x, y]));
  });

  it('has the nodes around a hub fill the plot too', () => {
    const star = Array.from({ length: 100 }, (_, index): Pair => ['hub', index]);
    const heights = [...nodesOf(drawNetwork(star)).values()].map(({ y }) => y);
    expect(Math.max(...heights) - Math.min(...heights)).toBeGreaterThan(0.8 * SIZE.height);
  });

  it('shows a selected node with its links, and goes back', () => {
    const network = drawNetwork(CIRCLE);
    const { plot, root } = network;
    const { node } = nodesOf(network).get('a')!;
    // In the order of the document the five lines come first, at 0 to 4 as in CIRCLE, then the
    // circles of a to e at 5 to 9.
    const looks = () =>
      root
        .selectAll('circle, line')
        .nodes()
        .map((one) => one.getAttribute(one.tagName === 'line' ? 'stroke' : 'fill'));
    const plain = looks();

    // With the second argument, as for the pointer, the colours stay as they are.
    plot.highlight(node, true);
    expect(looks()).toEqual(plain);
    plot.highlight(node);
    const [selected, gray] = [looks()[5], looks()[7]];
    // With a selected, its neighbours b, d and e keep their colours, and only c at index 7 turns
    // grey.
    expect(looks().slice(5)).toEqual([selected, plain[6], gray, plain[8], plain[9]]);
    expect(new Set([selected, gray, plain[5]]).size).toBe(3);
    // The links b-c and c-d don't touch a, so they share the grey look, while the three links of a
    // don't have it.
    expect(
      looks()
        .slice(0, 5)
        .map((color) => color === looks()[1]),
    ).toEqual([false, true, true, false, false]);
    plot.clear();
    expect(looks()).toEqual(plain);
  });

  it.each([true, false])(
    'follows the pointer, with the other nodes after it: %s',
    (relayoutWhenDragging) => {
      const network = drawNetwork(CIRCLE, { relayoutWhenDragging });
      const { node } = nodesOf(network).get('a')!;
      const before = nodesOf(network);
      const point = (type: string, x: number) =>
        new MouseEvent(type, { bubbles: true, clientX: x, clientY: 20 });
      // The mouse events carry places in the window and the nodes places in the plot, so the
      // corner of the plot is taken into account on both axes.
      const origin = network.root.select('.v-bound').node()!.getBoundingClientRect();

      node.dispatchEvent(point('pointerdown', 0));
      window.dispatchEvent(point('pointermove', origin.x + 50));
      // Gives the layout time to run. The dragged node has to stay under the pointer meanwhile,
      // and c moves only if the others are to follow.
      vi.advanceTimersByTime(500);
      const { x, y } = nodesOf(network).get('a')!;
      expect([x, y + origin.y]).toEqual([50, 20]);
      expect(nodesOf(network).get('c')!.x !== before.get('c')!.x).toBe(relayoutWhenDragging);

      window.dispatchEvent(point('pointerup', 0));
      // Neither the drag nor the layout may leave a timer behind once the plot is destroyed.
      network.plot.destroy();
      expect(vi.getTimerCount()).toBe(0);
    },
  );
});
