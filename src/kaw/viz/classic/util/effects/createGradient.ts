import type { Color } from '../../../../base/color/Color.ts';
import DefaultEffects from '../../../framework/common/effect/DefaultEffects.ts';
import Selection, { type Values } from '../../../framework/common/svg/Selection.ts';

export interface GradientOptions {
  /** The kind of shape that it fills. */
  graphType?: string | null;
  direction?: string | null;
  /** Of a sector. */
  radius?: number | null;
}

/** How much lighter or, when negative, darker than the colour it is there, in percent. */
type Stop = [offset: number, brightness: number];

interface Gradient {
  radial?: boolean;
  geometry(options: GradientOptions): Values;
  /** The last has the offset 1: its colour counts as that of the fill. */
  stops: readonly Stop[];
}

const ways = {
  right: { x1: '0%', y1: '0%', x2: '100%', y2: '0%' },
  left: { x1: '100%', y1: '0%', x2: '0%', y2: '0%' },
  up: { x1: '0%', y1: '100%', x2: '0%', y2: '0%' },
  down: { x1: '0%', y1: '0%', x2: '0%', y2: '100%' },
  upRight: { x1: '0%', y1: '100%', x2: '100%', y2: '0%' },
};

const cubeWays = new Map([
  ['BottomUp', ways.up],
  ['RightLeft', ways.left],
  ['TopDown', ways.down],
]);

const center = { cx: '50%', cy: '50%', r: '50%' };

/** Kinds of shapes that do not have the plain gradient from edge to edge. */
const gradients = new Map<unknown, Gradient>(
  Object.entries({
    sector: {
      radial: true,
      geometry: ({ radius }) => ({
        cx: 0,
        cy: 0,
        r: radius,
        fx: 0,
        fy: 0,
        gradientUnits: 'userSpaceOnUse',
      }),
      stops: [
        [0, 50],
        [0.9, 0],
        [1, -30],
      ],
    },
    '3dSector': {
      radial: true,
      geometry: () => ({ ...center, fx: '25%', fy: '25%', gradientUnits: 'userSpaceOnUse' }),
      stops: [
        [0, 60],
        [0.8, 10],
        [1, 0],
      ],
    },
    circle: {
      radial: true,
      geometry: () => ({ ...center, fx: '50%', fy: '20%' }),
      stops: [
        [0, 80],
        [0.7, 10],
        [0.9, 0],
        [1, 0],
      ],
    },
    cubeTop: {
      geometry: ({ direction }) => cubeWays.get(direction ?? '') ?? ways.right,
      stops: [
        [0, -10],
        [1, 50],
      ],
    },
    cubeSide: {
      geometry: () => ways.upRight,
      stops: [
        [0, -10],
        [1, 50],
      ],
    },
    sectorSide: {
      geometry: () => ways.upRight,
      stops: [
        [0, -30],
        [1, 50],
      ],
    },
    background: {
      geometry: ({ direction }) => (direction === 'horizontal' ? ways.left : ways.down),
      stops: [
        [0, 100],
        [1, 0],
      ],
    },
  } satisfies Record<string, Gradient>),
);

/** Markers that are shaded along their own axis, however their plot lies. */
const markerDirections = new Map<unknown, string>([
  ['triangle-up', 'vertical'],
  ['triangle-down', 'vertical'],
  ['triangle-left', 'horizontal'],
  ['triangle-right', 'horizontal'],
]);

/** The gradient that makes a shape of that colour look glossy. It is not in the document yet. */
function createGradient(color: Color, options: GradientOptions): Selection {
  const gradient = gradients.get(options.graphType);
  if (!gradient) {
    const direction = markerDirections.get(options.graphType) ?? options.direction ?? undefined;
    return DefaultEffects.linearGradient(color, { direction });
  }

  const { radial, geometry, stops } = gradient;
  const element = Selection.create(radial ? 'radialGradient' : 'linearGradient', geometry(options));
  for (const [offset, brightness] of stops) {
    element.append('stop', {
      'stop-opacity': color.a,
      offset,
      'stop-color': DefaultEffects.brighten(color, brightness),
    });
  }
  return element;
}

export default createGradient;
