import legend from './legend.ts';

/** The defaults of plots that draw lines. Sizes are pixels. */
const linePlot = {
  ...legend.line,
  plotArea: {
    dataPoint: { invalidity: 'break' },
    line: { visible: true, width: 2, isSmoothed: false },
    lineRenderer: { defaultValue: null, serializable: false },
    marker: { visible: true, shape: 'circle', size: 6, displayMode: 'auto' },
  },
};

export default linePlot;
