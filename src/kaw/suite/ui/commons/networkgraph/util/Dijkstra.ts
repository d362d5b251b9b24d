import type { Graph } from '../Graph.ts';
import type { Line } from '../Line.ts';
import type { Node } from '../Node.ts';

export interface PathSettings {
  /** The length of a line, 0 or more. By default, all are 1 long. */
  fnLineValue: (line: Line) => number;
  /** Lines may be followed backwards, too. */
  bIgnoreDirections: boolean;
  /** No path leads through nodes that are not seen. */
  bIgnoreCollapsed: boolean;
}

/** The last line of a path. */
export interface Step {
  line: Line;
  /** It is followed backwards. */
  reverse: boolean;
}

const DEFAULTS: PathSettings = {
  fnLineValue: () => 1,
  bIgnoreDirections: false,
  bIgnoreCollapsed: false,
};

/** The shortest paths from one node of a graph to all others, as the graph is when this is made. */
export class Dijkstra {
  readonly oGraph: Graph;
  readonly oSourceNode: Node;
  readonly oSettings: PathSettings;
  /** By the keys of nodes; `Number.MAX_VALUE` where no path leads. */
  readonly mDist: Record<string, number> = Object.create(null);
  readonly mPath: Record<string, Step> = Object.create(null);

  constructor(graph: Graph, source: Node, settings: Partial<PathSettings> = {}) {
    this.oGraph = graph;
    this.oSourceNode = source;
    this.oSettings = { ...DEFAULTS, ...settings };
    this.#compute();
  }

  /** Its lines, from the last back to the first. */
  getShortestPathTo(node: Node): Line[] {
    const lines: Line[] = [];
    let step = this.mPath[node.getKey()!];
    while (step) {
      lines.push(step.line);
      step = this.mPath[startOf(step).getKey()!];
    }
    return lines;
  }

  #compute(): void {
    for (const node of this.oGraph.getNodes()) {
      this.mDist[node.getKey()!] = Number.MAX_VALUE;
    }
    this.mDist[this.oSourceNode.getKey()!] = 0;

    /** The nearest first. A node to which a shorter way was found is there again. */
    const queue = [this.oSourceNode];
    const done = new Set<Node>();
    for (let node = queue.shift(); node; node = queue.shift()) {
      if (!done.has(node) && this.#isOpen(node)) {
        done.add(node);
        for (const step of this.#stepsFrom(node)) {
          const next = endOf(step);
          if (!done.has(next) && this.#improve(node, next, step)) {
            this.#insert(next, queue);
          }
        }
      }
    }
  }

  #isOpen(node: Node): boolean {
    return !this.oSettings.bIgnoreCollapsed || !(node.isHidden() || node._isIgnored());
  }

  #stepsFrom(node: Node): Step[] {
    const back = this.oSettings.bIgnoreDirections ? node.getParentLines() : [];
    return [
      ...node.getChildLines().map((line) => ({ line, reverse: false })),
      ...back.map((line) => ({ line, reverse: true })),
    ];
  }

  #improve(node: Node, next: Node, step: Step): boolean {
    const key = next.getKey()!;
    const distance = this.mDist[node.getKey()!] + this.oSettings.fnLineValue(step.line);
    const isShorter = distance < this.mDist[key];
    if (isShorter) {
      this.mDist[key] = distance;
      this.mPath[key] = step;
    }
    return isShorter;
  }

  #insert(node: Node, queue: Node[]): void {
    const distance = this.mDist[node.getKey()!];
    const index = queue.findIndex((other) => this.mDist[other.getKey()!] > distance);
    queue.splice(index < 0 ? queue.length : index, 0, node);
  }
}
export default Dijkstra;

function startOf({ line, reverse }: Step): Node {
  return (reverse ? line.getToNode() : line.getFromNode())!;
}

function endOf({ line, reverse }: Step): Node {
  return (reverse ? line.getFromNode() : line.getToNode())!;
}
