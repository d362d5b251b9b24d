import type PropertyManager from '../../../framework/property/PropertyManager.ts';
import ZoomLimit, { type ZoomContext, type ZoomDirection } from './ZoomLimit.ts';

export type ZoomLimits = Record<'x' | 'y', { min: number; max: number }>;

/** Whether, in which direction and how far a plot may be zoomed: along its categories. */
export class Zoomer {
  _context: ZoomContext | null = null;
  private readonly _properties: PropertyManager;

  /** Takes the chart's whole property tree. */
  constructor(properties: PropertyManager) {
    this._properties = properties;
  }

  init(context: ZoomContext): void {
    this._context = context;
  }

  enabled(): boolean {
    return (
      this._context !== null &&
      !this._properties.get('interaction.noninteractiveMode') &&
      this._properties.get('interaction.zoom.enablement') === 'enabled'
    );
  }

  /** Empty while zooming is off. */
  direction(): ZoomDirection | '' {
    if (!this.enabled()) {
      return '';
    }
    return this._context?.isHorizontal ? 'y' : 'x';
  }

  limits(): ZoomLimits {
    const direction = this.direction();
    const along = (letter: 'x' | 'y') => {
      const [min, max] = direction.includes(letter)
        ? ZoomLimit.byChart(this._context!, letter)
        : [1, 1];
      return { min, max };
    };
    return { x: along('x'), y: along('y') };
  }

  destroy(): void {
    this._context = null;
  }
}

export default Zoomer;
