import Constants from '../../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import type PropertyManager from '../../../../framework/property/PropertyManager.ts';

const SHAPE_PATHS = ['marker.shape', 'line.marker.shape'];

/** Reads from a plot's settings how the markers on its lines look. */
const MarkerSettings = {
  /** An unknown shape gives way to the default one. */
  shapeOf(properties: PropertyManager): string {
    const first = (read: (path: string) => string) => SHAPE_PATHS.map(read).find(Boolean);
    const shape = first((path) => properties.get(path));

    return (
      Constants.LINE_MARKER_SHAPE.find((known) => known === shape) ??
      first((path) => properties.getDefault(path)) ??
      'circle'
    );
  },

  /** A size that is negative or no number gives way to the default one. */
  sizeOf(properties: PropertyManager, markerPath: string | undefined): number {
    const path = `${markerPath}.size`;
    const fallback = properties.getDefault<number | undefined>(path) ?? 0;

    return NumberUtils.getPositiveNumber(properties.get(path), fallback);
  },
};

export default MarkerSettings;
