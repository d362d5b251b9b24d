/*
 * Compares the node's name in lower case, since HTML elements report theirs in capitals; a
 * selection without a node is of no kind, so each check gives false.
 */
import type NodeSelection from '../svg/NodeSelection.ts';

/** What kind of element a module is drawn into. */
const elementutil = {
  isGElement: (selection: NodeSelection): boolean => isA(selection, 'g'),
  isSVGElement: (selection: NodeSelection): boolean => isA(selection, 'svg'),
  isDIV: (selection: NodeSelection): boolean => isA(selection, 'div'),
  isSVG: (selection: NodeSelection): boolean => isA(selection, 'g') || isA(selection, 'svg'),
};

function isA(selection: NodeSelection, tag: string): boolean {
  return selection.node()?.nodeName.toLowerCase() === tag;
}

export default elementutil;
