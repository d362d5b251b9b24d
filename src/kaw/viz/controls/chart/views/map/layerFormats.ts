import geoLibrary, { type GeoLayer, type GeoVisualisation } from './geoLibrary.ts';

type Formats = Record<string, readonly string[]>;

/** The formats of the numbers in a layer and in its hints, by the ids of the measures' feeds. */
export interface LayerFormats {
  viz?: Formats;
  tooltip?: Formats;
}

/** The classes of layers, the feed whose numbers each shows, and the name of its legend. */
const KINDS = [
  { name: 'dataviz.Marker', feed: 'color', legend: 'colorLegend' },
  { name: 'dataviz.Bubble', feed: 'size', legend: 'sizeLegend' },
  { name: 'dataviz.Choropleth', feed: 'color', legend: 'colorLegend' },
] as const;

const layerFormats = {
  apply(layer: GeoLayer | null | undefined, formats: LayerFormats | null | undefined): void {
    const shown = layer && formats ? layer.viz() : undefined;
    const kind = shown && KINDS.find(({ name }) => shown instanceof geoLibrary.get(name));
    if (!kind) {
      return;
    }
    const [formatString] = formats!.viz?.[kind.feed] ?? [];
    if (formatString) {
      (shown as GeoVisualisation).properties({ [kind.legend]: { formatString } });
    }
    const hint = formats!.tooltip?.[kind.feed]?.[0] ?? formatString;
    if (hint) {
      layer!.tooltipFormat(hint);
    }
  },
};

export default layerFormats;
