/*
 * Turns the domain of a category scale into label layers for drawing. A build fetches the merged
 * layers, assigns the cells their sizes, lays them out under a config read from the axis'
 * properties, and balances the thickness when several layers are laid out. These steps work in
 * place on the same kept layers, so each relies on what the earlier ones have written there.
 */
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import Edges from '../../../layout/Edges.ts';
import metrics from '../../../layout/metrics.ts';
import type CategoryScale from '../../../scales/CategoryScale.ts';
import type { Size } from '../../contracts.ts';
import type { AxisBindingField } from '../../util/AxisBodyUtil.ts';
import BuildLayerUtil from '../../util/BuildLayerUtil.ts';
import type {
  LabelCell,
  LabelHost,
  LabelLayer,
  LabelLayoutConfig,
} from '../../util/labelLayers/types.ts';
import StyleUtils, { type TextStyle } from '../../util/StyleUtils.ts';
import DefaultCategoryLabelRenderer from '../renderer/DefaultCategoryLabelRenderer.ts';
import type { LabelRenderer } from '../renderer/LabelRenderer.ts';
import type OrdinalCommonAxisBody from './OrdinalCommonAxisBody.ts';

/**
 * Builds the label layers of a category axis for its present length. The cells are kept until the
 * domain or the fields change; their bands and sizes are found anew in every build.
 */
export class CategoryLayers implements LabelHost {
  _bindingFields: AxisBindingField[] | null = null;
  _cellDict = new Map<number, LabelCell>();
  private readonly _body: OrdinalCommonAxisBody;
  private _domain: unknown;
  private _rawLayers: LabelLayer[] = [];

  constructor(body: OrdinalCommonAxisBody) {
    this._body = body;
  }

  /** The layers to draw, as thick as they would like to be. */
  build(scale: CategoryScale): LabelLayer[] {
    const body = this._body;
    const layers = this._merged(scale);
    const length = this._length();
    const config = body._adaptLayoutConfig(this.getLayoutCellsConfig(layers.length));
    const hideSubLevels = body._properties.get('label.hideSubLevels') === true;
    const laidOut = hideSubLevels ? layers.slice(0, 1) : layers;

    // Only the first layer is laid out then, in the style of a parent level. This is set after the
    // body has adapted the config, so it replaces whatever style the body chose.
    if (hideSubLevels && layers.length > 1) {
      config.propStyle = config.propParentStyle;
    }
    BuildLayerUtil.assignCellSize(layers, scale.getRangeInterval(), length, body._isVertical());
    // The end of the range is multiplied by the length: 1.5 on an axis of 400 pixels spreads the
    // cells over 600.
    BuildLayerUtil.layoutCells(laidOut, [0, scale.getRange()[1] * length], config);
    if (laidOut.length > 1) {
      // No room is passed here; the body calls the same function with the real thickness before it
      // draws.
      BuildLayerUtil.flexibleLayoutLayers(
        laidOut,
        body._isVertical(),
        null,
        config.isAllowEmptySegement,
      );
    }
    return BuildLayerUtil.getVisibleLayers(layers, hideSubLevels);
  }

  /** Whether a group of categories may stay without a label; custom renderers usually allow that. */
  isAllowEmptySegement(): boolean {
    // Setting the default renderer explicitly counts as having no custom one. A custom renderer
    // without the method yields true.
    const renderer = this._renderer();
    return renderer && renderer !== DefaultCategoryLabelRenderer
      ? (renderer.isAllowEmptySegement?.() ?? true)
      : false;
  }

  getLayoutCellsConfig(layerCount: number): LabelLayoutConfig {
    const body = this._body;
    const label = body._properties.proxy('label');
    const style = label.get<TextStyle | undefined>('style') ?? {};
    const angle = Number.parseInt(label.get('angle'), 10);
    // If one condition fails, `wrap` stays undefined. An angle that does not parse is NaN, which
    // never equals 0, so it rules out wrapping too.
    const mayWrap =
      body.getName() === 'categoryAxis' &&
      body._isHorizontal() &&
      !body._options.applyTrellisBehavior &&
      layerCount === 1 &&
      angle === 0;
    const lines = NumberUtils.getPositiveInt(label.get('linesOfWrap'), 1);

    return {
      position: body._position ?? 'bottom',
      propStyle: style,
      propParentStyle: StyleUtils.buildParentStyle(style, label.get<TextStyle>('parentStyle')),
      labelVisible: Boolean(label.get('visible')),
      truncatedLabelRatioSetting: Number.parseFloat(label.get('truncatedLabelRatio')) || 0,
      autoRotateSetting: label.get<string>('rotation'),
      labelRenderer: this._renderer(),
      defaultRotationAngle: Number.parseInt(label.getDefault('angle'), 10),
      rotationAngleSetting: angle,
      otherSize: body._otherSize,
      room: body._room,
      wrap: mayWrap ? Math.min(lines, metrics.AXIS.MAX_LINES_OF_WRAP) : undefined,
      isAllowEmptySegement: this.isAllowEmptySegement(),
    };
  }

  private _renderer(): LabelRenderer | undefined {
    return this._body._properties.get<LabelRenderer | null>('labelRenderer') ?? undefined;
  }

  private _merged(scale: CategoryScale): LabelLayer[] {
    const domain = scale.getDomain();
    const fields = this._body._bindingFields;

    // Both are compared by identity, so a domain or field list changed in place keeps its old
    // cells; only a new object leads to a new merge.
    if (domain !== this._domain || fields !== this._bindingFields) {
      this._domain = domain;
      this._bindingFields = fields;
      const ids = fields?.map(({ id }) => id) ?? [];
      this._rawLayers = BuildLayerUtil._filter(
        BuildLayerUtil.mergeLabels(this, domain, ids),
        fields,
      );
    }
    return this._rawLayers;
  }

  /** A plot that scrolls leaves its real size in a status, for the first build of a layout. */
  private _length(): number {
    const { length } = Edges.orientation(this._body._position);
    const status = this._body.runtime().statusManager();
    const plot = status.get<Size | null | undefined>('plotRealSize');

    // Clearing the status makes the size count once: with a plot of 900 and an axis of 300, the
    // first build gets 900 and the next 300, unless the status is set again. A plot smaller than
    // the axis has no effect.
    if (plot) {
      status.set('plotRealSize', null);
    }
    return Math.max(this._body._realSize[length], plot?.[length] ?? 0);
  }
}

export default CategoryLayers;
