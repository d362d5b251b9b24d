import Constants from '../../util/Constants.ts';
import DrawUtil from '../../util/DrawUtil.ts';
import type EffectManager from '../../util/EffectManager.ts';
import defaultSelectionUtil from '../util/defaultSelectionUtil.ts';

type Nodes = Element | readonly Element[];

const { DATAPOINTSELECTED: SELECTED, DATAPOINTHOVER: HOVER } = Constants.CSS.CLASS;
/** A border has a darker shade of its mark's colour. */
const SHADE = { factor: 0.7, constant: 0 };

/** What a plot's marks look like. */
export interface MarkLook {
  /** Gives marks that are selected or under the pointer their borders; without it there are none. */
  effects: EffectManager | null;
  /** The colour of the border that other marks have. */
  border?: string | undefined;
  /** The colours of the borders in these states; otherwise each has a shade of its mark's colour. */
  stateBorders?: { hover: string; selected: string };
  /** Only marks that are selected or under the pointer show. */
  isHidden?: boolean;
}

/** The states of marks: plain, selected, under the pointer, and grey beside selected ones. */
const markStates = {
  highlight(nodes: Nodes, isHover: boolean, look: MarkLook): void {
    setState(nodes, isHover ? HOVER : SELECTED);
    withBorders(look, () => DrawUtil.nodesHighlight(nodes, SHADE, look.effects, isHover));

    if (!isHover) {
      defaultSelectionUtil.clearSelectionInfo(null, true, nodes);
    }
    if (!isHover || look.isHidden) {
      write(nodes, { 'fill-opacity': 1 });
    }
  },

  unhighlight(nodes: Nodes, isStillSelected: boolean, isNoneSelected: boolean, look: MarkLook) {
    setState(nodes, isStillSelected ? SELECTED : null);
    withBorders(look, () => DrawUtil.nodesUnhighlight(nodes, isStillSelected, isNoneSelected));
    defaultSelectionUtil.clearSelectionInfo(null, isStillSelected, nodes);
    if (!isStillSelected) {
      rest(nodes, look);
    }
  },

  /** Back to the plain look, or grey beside others that are selected. */
  clear(nodes: readonly Element[], isGray: boolean, look: MarkLook): void {
    setState(nodes, null);
    withBorders(look, () => DrawUtil.nodesUnhighlight(nodes, false, !isGray));
    rest(nodes, look);
    if (!isGray) {
      defaultSelectionUtil.clearSelectionInfo(null, false, nodes);
    }
  },

  /** What a new mark looks like. */
  plain: ({ border = 'none', isHidden }: MarkLook) => ({
    'fill-opacity': isHidden ? 0 : 1,
    stroke: isHidden ? 'none' : border,
  }),

  /** The colour of the border of a mark that is selected or under the pointer. */
  shadeOf: (node: Element, effects: EffectManager): string =>
    DrawUtil.rgb2Hex(
      DrawUtil.colorLinerTransform(effects, SHADE, DrawUtil.getColorString(node, 'fill')),
    ),

  isSelected: (node: Element): boolean => node.classList.contains(SELECTED),
};

function withBorders({ stateBorders }: MarkLook, paint: () => void): void {
  DrawUtil.resetHighlightProperties();
  if (stateBorders) {
    DrawUtil.highlightProperties.hoverBorderColor = stateBorders.hover;
    DrawUtil.highlightProperties.selectedBorderColor = stateBorders.selected;
  }
  paint();
  DrawUtil.resetHighlightProperties();
}

function setState(nodes: Nodes, state: string | null): void {
  for (const { classList } of [nodes].flat()) {
    classList.remove(SELECTED, HOVER);
    if (state) {
      classList.add(state);
    }
  }
}

function rest(nodes: Nodes, { border, isHidden }: MarkLook): void {
  if (isHidden) {
    write(nodes, { 'fill-opacity': 0 });
  } else if (border) {
    write(nodes, { stroke: border, 'stroke-width': 1 });
  }
}

function write(nodes: Nodes, attributes: Readonly<Record<string, string | number>>): void {
  for (const node of [nodes].flat()) {
    for (const [name, value] of Object.entries(attributes)) {
      node.setAttribute(name, String(value));
    }
  }
}

export default markStates;
