/*
 * Checks the layout that gives each group a lane and sets the lanes side by side along the
 * orientation. The tests read positions and sizes from the finished graph and compare lanes with
 * their neighbours, so few absolute numbers are needed. Lines are checked for where they leave a
 * collapsed lane and for the distance they keep from each other.
 */
import { expect, it, vi } from 'vitest';
import Localization from '../../../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../../../src/kaw/base/Log.ts';
import type { Graph } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Graph.ts';
import { Group } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Group.ts';
import { SwimLaneChainLayout } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/layout/SwimLaneChainLayout.ts';
import type { Settings } from '../../../../../../../src/kaw/ui/base/declared.ts';
import { lines, nodes } from '../graphs.ts';
import { layOut } from './laidOut.ts';

/** A lane for each node, with the same key. */
function layOutLanes(keys: string, settings: Settings<Graph>, collapsed = ''): Promise<Graph> {
  // The settings are spread last, so a test can replace the nodes or groups made here.
  return layOut({
    layoutAlgorithm: new SwimLaneChainLayout(),
    nodes: [...keys].flatMap((key) => nodes(key, { group: key })),
    groups: [...keys].map((key) => new Group({ key, collapsed: collapsed.includes(key) })),
    ...settings,
  });
}

const laneOf = (graph: Graph, key: string) => graph.mGroups.get(key)!;

it.each([
  ['LeftRight', false, 'abc', 'LeftRight'],
  ['LeftRight', true, 'cba', 'RightLeft'],
  ['RightLeft', false, 'cba', 'RightLeft'],
  ['TopBottom', true, 'abc', 'TopBottom'],
  ['BottomTop', false, 'cba', 'BottomTop'],
] as const)('orders its lanes by key along %s, right to left: %s', async (...row) => {
  const [orientation, rtl, order, nipple] = row;
  vi.spyOn(Localization, 'getRTL').mockReturnValue(rtl);
  const graph = await layOutLanes('bac', { orientation, lines: lines('ab ca') }, 'a');
  // Lanes follow each other along one axis, so the same checks serve both directions once the
  // position and size to read are chosen.
  const [start, size] =
    orientation.startsWith('T') || orientation.startsWith('B')
      ? (['y', '_iHeight'] as const)
      : (['x', '_iWidth'] as const);
  const lanes = graph
    .getGroups()
    .toSorted((one, two) => one.getProperty(start)! - two.getProperty(start)!);
  expect(lanes.map((lane) => lane.getKey()).join('')).toBe(order);

  // the others close up to the collapsed one
  for (const [index, lane] of lanes.slice(1).entries()) {
    // Because of slice(1), index points at the lane before this one, whose end must be exactly the
    // start of this one.
    expect(lane.getProperty(start)).toBe(lanes[index].getProperty(start)! + lanes[index][size]);
  }
  expect(laneOf(graph, 'a')[size]).toBeLessThan(laneOf(graph, 'b')[size] / 2);

  // what leaves the collapsed lane begins at its border, with a mark
  const [source] = graph.getLines()[0]._getPoints();
  // The border is where a and b touch. In the order abc that is the start of b; in cba, a comes
  // last and it is the start of a.
  const border = laneOf(graph, order === 'abc' ? 'b' : 'a').getProperty(start);
  expect(source[start]).toBe(border);
  expect(graph.getLines()[0]._aNipples).toEqual([{ ...source, orientation: nipple }]);
});

it('keeps lines apart that share their way, in the order of where they lead', async () => {
  const graph = await layOutLanes('ab', { lines: lines('ab ab ba') });
  const heights = graph.getLines().map((line) => line._getPoints().map(({ y }) => y));
  const [[top], [middle], [bottom]] = heights;
  // Each line has two points of equal height, so it runs straight across. The three lie 8 apart,
  // with the middle one at the centre of the node.
  expect(heights).toEqual([top, middle, bottom].map((y) => [y, y]));
  expect([middle - top, bottom - middle]).toEqual([8, 8]);
  expect(middle).toBe(graph.getNodes()[0].getCenterPosition().y);
});

// The patterns are anchored at both ends, so the whole message has to match; a plain string would
// be satisfied by a part of it.
it.each([
  [{ nodes: nodes('xy') }, /^Some nodes are missing swim lanes: x,y$/],
  [
    { groups: [new Group({ key: 'a' }), new Group({ key: 'b', parentGroupKey: 'a' })] },
    /^Swim lane layout algorithm doesn't support hierarchical groups\.$/,
  ],
])('says why a graph has no lanes', async (settings, message) => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  await expect(layOutLanes('a', settings)).rejects.toThrow(message);
});
