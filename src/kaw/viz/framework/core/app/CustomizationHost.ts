/*
 * Keeps at most one customization module on a chart, swaps it when another id is set, and reads
 * its properties back for showing or saving. Nearly every method first tests the module field and
 * does nothing without it. A drawing has two halves: before it the module's layers are added and
 * its overrides written, after it the module renders. Cleaning up ends the module and resets the
 * id, the cached instance info and the pending timer together, so the host can take another
 * customization afterwards.
 */
import LangManager from '../../common/lang/LangManager.ts';
import FunctionUtils from '../../common/util/FunctionUtils.ts';
import VersionComparator from '../../common/util/VersionComparator.ts';
import type {
  BaseCustomization,
  CustomizationContext,
} from '../../customization/BaseCustomization.ts';
import CustomizationManager from '../../customization/CustomizationManager.ts';
import CustomizationUtils from '../../customization/CustomizationUtils.ts';
import CustomRendererUtils from '../../customization/CustomRendererUtils.ts';
import VizInstanceInfo, { type InstanceInfo } from '../../customization/VizInstanceInfo.ts';
import VizModelInfo from '../../customization/VizModelInfo.ts';
import VizRenderInfo from '../../customization/VizRenderInfo.ts';
import type PropertyManager from '../../property/PropertyManager.ts';
import type ChartApp from '../ChartApp.ts';
import type { Customizations, PropertyTree } from '../options.ts';

/** The customization of one chart, from its set-up to its end. */
export class CustomizationHost {
  module?: BaseCustomization;

  private readonly _app: ChartApp;
  private _id: string | null = null;
  private _instanceInfo?: InstanceInfo;
  private _timer?: ReturnType<typeof setTimeout>;

  constructor(app: ChartApp) {
    this._app = app;
  }

  /** Warns of a chart that was saved with a newer version of its customization than the one here. */
  static checkVersion({ id, version }: Customizations): void {
    // Without a saved version nothing is looked up and nothing is warned of. An equal or older
    // version passes silently too, since only a result above zero warns.
    const installed = version ? CustomizationUtils.getBundleVersion(id) : null;

    if (version && VersionComparator.compare(version, installed) > 0) {
      warn('IDS_ERROR_BUNDLE_VERSION_DOES_NOT_MATCH', id, version, installed);
    }
  }

  get(): Customizations {
    return this._describe((store) => store.get<PropertyTree>());
  }

  serialize(): Customizations | undefined {
    // The id is split off so that the installed version can stand beside it. Without a module the
    // answer is undefined, not a record of nulls as from get.
    const { id, ...properties } = this._describe((store) => store.serialize());
    return this.module && { id, version: CustomizationUtils.getBundleVersion(id), ...properties };
  }

  /** An id that the chart's type does not support changes nothing. */
  set(customizations: Customizations): void {
    const { id } = customizations;

    // An id that is present but empty removes the customization. A record with no id member, such
    // as one holding only customOverlayProperties, goes on and updates the current module.
    if (Object.hasOwn(customizations, 'id') && !id) {
      this._remove();
      return;
    }
    if (id && !CustomizationUtils.isSupported(id, this._app._type)) {
      warn('IDS_ERROR_CUSTOMIZATION_ID', id, this._app._type);
      return;
    }
    // Setting the same id again keeps the running module and only passes it the new properties.
    // For another id the old module must be gone first, because setting up overwrites the module
    // field and clean could no longer destroy the old one.
    if (id && id !== this._id) {
      this._remove();
      this._setUp(id);
    }
    this.module?._setProperties(customizations);
  }

