/** Nodes that repel each other while links pull them together, until they have cooled down. */
import {
  forceSimulation as createSimulation,
  forceCollide,
  forceLink,
  forceManyBody,
  forceX,
  forceY,
  type SimulationNodeDatum,
} from 'd3-force';

export interface SimulatedNode {
  id: string;
  /** From the simulation. */
  x?: number;
  y?: number;
}

export interface SimulatedGraph {
  nodes: SimulatedNode[];
  /** Their ends are places in the list of nodes. */
  links: { source: number; target: number; value: number }[];
}

export interface SimulationSettings {
  /** The temperature at the start. */
  alpha: number;
  /** What is left of a node's speed after each step. */
  friction: number;
  /** Negative values repel. */
  charge: number;
}

const LINK_LENGTH = 14;
/** How often links are applied in each step; otherwise what repels keeps joined nodes far apart. */
const STIFFNESS = 5;
/** Two nodes keep twice this distance. */
const RADIUS = 7.5;
/** Nodes don't repel others that are further away. */
const REACH = 60;
/** Keeps parts that no link joins from drifting apart. */
const GRAVITY = 0.05;

/** The node records get their first place at once, and move with each call of `step`; that answers whether they still do. */
function forceSimulation(
  { nodes, links }: SimulatedGraph,
  { alpha, friction, charge }: SimulationSettings,
): { step(): boolean } {
  // the simulation puts the nodes themselves in place of their numbers
  const ownLinks = links.map(({ source, target }) => ({ source, target }));
  const simulation = createSimulation<SimulatedNode & SimulationNodeDatum>(nodes)
    .stop()
    .force('charge', forceManyBody().strength(charge).distanceMax(REACH))
    .force('link', forceLink(ownLinks).distance(LINK_LENGTH).iterations(STIFFNESS))
    .force('collide', forceCollide(RADIUS))
    .force('x', forceX().strength(GRAVITY))
    .force('y', forceY().strength(GRAVITY))
    .velocityDecay(1 - friction)
    .alpha(alpha);

  return {
    step: () => simulation.tick().alpha() > simulation.alphaMin(),
  };
}

export default forceSimulation;
