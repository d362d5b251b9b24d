import textStyle from './textStyle.ts';

const common = {
  visible: false,
  hideWhenOverlap: true,
  type: 'value',
  formatString: null,
  unitFormatType: null,
  renderer: null,
  // the colour suits the chart's ground; labels on their marks take black or white
  style: { ...textStyle('12px'), colorRange: 'outside' },
};

/** The defaults of "plotArea.dataLabel". */
const dataLabel = {
  xy: { ...common, position: 'outsideFirst', showTotal: false, overlapBehavior: null },
  pie: {
    ...common,
    type: 'percentage',
    distance: -0.5,
    line: { visible: false, color: '#8c8c8c' },
  },
};

export default dataLabel;
