/*
 * Checks the layout that makes a column of each of two outermost groups and stacks nodes and
 * nested groups inside them. One test pins exact places, one builds random graphs that obey the
 * rules of the layout and searches them for faults, and one breaks each rule in turn to see the
 * message. Lines have to lead from one column to the other, which the random graphs take care of
 * when they choose pairs.
 */
import { expect, it, vi } from 'vitest';
import Localization from '../../../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../../../src/kaw/base/Log.ts';
import type { Graph } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Graph.ts';
import { Group } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Group.ts';
import { Line } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Line.ts';
import { TwoColumnsLayout } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/layout/TwoColumnsLayout.ts';
import { Node } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Node.ts';
import type { Settings } from '../../../../../../../src/kaw/ui/base/declared.ts';
import randomNumbers from '../../../../../../support/randomNumbers.ts';
import { seeds } from '../../../../../../support/seeds.ts';
import { lines, nodes } from '../graphs.ts';
import { faultsOf, layOut } from './laidOut.ts';

function layOutColumns(settings: Settings<Graph>): Promise<Graph> {
  return layOut({ layoutAlgorithm: new TwoColumnsLayout(), ...settings });
}

const groupsOf = (keys: string) => [...keys].map((key) => new Group({ key }));

it('stacks what is in each column, in the order of their keys', async () => {
  // A function, because two graphs are built from it and each needs nodes and groups of its own.
  const settings = () => ({
    groups: [
      ...groupsOf('ba'),
      new Group({ key: 'closed', parentGroupKey: 'a', collapsed: true }),
      new Group({ key: 'open', parentGroupKey: 'a' }),
    ],
    nodes: [
      ...nodes('y', { group: 'b' }),
      ...nodes('x', { group: 'a' }),
      ...nodes('123', { group: 'closed' }),
      ...nodes('z', { group: 'open' }),
    ],
    lines: lines('xy y2 yz'),
  });
  const graph = await layOutColumns(settings());
  const place = (key: string) => {
    // Nodes are looked up before groups, so a key used for both would give the node.
    const element = graph.getNodeByKey(key) ?? graph.mGroups.get(key)!;
    return [element.getX(), element.getY(), element._iHeight];
  };
  // The nested group open reaches from 238.5 to 320 and holds z, which reaches from 280.5 to
  // 312.5.
  expect(['x', 'closed', 'open', 'z'].map(place)).toEqual([
    [40, 92, 32],
    [25, 169, 32],
    [25, 238.5, 81.5],
    [40, 280.5, 32],
  ]);
  const [x, y] = place('y');
  expect(y).toBe(92);
  // The groups were handed over as b, a, yet a gets column 0 and b column 1: the key decides.
  expect(
    graph
      .getGroups()
      .map((group) => group._iTopGroupIndex)
      .slice(0, 2),
  ).toEqual([1, 0]);
  expect(faultsOf(graph)).toEqual([]);

  vi.spyOn(Localization, 'getRTL').mockReturnValue(true);
  const mirrored = await layOutColumns(settings());
  expect(mirrored.getNodeByKey('x')!.getX()).toBeGreaterThan(mirrored.getNodeByKey('y')!.getX()!);
  expect(mirrored.getNodeByKey('y')!.getX()).toBe(37.5);
  // Here x is the horizontal place of node y in the first graph, far to the right. In the mirrored
  // one y stands at 37.5.
  expect(x).toBeGreaterThan(300);
});

it.each(seeds)('finds room for all nodes, nested groups and lines (%i)', async (seed) => {
  const below = randomNumbers(seed);
  const groups = groupsOf('ab');
  // The limit is drawn anew at each turn, so the loop ends at the first draw that is not above
  // index, and few groups are likelier than many.
  for (let index = 0; index < below(10); index += 1) {
    // A parent is picked from the groups made so far, so nesting can become deep but never
    // circular.
    const parentGroupKey = groups[below(groups.length)].getKey();
    groups.push(new Group({ key: `g${index}`, parentGroupKey, collapsed: below(4) === 0 }));
  }
  // Climbs to the outermost group, a or b, whose key names the column. It ends because each parent
  // was made before its child.
  const columnOf = (group: Group): string => {
    const parent = groups.find((other) => other.getKey() === group.getParentGroupKey());
    return parent ? columnOf(parent) : group.getKey()!;
  };
  const all = Array.from({ length: 2 + below(16) }, (_node, index) => {
    const group = groups[below(groups.length)];
    const shape = below(3) ? 'Box' : 'Circle';
    const key = `n${index}`;
    return {
      column: columnOf(group),
      node: new Node({ key, title: key, shape, group: group.getKey() }),
    };
  });
  // Pairs have a direction: nodes p and q in different columns give both p to q and q to p. If all
  // nodes fall into one column there are no pairs, and so no lines.
  const pairs = all.flatMap((one) =>
    all.filter(({ column }) => column !== one.column).map((other) => [one, other]),
  );
  const graph = await layOutColumns({
    groups,
    nodes: all.map(({ node }) => node),
    lines: pairs
      .filter(() => below(4) === 0)
      .map(([from, to]) => new Line({ from: from.node.getKey(), to: to.node.getKey() })),
  });
  expect(faultsOf(graph)).toEqual([]);
});

it.each([
  [{ nodes: nodes('xy') }, 'Some nodes are missing group: x,y'],
  [{ groups: groupsOf('abc') }, /too many columns, .* Expected exactly 2\.$/],
  [{ groups: groupsOf('a') }, /too few columns, .* Expected exactly 2\.$/],
  [{ lines: lines('xx') }, 'all lines have to go from one column to the other'],
])('says why a graph has no columns', async (settings, message) => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  // The usual settings are valid on their own, so the one entry that a row replaces is what causes
  // the failure.
  const usual = { groups: groupsOf('ab'), nodes: nodes('x', { group: 'a' }) };
  await expect(layOutColumns({ ...usual, ...settings })).rejects.toThrow(message);
});
