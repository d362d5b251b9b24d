import scrollbar from './scrollbar.ts';

const font = {
  color: '#000000',
  fontFamily: "'Open Sans', Arial, Helvetica, sans-serif",
  fontStyle: 'normal',
};

/** What every kind of legend has, below its own name. */
const base = {
  visible: true,
  title: { visible: false, text: null, style: { ...font, fontSize: '14px', fontWeight: 'bold' } },
  label: { style: { ...font, fontSize: '12px', fontWeight: 'normal' } },
};

const color = {
  legendGroup: { renderTo: { defaultValue: null, serializable: false } },
  legend: {
    ...base,
    drawingEffect: 'normal',
    formatString: null,
    hoverShadow: { color: '#cccccc' },
    mouseDownShadow: { color: '#808080' },
    hoverSelectedShadow: { color: '#999999' },
    /** An item whose points all are selected is shaded. */
    selectionFeedback: true,
    ignoreNoValue: false,
    isScrollable: false,
    /** Below an item, in font sizes. */
    itemMargin: 0.5,
    marker: { size: null, shape: 'squareWithRadius' },
    maxNumOfItems: null,
    /** A function that compares the `data` of two items. */
    order: null,
    postRenderer: null,
    showFullLabel: true,
    scrollbar: {
      ...scrollbar,
      track: { fill: '#f7f7f7' },
      thumb: { fill: '#e5e5e5', hoverFill: '#dedede' },
    },
  },
};

/** The defaults of legends. A chart type takes `color`, and `line` and `combination` on top of it. */
const legend = {
  base,
  color,
  line: { legend: { marker: { showLine: true } } },
  combination: { legend: { marker: { showLine: true }, groupByShape: true } },
};

export default legend;
