/*
 * Builds the items of a waterfall's legend. With semantic colouring these are the kinds of bar
 * found in the data; otherwise they are the series, with an item for totals and sometimes one for
 * the remaining bars. Rules in override mode suppress these additions, and an item for the recap
 * may close the list. The contexts of an item describe the data points it stands for, and are
 * built from the measures and the waterfall type.
 */
import type {
  DataContext,
  FieldMetadata,
  SeriesItem,
} from '../../../framework/chartmodel/types.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import type ColorShapeScaleMerger from '../../../framework/scale/ColorShapeScaleMerger.ts';
import type { LegendFeed, LegendItem } from '../../../framework/scale/legend/types.ts';
import WaterFallTypeScale from '../../scales/WaterFallTypeScale.ts';
import ColorLegend from './ColorLegend.ts';

/** In the order of the legend: the key of the default text, the name of the colour, and the values selected. */
const KINDS = {
  positiveValue: { text: 'IDS_INCREASING', color: 'positive', range: { min: 0 } },
  negativeValue: { text: 'IDS_DECREASING', color: 'negative', range: { openmax: 0 } },
  total: { text: 'IDS_SEMANTICTOTAL', color: 'total', range: undefined },
};

type Kind = keyof typeof KINDS;

/** Lists the kinds of bar that a waterfall has or, where it is not coloured by sign, its series. */
export class WaterFallLegend extends ColorLegend {
  override _buildColorShapeScale(colorScales: readonly LegendFeed[]): ColorShapeScaleMerger {
    // With semantic colouring the series are withheld from the base class, because the kinds added
    // below take their place.
    const scale = super._buildColorShapeScale(this._isSemanticColoring() ? [] : colorScales);
    if (!this._isOverridden()) {
      scale.items().push(...this._kindItems(colorScales.length > 0));
    }

    if (this._plotSetting('dataLabel.showRecap')) {
      // An empty title counts as none and gives way to the default text.
      const data =
        this._plotSetting<string>('dataLabel.recapTitle') || LangManager.get('IDS_END_OF_PERIOD');
      scale.items().push({
        data,
        color: this._plotSetting('linkline.color'),
        shape: 'squareWithLine',
        context: [],
      });
    }
    return scale;
  }

  /** Items that stand for kinds are titled by what the bars measure. */
  override setBindingFields(fields: readonly FieldMetadata[]): void {
    // Exactly one measure can title the items by itself; with none or several, the id for measure
    // names stands in. Given fields are kept, and so is an empty list when rules override.
    const measures = this._measures();
    const named = measures.length === 1 ? measures : [{ id: Constants.BINDING.MEASURE_NAMES }];
    super.setBindingFields(fields.length > 0 || this._isOverridden() ? fields : named);
  }

  private _kindItems(hasSeriesItems: boolean): LegendItem[] {
    // Points without a kind put `undefined` into the set, which does no harm, as only the keys of
    // `KINDS` are looked up. Their order, not that of the data, decides the order of the items.
    const found = new Set(this._data?.series?.flat().map(kindOf));
    const kinds = (Object.keys(KINDS) as Kind[]).filter((kind) => found.has(kind));
    if (this._isSemanticColoring()) {
      return kinds.map((kind) => this._itemOf(kind));
    }

    // a total whose colour is a function of its series' has no one colour to show
    const color = this._plotSetting('dataPoint.color.total');
    if (
      !found.has('total') ||
      typeof color !== 'string' ||
      this._runtime.effectManager().isColorProp(color)
    ) {
      return [];
    }
    // A total is certain to be among the kinds here, so more than one means that there are other
    // bars too. They need an item only if no series explains them: a rise and a total without
    // series give two items, a total alone gives one.
    const hasChanges = !hasSeriesItems && kinds.length > 1;
    return [...(hasChanges ? [this._measureItem()] : []), this._itemOf('total')];
  }

  private _itemOf(kind: Kind): LegendItem {
    const { text, color, range } = KINDS[kind];
    const type = this._typeContext(kind === 'total');
    // A kind with a range gets one context for each measure. For measures a and b, the increasing
    // item holds `a: { min: 0 }` in one context and `b: { min: 0 }` in the other, both limited to
    // bars that are not totals. The total needs only its type.
    return {
      data: this._properties.get<string>(`label.text.${kind}`) || LangManager.get(text),
      color: this._plotSetting(`dataPoint.color.${color}`),
      shape: this._properties.get('marker.shape'),
      context: range ? this._measures().map(({ id }) => ({ ...type, [id]: range })) : [type],
    };
  }

  private _measureItem(): LegendItem {
    // The first measure names the item, by its id if it has no name, so at least one has to be
    // bound.
    const [{ id, name }] = this._measures();
    const palette =
      this._plotSetting<string[] | undefined>('colorPalette') ?? Constants.COLOR.KAWColorSingleAxis;
    const shape = this._properties.get<string>('marker.shape');
    return { data: name ?? id, color: palette[0], shape, context: [this._typeContext(false)] };
  }

  private _typeContext(isTotal: boolean): DataContext {
    const field = this._data?.waterfallType?.metaData[0];
    // Without a field for the type nothing is restricted, and the context adds no condition.
    return field ? { [field.id]: isTotal ? 'total' : { notEqual: 'total' } } : {};
  }

  private _measures(): FieldMetadata[] {
    return this._data?.valueAxis?.metaData ?? [];
  }

  private _isSemanticColoring(): boolean {
    return Boolean(this._plotSetting('dataPoint.color.isSemanticColoring'));
  }

  private _isOverridden(): boolean {
    const semantics = this._runtime.semanticManager();
    return semantics.hasDataPointColorStyle() && semantics.isOverrideMode();
  }

  private _plotSetting<T>(path: string): T {
    return this._properties.origin.get<T>(`plotArea.${path}`);
  }
}

function kindOf(item: SeriesItem | undefined): Kind | undefined {
  if (!item || item.ignore) {
    return undefined;
  }
  // Comes before the test of the sign, so a negative total is still a total.
  if (WaterFallTypeScale.kindOf(item.waterfallType?.[0]) === WaterFallTypeScale.TOTAL) {
    return 'total';
  }
  // Zero counts as positive, which matches the ranges in `KINDS`. So does a value that is not a
  // number, since NaN is not less than 0.
  return Number(item.valueAxis) < 0 ? 'negativeValue' : 'positiveValue';
}

export default WaterFallLegend;
