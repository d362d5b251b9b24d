/*
 * Declares the container for 3D plots, with a turning angle for the x and y axes and the tooltip
 * events.
 */
import Common from '../../../impls/Common.ts';
import type { PropertyDefinition } from '../../../manifests/types.ts';
import GlobalConstants from '../../GlobalConstants.ts';
import XYZContainer from '../../XYZContainer.ts';

const { Event, Type } = GlobalConstants;

/**
 * Puts the limit into the description only. For 'y', 180 and 50, the text says between '-180' and
 * '180', and the default is 50.
 */
const angle = (axis: string, most: number, defaultValue: number): PropertyDefinition => ({
  supportedValueType: 'Number',
  defaultValue,
  description: `Set the angle for the ${axis} axis. This value should be between '-${most}' and '${most}'.`,
});

export default Common({
  module: [
    {
      id: 'kaw.viz.modules.xyzcontainer',
      type: Type.Container,
      name: 'single container',
      properties: { xAngle: angle('x', 90, 20), yAngle: angle('y', 180, 50) },
      css: null,
      configure: null,
      events: { showTooltip: Event.TooltipShow.desc, hideTooltip: Event.TooltipHide.desc },
      fn: XYZContainer,
    },
  ],
});
