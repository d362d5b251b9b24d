/** Says what the feeds of the classic chart engine are called in the bindings of this one. */

const BINDING_IDS = {
  axisLabels: 'categoryAxis',
  primaryValues: 'valueAxis',
  secondaryValues: 'valueAxis2',
  regionColor: 'color',
  regionShape: 'shape',
  bubbleWidth: 'bubbleWidth',
  pieSectorColor: 'color',
  pieSectorSize: 'size',
};

/** The chart types whose feeds have these names. */
const SUPPORTED_TYPES =
  /^info\/(?:trellis_|100_|dual_|stacked_|horizontal_)*(?:column|bar|line|area|combination|pie|donut|scatter|bubble)$/;

const FeedingMap = {
  /** Old feed id → binding id. The record inherits nothing, so any text may be looked up in it. */
  getFeedingMap(): Record<string, string | undefined> {
    return Object.assign(Object.create(null), BINDING_IDS);
  },

  isSupportedChart(type: string): boolean {
    return SUPPORTED_TYPES.test(type);
  },
};

export default FeedingMap;
