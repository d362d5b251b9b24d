/** A graph as the engine takes it, and the way back from its answer. */
import type {
  EdgeRecord,
  GraphRecord,
  ShapeRecord,
} from '../../../../../../ui/thirdparty/layeredEngine.ts';
import type { Graph } from '../../Graph.ts';
import type { Group } from '../../Group.ts';
import type { Line } from '../../Line.ts';
import type { Node } from '../../Node.ts';
import type { Point } from '../Geometry.ts';
import GroupBox from '../GroupBox.ts';
import setPoints from '../setPoints.ts';

/** Between the outermost lines of a round node and the top and bottom of its shape. */
const PORT_MARGIN = 4;

/**
 * The constructor builds the record and remembers under which id each element and line went into
 * it; apply finds them again by these ids. Ids depend only on keys and on the order of the lines,
 * so an answer kept from an earlier instance fits as long as its record was equal.
 */
export class EngineGraph {
  readonly record: GraphRecord;
  readonly #graph: Graph;
  readonly #elements = new Map<string, Node | Group>();
  readonly #lines = new Map<string, Line>();

  constructor(graph: Graph) {
    this.#graph = graph;
    const isShown = (element: Node | Group | Line) => !element._isIgnored();
    // Nodes with a group are left out here, since they enter the record as children of that group.
    const free = graph.getNodes().filter((node) => isShown(node) && !node._oGroup);
    this.record = {
      children: [
        ...graph
          .getGroups()
          .filter(isShown)
          .map((group) => this.#toGroupRecord(group)),
        ...free.map((node) => this.#toNodeRecord(node)),
      ],
      edges: [],
    };
    for (const line of graph.getLines().filter(isShown)) {
      this.#addEdge(line);
    }
  }

  /** Gives all elements the places of the answer. */
  apply({ children, edges }: GraphRecord): void {
    // Shapes go first, because #route reads the places that #place has given to the groups.
    for (const shape of children) {
      this.#place(shape);
    }
    for (const edge of edges) {
      this.#route(edge);
    }
  }

  #toGroupRecord(group: Group): ShapeRecord {
    const members = showsNodes(group) ? group.aNodes.filter((node) => !node._isIgnored()) : [];
    // Must happen before the size is read below: a collapsed group, or one whose nodes are all
    // ignored, goes to the engine as a childless box of header size.
    if (members.length === 0) {
      GroupBox.close(group);
    }
    const borders = 2 * group._getBorderSize();
    const id = this.#enter(group);
    return {
      id,
      width: group._iWidth + borders,
      height: group._iHeight + borders,
      ...(members.length > 0 && {
        properties: { padding: GroupBox.paddingFor(this.#graph.getOrientation()) },
        children: members.map((node) => this.#toNodeRecord(node)),
      }),
    };
  }

  #toNodeRecord(node: Node): ShapeRecord {
    return {
      id: this.#enter(node),
      width: node._iWidth,
      height: node._iHeight,
      properties: this.#portSpaceOf(node),
    };
  }

  /** Lines lead to the shape of a round node, not to the title below or beside it. */
  #portSpaceOf(node: Node): ShapeRecord['properties'] {
    const size = node._isCircle()
      ? node._getCircleSize()
      : node._isCustom() && node.getCoreNodeSize();
    if (!size) {
      return {};
    }
    const isVertical = ['TopBottom', 'BottomTop'].includes(this.#graph.getOrientation());
    // With a width of 120 and a shape of 80, (120 - 80) / 2 + 4 = 24 pixels stay free on either
    // side.
    const beside = (node._iWidth - size) / 2 + PORT_MARGIN;
    // The shape sits at the top, so all the rest of the height counts as title: 110 - 80 + 4 = 34.
    const below = node._iHeight - size + PORT_MARGIN;
    return {
      additionalPortSpace: isVertical
        ? `top=${beside}, bottom=${beside}`
        : `top=${PORT_MARGIN}, bottom=${below}`,
    };
  }

  #enter(element: Node | Group): string {
    const id = idOf(element);
    this.#elements.set(id, element);
    return id;
  }

  #addEdge(line: Line): void {
    // Nodes of a collapsed group have no record of their own, so their lines end at the group
    // instead.
    const [source, target] = [line.getFromNode()!, line.getToNode()!].map((node) =>
      idOf(node._oGroup?.getCollapsed() ? node._oGroup : node),
    );
    const { edges } = this.record;
    // The running index keeps lines between the same two ends apart, as in node:a->node:b[0] and
    // node:a->node:b[1].
    const id = `${source}->${target}[${edges.length}]`;
    this.#lines.set(id, line);
    edges.push({ id, source, target });
  }

  #place({ id, x, y, children = [] }: ShapeRecord, around: Point = { x: 0, y: 0 }): void {
    const element = this.#elements.get(id)!;
    // Children count from their parent, which gets passed on unrounded so that errors don't add
    // up: a group at 10.4 with a child at 20.4 puts the child at 31, not at 10 + 20 = 30.
    const place = { x: x! + around.x, y: y! + around.y };
    element.setX(Math.round(place.x));
    element.setY(Math.round(place.y));
    for (const child of children) {
      this.#place(child, place);
    }
  }

  /** The points count from the group around the source. */
  #route({ id, sourcePoint, targetPoint, bendPoints = [] }: EdgeRecord): void {
    const line = this.#lines.get(id)!;
    setPoints(line, [sourcePoint!, ...bendPoints, targetPoint!].map(rounded));
    const group = line.getFromNode()?._oGroup;
    // For a free node or a collapsed group as source, the points already count from the whole
    // graph and need no shift.
    if (group && showsNodes(group)) {
      line._shift({ x: group.getX()!, y: group.getY()! });
    }
  }
}
export default EngineGraph;

function showsNodes(group: Group): boolean {
  return !group.getCollapsed();
}

/** Nodes and groups may have the same keys. */
function idOf(element: Node | Group): string {
  return `${'aNodes' in element ? 'group' : 'node'}:${element.getKey()}`;
}

function rounded({ x, y }: Point): Point {
  return { x: Math.round(x), y: Math.round(y) };
}
