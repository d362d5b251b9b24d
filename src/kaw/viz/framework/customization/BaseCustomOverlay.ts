import type { ExportOptions, PropertyTree } from '../core/options.ts';
import CustomPart, { type PartMetadata } from './CustomPart.ts';
import type { ModelInfo } from './VizModelInfo.ts';
import type { RenderInfo } from './VizRenderInfo.ts';

/** The base of the overlays, which draw into a layer of their own above the chart. */
export class BaseCustomOverlay extends CustomPart {
  static override metadata: PartMetadata = { propertyDefinition: {}, eventDefinition: [] };

  /** Called once, before the first drawing; the container is there by then. */
  init(): void {}

  /** Asked before each drawing. What it answers overrules the chart's properties for that drawing. */
  overrideProperties(_chartProperties: PropertyTree): PropertyTree | null | undefined {
    return {};
  }

  /** Called after each drawing of the chart, with the overlay's own properties. */
  render(_properties: PropertyTree, _vizModelInfo: ModelInfo, _vizRenderInfo: RenderInfo): void {}

  /** Markup that goes on top of the exported chart, in the chart's coordinates. */
  exportToSVGString(_options?: ExportOptions): string | undefined {
    return '';
  }

  /** The customization puts its layer here, which begins at the chart's upper left corner. */
  container(): HTMLElement | null | undefined {
    return null;
  }

  destroy(): void {}

  protected override _answerToExcess(): null {
    return null;
  }
}

export default BaseCustomOverlay;
