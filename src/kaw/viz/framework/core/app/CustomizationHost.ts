import DIKernel from '../../../../bi/framework/kernel/DIKernel.ts';
import LangManager from '../../common/lang/LangManager.ts';
import FunctionUtils from '../../common/util/FunctionUtils.ts';
import VersionComparator from '../../common/util/VersionComparator.ts';
import type ChartApp from '../ChartApp.ts';
import type { CustomizationSupport } from '../capabilities.ts';
import capabilities from '../capabilities.ts';
import type { Customizations, PropertyTree } from '../options.ts';
import type { Customization, CustomizationContext } from '../seams.ts';

/** The customization of one chart, from its set-up to its end. */
export class CustomizationHost {
  module?: Customization;

  private readonly _app: ChartApp;
  private _id: string | null = null;
  private _instanceInfo: unknown;
  private _timer?: ReturnType<typeof setTimeout>;

  constructor(app: ChartApp) {
    this._app = app;
  }

  /** Warns of a chart that was saved with a newer version of its customization than the one here. */
  static checkVersion({ id, version }: Customizations): void {
    const installed = version ? bundleVersionOf(id) : null;

    if (version && VersionComparator.compare(version, installed) > 0) {
      warn('IDS_ERROR_BUNDLE_VERSION_DOES_NOT_MATCH', id, version, installed);
    }
  }

  get(): Customizations {
    return this._describe((store) => store.get<PropertyTree>());
  }

  serialize(): Customizations | undefined {
    const { id, ...properties } = this._describe((store) => store.serialize());
    return this.module && { id, version: bundleVersionOf(id), ...properties };
  }

  /** An id that the chart's type does not support changes nothing. */
  set(customizations: Customizations): void {
    const { id } = customizations;
    const support = capabilities.customizations;

    if (Object.hasOwn(customizations, 'id') && !id) {
      this.clean();
      return;
    }
    if (id && !support?.isSupported(id, this._app._type)) {
      warn('IDS_ERROR_CUSTOMIZATION_ID', id, this._app._type);
      return;
    }
    if (id && id !== this._id) {
      this.clean();
      this._setUp(id, support!);
    }
    this.module?._setProperties(customizations);
  }

  /** Gives the customization its layers, and lays its renderers over the chart's properties. */
  beforeDrawing(): void {
    const { _nodes: nodes, _runtime: runtime } = this._app;
    if (!this.module) {
      return;
    }

    if (this.module._customOverlayProperties) {
      nodes?.addLayer('overlay');
    }
    if (this.module._customInteractionProperties) {
      nodes?.addLayer('interaction');
    }
    runtime
      .propertyManager()
      .set(this.module._overrideRendererProperties(), true, 'customizeValue');
  }

  afterDrawing(): void {
    if (this.module) {
      const { width, height } = this._app.size();
      this._app._runtime.graphicModel()?.setChartSize({ width, height });
      this.module._render?.();
    }
  }

  clean(): void {
    const { _nodes: nodes, _runtime: runtime } = this._app;
    if (!this.module) {
      return;
    }

    this.module._destroy();
    nodes?.removeLayers();
    clearTimeout(this._timer);
    this.module = this._instanceInfo = this._timer = undefined;
    this._publish(null);
    runtime.propertyManager().reset('customizeValue');
  }

  private _setUp(id: string, support: CustomizationSupport): void {
    const module = support.create(id);
    if (!module) {
      warn('IDS_ERROR_CUSTOMIZATION_ID', id, this._app._type);
      return;
    }

    this.module = module;
    this._publish(id);
    // several requests of one turn give one render
    module._reRenderVizInstance = () => {
      this._timer ??= setTimeout(() => {
        this._timer = undefined;
        this._app.render();
      });
    };
    module._init(this._contextFor(id, support));
  }

  private _publish(id: string | null): void {
    this._id = id;
    this._app._runtime
      .statusManager()
      .add({ hasCustomization: { value: id !== null }, customizationsId: { value: id } });
  }

  private _contextFor(id: string, support: CustomizationSupport): CustomizationContext {
    const app = this._app;

    return {
      chartAppId: app._chartAppId,
      customizationsId: id,
      getVizInstanceInfo: () => (this._instanceInfo ??= support.createInstanceInfo(app)),
      getVizModelInfo: () => support.createModelInfo(app),
      getVizRenderInfo: () => support.createRenderInfo(app),
      getBehaviorType: () => app.properties().interaction?.behaviorType ?? undefined,
      getOverlayContainer: () => app._nodes?.layers.get('overlay')?.node,
      getInteractionContainer: () => app._nodes?.layers.get('interaction')?.node,
      getChartContainerNode: () => app._nodes?.rootContainer.node,
    };
  }

  private _describe(
    read: (store: NonNullable<Customization['_customOverlayProperties']>) => PropertyTree,
  ): Customizations {
    const overlay = this.module?._customOverlayProperties;
    const interaction = this.module?._customInteractionProperties;

    return {
      id: this._id,
      customOverlayProperties: (overlay && read(overlay)) ?? null,
      customRendererProperties: this.module?._getCustomRendererProperties() ?? null,
      customInteractionProperties: (interaction && read(interaction)) ?? null,
    };
  }
}

function bundleVersionOf(id: string | null | undefined): string | null {
  const provider = DIKernel.ofProcess()
    .getAll('kaw.viz.impls.customization')
    .find(({ exportedMetadata }) => exportedMetadata.id === id);
  return provider?.exportedMetadata.framework?.bundleVersion ?? null;
}

function warn(key: string, ...values: unknown[]): void {
  FunctionUtils.logWarnning(LangManager.get(key), ...values);
}

export default CustomizationHost;
