import Utils from '../utils/Utils.ts';

/** The layers of a map are plain records, and saved as they are. */
const MapLayers = {
  toJSON: (layers: unknown) => Utils.toJSON(layers, (layer) => layer),
  fromJSON: (json: unknown) => Utils.fromJSON(json, (layer) => layer),
};

export default MapLayers;
