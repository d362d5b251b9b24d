/*
 * Maps a chart type's id to its view, feed table, render type and family, and answers questions
 * about it. Entries come from the kernel's services through `register`, or from direct calls such
 * as `registerViewer` and `registerBind`, which merge into what is there. Questions about bindings
 * load the services first and then try the single id. `getViewInstance` and `getRenderType` just
 * read the map, so the type must have been registered before. A view or feed table given as a
 * module id is resolved at each use.
 */
import type { ComponentRecord } from '../../../bi/framework/kernel/DIKernel.ts';
import DIKernel from '../../../bi/framework/kernel/DIKernel.ts';
import type { ServiceMetadata } from '../../../bi/framework/types.ts';
import narrowFeedTable from '../binding/narrowFeedTable.ts';
import type { ChartBinding, FeedTable } from '../binding/types.ts';
import Logger from '../common/log/Logger.ts';
import FunctionUtils from '../common/util/FunctionUtils.ts';
import RequireUtil from '../common/util/RequireUtil.ts';
import type { ExtensionMetadata } from '../extension/BaseChart.ts';
import ExtensionVersions from '../extension/ExtensionVersions.ts';
import initLegacyCharts from '../extension/initLegacyCharts.ts';
import capabilities from './capabilities.ts';
import type Runtime from './Runtime.ts';
import type { ChartTypeService, View, ViewClass } from './seams.ts';

/**
 * The chart types, as the kernel's services provide them. The first question registers all that are
 * there; one that comes later, and every extension chart, is registered when it is asked for.
 */

export interface ChartTypeMetadata {
  type: string;
  name?: string;
  vender?: string;
  bindings?: FeedTable;
  /** The kind of data that an extension chart takes. */
  dataType?: string;
  isBuiltIn: boolean;
  family?: string;
}

export interface BindingDefinition {
  constructor: FeedTable;
  family?: string;
  name?: string;
  vender?: string;
}

interface ChartType extends Partial<ChartTypeService> {
  dataType?: string;
}

const CHARTS = 'kaw.viz.impls';
const EXTENSIONS = 'kaw.viz.impls.ext';
const types = new Map<string, ChartType>();
const initialized = new WeakSet<ComponentRecord>();
let isLoaded = false;

const ChartViewRegistry = {
  /** A new view of a type that has been asked for before. */
  getViewInstance(chartType: string, runtime: Runtime, bindings?: readonly ChartBinding[]): View {
    const type = types.get(chartType);
    const View = type && moduleOf(type, 'view');

    if (!View || !type.renderType) {
      FunctionUtils.error("can't find ChartView according to type[{0}]", chartType);
    }
    return new View(runtime, { chartType, renderType: type.renderType, bindings });
  },

  getMetadata(id: string, withFamily?: boolean): ChartTypeMetadata | undefined {
    const definition = ChartViewRegistry.getBindingDefinition(id);
    if (!definition) {
      return undefined;
    }
    const { family, name, vender } = definition;

    // The family 'extension' as well as 'extensionChart' makes `isBuiltIn` false, while a type
    // without a family counts as built in. The entry must exist here, because a definition was
    // found for it.
    return {
      type: id,
      name: (withFamily && family === 'extension' && displayNameOf(id)) || name,
      vender,
      bindings: narrowFeedTable(definition.constructor, id),
      dataType: types.get(id)!.dataType,
      isBuiltIn: !family?.includes('extension'),
      ...(withFamily && { family }),
    };
  },

  getAllMetadata(): ChartTypeMetadata[] {
    loadOnce();
    // The copy matters: `getMetadata` may register a type and so change the map during the walk.
    // Types without a render type or a feed table are left out.
    return [...types].flatMap(([id, type]) =>
      type.renderType ? (ChartViewRegistry.getMetadata(id) ?? []) : [],
    );
  },

  getBindingDefinition(id: string): BindingDefinition | undefined {
    loadOnce();
    // `registerAll` reads the CHARTS services alone, so a type offered under EXTENSIONS enters the
    // map here, when it is first asked for.
    if (!types.get(id)?.bindings) {
      ChartViewRegistry.registerByType(id);
    }
    const type = types.get(id);
    const feeds = type && moduleOf(type, 'bindings');

    return (
      feeds && {
        constructor: narrowFeedTable(feeds, id),
        family: type.family,
        name: type.name,
        vender: type.vender,
      }
    );
  },

  getRenderType(id: string): string | undefined {
    return types.get(id)?.renderType;
  },

  /** The version of the bundle that has brought the type. */
  getBundleVersion(id: string): string | undefined {
    return providerOf(id)?.exportedMetadata.framework?.bundleVersion;
  },

  loadAll(): void {
    ChartViewRegistry.registerAll();
  },

  registerAll(done?: () => void): void {
    const providers = DIKernel.ofProcess().getAll(CHARTS);

    // Set before the loop, so that a question asked while a provider registers does not start the
    // loading again. Without providers it stays false, and the next question tries once more.
    isLoaded ||= providers.length > 0;
    for (const provider of providers) {
      try {
        register(provider, true);
      } catch (error) {
        // its own types are missing, and all others are there
        Logger.error(`The charts of "${provider.exportedMetadata.id}" can't be registered.`, error);
      }
    }
    done?.();
  },

  /** Answers whether a service provides the type; the latest that fits this engine is taken. */
  registerByType(id: string): boolean {
    loadOnce();
    const provider = providerOf(id);

    if (provider) {
      // Unlike in `registerAll`, an error from here reaches the caller. The answer true means that
      // a provider was found, not that it has put the type into the map.
      register(provider, false);
    }
    return !!provider;
  },

  registerWithChartView(metadata: ExtensionMetadata, view: ViewClass): void {
    const { id, name = id, dataType, bindingDefinition: bindings } = metadata;
    if (!bindings) {
      FunctionUtils.error('The metadata of the chart "{0}" lack their "bindingDefinition".', id);
    }
    update(id, { view, renderType: id, family: 'extensionChart', name, bindings, dataType });
  },

  registerViewer(id: string, view: ViewClass): void {
    update(id, { view });
  },

  registerRenderType(id: string, renderType: string): void {
    update(id, { renderType });
  },

  registerBind(id: string, bindings: FeedTable, family: string, name?: string): void {
    update(id, { bindings, family, name });
  },

  unregister(id: string): void {
    // A later question for the bindings can bring the type back from its service, but not from a
    // bundle that has already been initialized.
    types.delete(id);
  },
};

