/**
 * Arranges a graph in layers, and routes its lines around the nodes. Nothing else talks to the outside
 * engine; it is slow, so pages run it in a worker where they can.
 */
import ELK, {
  type ElkExtendedEdge,
  type ElkNode,
  type ElkPoint,
  type LayoutOptions,
} from 'elkjs/lib/elk.bundled.js';

export interface EnginePoint {
  x: number;
  y: number;
}

export interface ShapeRecord {
  id: string;
  width: number;
  height: number;
  properties?: {
    /** Keeps the lines of a side away from its ends, as "top=2, bottom=20". */
    additionalPortSpace?: string;
    /** Between a group and what is in it, in the same form. */
    padding?: string;
  };
  children?: ShapeRecord[];
  /** From the answer; relative to the group around the shape. */
  x?: number;
  y?: number;
}

export interface EdgeRecord {
  id: string;
  source: string;
  target: string;
  // from the answer; relative to the group around the source
  sourcePoint?: EnginePoint;
  targetPoint?: EnginePoint;
  bendPoints?: EnginePoint[];
}

export interface GraphRecord {
  children: ShapeRecord[];
  edges: EdgeRecord[];
}

export interface EngineOptions {
  direction: 'RIGHT' | 'DOWN';
  spacing: number;
  /** One of the engine's strategies. */
  nodePlace: string;
  edgeSpacingFactor: number;
  /** Lines that share an end leave it as one. */
  mergeEdges: boolean;
}

export interface EngineError {
  stacktrace: string;
  text: string;
}

export interface EngineRequest {
  graph: GraphRecord;
  options: EngineOptions;
  success(graph: GraphRecord): void;
  error(error: EngineError): void;
}

const ORIGIN = { x: 0, y: 0 };

let engine: InstanceType<typeof ELK> | undefined;

const layeredEngine = {
  /** Calls back exactly once, later. */
  layout({ graph, options, success, error }: EngineRequest): void {
    engine ??= new ELK({ algorithms: ['layered'] });
    engine
      .layout(toEngineGraph(graph, options))
      .then((answer) => toAnswer(graph, answer))
      .then(success, (reason) => error(layeredEngine.toError(reason)));
  },

  toError(reason: unknown): EngineError {
    const { stack, message } = reason instanceof Error ? reason : new Error(String(reason));
    return { stacktrace: stack ?? message, text: message };
  },
};

function toEngineGraph({ children, edges }: GraphRecord, options: EngineOptions): ElkNode {
  const spacing = toSpacing(options);
  return {
    id: '',
    layoutOptions: {
      ...spacing,
      'elk.algorithm': 'layered',
      'elk.direction': options.direction,
      'elk.edgeRouting': 'ORTHOGONAL',
      'elk.hierarchyHandling': 'INCLUDE_CHILDREN',
      'elk.json.edgeCoords': 'ROOT',
      'elk.layered.mergeEdges': String(options.mergeEdges),
      'elk.layered.nodePlacement.strategy': options.nodePlace,
    },
    children: children.map((child) => toEngineNode(child, spacing)),
    edges: edges.map(({ id, source, target }) => ({ id, sources: [source], targets: [target] })),
  };
}

/** Groups don't take it over from what is around them. */
function toSpacing({ spacing, edgeSpacingFactor }: EngineOptions): LayoutOptions {
  const [nodes, lines] = [spacing, spacing * edgeSpacingFactor].map(String);
  return {
    'elk.layered.spacing.edgeEdgeBetweenLayers': lines,
    'elk.layered.spacing.edgeNodeBetweenLayers': lines,
    'elk.layered.spacing.nodeNodeBetweenLayers': nodes,
    'elk.spacing.edgeEdge': lines,
    'elk.spacing.edgeNode': lines,
    'elk.spacing.nodeNode': nodes,
  };
}

function toEngineNode(shape: ShapeRecord, spacing: LayoutOptions): ElkNode {
  const { id, width, height, children, properties = {} } = shape;
  const { additionalPortSpace, padding } = properties;
  if (children) {
    // as large as its content needs
    return {
      id,
      layoutOptions: { ...spacing, ...(padding && { 'elk.padding': `[${padding}]` }) },
      children: children.map((child) => toEngineNode(child, spacing)),
    };
  }
  return {
    id,
    width,
    height,
    layoutOptions: {
      ...(additionalPortSpace && {
        'elk.spacing.individual': `elk.spacing.portsSurrounding:[left=0, right=0, ${additionalPortSpace}]`,
      }),
    },
  };
}

function toAnswer(graph: GraphRecord, answer: ElkNode): GraphRecord {
  const children = graph.children.map((record, index) => placed(record, answer.children![index]));
  const groupOf = new Map(
    children.flatMap((group) => (group.children ?? []).map(({ id }) => [id, group] as const)),
  );
  return {
    children,
    edges: graph.edges.map((record, index) => ({
      ...record,
      ...pointsOf(answer.edges![index], groupOf.get(record.source)),
    })),
  };
}

function placed(record: ShapeRecord, { x, y, children }: ElkNode): ShapeRecord {
  return {
    ...record,
    x,
    y,
    ...(record.children && {
      children: record.children.map((child, index) => placed(child, children![index])),
    }),
  };
}

function pointsOf({ sections }: ElkExtendedEdge, { x = 0, y = 0 }: Partial<EnginePoint> = ORIGIN) {
  const [{ startPoint, endPoint, bendPoints = [] }] = sections!;
  const relative = (point: ElkPoint) => ({ x: point.x - x, y: point.y - y });
  return {
    sourcePoint: relative(startPoint),
    targetPoint: relative(endPoint),
    bendPoints: bendPoints.map(relative),
  };
}

export default layeredEngine;
