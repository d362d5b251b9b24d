import type NodeSelection from '../../svg/NodeSelection.ts';
import TextUtils from '../../util/TextUtils.ts';
import type { AxisPosition, AxisStyle } from './contract.ts';

export interface AxisTitlePlace {
  position: AxisPosition;
  /** How long the axis is; a longer title is cut. */
  length: number;
}

/** Draws the title of an axis in the middle of it. Beside a plot it runs upwards. */
function drawAxisTitle(
  group: NodeSelection,
  title: string,
  { defaultStyle, realStyle }: AxisStyle,
  { position, length }: AxisTitlePlace,
): void {
  const isBeside = position === 'left' || position === 'right';
  const baseline = -TextUtils.measure(title, realStyle.titleString).y;

  group
    .selectAll('.v-title')
    .join('text', [title], { class: 'v-title', 'text-anchor': 'middle' })
    .call((text) => defaultStyle.title.toAttrs(text))
    .attr(
      'transform',
      isBeside
        ? `translate(${baseline}, ${length / 2}) rotate(-90)`
        : `translate(${length / 2}, ${baseline})`,
    )
    .each((text, _index, _group, node) => {
      TextUtils.ellipsis(text, node, length, realStyle.titleString);
    });
}

export default drawAxisTitle;
