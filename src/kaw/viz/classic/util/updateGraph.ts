import type { Values } from '../../framework/common/svg/Selection.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import type { EffectManager, FillEffectRequest } from './EffectManager.ts';
import markerPath from './markerPath.ts';

/** What a mark is to look like. */
export interface GraphRecord extends FillEffectRequest {
  /** The paths that show it. */
  node: NodeSelection;
  className?: string | null;
  /** Goes before the fill that comes of the colour. */
  fillId?: string | null;
  fillOpacity?: number | null;
  borderColor?: string | null;
  borderWidth?: number | null;
  strokeOpacity?: number | null;
  /** "hidden" leaves the mark in its place, but nobody sees it. */
  visibility?: string | null;
  /** In milliseconds; without it the mark has its look at once. */
  animateTime?: number | null;
  /** Called once, when the mark has come to rest. */
  endFunc?: (() => void) | null;
}

/**
 * Gives a mark its look, and its path where there is one. A mark that is animated grows out of its middle
 * if it had no path before. With an alpha the fill is seen through, and the mark's own opacity stays.
 */
function updateGraph(
  graph: GraphRecord,
  effects?: EffectManager | null,
  fillAlpha?: number | null,
  path?: string | null,
): GraphRecord['node'] {
  const { node, graphType, fillId, fillColor, fillOpacity, animateTime, endFunc } = graph;
  const fill = fillId ?? effects?.register(graph, fillAlpha ?? undefined) ?? String(fillColor);
  const opacity = graph.visibility === 'hidden' ? 0 : 1;
  const border = { 'stroke-width': graph.borderWidth, stroke: graph.borderColor };

  write(node, { class: graph.className, 'stroke-opacity': graph.strokeOpacity });
  if (animateTime && animateTime > 0) {
    write(node, { ...border, opacity });
    node.filter(':not([fill])').attr('fill', fill);
    node.filter(':not([d])').attr('d', markerPath({ type: graphType, rx: 0, ry: 0 }));

    const movement = node.transition().duration(animateTime).attr('fill', fill);
    if (path) {
      movement.attr('d', path);
    }
    movement.done(() => endFunc?.());
    return node;
  }

  write(node, { fill, ...(path && { d: path }) });
  if (fill !== 'transparent') {
    write(node, {
      ...border,
      ...(isGiven(fillAlpha) ? null : { opacity }),
      ...(isGiven(fillOpacity) ? { 'fill-opacity': fillOpacity } : null),
    });
  }
  return node;
}

function isGiven(value: unknown): boolean {
  return value !== undefined && value !== null;
}

function write(node: GraphRecord['node'], attributes: Values): void {
  for (const [name, value] of Object.entries(attributes)) {
    node.attr(name, value);
  }
}

export default updateGraph;
