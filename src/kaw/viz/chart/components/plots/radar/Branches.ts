/*
 * Turns the categories of a radar into one name for each branch and draws the branches as SVG.
 * namesOf flattens the merged label cells into names, RadarGeometry places such names around a
 * centre, and draw paints a line for each of its angles and a text for each label that it kept.
 * Positions come from the geometry, so it has to be built before draw is called.
 */
import type Selection from '../../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../../framework/common/util/ColorUtils.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import NameColorUtils from '../../../../framework/common/util/NameColorUtils.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import type EnvManager from '../../../../framework/env/EnvManager.ts';
import type { CategoryItem } from '../../../views/ChartData.ts';
import AxisText from '../../axis/renderer/AxisText.ts';
import AxisBodyUtil from '../../util/AxisBodyUtil.ts';
import mergeLabels from '../../util/labelLayers/mergeLabels.ts';
import type { LabelCell } from '../../util/labelLayers/types.ts';
import StyleUtils, { type TextStyle } from '../../util/StyleUtils.ts';
import TextUtils from '../../util/TextUtils.ts';
import type RadarGeometry from './RadarGeometry.ts';
import type { BranchName } from './RadarGeometry.ts';

export interface PolarAxisSettings {
  visible?: boolean;
  color?: string;
  axisLine: { visible?: boolean; size?: number };
  label: { visible?: boolean; style: TextStyle };
}

const { CLASS } = Constants.CSS;

/** The spokes of a radar, one for each category, and the names at their ends. */
const Branches = {
  /** The members of several fields are joined by slashes. */
  namesOf(categories: CategoryItem | undefined): BranchName[] {
    const fields = categories?.metaData ?? [];
    const domain = categories?.scale?.getDomain() ?? [];
    // The cell dictionary starts empty on each call, so cells of an earlier domain cannot be found
    // in it.
    const host = { _bindingFields: AxisBodyUtil.getBindingFields(fields), _cellDict: new Map() };
    const ids = fields.map(({ id }) => id);
    const namesIn = (cells: readonly LabelCell[], above: string[]): BranchName[] =>
      cells.flatMap(({ id, text, ctx, children }) => {
        // An empty text adds no step to the path and so leaves no stray slash: "Q1" beneath "2024"
        // gives "2024/Q1", an empty text there gives just "2024".
        const path = text ? [...above, text] : above;
        return children ? namesIn(children, path) : { id, ctx, text: path.join('/') };
      });

    // The walk starts at the first layer and reaches deeper cells through their children. Without
    // a layer the list is empty.
    return namesIn(mergeLabels(host, domain, ids)[0]?.cells ?? [], []);
  },

  /** Beneath all that the parent holds. */
  draw(parent: Selection, geometry: RadarGeometry, settings: PolarAxisSettings, env: EnvManager) {
    const group = parent.insert('g', parent.node.firstChild, { class: CLASS.RADAR_BRANCH_GROUP });

    if (settings.axisLine.visible) {
      drawLines(group.append('g', { class: CLASS.RADAR_BRANCH_AXIS_GROUP }), geometry, settings);
    }
    // label.visible is not read here: a geometry built without a style, or with too small a
    // radius, has no labels. The style should be the one the geometry measured with, or the texts
    // will not match their boxes.
    if (geometry.labels.length > 0) {
      drawLabels(group, geometry, settings.label.style, env);
    }
  },
};

function drawLines(group: Selection, geometry: RadarGeometry, settings: PolarAxisSettings): void {
  const { center, radius } = geometry;

  for (const angle of geometry.angles) {
    // With the centre at 150, 150 and a radius of 100, the angle 0 ends at 150, 50, straight above
    // the centre.
    const end = geometry.pointAt(angle, radius);
    group.append('line', {
      class: CLASS.RADAR_BRANCH_AXIS,
      stroke: paintOf(settings.color),
      'stroke-width': settings.axisLine.size,
      ...NumberUtils.preciseObject({ x1: center.x, y1: center.y, x2: end.x, y2: end.y }),
    });
  }
}

function drawLabels(
  parent: Selection,
  { labels }: RadarGeometry,
  style: TextStyle,
  env: EnvManager,
) {
  const css = StyleUtils.convertToCss(style);
  const group = parent.append('g', {
    class: CLASS.AXIS.LABEL_GROUP,
    'text-anchor': 'middle',
    ...AxisText.attributes(style, paintOf(style.color)),
  });

  // What remains in box goes to the rect as attributes, so a field added to the labels has to be
  // taken out here by name.
  for (const { id, text, ctx, ...box } of labels) {
    const item = group.append('g', { class: `v-label ${CLASS.AXIS.ITEM}`, 'categorylabel-id': id });
    // The group anchors its texts in the middle, hence x is the centre of the box: 40 for a box at
    // 10 that is 60 wide.
    const middle = {
      x: box.x + box.width / 2,
      y: AxisText.baseline(box.y + box.height / 2, style),
    };

    // A transparent fill still catches the pointer, which "none" would not by default, so the
    // whole box responds and not just the letters.
    item
      .datum({ id, ctx })
      .append('rect', { ...NumberUtils.preciseObject(box), fill: 'transparent' });
    const { node } = item.append('text', NumberUtils.preciseObject(middle));
    // the box was measured and rounded, which must not cost a name that fits its last letters
    TextUtils.ellipsis(text, node, box.width + 0.1, css, { reverseDots: env.reverseDots() });
  }
}

function paintOf(color: string | null | undefined): string | undefined {
  return ColorUtils.safePaint(NameColorUtils.convertColor(color)) ?? undefined;
}

export default Branches;
