import textStyle from '../../../metadata/properties/textStyle.ts';

/** The sizes of the popup, in pixels, and its fonts. Its colours are properties of the chart. */
const displaySettings = {
  /** The clear margins of a selection's tooltip, over which the pointer gets to it. */
  paddingTop: 4,
  paddingBottom: 4,
  /** Between the pointer and a box above it. */
  mouseMarginTop: 8,
  /** Between the pointer and a box below it, which has to clear the arrow. */
  mouseMarginBottom: 13,
  /** The share of the chart's height and width that the box may take. */
  maxRatio: 0.75,

  padding: { x: 12, y: 9 },
  borderWidth: 1,
  borderRadius: 6,
  boxShadow: '0 2px 8px rgba(0, 0, 0, 0.2)',
  closeButton: { size: 22, forkSize: 12, borderSize: 2, borderStyle: 'solid' },

  fontFamily: textStyle('12px').fontFamily!,
  fontSize: 12,
  lineHeight: 16,
  rowGap: 4,
  columnGap: 16,
  /** Above and below the line that sets off the number of selected points. */
  separationGap: 8,
  textWidth: { min: 80, max: 300 },
  /** Of one long text, unless it is shown in full. */
  maxLines: 3,
  scrollbarWidth: 17,
};

export default displaySettings;