  /** Gives the customization its layers, and lays what it wants over the chart's properties. */
  beforeDrawing(): void {
    const { _nodes: nodes, _runtime: runtime } = this._app;
    if (!this.module) {
      return;
    }

    if (this.module._overlay) {
      nodes?.addLayer('overlay');
    }
    if (this.module._interaction) {
      nodes?.addLayer('interaction');
    }

    const properties = runtime.propertyManager();
    const overrides = {
      ...this.module._overrideChartProperties(),
      ...CustomRendererUtils.asProperties(this.module._overrideRendererProperties()),
    };
    // Clearing this level first drops overrides from the previous drawing that the module no
    // longer asks for. Where both sources above name the same key, the renderer's value wins, as
    // it is spread last.
    properties.reset('customizeValue');
    properties.set(overrides, true, 'customizeValue');
    // what the overlay overrules may be what the scales are made from
    this._app._model.outdateScales();
  }

  afterDrawing(): void {
    if (this.module) {
      this._app._runtime.graphicModel().setChartSize(this._app.size());
      this.module._render();
    }
  }

  /**
   * Ends the customization without redrawing or outdating the scales; _remove adds what a chart
   * that lives on needs. The module is destroyed while its layers still exist.
   */
  clean(): void {
    const { _nodes: nodes, _runtime: runtime } = this._app;
    if (!this.module) {
      return;
    }

    this.module._destroy();
    nodes?.removeLayers();
    // A render still waiting would otherwise run after the customization has ended. Emptying the
    // field as well lets a later module schedule its own.
    clearTimeout(this._timer);
    this.module = this._instanceInfo = this._timer = undefined;
    this._publish(null);
    runtime.propertyManager().reset('customizeValue');
  }

  /** The chart goes on, so its controller must let go of the customization's behaviour. */
  private _remove(): void {
    if (this.module) {
      this.clean();
      // Comes after clean, which has just withdrawn overrides that the scales may have been built
      // from.
      this._app._model.outdateScales();
      this._app._runtime._interaction?.initializeBehavior();
    }
  }

  private _setUp(id: string): void {
    const Customization = CustomizationManager.get(id);
    if (!Customization) {
      warn('IDS_ERROR_CUSTOMIZATION_ID', id, this._app._type);
      return;
    }

    // The module, its published id and its render callback are all in place before _init runs, so
    // a module may already ask for a render from there.
    const module = (this.module = new Customization());
    this._publish(id);
    // several requests of one turn give one render
    module._reRenderVizInstance = () => {
      // The first request starts the timer, and further ones find it set and add nothing: three
      // requests in one turn lead to one render.
      this._timer ??= setTimeout(() => {
        // Emptied before the render, so that a request made during it schedules another instead of
        // being swallowed.
        this._timer = undefined;
        this._app.render();
      });
    };
    module._init(this._contextFor(id));
  }

  /**
   * Changes the id together with the chart's status, so the two can't drift apart. Null stands for
   * no customization.
   */
  private _publish(id: string | null): void {
    this._id = id;
    this._app._runtime
      .statusManager()
      .add({ hasCustomization: { value: id !== null }, customizationsId: { value: id } });
  }

  private _contextFor(id: string): CustomizationContext {
    const app = this._app;

    return {
      chartAppId: app._chartAppId,
      customizationsId: id,
      // Made once and kept until clean, whereas the model and render infos below are made anew at
      // each call.
      getVizInstanceInfo: () => (this._instanceInfo ??= VizInstanceInfo.createInfo(app)),
      getVizModelInfo: () => VizModelInfo.createInfo(app),
      getVizRenderInfo: () => VizRenderInfo.createInfo(app._runtime.graphicModel(), app._chartView),
      getBehaviorType: () => app.properties().interaction?.behaviorType ?? undefined,
      // Looked up at each call, because layers are only added by beforeDrawing; until then the
      // answer is undefined.
      getOverlayContainer: () => app._nodes?.layers.get('overlay')?.node,
      getInteractionContainer: () => app._nodes?.layers.get('interaction')?.node,
      getChartContainerNode: () => app._nodes?.rootContainer.node,
    };
  }

  private _describe(read: (store: PropertyManager) => PropertyTree): Customizations {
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

function warn(key: string, ...values: unknown[]): void {
  FunctionUtils.logWarnning(LangManager.get(key), ...values);
}

export default CustomizationHost;
