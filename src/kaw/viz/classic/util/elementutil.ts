import type NodeSelection from '../svg/NodeSelection.ts';

type Selection = NodeSelection<any, any>;

/** What kind of element a module is drawn into. */
const elementutil = {
  isGElement: (selection: Selection): boolean => isA(selection, 'g'),
  isSVGElement: (selection: Selection): boolean => isA(selection, 'svg'),
  isDIV: (selection: Selection): boolean => isA(selection, 'div'),
  isSVG: (selection: Selection): boolean => isA(selection, 'g') || isA(selection, 'svg'),
};

function isA(selection: Selection, tag: string): boolean {
  return selection.node()?.nodeName.toLowerCase() === tag;
}

export default elementutil;
