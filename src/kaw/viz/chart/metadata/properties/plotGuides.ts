import textStyle from './textStyle.ts';

const referenceLine = {
  line: null,
  defaultStyle: {
    color: '#666666',
    type: 'dotted',
    size: 1,
    label: { ...textStyle('11px'), color: '#ffffff', background: '#666666' },
  },
};

const callout = {
  left: null,
  top: null,
  label: { style: textStyle('12px', 'bold'), formatString: null, unitFormatType: null },
  line: { color: '#8c8c8c' },
};

const trendLine = {
  lines: null,
  defaultStyle: { color: null, type: 'dash', size: 2, forecast: 0 },
};

/** The defaults of what guides the eye over a plot. Only the types that declare trend lines draw them. */
const plotGuides = {
  common: { plotArea: { referenceLine, callout } },
  trendLines: { plotArea: { trendLine } },
};

export default plotGuides;
