import type NodeSelection from '../../svg/NodeSelection.ts';
import TextUtils from '../../util/TextUtils.ts';
import type {
  AxisBodySize,
  AxisLevels,
  AxisPosition,
  AxisProperties,
  AxisStyle,
  CategoryAxisCore,
} from './contract.ts';

const GAP = 8;

/** The body of a category axis: its line, and the labels of the innermost level. */
function categoryAxisCore(): CategoryAxisCore {
  let properties: AxisProperties = {};
  let style: AxisStyle;
  let position: AxisPosition;
  let levels: AxisLevels;
  let limit = Number.POSITIVE_INFINITY;

  const isBeside = () => position === 'left' || position === 'right';
  const labels = () => {
    const { domain, range } = levels.at(-1) ?? { domain: [], range: [] };
    return domain.map(({ val }, index) => ({
      text: String(val),
      place: (range[index][0] + range[index][1]) / 2,
      ...TextUtils.measure(String(val), style.realStyle.labelString),
    }));
  };

  const core = ((group: NodeSelection<any, any>) => {
    const thickness = core.getPreferredSize().spacings[0];
    const length = levels.at(-1)?.range.at(-1)?.[1] ?? 0;
    const line = position === 'bottom' || position === 'right' ? 0 : thickness;
    const [along, across] = isBeside() ? ['y', 'x'] : ['x', 'y'];

    group
      .append('line', { stroke: properties.color, [`${along}2`]: length })
      .attr(`${across}1`, line)
      .attr(`${across}2`, line);
    group
      .selectAll('.v-label')
      .join('text', labels(), { class: 'v-label', 'dominant-baseline': 'central' })
      .call((text) => style.defaultStyle.label.toAttrs(text))
      .attr('text-anchor', isBeside() ? 'end' : 'middle')
      .attr(along, ({ place }) => place)
      .attr(across, isBeside() ? thickness - GAP : GAP + 7)
      .each(({ text }, _index, _group, node) => {
        const room = isBeside() ? thickness - 2 * GAP : length / levels.at(-1)!.domain.length;
        TextUtils.ellipsis(text, node, room, style.realStyle.labelString);
      });
  }) as CategoryAxisCore;

  return Object.assign(core, {
    properties: (value: AxisProperties) => {
      properties = { ...properties, ...value };
      return core;
    },
    style: (value: AxisStyle) => {
      style = value;
      return core;
    },
    position: (value: AxisPosition) => {
      position = value;
      return core;
    },
    axScale: (value: AxisLevels) => {
      levels = value;
      return core;
    },
    sizeLimit: (value?: number) => {
      limit = value ?? limit;
      return core;
    },
    defaultColor: () => core,
    firstAndLast: () => core,
    scaleAndDrawDestroy() {},
    getPreferredSize: (): AxisBodySize => {
      const sizes = labels().map((label) => (isBeside() ? label.width : label.height));
      const thickness = Math.min(Math.max(0, ...sizes) + 2 * GAP, limit);
      return { width: thickness, height: thickness, spacings: [thickness] };
    },
  });
}

export default categoryAxisCore;
