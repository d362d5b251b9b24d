import linePlot from './linePlot.ts';

/** The defaults of plots that draw areas. Only rules make their markers visible. */
const areaPlot = {
  plotArea: {
    marker: linePlot.plotArea.marker,
    areaRenderer: { defaultValue: null, serializable: false },
  },
};

export default areaPlot;
