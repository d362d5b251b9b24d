import type { DataContext } from '../chartmodel/types.ts';
import type { PropertyTree } from '../core/options.ts';
import CustomPart from './CustomPart.ts';
import type { ItemInfo } from './itemInfoBuilders.ts';
import type { ModelInfo } from './VizModelInfo.ts';

/** The base of the renderers that take over the drawing of markers, category labels or data labels. */
export class BaseCustomRenderer extends CustomPart {
  /** One of the `CustomRendererTypes`. */
  static type = '';

  /**
   * Draws one item that the renderer's rules select; an empty answer leaves it to the chart.
   * The properties are those of these rules, merged.
   */
  render(
    _ctx: DataContext,
    _properties: PropertyTree,
    _renderInfo: ItemInfo,
    _vizModelInfo: ModelInfo,
  ): SVGElement | null | undefined {
    return null;
  }
}

export default BaseCustomRenderer;
