/** The sizes of a chart's geometry: pixels, unless a comment calls them a share. */
const metrics = {
  PADDING: {
    /** A share of the chart's smaller side: 9 pixels on a card of 180, 24 on one of 480. */
    DEFAULT: 0.05,
    /** A chart with a side of at most this length has paddings of at most `SMALL_MAX`. */
    SMALL_CHART: 108,
    SMALL_MAX: 5,
  },

  TITLE: {
    /** The gap towards the plot, as a share of the chart's size. */
    SPACING_WITH_MAIN_TO_ROUGH: 0.03,
    SPACING_MAX_IN_PX: 16,
    /** The gap while the paddings are fixed. */
    FIX_SPACING_MAX_IN_PX: 16,
    MAX_SHARE: 1 / 3,
  },

  LEGEND_GROUP: {
    SPACING_WITH_MAIN_TO_ROUGH: 0.03,
    SPACING_MAX_IN_PX: 16,
    /** In a narrower chart a legend whose position is "auto" stands at the bottom. */
    AUTO_THRESHOLD: 480,
  },

  LEGEND: {
    /** Between two legends. */
    SPACING: 12,
    /** An item's event area begins this far before its marker. */
    HORIZONTAL_OFFSET: 4,
    /** Of a label, in rows whose items are equally wide. */
    MAX_TEXT_WIDTH: 80,
    /** What a label keeps at least where it is cut to make room for others. */
    SHORTEST_CUT: 60,
    MAX_LINES_OF_WRAP: 3,
    /** The fewest items of one page of a legend that scrolls. */
    PAGE_SIZE: 12,
    /** These four are multiples of the font size. */
    TITLE_MARGIN_BOTTOM: 0.5,
    MARKER_SIZE: 0.85,
    MARKER_MARGIN_RIGHT: 0.5,
    ITEM_GAP: 1,
    /** The share of its size that a marker keeps on a line. */
    MARKER_ON_LINE: 0.75,
    /** The least height of a line, as a multiple of that of its text or marker. */
    TIGHTEST_ROW: 1.15,
    /** Between the items of rules and those of series, in rows. */
    SEMANTIC_ITEMS_INTERVAL: 0.5,
  },

  DOCK: {
    /** The share that a docked child without a maximum of its own may take. */
    MAX_SHARE: 1 / 3,
  },

  PLOT: {
    /** The share of the chart that a plot is taken to fill before the layout has run. */
    ROUGH_SHARE: 0.8,
    /** A value axis of at least this length has at least this many steps, so that its marks fill it. */
    FEWEST_STEPS: { length: 100, count: 3 },
    /** Around a data label at the end of the value axis. */
    LABEL_MARGIN: 4,
    HORIZONTAL_LABEL_MARGIN: 20,
    /** The steps between the gridlines of a 100% chart, by the least length that each needs. */
    PERCENTAGE_TICKS: [
      { length: 300, count: 10 },
      { length: 120, count: 5 },
      { length: 0, count: 2 },
    ],
  },

  BAR: {
    /** The shortest that the bar of a value other than 0 is drawn. */
    MIN_LENGTH: 1,
    /** The limits of a column's width in the cells of a trellis. */
    TRELLIS_WIDTHS: { mobile: { min: 24, max: 96 }, desktop: { min: 12, max: 48 } },
  },

  LINE: {
    /** Around a marker that reaches over the edge of its plot, and the most that it may reach. */
    MARKER_MARGIN: 2,
    MAX_MARKER_REACH: 8,
    /** With less room for each point, automatic markers are hidden. */
    CROWDED_BELOW: 10,
    MIN_CATEGORY_WIDTHS: {
      normal: { mobile: 32, desktop: 24 },
      trellis: { mobile: 24, desktop: 16 },
    },
  },

  AREA: {
    OPACITY: 0.8,
    /** Of the band of a point without neighbours. */
    LONE_WIDTH: 6,
  },

  BULLET: {
    /** The share of a bullet's thickness that its bars take, so that forecast and target show beside them. */
    BAR_SHARE: 0.7,
    TARGET_WIDTH: 2,
  },

  WATERFALL: { RECAP_MARKER_SIZE: 5 },

  SCATTER: {
    MARKER_SIZE: { min: 4, max: 32, default: 10 },
    BORDER_WIDTH: 1,
    /** With more points than these on a smaller area, those that others cover are not drawn. */
    BIG_DATA: { points: 10_000, area: 4_000_000 },
    BOARD: { layerLimit: 1, visibleThreshold: 6 },
  },

  BUBBLE: {
    /** Of the largest bubble, as a share of the chart's smaller side. */
    MAX_WIDTH_SHARE: 0.14,
    /** The margin at each end of a time axis, as a share of its span. */
    DEFAULT_WIDTH_RATIO: 0.1,
  },

  SIZE_LEGEND: { GUIDE_LINE: 10, LABEL_GAP: 15 },

  /** Of the legend that is a bar of coloured ranges; the first two are the sizes of one marker. */
  MBC_LEGEND: {
    HORIZONTAL: { defaultWidth: 36, minWidth: 12, height: 10 },
    VERTICAL: { maxHeight: 24, minHeight: 6, width: 12 },
    GAP: 1,
    VALUE_PADDING: 10,
    LABEL_DISTANCE: 2,
    /** Multiples of a text's height: before the labels, and above the marker for what has no value. */
    LABEL_OFFSET: 0.4,
    NO_VALUE_PADDING: 0.8,
  },

  RADAR: {
    /** Labels leave the radar at least this radius, and this share of the one that it could have. */
    MIN_LABEL_RADIUS: 24,
    MIN_RADIUS_SHARE: 0.6,
    TOP_BAND: 2,
    /** Between the end of a branch and its label. */
    LABEL_GAP: 7,
    /** How far a label may stand from its place, to be clear of the topmost value. */
    MAX_LABEL_SHIFT: 20,
    MIN_HEIGHT_FOR_TITLE: 100,
  },

  TREEMAP: {
    LEFT_PADDING: 4,
    TOP_PADDING: 2,
    /** A group shows its name where it is this wide, and this many times as high as the name's band. */
    NAMED_GROUP: { width: 24, headers: 2 },
    /** Of the empty band of a smaller group, without which its members would seem to be its neighbour's. */
    UNNAMED_BAND: 4,
  },

  PIE: {
    PADDING: 8,
    /** The room for labels outside a pie: above and below it, and as a share of the width beside it. */
    LABEL_HEIGHT: 22,
    LABEL_WIDTH_SHARE: 0.2,
    /** Of the hole, so that a ring remains. */
    MAX_INNER_RATIO: 0.95,
    /** A slice that is narrower at the rim has no outline, which would cover it. */
    MIN_OUTLINED_ARC: 6,
  },

  AXIS: {
    /** The share of the plot container that the axes of one direction may take together. */
    MAX_SHARE: 0.5,
    /** The same, where one of two value axes would lack its numbers, which costs the other one its own. */
    MAX_SHARE_OF_TWO: 0.55,
    /** The share of its width that the plot gives up at most for the first leaning label. */
    LEANING_SHARE: 0.1,
    /** The gap before a title, as a share of the chart; the two after it cap every gap. */
    TITLE_OFFSET: 0.05,
    SPACING_TO_ROUGH: 0.02,
    SPACING_MAX_IN_PX: 8,
    /** The gap before a title while the paddings are fixed, and on an axis of fixed thickness. */
    FIX_SPACING_MAX_IN_PX: 8,
    FIX_TITLE_OFFSET: 8,
    TICK_LENGTH: 5,
    /** Between the end of a tick and its label. */
    LABEL_GAP: 6,
    /** Between neighbouring labels that lie flat. */
    LABEL_DISTANCE: 4,
    /** How far the box of a label beside a narrow band may reach beyond the axis, and its letters. */
    LABEL_OVERHANG: { box: 10, letters: 5 },
    VALUE_LABEL_DISTANCE: 8,
    /** Ticks are thinned to the first distance always, and to the second unless they are forced. */
    TICK_DISTANCES: [1, 6],
    /** Beyond each end of a value axis, besides the room of its labels. */
    END_PADDING: 2,
    /** The same at the top, where a legend may follow whose first symbol would seem to be the unit. */
    TOP_END_PADDING: 10,
    /** Unless a padding is set, the plot leaves this much beside it to keep its last label centred. */
    END_LABEL_ROOM: 24,
    /** Between the base label of a trellis cell and its tick. */
    TRELLIS_LABEL_OFFSET: 3,
    COLORED_SEGMENT_WIDTH: 3,
    /** The thickness of a category axis without labels, so that its line is still drawn. */
    EMPTY_THICKNESS: 0.1,
    /** A label that keeps this width is cut, rather than rotated or left out. */
    READABLE_WIDTH: 40,
    /** Rather than cutting the labels of several layers below this length, the inner ones give way. */
    SHORTEST_CUT: 26,
    /** In less room, rotated labels would be cut to stubs; fewer flat ones say more. */
    READABLE_BAND: 50,
    /** Degrees. */
    ROTATION_ANGLE: 45,
    MAX_LINES_OF_WRAP: 3,
  },

  TIME_AXIS: {
    MINOR_TICK: 5,
    MAJOR_TICK: 10,
    /** From the axis line to the first row of labels, and the number of rows. */
    LABEL_DEPTH: 11,
    ROWS: 2,
    /** The least between two ticks, and between two labels. */
    TICK_DISTANCE: 6,
    LABEL_MARGIN: 8,
    /** The least between the labels of a fixed interval. */
    FIXED_SPACING: 40,
    /** Labels are worked out this far beyond each edge of a scrolled axis. */
    LIMIT_MARGIN: 100,
    /** Beside a label, in the area that takes the pointer. */
    ITEM_PADDING: 2,
    /**
     * A label between two ticks takes a share of their distance within these two, or less where that
     * leaves little slack. A narrow axis rather shows its ends only than becomes continuous.
     */
    CATEGORY: { MIN_SHARE: 0.1, MAX_SHARE: 0.9, MOST_SLACK: 80, NARROW: 200 },
  },

  DATALABEL: {
    /** Between the edge of the plot and a label that was pushed back into it. */
    BOUND_OFFSET: 1,
    /** Between labels side by side, as a share of the font size. */
    HORIZONTAL_OVERLAPPING_PADDING: 0.3,
    /** Between the end of a mark and its label. */
    BAR_OFFSET: 5,
    COLUMN_OFFSET: 2,
    HORIZONTAL_TOTAL_LABEL_PADDING: 5,
    VERTICAL_TOTAL_LABEL_PADDING: 2,
    MARKER_GAP: 2,
    /** Between a bar of a waterfall and its label; a plot lower than `smallPlot` has less. */
    WATERFALL_OFFSET: { horizontal: 6, vertical: 3, recap: 4, smallPlot: 100 },
    /** Between a sloping line and the label beside it. */
    SLOPE_CLEARANCE: 3,
    /** The flat leg of a leader line, and the gap before a label outside a pie. */
    PIE_LINE_OFFSET: 8,
    PIE_LABEL_GAP: 3,
    /** This much of a label's corner may lie off its slice, since glyphs don't reach there. */
    PIE_BLANK_CORNER: 1,
    /** How far a label on a slice may reach beyond the rim, on a plate of the slice's colour. */
    PIE_OVERHANG: 10,
  },

  REFERENCE_LINE: {
    /** Between the text of a label and the sides of its plate. */
    LABEL_MARGIN: 4,
    /** Around each plate, when labels avoid each other. */
    LABEL_PADDING: 1,
    /** Of a plate in the colour of the plot's ground. */
    GROUND_OPACITY: 0.6,
  },

  CALLOUT: {
    /** The part of the strip in which the leader lines bend. */
    LINE_EXTENT: 10,
    /** Between two texts, and between a text and its line. */
    LABEL_GAP: 4,
    LABEL_MARGIN: 3,
  },

  SCROLLBAR: {
    THICKNESS: 10,
    LEGEND_THICKNESS: 8,
    MOBILE_THICKNESS: 4,
    /** The most that the border and the gap around the thumb can each be. */
    MAX_INSET: 4,
  },
} as const;

export default metrics;
