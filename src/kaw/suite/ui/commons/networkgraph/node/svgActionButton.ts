/** Draws the buttons beside a node into the graph's picture. */
import parseMarkup from '../../../../../ui/dom/parseMarkup.ts';
import draw from '../drawing/draw.ts';
import type { Node } from '../Node.ts';
import type { NodeButton } from './NodeButtons.ts';
import SIZES from './SIZES.ts';
import type { Point } from './svgShape.ts';

const CLASS = 'kawSuiteUiCommonsNetwork';
const { radius, margin, offset } = SIZES.actionButtons;

const svgActionButton = {
  addAll(node: Node, buttons: NodeButton[]): void {
    const container = node._createElement('g', {
      id: node.getId('actionButtons'),
      class: `${CLASS}NodeActionButtonWrapper`,
    });
    const counts = { left: 0, right: 0 };

    // The group has to be in the document before the buttons are added, because add looks up each
    // of them there by its id.
    node.getDomRef()!.append(container);
    for (const button of buttons) {
      // From right to left the sides swap: for Left, the test is then true !== true, so the button
      // goes to the right.
      const isLeft = (button.position === 'Left') !== !!node._getGraph()?._bIsRtl;
      const side = isLeft ? 'left' : 'right';
      add(node, button, container, placeOf(node, isLeft, counts[side]));
      counts[side] += 1;
    }
  },
};

/** The center of a button: they stand below each other beside the shape. */
function placeOf(node: Node, isLeft: boolean, index: number): Point {
  const { p1, p2 } = node._getContentRect();
  const x = isLeft ? p1.x - radius - margin : p2.x + radius + margin;
  // With a radius of 10 and an offset of 4, for example, the centers would lie 10, 34 and 58 below
  // the top of the shape.
  return { x, y: p1.y + radius + index * (2 * radius + offset) };
}

function add(node: Node, button: NodeButton, container: SVGGElement, at: Point): void {
  const { id, title, icon, enable, click } = button;
  const disabled = `${CLASS}NodeActionButtonDisabled`;
  const place = { cx: at.x, cy: at.y };

  const markup = draw.on(null, (rm) => {
    const circle = (name: string, r: number) =>
      draw.element(rm, 'circle', { attributes: { class: name, ...place, r } });

    if (!enable) {
      circle(`${disabled}Background`, radius);
    }
    draw.element(rm, 'g', { attributes: { id }, close: false });
    const face = { id: `${id}-circle`, class: enable ? `${CLASS}NodeActionButton` : disabled };
    // Stays open so that the title lands inside the circle, where browsers take it as the tooltip
    // and nodeLabels.ofButton finds it.
    draw.element(rm, 'circle', { attributes: { ...face, ...place, r: radius }, close: false });
    if (title) {
      draw.element(rm, 'title', { text: title });
    }
    rm.close('circle');
    const names = [`${CLASS}GraphIcon ${CLASS}NodeActionIcon`, button.class, !enable && disabled];
    const attributes = { class: names.filter(Boolean).join(' '), ...at, style: 'font-size:13px' };
    node._renderIcon({ icon, attributes, renderManager: rm });
    circle(`${CLASS}ActionButtonFocusCircle`, radius + 2);
    rm.close('g');
  });
  container.append(parseMarkup(markup, container));

  const group = document.getElementById(id);
  if (enable && group) {
    // The face is the first thing written into the group, and has to stay so to get the clicks;
    // the background of a disabled button lies outside the group.
    const face = group.firstElementChild!;
    // Listeners of one element run in the order in which they were added, so the focus has moved
    // to the button before its own action runs.
    face.addEventListener('click', () => {
      node._setActionButtonFocus(group, true);
      node._setFocus(false);
      node._getGraph()?.setFocus({ item: node, button: group });
    });
    face.addEventListener('click', click);
  }
}

export default svgActionButton;
