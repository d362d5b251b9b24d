/** Graphs for tests, whose nodes have places of their own. */
import { Graph } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Graph.ts';
import { Line } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Line.ts';
import { NoopLayout } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/layout/NoopLayout.ts';
import { Node } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Node.ts';
import type { Settings } from '../../../../../../src/kaw/ui/base/declared.ts';
import { show } from '../../../../m/popups/page.ts';

export function makeGraph(settings: Settings<Graph> = {}): Graph {
  return new Graph({ layoutAlgorithm: new NoopLayout(), ...settings });
}

export { show };

/** One node for each letter, in a row. */
export function nodes(keys: string, settings: Settings<Node> = {}): Node[] {
  return [...keys].map(
    (key, index) => new Node({ key, title: `Node ${key}`, x: index * 200, y: 0, ...settings }),
  );
}

/** "ab bc" makes a line from a to b, and one from b to c. */
export function lines(pairs: string, settings: Settings<Line> = {}): Line[] {
  return pairs.split(' ').map(([from, to]) => new Line({ from, to, ...settings }));
}
