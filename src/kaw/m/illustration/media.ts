/** How large an illustration is drawn. A value is a style class: what follows its "-" names the size. */
import type { Size } from '../../ui/dom/Geometry.ts';

const MEDIA = {
  BASE: 'kawMIllustratedMessage-Base',
  DOT: 'kawMIllustratedMessage-Dot',
  SPOT: 'kawMIllustratedMessage-Spot',
  DIALOG: 'kawMIllustratedMessage-Dialog',
  SCENE: 'kawMIllustratedMessage-Scene',
} as const;

export type Media = (typeof MEDIA)[keyof typeof MEDIA];

/** Up to which width, and height, in pixels each of the smaller ones is taken. */
const BREAK_POINTS = { BASE: 150, DOT: 250, SPOT: 400, DIALOG: 650 };
const BREAK_POINTS_HEIGHT = { BASE: 100, DOT: 160, SPOT: 300, DIALOG: 450 };

const ALL = Object.values(MEDIA);

const media = {
  MEDIA,
  BREAK_POINTS,
  BREAK_POINTS_HEIGHT,

  nameOf(value: Media): string {
    return value.split('-')[1];
  },

  named(name: string): Media | undefined {
    return ALL.find((value) => media.nameOf(value) === name);
  },

  /** Undefined after the largest. */
  nextLarger(value: Media): Media | undefined {
    return ALL[ALL.indexOf(value) + 1];
  },

  /** The one for a room of which a side of 0 is not known; undefined where neither is. */
  fitting({ width, height }: Size): Media | undefined {
    if (!width && !height) {
      return undefined;
    }
    const key = (['BASE', 'DOT', 'SPOT', 'DIALOG'] as const).find(
      (key) =>
        (width > 0 && width <= BREAK_POINTS[key]) ||
        (height > 0 && height <= BREAK_POINTS_HEIGHT[key]),
    );
    return MEDIA[key ?? 'SCENE'];
  },
};

export default media;
