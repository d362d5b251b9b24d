import type { Customizations, ExportOptions, PropertyTree } from '../core/options.ts';
import type PropertyManager from '../property/PropertyManager.ts';
import type BaseCustomInteraction from './BaseCustomInteraction.ts';
import type BaseCustomOverlay from './BaseCustomOverlay.ts';
import type BaseCustomRenderer from './BaseCustomRenderer.ts';
import CustomInteractionUtils from './CustomInteractionUtils.ts';
import CustomRendererUtils, { type RenderFunction } from './CustomRendererUtils.ts';
import type { InstanceInfo } from './VizInstanceInfo.ts';
import type { ModelInfo } from './VizModelInfo.ts';
import type { RenderInfo } from './VizRenderInfo.ts';

/** All by which a customization and its parts reach their chart. */
export interface CustomizationContext {
  chartAppId: string;
  customizationsId: string;
  getVizInstanceInfo(): InstanceInfo;
  getVizModelInfo(): ModelInfo;
  getVizRenderInfo(): RenderInfo;
  getBehaviorType(): string | undefined;
  getOverlayContainer(): HTMLElement | undefined;
  getInteractionContainer(): HTMLElement | undefined;
  getChartContainerNode(): HTMLElement | undefined;
}

/**
 * The renderers, overlay and interaction with which an author extends one type of chart. The class
 * names them; an instance owns them for one chart, and stands between them and that chart.
 */
export class BaseCustomization {
  static id = '';
  static chartType = '';
  static customOverlay?: typeof BaseCustomOverlay;
  static customInteraction?: typeof BaseCustomInteraction;
  static customRenders?: readonly (typeof BaseCustomRenderer)[];

  readonly _overlay: BaseCustomOverlay | undefined;
  readonly _interaction: BaseCustomInteraction | undefined;
  /** The part's own tree, once the chart has been given values for it. */
  _customOverlayProperties: PropertyManager | undefined;
  _customInteractionProperties: PropertyManager | undefined;
  /** Put there by the chart. */
  _reRenderVizInstance: (() => void) | undefined;

  private readonly _renderers: { renderer: BaseCustomRenderer; type: string }[];
  private _rendererProperties: Customizations['customRendererProperties'] = null;
  private _context!: CustomizationContext;
  private _isOverlayStarted = false;

  constructor() {
    const { customOverlay: Overlay, customRenders, customInteraction: Interaction } = new.target;
    const vizInstanceInfo = () => this._context.getVizInstanceInfo();

    this._overlay =
      Overlay &&
      Object.assign(new Overlay(), {
        vizInstanceInfo,
        container: () => this._context.getOverlayContainer(),
      });
    this._renderers = (customRenders ?? []).map((Renderer) => ({
      renderer: Object.assign(new Renderer(), { vizInstanceInfo }),
      type: String(Renderer.type),
    }));
    this._interaction =
      Interaction &&
      Object.assign(new Interaction(), {
        vizInstanceInfo,
        container: () => this._context.getInteractionContainer(),
        reRenderVizInstance: () => this._reRenderVizInstance?.(),
      });
  }

  _init(context: CustomizationContext): void {
    this._context = context;
    if (this._interaction) {
      CustomInteractionUtils.buildBehavior(this._interaction, context);
    }
  }

  /** Values join those of the overlay and the interaction; those of the renderers are replaced. */
  _setProperties(value: Customizations): void {
    if (this._overlay && Object.hasOwn(value, 'customOverlayProperties')) {
      this._customOverlayProperties = this._overlay._properties;
      this._customOverlayProperties.set(value.customOverlayProperties);
    }
    if (Object.hasOwn(value, 'customRendererProperties')) {
      this._rendererProperties = value.customRendererProperties;
    }
    if (this._interaction && Object.hasOwn(value, 'customInteractionProperties')) {
      this._customInteractionProperties = this._interaction._properties;
      this._customInteractionProperties.set(value.customInteractionProperties);
    }
  }

  /** The settings as they were given, without those that name none of its renderers. */
  _getCustomRendererProperties(): Record<string, PropertyTree> | null {
    const given = this._rendererProperties ?? null;
    const ids = this._renderers.map(({ renderer }) => renderer.id);

    return given && ids.length > 0
      ? Object.fromEntries(Object.entries(given).filter(([id]) => ids.includes(id)))
      : given;
  }

  /** What the overlay wants of the chart's properties for the next drawing. */
  _overrideChartProperties(): PropertyTree {
    if (this._overlay && !this._isOverlayStarted) {
      this._isOverlayStarted = true;
      this._overlay.init();
    }
    return this._overlay?.overrideProperties(this._context.getVizInstanceInfo().properties()) ?? {};
  }

  /** The render functions by property path. Of two renderers of one type the later counts. */
  _overrideRendererProperties(): Record<string, RenderFunction> {
    const settings = new Map(Object.entries(this._rendererProperties ?? {}));
    const modelInfo = this._context.getVizModelInfo();
    const functions = this._renderers.flatMap(({ renderer, type }) => {
      const own = settings.get(renderer.id);
      const render = CustomRendererUtils.getRenderFunction(renderer, type, own, modelInfo);
      return render ? [[type, render] as const] : [];
    });

    return Object.fromEntries(functions);
  }

  /** Draws the overlay, after the chart. */
  _render(): void {
    const context = this._context;

    if (this._isOverlayStarted) {
      this._overlay?.render(
        this._overlay.properties(),
        context.getVizModelInfo(),
        context.getVizRenderInfo(),
      );
    }
  }

  /** In the order of the layers. */
  _exportToSVGString(options?: ExportOptions): string {
    return [this._overlay, this._interaction]
      .map((part) => part?.exportToSVGString(options))
      .join('');
  }

  _destroy(): void {
    this._reRenderVizInstance = undefined;
    CustomInteractionUtils.cleanBehavior(this._context);
    this._interaction?.destroy();
    this._overlay?.destroy();
  }
}

export default BaseCustomization;
