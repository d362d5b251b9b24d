/*
 * Writes the look of a box straight onto the SVG parts in its group. `paint` sets the colours and
 * remembers them by group; `highlight` lays a shade and a state class over them. `unhighlight`
 * paints the remembered ones back, so a group has to be painted before that.
 */
import Constants from '../../util/Constants.ts';
import type EffectManager from '../../util/EffectManager.ts';
import markStates from './markStates.ts';

/** What a box is drawn in. */
export interface BoxColors {
  fill: string;
  /** Of the lines at the ends of its whiskers. */
  line: string;
  outlier: string;
}

type Attributes = Readonly<Record<string, string | number>>;

const BOX = '.v-quartile';
const OUTLIERS = '.v-outliers';
/**
 * Matches the lines at the whisker tips; the median and the lines along the whiskers keep the
 * strokes that `drawBox` gave them.
 */
const ENDS = 'line:not(.v-boxplotmidline, .v-innerwhisker)';
const { DATAPOINTSELECTED: SELECTED, DATAPOINTHOVER: HOVER } = Constants.CSS.CLASS;

/**
 * Held weakly, so an entry goes with its group and needs no clearing.
 */
const colorsOf = new WeakMap<Element, BoxColors>();

/** The looks of boxes: plain, selected, under the pointer, and grey beside selected ones. Each has a group. */
const boxStates = {
  /** Colours that it keeps until others come. */
  paint(group: Element, colors: BoxColors): void {
    colorsOf.set(group, colors);
    write(group, BOX, { fill: colors.fill, stroke: 'none', 'stroke-width': 0 });
    write(group, OUTLIERS, { fill: 'transparent', stroke: colors.outlier, 'stroke-width': 1 });
    write(group, ENDS, { stroke: colors.line, 'stroke-width': 1 });
  },

  highlight(group: Element, isHover: boolean, effects: EffectManager): void {
    const box = group.querySelector(BOX);
    // Null in a group that `drawBox` has emptied; spreading it below then adds nothing.
    const border = box && {
      stroke: markStates.shadeOf(box, effects),
      'stroke-width': isHover ? 2 : 1,
    };

    setState(group, isHover ? HOVER : SELECTED);
    // Selection restores the full fill, while a faded box under the pointer keeps its 0.4 and
    // gains the border alone.
    write(group, `${BOX}, ${OUTLIERS}`, { ...border, ...(!isHover && { 'fill-opacity': 1 }) });
    write(group, ENDS, { ...border });
    write(group, 'line, circle', { 'stroke-opacity': 1 });
  },

  unhighlight(group: Element, isGray: boolean): void {
    setState(group, null);
    boxStates.paint(group, colorsOf.get(group)!);
    boxStates.fade(group, isGray);
  },

  /** Leaves borders as they are. */
  fade(group: Element, isGray: boolean): void {
    const opacity = isGray ? 0.4 : 1;
    // The transparent rectangles over the whiskers are not matched, so they stay invisible.
    write(group, `${BOX}, ${OUTLIERS}`, { 'fill-opacity': opacity });
    write(group, 'line, circle', { 'stroke-opacity': opacity });
  },
};

function setState(group: Element, state: string | null): void {
  for (const { classList } of group.querySelectorAll(`${BOX}, ${OUTLIERS}, ${ENDS}`)) {
    classList.remove(SELECTED, HOVER);
    if (state) {
      classList.add(state);
    }
  }
}

function write(group: Element, parts: string, attributes: Attributes): void {
  for (const part of group.querySelectorAll(parts)) {
    for (const [name, value] of Object.entries(attributes)) {
      part.setAttribute(name, String(value));
    }
  }
}

export default boxStates;
