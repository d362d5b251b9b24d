import type { Point } from '../../../chart/components/contracts.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import NodeSelection from '../../svg/NodeSelection.ts';
import type { PlacedLabel } from './placeLabels.ts';

export interface LabelLook {
  /** Attributes of all labels. */
  style: Readonly<Record<string, string>>;
  isVertical: boolean;
  /** Of a single label, where it has another than all. */
  fillOf(label: PlacedLabel): string | null;
  /** Is told of the group of each label. */
  onDrawn(group: Element, label: PlacedLabel): void;
}

/**
 * Appends a group with the labels to the holder, and answers it. Each label has a group of its own with the
 * transform of its mark, so that a plot can move both alike.
 */
function drawLabels(
  root: Element,
  holder: Element,
  labels: readonly PlacedLabel[],
  { style, isVertical, fillOf, onDrawn }: LabelLook,
): Element {
  const module = NodeSelection.of(holder as SVGElement).append('g', {
    class: 'v-m-datalabel',
    'pointer-events': 'none',
  });
  const group = module.append('g', { class: 'v-datalabel', ...style, 'text-anchor': 'start' });
  const origin = originIn(root, holder);

  for (const label of labels) {
    const { point, box, textBox, text } = label;
    const mark = point.node.parentElement!;
    const shift = mark === holder ? { x: 0, y: 0 } : SVG.translationOf(mark);
    const centre = {
      x: box.x + box.width / 2 - origin.x - shift.x,
      y: box.y + box.height / 2 - origin.y - shift.y,
    };
    const own = group.append('g', { transform: `translate(${shift.x},${shift.y})` });

    own
      .append('text', {
        x: centre.x - textBox.width / 2,
        y: centre.y - textBox.height / 2 - textBox.y,
        fill: fillOf(label),
        transform: isVertical ? `rotate(270 ${centre.x},${centre.y})` : null,
      })
      .text(text);
    onDrawn(own.node()!, label);
  }
  return module.node()!;
}

/** Where the node's own coordinates begin. */
function originIn(root: Element, node: Element): Point {
  const origin = { x: 0, y: 0 };

  for (let one: Element | null = node; one && one !== root; one = one.parentElement) {
    const { x, y } = SVG.translationOf(one);
    origin.x += x;
    origin.y += y;
  }
  return origin;
}

export default drawLabels;
