/*
 * Checks the search for shortest paths on graphs of four nodes. Each row gives the lines, the ends
 * and the settings; the test draws the graph, adds lengths and hidden nodes, runs the search from
 * the source, and compares the distance and the lines of the path.
 */
import { expect, it } from 'vitest';
import type { Line } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Line.ts';
import {
  Dijkstra,
  type PathSettings,
} from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/util/Dijkstra.ts';
import { lines, makeGraph, nodes, show } from '../graphs.ts';

/**
 * The distance kept for a node that no path leads to; its path is then empty.
 */
const UNREACHED = Number.MAX_VALUE;
/** A line's title is its length. */
const byTitle = { fnLineValue: (line: Line) => Number(line.getTitle()) };

interface Case {
  title: string;
  /**
   * Two letters for each line, from and to, with a blank between lines.
   */
  pairs: string;
  /**
   * One for each line, in the order of pairs. Text that is no number becomes NaN, and such a line
   * is passed over: with x 1 1 the path takes 1 + 1 = 2 through c.
   */
  lengths?: string;
  from: string;
  to: string;
  settings?: Partial<PathSettings>;
  hidden?: string;
  distance: number;
  /**
   * Runs from the target back to the source, so a to c by way of b reads bc ab.
   */
  path: string;
}

/**
 * Rows spread this first, so they can turn the direction round by giving their own ends.
 */
const chain = { pairs: 'ab bc', from: 'a', to: 'c' };

it.each<Case>([
  { title: 'a chain', ...chain, distance: 2, path: 'bc ab' },
  { title: 'a way back', ...chain, from: 'c', to: 'a', distance: UNREACHED, path: '' },
  {
    title: 'a way back that is allowed',
    ...chain,
    from: 'c',
    to: 'a',
    settings: { bIgnoreDirections: true },
    distance: 2,
    path: 'ab bc',
  },
  { title: 'the source', pairs: 'aa ab ba', from: 'a', to: 'a', distance: 0, path: '' },
  {
    title: 'ways alike: the first',
    pairs: 'ab ac bd cd',
    from: 'a',
    to: 'd',
    distance: 2,
    path: 'bd ab',
  },
  {
    title: 'a detour that is shorter',
    pairs: 'ad ab bc cd',
    lengths: '9 1 2 3',
    from: 'a',
    to: 'd',
    settings: byTitle,
    distance: 6,
    path: 'cd bc ab',
  },
  {
    title: 'a line without a length',
    pairs: 'ab ac cb',
    lengths: 'x 1 1',
    from: 'a',
    to: 'b',
    settings: byTitle,
    distance: 2,
    path: 'cb ac',
  },
  { title: 'a hidden node', ...chain, hidden: 'b', distance: 2, path: 'bc ab' },
  {
    title: 'a hidden node that is closed',
    ...chain,
    hidden: 'b',
    settings: { bIgnoreCollapsed: true },
    distance: UNREACHED,
    path: '',
  },
])('finds the shortest path over $title', async (row) => {
  const graph = await show(makeGraph({ nodes: nodes('abcd'), lines: lines(row.pairs) }));
  // Without lengths the split still yields one empty text, which merely gives the first line an
  // empty title.
  for (const [index, length] of (row.lengths ?? '').split(' ').entries()) {
    graph.getLines()[index].setTitle(length);
  }
  if (row.hidden) {
    graph.getNodeByKey(row.hidden)!.setHidden(true);
  }
  const paths = new Dijkstra(graph, graph.getNodeByKey(row.from)!, row.settings);
  const path = paths.getShortestPathTo(graph.getNodeByKey(row.to)!);
  expect(paths.mDist[row.to]).toBe(row.distance);
  expect(path.map((line) => `${line.getFrom()}${line.getTo()}`).join(' ')).toBe(row.path);
});
