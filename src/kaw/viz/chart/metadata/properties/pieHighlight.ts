/** The defaults by which the view of a pie recolours slices. */
const pieHighlight = {
  plotArea: {
    highlight: { contextInfos: null, highlightContext: null, unhighlightSliceColor: '#cccccc' },
  },
};

export default pieHighlight;
