/** What a custom renderer can draw: each is the path of the property under which a chart finds it. */
const CustomRendererTypes = Object.freeze({
  PLOTAREA_MARKERRENDERER: 'plotArea.markerRenderer',
  CATEGORYAXIS_LABELRENDERER: 'categoryAxis.labelRenderer',
  PLOTAREA_DATALABEL_RENDERER: 'plotArea.dataLabel.renderer',
});

export default CustomRendererTypes;
