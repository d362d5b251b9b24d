/*
 * Decides in each layout pass whether a timeline is large enough for fades at its ends, then
 * places and colours them. The colour comes from the ancestors of the root and is written as
 * gradients into the elements that marks finds. The caller keeps the answer and hands it back in
 * the next pass: true skips the search for a colour, while false has it tried again. The fades of
 * a horizontal timeline are placed anew even when they are coloured already, since its size may
 * have changed.
 */
import type { Timeline } from '../../Timeline.ts';
import marks from '../marks.ts';
import measure from './measure.ts';

/** In pixels. */
const LEAST_SIZE = 450;
const ICON_LIFT = 5;
const HORIZONTAL_INSET = 15;

const TRANSPARENT = 'rgba(0, 0, 0, 0)';
const RGB = /^rgba?\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)/i;
/**
 * The standard gradient names the side it runs to, the prefixed one the side it starts from, so
 * each pair describes one direction.
 */
const FADES = [
  { name: 'TopScroller', to: 'top', from: 'bottom' },
  { name: 'BottomScroller', to: 'bottom', from: 'top' },
  { name: 'HorizontalLeftScroller', to: 'left', from: 'right' },
  { name: 'HorizontalRightScroller', to: 'right', from: 'left' },
];

/** Lets the ends of the content fade into the colour behind the timeline. Answers whether the fades have that colour now. */
function setUpFades(timeline: Timeline, root: HTMLElement, areColoured: boolean): boolean {
  const isVertical = timeline._isVertical();
  if ((isVertical ? measure.height(root) : measure.width(root)) < LEAST_SIZE) {
    show(root, false, 'VerticalScroller', 'HorizontalScroller');
    // Answering false lets a later pass, once there is room again, get as far as colouring and
    // showing the fades.
    return false;
  }
  const content = timeline._getContentArea();
  if (!isVertical && content) {
    position(root, content);
  }
  if (areColoured) {
    return true;
  }

  const background = findBackground(root);
  if (background === TRANSPARENT) {
    show(root, false, 'HorizontalScroller');
    return false;
  }
  // Turns "rgb(255, 255, 255)" into "255,255,255" and drops an alpha value. A colour in another
  // notation gives undefined, and the fades stay uncoloured.
  const channels = RGB.exec(background)?.slice(1).join();
  if (channels) {
    colour(root, channels);
    // Only the far end is shown here, and only if there is content beyond it.
    const overflows = isVertical
      ? (content?.scrollHeight ?? 0) > measure.height(content)
      : (content?.scrollWidth ?? 0) > measure.width(content);
    if (overflows && timeline.getContent().length > 0) {
      show(root, true, 'BottomScroller', 'HorizontalRightScroller');
    }
  }
  return !!channels;
}

export default setUpFades;

function show(root: HTMLElement, isShown: boolean, ...names: string[]): void {
  for (const fade of marks.findAll(root, ...names)) {
    marks.show(fade, isShown);
  }
}

function position(root: HTMLElement, content: HTMLElement): void {
  const axis = marks.find(root, 'HorizontalMiddleLine');
  if (axis) {
    for (const wrapper of marks.findAll(root, 'ScrollerIconWrapper')) {
      wrapper.style.top = `${axis.offsetTop - ICON_LIFT}px`;
    }
    for (const fade of marks.findAll(root, 'HorizontalScroller')) {
      fade.style.top = `${content.offsetTop}px`;
      // Content 400 high gives a fade of 385px; at 15 or less the fade keeps its height.
      measure.setSize(fade, 'height', measure.height(content) - HORIZONTAL_INSET);
    }
  }
}

/** The outermost ancestor with a picture or a colour decides. */
function findBackground(root: HTMLElement): string {
  // Each find replaces the one before, so the walk has to go on to the top: a white card on a grey
  // page gives grey. A picture resets the result, but a colour still further out counts again.
  let found = TRANSPARENT;
  for (let ancestor = root.parentElement; ancestor; ancestor = ancestor.parentElement) {
    const { backgroundImage, backgroundColor } = getComputedStyle(ancestor);
    if (backgroundImage && backgroundImage !== 'none') {
      found = TRANSPARENT;
    } else if (!['', TRANSPARENT, 'transparent'].includes(backgroundColor)) {
      found = backgroundColor;
    }
  }
  return found;
}

/** A document that does not know the prefixed gradient keeps the first. */
function colour(root: HTMLElement, channels: string): void {
  const [clear, dim, solid] = [0, 0.7, 1].map((alpha) => `rgba(${channels}, ${alpha})`);
  for (const { name, to, from } of FADES) {
    for (const { style } of marks.findAll(root, name)) {
      style.backgroundImage = `linear-gradient(to ${to}, ${clear}, ${solid})`;
      style.backgroundImage = `-webkit-linear-gradient(${from}, ${clear}, ${dim} 30%,${solid})`;
    }
  }
}
