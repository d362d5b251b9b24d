import Constants from '../../util/Constants.ts';
import DrawUtil from '../../util/DrawUtil.ts';
import type EffectManager from '../../util/EffectManager.ts';
import defaultSelectionUtil from '../util/defaultSelectionUtil.ts';

type Nodes = Element | readonly Element[];

const { DATAPOINTSELECTED: SELECTED, DATAPOINTHOVER: HOVER } = Constants.CSS.CLASS;
/** A border has a darker shade of its mark's colour. */
const SHADE = { factor: 0.7, constant: 0 };

/** What filled marks look like when they are selected or under the pointer, and what the data notes of it. */
const markStates = {
  /** Without an effect manager the marks get no border. */
  highlight(nodes: Nodes, isHover: boolean, effects: EffectManager | null): void {
    setState(nodes, isHover ? HOVER : SELECTED);
    DrawUtil.resetHighlightProperties();
    DrawUtil.nodesHighlight(nodes, SHADE, effects, isHover);

    if (!isHover) {
      defaultSelectionUtil.clearSelectionInfo(null, true, nodes);
      for (const node of [nodes].flat()) {
        node.setAttribute('fill-opacity', '1');
      }
    }
  },

  unhighlight(nodes: Nodes, isStillSelected: boolean, isNoneSelected: boolean): void {
    setState(nodes, isStillSelected ? SELECTED : null);
    DrawUtil.resetHighlightProperties();
    DrawUtil.nodesUnhighlight(nodes, isStillSelected, isNoneSelected);
    defaultSelectionUtil.clearSelectionInfo(null, isStillSelected, nodes);
  },

  /** Back to the plain look, or grey beside others that are selected. */
  clear(nodes: readonly Element[], isGray: boolean): void {
    setState(nodes, null);
    DrawUtil.resetHighlightProperties();
    DrawUtil.nodesUnhighlight(nodes, false, !isGray);
    if (!isGray) {
      defaultSelectionUtil.clearSelectionInfo(null, false, nodes);
    }
  },
};

function setState(nodes: Nodes, state: string | null): void {
  for (const { classList } of [nodes].flat()) {
    classList.remove(SELECTED, HOVER);
    if (state) {
      classList.add(state);
    }
  }
}

export default markStates;
