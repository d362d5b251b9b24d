/*
 * Translates between fields of the property editor and what a chart understands. A query finds the
 * config of each zone, reads every wanted field from the renderer settings or the chart's
 * properties, and merges the answers. An update sorts its values into renderer settings and plain
 * properties, then hands the chart one tree holding both. The settings live in _rendererInfo and
 * outlast single updates; withRenderers puts them into properties for a given chart type, and
 * saveRendererInfo gives them in the form that the constructor takes back.
 */
import isForbiddenName from '../../../../base/util/isForbiddenName.ts';
import ObjectPath from '../../../../base/util/ObjectPath.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import EventDispatcher from '../../common/EventDispatcher.ts';
import ChartTypeUtil from '../../common/utils/ChartTypeUtil.ts';
import className from '../../common/utils/className.ts';
import Utils from '../../common/utils/Utils.ts';
import type { ChartCallbacks } from '../views/types.ts';
import type ChartPart from '../zones/ChartPart.ts';
import type { PropConfig, PropConfigEntry } from './config/propFields.ts';
import PropertyMap from './PropertyMap.ts';
import type { RendererFunction } from './PropFnGenerator.ts';
import PropFnGeneratorRegistry from './PropFnGeneratorRegistry.ts';
import type {
  ParameterEntry,
  RendererInfoBase,
  SavedRendererInfo,
} from './renderer/RendererInfoBase.ts';
import restoreRendererInfos from './renderer/restoreRendererInfos.ts';

export interface PropertyQuery {
  propertyZones?: readonly ChartPart[] | null;
  /** The fields that are asked for are true. */
  propertyFields?: Record<string, unknown>;
  chartType: string;
}

export interface PropertyUpdate extends Omit<PropertyQuery, 'propertyFields'> {
  properties: PropertyTree;
}

/** What an update changes, by path in the properties of the chart. */
interface Changes {
  renderers: Map<string, RendererInfoBase>;
  /**
   * Written after the renderers, so a value wins where both have the same path.
   */
  values: Map<string, unknown>;
}

/**
 * Lets the property editor ask and change what the selected parts of an info chart look like. What the
 * chart has no property for, a custom renderer does, and its settings are kept here.
 */
export class PropertyAdapter extends EventDispatcher {
  static {
    className(this, 'kaw.viz.controls.chart.adapters.PropertyAdapter');
  }

  readonly _helper: Pick<ChartCallbacks, 'vizProperties'>;
  /**
   * Keyed by the renderer's id and not its path, because bar shapes and line markers share the
   * path plotArea.markerRenderer.
   */
  readonly _rendererInfo: Map<string, RendererInfoBase>;

  constructor(
    helper: Pick<ChartCallbacks, 'vizProperties'>,
    saved?: Record<string, SavedRendererInfo> | null,
  ) {
    super();
    this._helper = helper;
    this._rendererInfo = restoreRendererInfos(saved);
  }

  /** Puts the renderers of a saved chart into its properties, since functions are not saved. */
  static parseRendererInfo(
    saved: Record<string, SavedRendererInfo> | null | undefined,
    tree: PropertyTree = {},
  ): PropertyTree {
    for (const info of restoreRendererInfos(saved).values()) {
      PropertyAdapter._parseVizPath(info.vizPath, rendererOf(info), tree);
    }
    return tree;
  }

  static _getRenderer(
    name: string,
    parameters: readonly ParameterEntry[],
  ): RendererFunction | null {
    // An unregistered name gives null, just like a renderer that is not needed.
    return PropFnGeneratorRegistry.get(name)?.generateFn(parameters) ?? null;
  }

  static _parseVizPath(path: string, value: unknown, tree: PropertyTree): PropertyTree {
    const names = path.split('.');
    const last = names.pop()!;
    // One forbidden name anywhere rejects the whole path, and this is checked before any level is
    // created, so the tree stays untouched.
    if ([...names, last].some(isForbiddenName)) {
      return tree;
    }
    // Missing or null levels are created on the way, in the given tree itself. The path
    // 'title.style.color' with 'red' turns {} into { title: { style: { color: 'red' } } }.
    const holder = names.reduce<PropertyTree>((level, name) => (level[name] ??= {}), tree);
    holder[last] = value;
    return tree;
  }

  /** Null for the fields in which the parts differ. */
  query(request?: PropertyQuery | null): PropertyTree | null | undefined {
    if (!request?.propertyZones) {
      return null;
    }
    const fields = Object.entries(request.propertyFields ?? {})
      .filter(([, isWanted]) => isWanted === true)
      .map(([field]) => field);
    // Without any zones the answer is undefined and the loops below have nothing to do.
    const [answer, ...others] = request.propertyZones.map((zone) => {
      const config = configOf(zone, request.chartType);
      return Object.fromEntries(fields.map((field) => [field, this._read(zone, config, field)]));
    });

    for (const other of others) {
      for (const field of fields) {
        // A field that has become null stays null: a further part either differs from it or is
        // null as well.
        answer[field] = Utils.deepEqual(answer[field], other[field]) ? answer[field] : null;
      }
    }
    return answer;
  }

  update(request?: PropertyUpdate | null): void {
    if (!request?.propertyZones) {
      return;
    }
    // Collected over all zones first, so that each renderer is made from the settings of every
    // zone and the chart is changed only once.
    const changes: Changes = { renderers: new Map(), values: new Map() };
    for (const zone of request.propertyZones) {
      this._change(zone, configOf(zone, request.chartType), request.properties, changes);
    }

    const tree: PropertyTree = {};
    for (const [path, info] of changes.renderers) {
      PropertyAdapter._parseVizPath(path, rendererOf(info), tree);
    }
    for (const [path, value] of changes.values) {
      PropertyAdapter._parseVizPath(path, value, tree);
    }
    this._helper.vizProperties(tree);
  }