function loadOnce(): void {
  if (!isLoaded) {
    ChartViewRegistry.loadAll();
  }
}

function update(id: string, changes: ChartType): void {
  // The changes win, and a key given as undefined overwrites as well: `registerBind` without a
  // name clears the former one.
  types.set(id, { ...types.get(id), ...changes });
}

function providerOf(id: string): ComponentRecord | undefined {
  const among = (service: string) =>
    DIKernel.ofProcess()
      .getAll(service)
      .findLast(
        ({ exportedMetadata }) =>
          exportedMetadata.id === id && ExtensionVersions.checkVersion(exportedMetadata),
      );
  // A fitting service under CHARTS wins over one under EXTENSIONS, whichever came later.
  return among(CHARTS) ?? among(EXTENSIONS);
}

/** A bundle, a chart or what makes one. */
// biome-ignore lint/suspicious/noExplicitAny: code from outside, whose form is found out here
type Provided = any;

function register(provider: ComponentRecord, isFullRegistration: boolean): void {
  const metadata = provider.exportedMetadata;
  const service = DIKernel.ofProcess().instanceOf<Provided>(provider);

  if (service?.viz) {
    // its `init` registers flows, which must not happen twice
    if (!initialized.has(provider)) {
      // Marked before the call, so a bundle whose start throws is not started a second time.
      initialized.add(provider);
      initLegacyCharts(service, metadata, isFullRegistration, (chart) =>
        registerExtension(chart, metadata),
      );
    }
  } else if (ExtensionVersions.checkVersion(metadata)) {
    if (service?.view) {
      // This replaces the whole entry, whereas `update` merges into it.
      types.set(metadata.id!, { ...service });
    } else {
      // A function without `metadata` is taken for a factory and called; one that carries
      // `metadata` is the chart itself.
      const isMaker = typeof service === 'function' && !service.metadata;
      registerExtension(isMaker ? service() : service, metadata);
    }
  }
}

function registerExtension(chart: Provided, metadata: ServiceMetadata): void {
  // Without `metadata`, or while `createExtensionView` is not set, nothing is registered and no
  // error is raised.
  const view = chart?.metadata && capabilities.createExtensionView?.(chart, metadata);
  if (view) {
    ChartViewRegistry.registerWithChartView(chart.metadata, view);
  }
}

/** The type's view or feed table; one that was given by its module's id is fetched now. */
function moduleOf<Part extends 'view' | 'bindings'>(type: ChartType, part: Part) {
  const given = type[part];
  let value: unknown = typeof given === 'string' ? undefined : given;

  if (typeof given === 'string') {
    // The value is read right after this call, so the callback has to run before `syncRequire`
    // returns; otherwise the answer is undefined.
    RequireUtil.syncRequire([given], (module) => (value = module));
  }
  return value as Exclude<ChartTypeService[Part], string> | undefined;
}

function displayNameOf(id: string): string | undefined {
  const provider = DIKernel.ofProcess()
    .getAll(CHARTS)
    .find(({ exportedMetadata }) => exportedMetadata.id === id);
  const name: string | undefined = provider?.exportedMetadata.customProperties?.name;

  // A name that starts with 'localize!' is not used; `getMetadata` then falls back to the
  // registered name.
  return name?.startsWith('localize!') ? undefined : name;
}

export default ChartViewRegistry;
