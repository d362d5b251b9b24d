/*
 * Declares the scatter plot as a bubble plot without sizes from the data.
 */
import Common from '../../../impls/Common.ts';
import Bubble from './Bubble.ts';

/**
 * One markerSize, 10 by default, takes the place of the smallest size and the width and height
 * limits, which are set to null along with the two bubble feeds.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.scatter',
        name: 'scatter',
        base: 'kaw.viz.modules.bubble',
        properties: {
          markerSize: {
            supportedValueType: 'PositiveInt',
            defaultValue: 10,
            description:
              "Set the marker size for data points. The available range is from '4' to '32'.",
          },
          minMarkerSize: null,
          maxBubbleWidth: null,
          minBubbleWidth: null,
          maxBubbleHeight: null,
          minBubbleHeight: null,
        },
        feeds: { id: 'scatter', configure: { bubbleWidth: null, bubbleHeight: null } },
      },
    ],
  },
  Bubble,
);