  /** The properties with the renderers that the chart's type needs. Those of other types rest meanwhile. */
  withRenderers(properties: PropertyTree, chartType: string): PropertyTree {
    const infos = [...this._rendererInfo.values()];
    const [suiting, others] = [true, false].map((is) =>
      infos.filter((info) => info.suits(chartType) === is),
    );
    // The changes below go into a copy, which leaves the caller's properties as they were.
    const tree = Utils.clone(properties);
    // Clearing must come before setting. For a line chart the bar shapes clear
    // plotArea.markerRenderer and the line markers then fill it; the other way round, the needed
    // renderer would be lost.
    for (const { vizPath } of others) {
      PropertyAdapter._parseVizPath(vizPath, null, tree);
    }
    for (const info of suiting) {
      PropertyAdapter._parseVizPath(info.vizPath, rendererOf(info), tree);
    }
    const { seriesStyle } = tree.plotArea ?? {};
    const rules = suiting.flatMap((info) => info.seriesRules());
    // The rules of the renderers are put before those that the chart already has, and the rest of
    // the series style is kept.
    const all = { ...seriesStyle, rules: [...rules, ...(seriesStyle?.rules ?? [])] };
    return PropertyAdapter._parseVizPath('plotArea.seriesStyle', all, tree);
  }

  saveRendererInfo(): Record<string, SavedRendererInfo> {
    return Object.fromEntries([...this._rendererInfo].map(([id, info]) => [id, info.toJSON()]));
  }

  _getVizProp(path: string): unknown {
    return ObjectPath.get(path, this._helper.vizProperties() ?? {});
  }

  _getCfg(config: PropConfig, paraName: string): PropConfigEntry | null {
    // Looks the other way, from a renderer's parameter to the first field that sets it.
    return Object.values(config).find(({ renderer }) => renderer?.paraName === paraName) ?? null;
  }

  private _read(zone: ChartPart, config: PropConfig, field: string): unknown {
    // A field without an entry, or without a path, is itself taken as the path in the chart's
    // properties.
    const { vizPath = field, renderer } = entryOf(config, field) ?? {};
    const set =
      renderer &&
      this._rendererInfo
        .get(renderer.id)
        ?.getProperty(contextOf(zone, renderer.useStackContext), renderer.paraName);
    // Only undefined falls through to the property; a stored null, false or 0 is an answer. The
    // fontColor of a data label is thus the renderer's setting for that context, or else
    // plotArea.dataLabel.style.color.
    return set === undefined ? this._getVizProp(vizPath) : set;
  }

  private _change(
    zone: ChartPart,
    config: PropConfig,
    properties: PropertyTree,
    changes: Changes,
  ): void {
    const touched = new Set<RendererInfoBase>();

    for (const [field, value] of Object.entries(properties)) {
      const entry = entryOf(config, field);
      // A field that has both a renderer and a path goes to the renderer alone here. Its path gets
      // a value only through the fallback below.
      if (entry?.renderer) {
        const { useStackContext, paraName } = entry.renderer;
        const info = this._infoOf(entry.renderer);
        touched.add(info);
        info.setProperty(contextOf(zone, useStackContext), paraName, value);
      } else {
        changes.values.set(entry?.vizPath ?? field, value);
      }
    }

    // Runs after all fields are set, once for each renderer touched, so that simplifying sees the
    // complete settings.
    for (const info of touched) {
      changes.renderers.set(info.vizPath, info);
      info.simplify();
      for (const [name, value] of Object.entries(info.fallbackParas() ?? {})) {
        // Parameters that have no property in the chart are skipped. For lines, width leads to
        // plotArea.width, while color and dash lead nowhere.
        const path = this._getCfg(config, name)?.vizPath;
        if (path) {
          changes.values.set(path, value);
        }
      }
    }
  }

  private _infoOf({ id, infoClass, vizPath }: NonNullable<PropConfigEntry['renderer']>) {
    // The first use of an id creates the settings and later ones add to them, which lets separate
    // updates and zones share one renderer.
    const info = this._rendererInfo.get(id) ?? new infoClass(id, vizPath);
    this._rendererInfo.set(id, info);
    return info;
  }
}
export default PropertyAdapter;

/** Null where the chart's own properties do. */
function rendererOf(info: RendererInfoBase): RendererFunction | null {
  // With nothing left after simplifying, null takes the renderer's place in the properties and so
  // removes an earlier one.
  const isNeeded = info.simplify().length > 0;
  return isNeeded ? PropertyAdapter._getRenderer(info.generator, info.parameters()) : null;
}

function configOf(zone: ChartPart, chartType: string): PropConfig {
  return PropertyMap.getPropConfig(zone.type(), ChartTypeUtil.isLying(chartType)) ?? {};
}

function entryOf(config: PropConfig, field: string): PropConfigEntry | undefined {
  // Field names come from outside, and a name such as 'constructor' must not find what the object
  // inherits.
  return Object.hasOwn(config, field) ? config[field] : undefined;
}

function contextOf(zone: ChartPart, useStackContext?: boolean) {
  // The context is what settings are stored and read under, so reading and changing must both
  // choose it here.
  return useStackContext ? zone.stackContext() : zone.getDimensionContext();
}
