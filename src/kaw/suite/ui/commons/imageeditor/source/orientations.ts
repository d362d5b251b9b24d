/** How a picture must be turned, and then mirrored, to stand as its EXIF orientation says. */
export interface Orientation {
  /** Clockwise. */
  degrees: number;
  isMirrored: boolean;
}

const UPRIGHT: Orientation = { degrees: 0, isMirrored: false };

const byValue: Record<number, Orientation> = {
  2: { degrees: 0, isMirrored: true },
  3: { degrees: 180, isMirrored: false },
  4: { degrees: 180, isMirrored: true },
  5: { degrees: 90, isMirrored: true },
  6: { degrees: 90, isMirrored: false },
  7: { degrees: -90, isMirrored: true },
  8: { degrees: -90, isMirrored: false },
};

const orientations = {
  of: (value: number): Orientation => byValue[value] ?? UPRIGHT,

  /** Browsers turn a picture by themselves, if they are not very old. */
  areAppliedByBrowser: (): boolean => 'imageOrientation' in document.documentElement.style,
};
export default orientations;
