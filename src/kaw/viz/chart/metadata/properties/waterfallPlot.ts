const common = {
  legend: { label: { text: { positiveValue: null, negativeValue: null, total: null } } },
  plotArea: {
    dataPoint: { color: { total: '#848f94' } },
    linkline: { visible: true, color: '#8c8c8c', size: 1, type: 'line' },
    gap: { barSpacing: 0.5 },
  },
};

/** Of the waterfalls whose bars are whole, and so can show their sign. */
const bySign = {
  plotArea: {
    dataPoint: { color: { isSemanticColoring: true, positive: '#3a9c5a', negative: '#cf4a3c' } },
  },
};

/** Of the waterfall over time. */
const recap = { plotArea: { dataLabel: { showRecap: false, recapTitle: null } } };

/** The defaults of waterfalls. */
const waterfallPlot = { common, bySign, recap };

export default waterfallPlot;
