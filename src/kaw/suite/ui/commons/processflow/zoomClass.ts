import type { ProcessFlowZoomLevel } from '../library.ts';

const NUMBERS = { One: 1, Two: 2, Three: 3, Four: 4 };

/** The class of a part at a zoom level, which only nodes of a flow have. */
function zoomClass(part: string, level: ProcessFlowZoomLevel | undefined): string | undefined {
  return level && `${part}ZoomLevel${NUMBERS[level]}`;
}

export default zoomClass;
