/*
 * Changes the look of words already drawn, directly on their elements, and passes most changes on
 * to defaultSelectionUtil. The state lives in the DOM: the class marks a selected word, and a
 * rectangle beside the text serves as its ground.
 */
import Selection from '../../../framework/common/svg/Selection.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import Constants from '../../util/Constants.ts';
import defaultSelectionUtil from '../util/defaultSelectionUtil.ts';
import type { Tag } from './types.ts';

const { DATAPOINTSELECTED: SELECTED } = Constants.CSS.CLASS;
const GROUND = 'v-hoverline';
const COLORS = { hover: '#333333', selected: '#0063B1' };
const GRAY = 0.4;

/** The states of the words: plain, under the pointer, selected, and pale beside selected ones. */
const tagStates = {
  /** The ground is what the word then stands on. */
  highlight(nodes: readonly Element[], isHover: boolean, ground: string): void {
    for (const node of nodes) {
      // A selected word under the pointer stays selected and keeps the selected colour; hovering
      // alone never selects.
      const isSelected = !isHover || node.classList.contains(SELECTED);
      node.classList.toggle(SELECTED, isSelected);
      node.setAttribute('fill-opacity', '1');
      node.setAttribute('fill', isSelected ? COLORS.selected : COLORS.hover);
      showGround(node as SVGTextElement, ground);
    }
    if (!isHover) {
      defaultSelectionUtil.clearSelectionInfo(null, true, nodes);
    }
  },

  unhighlight(nodes: readonly Element[], isStillSelected: boolean, isNoneSelected: boolean): void {
    // Words that are still selected keep their look, and only the call at the end is made for
    // them.
    for (const node of isStillSelected ? [] : nodes) {
      node.classList.remove(SELECTED);
      node.setAttribute('fill', DataGraphics.getContext<Tag>(node)!.originalColor!);
      // Full strength returns only when nothing is selected; otherwise the word turns pale beside
      // the selected ones.
      node.setAttribute('fill-opacity', String(isNoneSelected ? 1 : GRAY));
      // The ground is hidden, not removed, so that showGround can use it again.
      groundOf(node)?.setAttribute('visibility', 'hidden');
    }
    defaultSelectionUtil.clearSelectionInfo(null, isStillSelected, nodes);
  },

  clear(nodes: readonly Element[], isGray: boolean): void {
    for (const node of nodes) {
      // Only the opacity changes here; fill, class and ground stay as they are.
      node.setAttribute('fill-opacity', String(isGray ? GRAY : 1));
    }
    if (!isGray) {
      defaultSelectionUtil.clearSelectionInfo(null, false, nodes);
    }
  },
};

function groundOf(node: Element): SVGElement | null | undefined {
  return node.parentElement?.querySelector<SVGElement>(`:scope > .${GROUND}`);
}

function showGround(text: SVGTextElement, fill: string): void {
  // The box is measured in the text's own coordinates, before its transform, so the ground takes
  // the same transform to turn with an upright word.
  const { x, y, width, height } = text.getBBox();
  const transform = text.getAttribute('transform');
  // Inserted before the text, since SVG paints later siblings on top and the ground would
  // otherwise cover the word.
  const ground =
    groundOf(text) ?? text.parentElement!.insertBefore(Selection.create('rect').node, text);

  new Selection(ground).attrs({
    class: GROUND,
    ...{ x, y, width, height, transform, fill },
    visibility: 'visible',
  });
}

export default tagStates;
