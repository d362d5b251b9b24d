import axis from './axis.ts';
import background from './background.ts';
import dataLabel from './dataLabel.ts';
import textStyle from './textStyle.ts';

const bareAxis = { ...axis.category, axisLine: { visible: false, size: 1 } };

/** The defaults of the charts that colour cells by a measure: `common`, and one of the others. */
const cellPlot = {
  common: {
    plotArea: {
      background,
      border: { visible: true },
      dataLabel: dataLabel.xy,
      dimensionLabel: {
        visible: true,
        // without a colour of its own a name stands out against its cell
        style: { ...textStyle('12px'), color: null },
        renderer: { defaultValue: null, serializable: false },
      },
    },
    legend: { unitFormatType: null, onlyShowStartEndLabel: false },
  },

  heatmap: { categoryAxis: bareAxis, categoryAxis2: bareAxis },

  /** Names stand at the "topleft" of their items, or in the "center". */
  treemap: { plotArea: { labelPosition: 'topleft' } },
};

export default cellPlot;
