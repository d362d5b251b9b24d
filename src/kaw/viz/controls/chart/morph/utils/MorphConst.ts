/** What the shapes of a drawn chart can be marked with. */
const MorphConst = {
  /** The path is no single stroke, so there is nothing sensible between it and another. */
  MORPHER_DISABLE_PATH: 'disablePath',
  SHAPE_GLOBAL_TRANSLATE_X: 'globalX',
  SHAPE_GLOBAL_TRANSLATE_Y: 'globalY',
  /** What in the data it stands for. */
  DATA_POINT: 'dataPoint',
} as const;

export interface ShapeMarks {
  [MorphConst.MORPHER_DISABLE_PATH]: boolean;
  [MorphConst.SHAPE_GLOBAL_TRANSLATE_X]: number;
  [MorphConst.SHAPE_GLOBAL_TRANSLATE_Y]: number;
  [MorphConst.DATA_POINT]: string;
}

export default MorphConst;
