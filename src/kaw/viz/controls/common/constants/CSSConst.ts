/**
 * Builds the prefixes of CSS classes from two stems, so a change to `PREFIX` reaches them all. The
 * feeding shelf gets `viz-controls-common-feeding-`, the feeding panel `viz-controls-feeding-`.
 * The closing hyphen is part of each, so a name is appended directly.
 */
const PREFIX = 'viz-controls-';
const COMMON_PREFIX = `${PREFIX}common-`;

/** What the classes of each control begin with. */
const CSSConst = {
  PREFIX,
  COMMON_PREFIX,
  SWITCHBAR_PREFIX: `${PREFIX}switchbar-`,
  FEEDINGPANEL_PREFIX: `${PREFIX}feeding-`,
  FEEDINGSHELF_PREFIX: `${COMMON_PREFIX}feeding-`,
  PROPERTYEDITOR_PREFIX: `${PREFIX}propertyeditor-`,
  VIZDATAPICKER_PREFIX: `${PREFIX}datapicker-`,
  FRAME_PREFIX: `${PREFIX}frame-`,
  BUILDER_PREFIX: `${PREFIX}builder-`,
  TRELLIS_PREFIX: `${PREFIX}trellis-`,
  MAPBUILDER_PREFIX: `${PREFIX}mapbuilder-`,
  CHART_PREFIX: `${PREFIX}chart-`,
  FILTERBAR0_PREFIX: `${PREFIX}filterbar0-`,
  FILTERBAR_PREFIX: `${PREFIX}filterbar-`,
  CONTEXTMENU_PREFIX: `${PREFIX}contextmenu-`,
  CUSTOMBUTTON_PREFIX: `${PREFIX}custombutton-`,
  ANNOTATION_PREFIX: `${PREFIX}annotation-`,
  PLAYCTRL_PREFIX: `${PREFIX}playcontrol-`,
} as const;

export default CSSConst;
