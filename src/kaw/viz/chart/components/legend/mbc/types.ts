import type { Box, Size, SizeLimits } from '../../contracts.ts';

/** What the two directions of a bar of coloured ranges share. Lengths are pixels. */

export interface BarText {
  text: string;
  width: number;
}

export interface BarTexts {
  /** One more than there are ranges, from the start of the bar; an open end has the empty text. */
  bounds: BarText[];
  noValue?: BarText;
  height: number;
  onlyEnds: boolean;
}

/** Its y is that of its middle. */
export interface BarLabel extends BarText {
  x: number;
  y: number;
  isVisible: boolean;
}

export interface BarLayout extends Size {
  /** One for each entry. */
  markers: Box[];
  labels: BarLabel[];
}

export interface BarDirection {
  limitsOf(texts: BarTexts): SizeLimits;
  layOut(texts: BarTexts, room: Size): BarLayout;
}
