/*
 * Bold labels come about in steps that share the body's `_types`. `setWaterfallTypes` stores the
 * tuples, `_buildLayers` then puts a kind on each cell of the last layer, and the body renderer
 * reads that kind when it picks the label's style. Types set after the layers were built take
 * effect only when they are built again.
 */
import type { Tuple } from '../../../framework/chartmodel/types.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type CategoryScale from '../../scales/CategoryScale.ts';
import WaterFallTypeScale from '../../scales/WaterFallTypeScale.ts';
import type { LabelCell, LabelLayer, LabelLayoutConfig } from '../util/labelLayers/types.ts';
import type { TextStyle } from '../util/StyleUtils.ts';
import CategoryAxis from './CategoryAxis.ts';
import OrdinalCommonBodyRenderer from './renderer/OrdinalCommonBodyRenderer.ts';
import type { AxisOptions } from './sub/AxisComponent.ts';
import CategoryAxisBody from './sub/CategoryAxisBody.ts';

/** The category axis of a waterfall: the labels of totals and subtotals are bold. */
export class WaterfallCategoryAxis extends CategoryAxis {
  /**
   * `declare` only narrows the type. A real field here could be initialised after `super` returns
   * and wipe out the body that the constructor handed over.
   */
  declare _body: WaterfallCategoryAxisBody;

  constructor(runtime: Runtime, options: AxisOptions) {
    super(runtime, options, new WaterfallCategoryAxisBody(runtime, options));
  }

  /** A tuple for each category; one that has none is a change. */
  setWaterfallTypes(types: readonly Tuple[]): void {
    this._body._types = types;
  }
}

class WaterfallCategoryAxisBody extends CategoryAxisBody {
  _types: readonly Tuple[] = [];

  constructor(runtime: Runtime, options: AxisOptions) {
    super(runtime, options);
    this.setBodyRenderer(new WaterfallCategoryBodyRenderer());
  }

  /** Any label may turn out bold, so all are measured that way. */
  override _adaptLayoutConfig(config: LabelLayoutConfig): LabelLayoutConfig {
    return {
      ...config,
      propStyle: bold(config.propStyle),
      propParentStyle: bold(config.propParentStyle),
    };
  }

  override _buildLayers(scale: CategoryScale): LabelLayer[] {
    const layers = super._buildLayers(scale);
    const cells = layers.at(-1)?.cells ?? [];
    // Types match categories by index, so they fit only a layer without children. If the first
    // cell has children, the layer holds groups, and no cell is marked.
    for (const [index, cell] of cells[0]?.children ? [] : cells.entries()) {
      cell._waterfallType = WaterFallTypeScale.kindOf(this._types[index]?.[0]);
    }
    return layers;
  }
}

class WaterfallCategoryBodyRenderer extends OrdinalCommonBodyRenderer {
  override _getLabelStyle(cell: LabelCell, layerStyle: TextStyle): TextStyle {
    return cell._waterfallType ? bold(layerStyle) : layerStyle;
  }
}

function bold(style: TextStyle): TextStyle {
  return { ...style, fontWeight: 'bold' };
}

export default WaterfallCategoryAxis;
