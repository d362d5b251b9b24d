import type { Values } from '../../framework/common/svg/Selection.ts';
import type NodeSelection from '../svg/NodeSelection.ts';

/** Appends a child to the selection on which it is called, and answers that of the child. */
function append(this: NodeSelection, tag: string, attributes?: Values): NodeSelection {
  return this.append(tag, attributes) as NodeSelection;
}

export default append;
