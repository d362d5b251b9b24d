import { Color, type ColorSource } from '../../../base/color/Color.ts';
import type Selection from '../../framework/common/svg/Selection.ts';
import guid from '../../framework/common/util/guid.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import createGradient, { type GradientOptions } from './effects/createGradient.ts';

export interface FillEffectRequest extends GradientOptions {
  /** "glossy" asks for a gradient; everything else is a plain colour. */
  drawingEffect?: string | null;
  fillColor?: ColorSource | null;
}

interface GlossyFill {
  id: string;
  parameter: Pick<FillEffectRequest, 'fillColor' | 'direction' | 'graphType' | 'radius'>;
  opacity: number | undefined;
  isGhost: boolean;
  gradient: Selection;
}

/**
 * The fills of one chart: turns the colours that its modules compute into texts for "fill" and "stroke".
 * Glossy ones are gradients, of which there is one for all shapes that look the same. While the chart
 * shows placeholder data, everything is grey.
 */
export class EffectManager {
  private _glossyIds: GlossyFill[] = [];
  private _defs: NodeSelection | null = null;
  private _enableGhostEffect = false;

  /** The "defs" element that holds the gradients, those that there are already too. */
  container(defs: NodeSelection | null): void {
    this._defs = defs;
    for (const { gradient } of this._glossyIds) {
      this._place(gradient);
    }
  }

  /** Whether all that is registered from now on is grey. */
  ghostEffect(isOn: boolean): void {
    this._enableGhostEffect = Boolean(isOn);
  }

  /** The text for the attribute. "transparent" and "none" stay what they are. */
  register(request: FillEffectRequest, opacity?: number): string {
    const { fillColor, drawingEffect, graphType } = request;
    if (typeof fillColor === 'string' && /^(transparent|none)$/i.test(fillColor)) {
      return fillColor;
    }

    const isGlossy = drawingEffect === 'glossy' && graphType !== 'line';
    return isGlossy
      ? `url(#${this._glossyFill(request, opacity).id})`
      : this._colorOf(fillColor, opacity).toString();
  }

  rgba(r: number, g: number, b: number, a: number, force?: boolean): Color {
    return new Color([r, g, b], a, force);
  }

  /** Black for what is no colour. An alpha in the colour wins over the given one. */
  color2rgba(color: ColorSource | null | undefined, opacity?: number): Color {
    return Color.parse(color, opacity);
  }

  rgba2gray(color: Color): Color {
    return color.shifted({ saturation: -1 });
  }

  destroy(): void {
    this._glossyIds = [];
    this._defs = null;
  }

  private _glossyFill(request: FillEffectRequest, opacity: number | undefined): GlossyFill {
    const { fillColor, direction, graphType, radius } = request;
    const isGhost = this._enableGhostEffect;
    const present = this._glossyIds.find(
      (fill) =>
        fill.parameter.fillColor === fillColor &&
        fill.parameter.direction === direction &&
        fill.parameter.graphType === graphType &&
        (graphType !== 'sector' || fill.parameter.radius === radius) &&
        fill.opacity === opacity &&
        fill.isGhost === isGhost,
    );
    if (present) {
      return present;
    }

    const id = `glossy${guid()}`;
    const gradient = createGradient(this._colorOf(fillColor, opacity), request).attr('id', id);
    const parameter = { fillColor, direction, graphType, radius };
    const fill = { id, parameter, opacity, isGhost, gradient };
    this._glossyIds.push(fill);
    this._place(gradient);
    return fill;
  }

  private _colorOf(source: FillEffectRequest['fillColor'], opacity: number | undefined): Color {
    const color = this.color2rgba(source, opacity);
    return this._enableGhostEffect ? this.rgba2gray(color) : color;
  }

  private _place(gradient: Selection): void {
    this._defs?.node()?.appendChild(gradient.node);
  }
}

export default EffectManager;
