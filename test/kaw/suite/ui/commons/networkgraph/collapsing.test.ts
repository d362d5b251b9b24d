/*
 * Checks what stays on the screen when nodes are collapsed or hidden, and what comes back
 * afterwards. A graph is drawn, changed through its setters, and then read back by `seen`, which
 * turns the drawn nodes and lines into one short string such as "a+ e~ f | ef". Where nodes or
 * lines were added, destroyed or redrawn, the platform has to be flushed before reading, while
 * collapsing and hiding show at once.
 */
import { expect, it } from 'vitest';
import type { Graph } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Graph.ts';
import { Group } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Group.ts';
import { Line } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Line.ts';
import { Node } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Node.ts';
import { platform } from '../../../../../support/platform.ts';
import { lines, makeGraph, nodes, show } from './graphs.ts';

/**
 * An element without a DOM reference gives undefined here, not '', so what was never drawn counts
 * as unseen too.
 */
const isSeen = (element: Node | Line) => element.getDomRef()?.style.display === '';

/** What is seen: nodes by their key, with "+" for the state Collapsed and "~" for Partial; then lines. */
function seen(graph: Graph): string {
  const marks = { Expanded: '', Collapsed: '+', Partial: '~' };
  const shown = graph.getNodes().filter(isSeen);
  const keys = shown.map((node) => node.getKey() + marks[node._oExpandState]);
  const ends = graph
    .getLines()
    .filter(isSeen)
    .map((line) => `${line.getFrom()}${line.getTo()}`);
  // The bar stands even when no line is seen, so a lone collapsed node reads "a+ |".
  return [...keys, '|', ...ends].join(' ');
}

const find = (graph: Graph, key: string) => graph.getNodeByKey(key)!;

it('hides all that is below a node, also when that is drawn anew, and shows it again', async () => {
  // d can be reached from a and from e
  const graph = await show(
    makeGraph({ nodes: nodes('abcdef'), lines: lines('ab bc cd ca ed ef') }),
  );
  // From a the way leads over b and c to d, and back from c to a, which must not hide a itself. e
  // loses d but keeps f, hence Partial.
  find(graph, 'a').setCollapsed(true);
  expect(seen(graph)).toBe('a+ e~ f | ef');

  graph.invalidate();
  await platform.flush();
  expect(seen(graph)).toBe('a+ e~ f | ef');

  // f goes as well now, while d was already hidden from the side of a.
  find(graph, 'e').setCollapsed(true);
  expect(seen(graph)).toBe('a+ e+ |');
  // Opening e brings d back although a is still collapsed above it. The line cd stays away because
  // its end c is hidden.
  find(graph, 'e').setCollapsed(false);
  // c, which leads to d as well, is still hidden
  expect(seen(graph)).toBe('a+ d e f | ed ef');

  find(graph, 'a').setCollapsed(false);
  expect(seen(graph)).toBe('a b c d e f | ab bc cd ca ed ef');
});

it('takes new nodes in below collapsed ones, and brings back what these leave behind', async () => {
  const graph = await show(
    makeGraph({
      nodes: [...nodes('a', { collapsed: true }), ...nodes('bc')],
      lines: lines('ab bc'),
    }),
  );
  expect(seen(graph)).toBe('a+ |');

  // d hangs below c, which is itself hidden below a, so it must not appear although it came after
  // the collapsing.
  graph.addNode(new Node({ key: 'd', x: 0, y: 90 })).addLine(new Line({ from: 'c', to: 'd' }));
  await platform.flush();
  expect(seen(graph)).toBe('a+ |');

  // The first line is ab. With it and a gone, nothing collapsed leads to b any more, so the whole
  // chain has to come back.
  graph.getLines()[0].destroy();
  find(graph, 'a').destroy();
  await platform.flush();
  expect(seen(graph)).toBe('b c d | bc cd');
});

it('keeps a line hidden as long as one of its ends is', async () => {
  const graph = await show(makeGraph({ nodes: nodes('abc'), lines: lines('ab bc') }));
  find(graph, 'a').setHidden(true);
  find(graph, 'b').setHidden(true);
  // Showing b again frees bc, but ab still has a hidden end.
  find(graph, 'b').setHidden(false);
  expect(seen(graph)).toBe('b c | bc');
});

it('hides a group with the last of its nodes', async () => {
  const group = new Group({ key: 'g', x: 0, y: 0 });
  const graph = await show(
    makeGraph({
      groups: [group],
      nodes: [...nodes('a'), ...nodes('bc', { group: 'g' })],
      lines: lines('ab bc'),
    }),
  );
  // Collapsing b hides c alone, and b itself keeps the group on the screen.
  find(graph, 'b').setCollapsed(true);
  expect(group.isHidden()).toBe(false);
  find(graph, 'a').setCollapsed(true);
  expect(group.isHidden()).toBe(true);
  // b comes back with its own collapsed state, so c remains hidden, yet one seen node is enough
  // for the group.
  find(graph, 'a').setCollapsed(false);
  expect([group.isHidden(), seen(graph)]).toEqual([false, 'a b+ | ab']);
});
