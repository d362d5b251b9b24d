/**
 * Tells the legend of one chart which marker each series is drawn with. A plot chooses the mode,
 * which says how the shapes are kept, and locks the manager against the legend's own wish.
 */

export type MarkMode = 'single' | 'dual' | 'line' | 'combination' | 'series';

export interface SeriesMarker {
  marker?: string;
  /** "line", "bar" or "area". */
  type?: string;
}

/** One name for all series, one per value axis, or per value axis one per series position. */
export type Shapes = string | readonly (string | readonly string[] | undefined)[];

export class MarkManager {
  private _mode: MarkMode;
  private _locked = false;
  private _markerShapes: Shapes | undefined;
  private _fallback: string | undefined;
  private _seriesShape: Shapes | undefined;
  private _shapes: SeriesMarker[][] | undefined;

  constructor(mode: MarkMode = 'single') {
    this._mode = mode;
  }

  lock(): void {
    this._locked = true;
  }

  locked(): boolean {
    return this._locked;
  }

  getMode(): MarkMode {
    return this._mode;
  }

  /** Forgets the markers, also when the mode stays the same. */
  setMode(mode: MarkMode): void {
    this.destroy();
    this._mode = mode;
  }

  /** "single" takes a name, "dual" and "line" one per axis, "combination" a list per axis. */
  setShape(shapes: Shapes, fallback?: string): void {
    this._markerShapes = shapes;
    this._fallback = fallback;
  }

  /** "combination" goes by the position of the measure on its axis, "series" by that of the series. */
  getShape(measure?: number | null, axis?: number | null, series = 0): string | undefined {
    if (this._mode === 'series') {
      return this._shapes?.[axis ?? 0]?.[series]?.marker;
    }
    return shapeAt(this._markerShapes, measure, axis) ?? this._fallback;
  }

  /** "line" takes a name, "combination" a list of series types per axis. */
  setSeriesShape(shapes: Shapes): void {
    this._seriesShape = shapes;
  }

  getSeriesShape(measure?: number | null, axis?: number | null, series = 0): string | undefined {
    switch (this._mode) {
      case 'series':
        return this._shapes?.[axis ?? 0]?.[series]?.type;
      case 'combination':
        return this._seriesShape && (shapeAt(this._seriesShape, measure, axis) ?? 'line');
      case 'line':
        return shapeAt(this._seriesShape, measure, axis);
      default:
        return undefined;
    }
  }

  /** For the mode "series": per value axis, one record per series. */
  setMarkers(markers: SeriesMarker[][]): void {
    this._shapes = markers;
  }

  getMarkers(): SeriesMarker[][] | undefined {
    return this._shapes;
  }

  destroy(): void {
    this._markerShapes = this._fallback = this._shapes = undefined;
  }
}

function shapeAt(
  shapes: Shapes | undefined,
  measure?: number | null,
  axis?: number | null,
): string | undefined {
  const ofAxis = typeof shapes === 'object' ? shapes?.[axis ?? 0] : shapes;
  return typeof ofAxis === 'object' ? ofAxis?.[measure ?? 0] : ofAxis;
}

export default MarkManager;
