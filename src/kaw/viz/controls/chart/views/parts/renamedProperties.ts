/*
 * Moves the two properties between plotArea and the engine's names, one function for each
 * direction. Both build a new plotArea and leave the given tree unchanged.
 */
import type { PropertyTree } from '../../../../framework/core/options.ts';

const isPie = (type: string) => /pie$|donut$/.test(type);

/** Two properties of the plot area that the info engine has under other names. */
const renamedProperties = {
  toEngine<Properties extends PropertyTree | undefined>(
    type: string,
    properties: Properties,
  ): Properties {
    const { width, sliceRenderer, ...plotArea } = properties?.plotArea ?? {};
    // An absent width must not create a line entry; a given one overrides line.width and keeps the
    // rest of line.
    if (width !== undefined) {
      plotArea.line = { ...plotArea.line, width };
    }
    if (sliceRenderer !== undefined && isPie(type)) {
      plotArea.markerRenderer = sliceRenderer;
    }
    return properties?.plotArea ? { ...properties, plotArea } : properties;
  },

  fromEngine(type: string, properties: PropertyTree): PropertyTree {
    const { line, markerRenderer } = properties.plotArea ?? {};
    // The engine's own entries stay beside the renamed ones.
    const plotArea = {
      ...properties.plotArea,
      ...(line?.width !== undefined && { width: line.width }),
      ...(isPie(type) && { sliceRenderer: markerRenderer }),
    };
    return { ...properties, plotArea };
  },
};

export default renamedProperties;
