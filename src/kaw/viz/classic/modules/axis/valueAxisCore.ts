import type { ContinuousScale } from '../../svg/continuousScale.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import TextUtils from '../../util/TextUtils.ts';
import type {
  AxisBodySize,
  AxisPosition,
  AxisProperties,
  AxisStyle,
  ValueAxisCore,
} from './contract.ts';

const GAP = 5;

/** The body of a value axis: labels at round values, and gridlines across the plot. */
function valueAxisCore(): ValueAxisCore {
  let properties: AxisProperties = {};
  let style: AxisStyle;
  let position: AxisPosition;
  let scale: ContinuousScale;

  const isBeside = () => position === 'left' || position === 'right';
  const ticks = () =>
    scale.ticks(scale.tickHint).map((value) => {
      const { width, height } = TextUtils.measure(String(value), style.realStyle.labelString);
      return { value, place: scale(value), width, height };
    });
  const padding = () =>
    Math.max(...ticks().map((tick) => (isBeside() ? tick.height : tick.width))) / 2;

  const core = ((group: NodeSelection<any, any>) => {
    const { length = 0, color, size } = properties.gridline ?? {};
    const thickness = core.getPreferredSize().spacings[0];
    const start = position === 'bottom' || position === 'right' ? 0 : thickness;
    const end = position === 'bottom' || position === 'right' ? -length : thickness + length;
    const [along, across] = isBeside() ? ['y', 'x'] : ['x', 'y'];

    group
      .selectAll('.v-gridline')
      .join('line', ticks(), { class: 'v-gridline', stroke: color, 'stroke-width': size })
      .attr(`${along}1`, ({ place }) => place)
      .attr(`${along}2`, ({ place }) => place)
      .attr(`${across}1`, start)
      .attr(`${across}2`, end);
    if (properties.label?.visible !== false) {
      group
        .selectAll('.v-label')
        .join('text', ticks(), { class: 'v-label', 'dominant-baseline': 'central' })
        .call((text) => style.defaultStyle.label.toAttrs(text))
        .attr('text-anchor', isBeside() ? 'end' : 'middle')
        .attr(along, ({ place }) => place)
        .attr(across, isBeside() ? thickness - GAP : GAP + 7)
        .text(({ value }) => String(value));
    }
  }) as ValueAxisCore;

  return Object.assign(core, {
    properties: (value: AxisProperties) => {
      properties = value;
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
    axScale: (value: any) => {
      scale = value;
      return core;
    },
    angle: () => core,
    tickAngle: () => core,
    startPadding: padding,
    endPadding: padding,
    getPreferredSize: (): AxisBodySize => {
      const sizes = properties.label?.visible === false ? [] : ticks();
      const thickness =
        Math.max(0, ...sizes.map((tick) => (isBeside() ? tick.width : tick.height))) + 2 * GAP;
      return { width: thickness, height: thickness, spacings: [thickness] };
    },
  });
}

export default valueAxisCore;
