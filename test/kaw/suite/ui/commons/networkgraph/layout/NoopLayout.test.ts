/*
 * Checks the layout that moves no node: positions come from the application, and the groups and
 * lines are fitted to them. Groups with a position keep it, and a group without one is placed by
 * its nodes. The tests also change the graph after the first layout, and wait for the redraw
 * before they look again.
 */
import { expect, it } from 'vitest';
import { Group } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Group.ts';
import { NoopLayout } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/layout/NoopLayout.ts';
import { platform } from '../../../../../../support/platform.ts';
import { lines, nodes } from '../graphs.ts';
import { faultsOf, layOut } from './laidOut.ts';

it('leaves everything where the application has put it, with groups around their nodes', async () => {
  const [a, b, c] = nodes('abc');
  const graph = await layOut({
    layoutAlgorithm: new NoopLayout(),
    nodes: [a.setGroup('free').setY(100), b.setGroup('placed').setY(100), c.setGroup('closed')],
    groups: [
      new Group({ key: 'free' }),
      new Group({ key: 'placed', x: 190, y: 10 }),
      new Group({ key: 'closed', x: 500, y: 100, collapsed: true }),
    ],
    lines: lines('ab bc'),
  });
  expect(faultsOf(graph)).toEqual([]);
  expect(graph.getNodes().map((node) => [node.getX(), node.getY()])).toEqual([
    [0, 100],
    [200, 100],
    [400, 0],
  ]);
  const [, placed, closed] = graph.getGroups();
  expect([placed.getX(), placed.getY(), closed.getX(), closed.getY()]).toEqual([190, 10, 500, 100]);
  // The line ends at x 500, where the closed group begins, and not at 400, where its node c
  // stands.
  expect(graph.getLines()[1]._getPoints()).toEqual([
    { x: 360, y: 116 },
    { x: 500, y: 116 },
  ]);

  graph.getGroups()[0].setCollapsed(true);
  await platform.flush();
  const [free] = graph.getGroups();
  // The group was given no position, so its x follows from its node a: 16 to the left of 0.
  expect([free.getX(), free._iWidth > 0, free._iHeight]).toEqual([-16, true, 32]);
  expect(faultsOf(graph)).toEqual([]);
});

it('shows the graph although a group has lost its last visible node', async () => {
  const [a, b] = nodes('ab');
  const graph = await layOut({
    layoutAlgorithm: new NoopLayout(),
    nodes: [a, b.setGroup('g').setVisible(false)],
    groups: [new Group({ key: 'g' })],
  });
  // A group whose nodes are all invisible is not drawn, and must not keep the graph from becoming
  // ready. It appears once b is visible again.
  expect(graph.getGroups()[0].getDomRef()).toBeNull();
  b.setVisible(true);
  await platform.flush();
  expect(graph.getGroups()[0].getDomRef()).not.toBeNull();
});
