/*
 * Describes the types of the outside map library and looks up its members at run time under the
 * global path kaw.viz.geo. The lookup happens at each call and not on import, so this module can
 * be loaded before the library is. Callers can ask isLoaded first, as get throws for a missing
 * member.
 */
import ObjectPath from '../../../../../base/util/ObjectPath.ts';
import type { PropertyTree } from '../../../../framework/core/options.ts';
import type { ChartDataset } from '../../../common/chartContents.ts';
import type { EngineEvent, EngineListener } from '../types.ts';

/**
 * What draws maps: a library from outside, which a host loads beside the controls. This is all that they
 * ask of it.
 */

/** From the ids of feeds to those of fields. */
export type LayerBinding = Record<string, string>;

export interface GeoVisualisation {
  properties(properties: Record<string, unknown>): unknown;
}

export interface GeoLayer {
  data(): ChartDataset;
  data(dataset: ChartDataset, binding?: LayerBinding | null, isBound?: boolean): unknown;
  feeding(): LayerBinding;
  feeding(binding: LayerBinding): unknown;
  legendVisibility(isVisible: boolean): unknown;
  tooltipFormat(format: string): unknown;
  viz(): GeoVisualisation;
}

export interface GeoMap {
  baseMap(): BaseMap;
  baseMap(provider: BaseMap, onReady?: (event?: EngineEvent) => void): unknown;
  /**
   * Optional, as is the field below; MapChart tries this one first and then the field.
   */
  getLayers?(): GeoLayer[];
  _layers?: GeoLayer[];
  getLayer(index: number): GeoLayer | null | undefined;
  toJSON(options?: object): SavedMap;
  fromJSON(saved: SavedMap): unknown;
  on(name: string, handler: EngineListener): unknown;
  off?(name: string): unknown;
  _fireEvent(name: string): unknown;
}

export interface BaseMap {
  toJSON(): { options: { basemap?: string } };
}

/**
 * Layers and vizs are separate lists: vizIndex in a layer is the position of its viz in vizs.
 * Whoever reorders or removes entries must renumber, as savedLayers does. The open index signature
 * lets other saved properties be carried along unchanged.
 */
export interface SavedMap {
  type: string;
  baseMap?: { id?: string };
  properties?: PropertyTree;
  layers?: { vizIndex: number; options?: { visible?: boolean } }[];
  vizs?: { id: string; options?: { cluster?: { enabled?: boolean } } }[];
  esriServices?: PropertyTree[];
  [more: string]: unknown;
}

/** Who is signed in to the service of maps. */
export interface Credential {
  disabled?: boolean;
  description?: string;
  accessToken?: string;
  username?: string;
}

/**
 * The error may be null or absent, so a handler must have words of its own for that case.
 */
type Failed = (error?: string | null) => void;

/**
 * Ties each name to the type of its member, so that get returns the right type for a literal name.
 * A new member needs an entry here before it can be asked for.
 */
interface Members {
  'basemap.esri.Authentication': {
    credential(): Credential | null | undefined;
    login(options: { credential: object }, onDone: () => void, onFail: Failed): void;
    checkLoginStatus(accessToken: string, onDone: () => void, onFail: Failed): void;
  };
  'basemap.esri.Provider': {
    new (options: object, layers?: object[]): BaseMap;
    ARCGIS_SERVICE_TYPE_FEATURE: unknown;
  };
  'basemap.navteq.Provider': new (options: object) => BaseMap;
  'basemap.zarn.Provider': new (options: object) => BaseMap;
  'dataviz.Marker': new () => GeoVisualisation;
  'dataviz.Bubble': new () => GeoVisualisation;
  'dataviz.Choropleth': new () => GeoVisualisation;
  LocationRepository: { useLocal(options: { resourcePath: string }): void };
}

const geoLibrary = {
  // Looks at the root object alone, so a true answer does not promise that each member is there.
  isLoaded: () => !!ObjectPath.get('kaw.viz.geo'),

  /** Throws where the library is absent. */
  get<Name extends keyof Members>(name: Name): Members[Name] {
    // For "dataviz.Bubble" the path is kaw.viz.geo.dataviz.Bubble. The type is taken from Members
    // and is not checked at run time.
    const member = ObjectPath.get<Members[Name]>(`kaw.viz.geo.${name}`);
    if (!member) {
      throw new Error(`the library for maps has not been loaded ("${name}" is missing).`);
    }
    return member;
  },
};

export default geoLibrary;
