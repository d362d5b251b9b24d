import FeedItem from '../../../common/feeds/FeedItem.ts';
import layerTypes from '../../../mapbuilder/utils/layerTypes.ts';
import type { SavedMap } from './geoLibrary.ts';

/** What the map builder says about the layers, the first of which lies at the bottom. */
export type LayerChange =
  | { action: 'add'; feeds?: FeedItem[] }
  | { action: 'delete'; idx: number }
  | { action: 'reorder'; from: number; to: number }
  | { action: 'changeVizType'; idx: number; vizType: string };

type Layer = NonNullable<SavedMap['layers']>[number] & {
  viz: NonNullable<SavedMap['vizs']>[number];
};

const CLASSES: Readonly<Record<string, string>> = {
  marker: 'kaw.viz.geo.dataviz.Marker',
  bubble: 'kaw.viz.geo.dataviz.Bubble',
  choropleth: 'kaw.viz.geo.dataviz.Choropleth',
};

/** The layers of a saved map. */
const savedLayers = {
  /** The map with its layers changed. */
  change(saved: SavedMap, change: LayerChange): SavedMap {
    const vizOf = (type: string) => ({ id: CLASSES[type], options: {} });
    const added = { vizIndex: 0, options: { visible: true }, viz: vizOf('choropleth') };
    const layers = savedLayers.rearrange(layersOf(saved), change, added);
    if (change.action === 'changeVizType' && layers[change.idx]) {
      layers[change.idx].viz = vizOf(change.vizType);
    }
    return {
      ...saved,
      layers: layers.map(({ viz: _, ...layer }, vizIndex) => ({ ...layer, vizIndex })),
      vizs: layers.map(({ viz }) => viz),
    };
  },

  /** Does with a list that has an entry for each layer what happens to the layers. */
  rearrange<Entry>(entries: readonly Entry[], change: LayerChange, added: Entry): Entry[] {
    const changed = [...entries];
    if (change.action === 'add') {
      changed.push(added);
    } else if (change.action === 'delete') {
      changed.splice(change.idx, 1);
    } else if (change.action === 'reorder') {
      changed.splice(change.to, 0, ...changed.splice(change.from, 1));
    }
    return changed;
  },

  /** The layers as the map builder takes them over. */
  toStatus(saved: SavedMap, feeds: readonly (readonly FeedItem[])[]) {
    return layersOf(saved).map(({ options, viz }, index) => {
      const kind = layerTypes.all.find((type) => viz.id.toLowerCase().includes(type));
      const isClustered =
        kind !== layerTypes.VIZ_TYPE_CHOROPLETH && viz.options?.cluster?.enabled === true;
      return {
        checked: options?.visible,
        feeding: { feeding: FeedItem.toJSON(feeds[index] ?? []) },
        title: feeds[index]?.[0]?.values()?.[0]?.name() ?? '',
        titleText: kind,
        vizType: kind,
        sortable: true,
        clusterChecked: isClustered,
      };
    });
  },
};

export default savedLayers;

function layersOf({ layers = [], vizs = [] }: SavedMap): Layer[] {
  return layers.map((layer) => ({ ...layer, viz: vizs[layer.vizIndex] ?? { id: '' } }));
}
