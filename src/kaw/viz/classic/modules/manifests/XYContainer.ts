/*
 * Describes the container for a single chart, with a viewing angle for pies and the two tooltip
 * events, and passes it to Common.
 */
import Common from '../../impls/Common.ts';
import GlobalConstants from '../GlobalConstants.ts';
import XYContainer from '../XYContainer.ts';

const { Event, Type } = GlobalConstants;

/**
 * The range from -180 to 180 for yAngle stands in the description alone; the declared type,
 * Number, does not enforce it.
 */
export default Common({
  module: [
    {
      id: 'kaw.viz.modules.xycontainer',
      type: Type.Container,
      name: 'single container',
      properties: {
        yAngle: {
          supportedValueType: 'Number',
          defaultValue: 0,
          isExported: false,
          description:
            "Set the angle for the pie chart. This value should be between '-180' and '180'.",
        },
      },
      css: null,
      configure: null,
      events: { showTooltip: Event.TooltipShow.desc, hideTooltip: Event.TooltipHide.desc },
      fn: XYContainer,
    },
  ],
});
