/** The measures of a node, in pixels. */
const SIZES = {
  circle: { width: 96, height: 64 },
  box: { width: 160, height: 32 },
  attributes: { line: 16, offset: 8 },
  actionButtons: { radius: 13, margin: 8, offset: 4 },
  title: { line: 15, offset: 8, icon: 16, iconOffset: 6 },
  infoBox: 20,
  descriptionLine: 15,
  image: { box: 16, circle: 32 },
  checkBox: 28,
  /** What stands between a description and what follows it. */
  belowDescription: 5,
  smallest: 30,
};

export default SIZES;
