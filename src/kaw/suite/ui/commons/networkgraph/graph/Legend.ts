/** Says below a graph what the colours of its elements mean. */
import getText from '../../util/getText.ts';
import draw from '../drawing/draw.ts';
import semanticColor from '../drawing/semanticColor.ts';
import type { Graph } from '../Graph.ts';

type Kind = 'Node' | 'Line' | 'Group';

export interface LegendLabel {
  label: string;
  status?: string;
  isNode?: boolean;
  isLine?: boolean;
  isGroup?: boolean;
}

const CLASS = 'kawSuiteUiCommonsNetworkGraphLegend';
const STANDARD = ['Success', 'Warning', 'Error', 'Information'];

export class Legend {
  readonly #graph: Graph;
  /** By kind and status. */
  readonly #labels = new Map<string, string>();

  constructor(graph: Graph) {
    this.#graph = graph;
  }

  setLabel({ label, status, isNode, isLine, isGroup }: LegendLabel): void {
    if (status) {
      // A group flag wins over the others. Without any flag the label is for nodes, and isNode
      // false alone makes it one for lines.
      const kind = isGroup ? 'Group' : isLine || isNode === false ? 'Line' : 'Node';
      this.#labels.set(kind + status, label);
      this.draw();
    }
  }

  /** An entry for each status in use, among the nodes, the lines and the groups. */
  draw(): void {
    const graph = this.#graph;
    const target = graph.getDomRef('legend');
    const used: [Kind, (string | undefined)[]][] = [
      ['Node', graph.getNodes().map((node) => node.getStatus())],
      ['Line', graph.getLines().map((line) => line.getStatus())],
      ['Group', graph.getGroups().map((group) => group.getStatus())],
    ];
    // Duplicates go within a kind only: three nodes and a line with the status Error give two
    // entries.
    const entries = used.flatMap(([kind, statuses]) =>
      [...new Set(statuses)]
        .filter((status) => this.#isKnown(status))
        .map((status) => this.#write(kind, status!)),
    );
    // Before the graph has a place for the legend, nothing is written, but labels that were set
    // stay for the next drawing.
    if (target) {
      target.innerHTML = entries.join('');
    }
  }

  /**
   * Drops empty and unknown statuses, so #write can count on a text that is either standard or
   * registered with the graph.
   */
  #isKnown(status: string | undefined): boolean {
    return !!status && (STANDARD.includes(status) || this.#graph._oStatuses.has(status));
  }

  #write(kind: Kind, status: string): string {
    // A custom status goes first, even when it bears a standard name.
    const custom = this.#graph._oStatuses.get(status);
    const color = semanticColor.resolve(custom?.getBackgroundColor() || custom?.getBorderColor());
    // A label that was set counts even when empty, whereas an empty title gives way to the status
    // itself.
    const label =
      this.#labels.get(kind + status) ??
      (custom
        ? custom.getTitle() || status
        : getText(`NETWORK_GRAPH_STATUS_${status.toUpperCase()}`));
    // A semantic colour yields a class and no style below, any other resolved colour the reverse.
    // A standard status has no colour here and relies on its element class.
    const colorClass = custom
      ? semanticColor.toClass('BACKGROUND', color)
      : `kawSuiteUiCommonsNetworkElement${status}`;

    return draw.on(null, (rm) => {
      draw.element(rm, 'div', { attributes: { class: `${CLASS}Entry` }, close: false });
      draw.element(rm, 'span', {
        attributes: {
          class: `${CLASS}Color ${CLASS}${kind} ${colorClass}`,
          style: semanticColor.toStyle('background-color', color),
        },
      });
      draw.element(rm, 'span', { text: label });
      rm.close('div');
    });
  }
}
export default Legend;
