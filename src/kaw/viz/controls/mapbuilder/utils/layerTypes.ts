/** How a layer shows its places. */
const layerTypes = {
  VIZ_TYPE_CHOROPLETH: 'choropleth',
  VIZ_TYPE_BUBBLE: 'bubble',
  VIZ_TYPE_MARKER: 'marker',

  all: ['choropleth', 'bubble', 'marker'] as readonly string[],

  captionKeyOf: (type: string): string => `VIZ_MAPBUILDER_${type.toUpperCase()}`,
};

export default layerTypes;
