/** The drawing effects that every template has. */

import type { Color } from '../../../../base/color/Color.ts';
import ColorSpaces from '../../../../base/color/ColorSpaces.ts';
import { Selection } from '../svg/Selection.ts';

export interface EffectOptions {
  direction?: string;
  radius?: number;
}

/** Makes a gradient, as an element or as a selection of it. */
export type EffectBuilder = (
  color: Color,
  options: EffectOptions,
) => Element | Selection | null | undefined;

/** Builders by graph type. "default" serves the types without an entry; null means no effect. */
export type DrawingEffect = Record<string, EffectBuilder | null | undefined>;

const gradientStops = [
  { offset: 0, brightness: 30 },
  { offset: 0.2, brightness: 50 },
  { offset: 0.8, brightness: -10 },
  { offset: 1, brightness: 10 },
];

/** Moves each channel that many percent of its way to white, or to black when negative. */
function brighten({ r, g, b }: Color, percent: number): string {
  const move = (channel: number) =>
    percent >= 0 ? channel + ((255 - channel) * percent) / 100 : (channel * (100 + percent)) / 100;
  return ColorSpaces.rgbToString([move(r), move(g), move(b)]);
}

function linearGradient(color: Color, { direction }: EffectOptions): Selection {
  const [x2, y2] = direction === 'horizontal' ? ['100%', '0%'] : ['0%', '100%'];
  const gradient = Selection.create('linearGradient', { x1: '0%', y1: '0%', x2, y2 });
  for (const { offset, brightness } of gradientStops) {
    gradient.append('stop', {
      offset,
      'stop-color': brighten(color, brightness),
      'stop-opacity': color.a,
    });
  }
  return gradient;
}

const drawingEffects: Record<string, DrawingEffect> = { glossy: { default: linearGradient } };

const DefaultEffects = { brighten, linearGradient, drawingEffects };

export default DefaultEffects;
