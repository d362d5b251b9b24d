type Tree = Record<string, any>;

const isPie = (type: string) => /pie$|donut$/.test(type);

/** Two properties of the plot area that the info engine has under other names. */
const renamedProperties = {
  toEngine<Properties extends Tree | undefined>(type: string, properties: Properties): Properties {
    const { width, sliceRenderer, ...plotArea } = properties?.plotArea ?? {};
    if (width !== undefined) {
      plotArea.line = { ...plotArea.line, width };
    }
    if (sliceRenderer !== undefined && isPie(type)) {
      plotArea.markerRenderer = sliceRenderer;
    }
    return properties?.plotArea ? { ...properties, plotArea } : properties;
  },

  fromEngine(type: string, properties: Tree): Tree {
    const { line, markerRenderer } = properties.plotArea ?? {};
    const plotArea = {
      ...properties.plotArea,
      ...(line?.width !== undefined && { width: line.width }),
      ...(isPie(type) && { sliceRenderer: markerRenderer }),
    };
    return { ...properties, plotArea };
  },
};

export default renamedProperties;
