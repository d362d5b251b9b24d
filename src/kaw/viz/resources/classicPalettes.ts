/** The looks of classic charts for which nobody chooses any: colours, and an image to fill bars with. */
const classicPalettes = {
  // biome-ignore format: palettes
  KAWColorSingleAxis: [
    '#748CB2', '#9CC677', '#EACF5E', '#F9AD79', '#D16A7C', '#8873A2', '#3A95B3', '#B6D949',
    '#FDD36C', '#F47958', '#A65084', '#0063B1', '#0DA841', '#FCB71D', '#F05620', '#B22D6E',
    '#3C368E', '#8FB2CF', '#95D4AB', '#EAE98F', '#F9BE92', '#EC9A99', '#BC98BD', '#1EB7B2',
    '#73C03C', '#F48323', '#EB271B', '#D9B5CA', '#AED1DA', '#DFECB2', '#FCDAB0', '#F5BCB4',
  ],
  // biome-ignore format: palettes
  KAWColorDualAxis1: [
    '#8FBADD', '#B8D4E9', '#7AAED6', '#A3C7E3', '#3D88C4', '#66A1D0',
    '#297CBE', '#5295CA', '#005BA3', '#146FB7', '#005395', '#0063B1',
  ],
  // biome-ignore format: palettes
  KAWColorDualAxis2: [
    '#F6A09B', '#F9C3C0', '#F58E88', '#F8B1AD', '#F05B52', '#F37D76',
    '#EE4A40', '#F16C64', '#D92419', '#ED382D', '#C52117', '#EB271B',
  ],
  /** A coin. */
  BAR_IMAGE:
    "data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 20 20'%3E" +
    "%3Ccircle cx='10' cy='10' r='9' fill='%23FCB71D'/%3E" +
    "%3Ccircle cx='10' cy='10' r='6' fill='none' stroke='%23ffffff' stroke-width='2'/%3E%3C/svg%3E",
};

export default classicPalettes;
