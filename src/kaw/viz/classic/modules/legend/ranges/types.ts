/** How the bands of a legend for ranges come to their places. */

import type { Box, Size } from '../../../../../ui/dom/Geometry.ts';

/** The widths of the texts in pixels; 0 for an end that is open. */
export interface RangeTexts {
  /** Of the end of the first band. */
  upper: number;
  /** Of the start of each band, the highest first. */
  bounds: readonly number[];
  /** Of the band of missing values, if there is one. */
  noValue?: number;
  height: number;
}

export interface BandText {
  x: number;
  /** Of its middle. */
  y: number;
  isVisible: boolean;
}

export interface Bands extends Size {
  /** For each item. */
  bands: Box[];
  upper: BandText;
  /** For each item. */
  texts: BandText[];
}
