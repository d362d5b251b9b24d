import background from './background.ts';
import interaction from './interaction.ts';
import textStyle from './textStyle.ts';
import tooltip from './tooltip.ts';

/** Sizes are pixels, percentages, or fractions of the chart. */
const dockedLayout = {
  width: null,
  height: null,
  maxWidth: null,
  maxHeight: null,
  respectPlotPosition: false,
};

/** The defaults of what every chart has: its frame, its title and the place of its legends. */
const general = {
  general: {
    background,
    layout: {
      padding: null,
      paddingTop: null,
      paddingRight: null,
      paddingBottom: null,
      paddingLeft: null,
      isFixedPadding: false,
    },
    accDescription: null,
    enableScalingFactor: false,
    groupData: true,
    respectOrderInGroup: false,
    hideNoValueLabel: false,
    showAsUTC: false,
    tabIndex: 0,
    thumbnailMode: false,
  },

  title: {
    visible: true,
    text: null,
    alignment: 'center',
    style: textStyle('16px', 'bold'),
    layout: { ...dockedLayout, position: 'top' },
  },

  legendGroup: {
    layout: { ...dockedLayout, position: 'auto', alignment: 'topLeft' },
    forceToShow: false,
    linesOfWrap: 1,
    computedVisibility: { defaultValue: false, serializable: false },
  },

  plotArea: { colorPalette: null },
  tooltip,

  interaction,
};

export default general;
