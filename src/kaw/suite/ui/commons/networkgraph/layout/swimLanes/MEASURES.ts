/** The measures of swim lanes, in pixels. */
import HEADER_SIZE from '../../group/HEADER_SIZE.ts';

/** Between the nodes of neighbouring lanes, and between rows. Lines run there. */
const SPACING = 72;
/** Below the header of a lane there is room for the ends of lines. */
const BEFORE_ROWS = HEADER_SIZE + 24;

const MEASURES = {
  SPACING,
  BEFORE_ROWS,
  /** From the border of a lane to the lines that turn there. Heads of arrows have to fit between these and the nodes. */
  TURN: 13,
  /** Lines turn below the last row, too. */
  AFTER_ROWS: SPACING,
  /** How much is left of a collapsed lane. */
  COLLAPSED: 40,
  /** Of a lane that has neither nodes nor a least width. */
  EMPTY: 160,
  /** Between lines that would lie on each other; many of them share what there is at most. */
  LINE_STEP: 8,
  LINES_AT_MOST: 22,
};

export default MEASURES;
