/*
 * Builds the legend items of a bullet chart from its BulletColorScale and leaves measuring,
 * placing and drawing to ColorLegend. `_buildColorShapeScale` lets the parent merge without any
 * feed, then refills the resulting list in the bullet chart's own order. The rows of the scale are
 * turned into texts, colours and contexts with the metadata in `_data`, so the data must be set
 * before the items are built. `_calcDomain` afterwards carries each item's `bulletClass` over to
 * its entry.
 */
import ContextBuilder from '../../../framework/chartmodel/ContextBuilder.ts';
import type { FieldMetadata } from '../../../framework/chartmodel/types.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataUtils from '../../../framework/common/util/DataUtils.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import type ColorShapeScaleMerger from '../../../framework/scale/ColorShapeScaleMerger.ts';
import type { LegendFeed, LegendItem } from '../../../framework/scale/legend/types.ts';
import BulletColorScale, { type BulletKind } from '../../scales/BulletColorScale.ts';
import FillPatternUtils from '../util/FillPatternUtils.ts';
import ColorLegend from './ColorLegend.ts';
import type { Entry } from './types.ts';

const BARS = ['actualValues', 'additionalValues', 'forecastValues'] as const;
const GAP_TEXTS = { positive: 'IDS_ABOVE_IS_GOOD', negative: 'IDS_BELOW_IS_BAD' };

/** Lists a bullet chart's rules, the measures of its bars, its gaps and last its targets. */
export class BulletLegend extends ColorLegend {
  override render(selection: Selection): void {
    // The parent would build the items only while rendering, but their colours are already needed
    // here to prepare the patterns.
    this._initColorShapeScale();
    for (const { color } of this._colorShapeScale?.items() ?? []) {
      FillPatternUtils.patternize(null, selection.node, color);
    }

    super.render(selection);
    // The class can only be added once the parent has drawn the item nodes.
    for (const item of selection.selectAll(`.${Constants.CSS.CLASS.LEGENDITEM}`)) {
      item.classed('v-legend-bullet', true);
    }
  }

  /** Rules that override the palette stand in place of the bars that they colour. */
  override _buildColorShapeScale([feed]: readonly LegendFeed[]): ColorShapeScaleMerger {
    // An empty list keeps the series out of the merge; the items that it still yields are treated
    // as the rules below.
    const scale = super._buildColorShapeScale([]);
    const semantics = this._runtime.semanticManager();
    const ruled: string[] = semantics.isOverrideMode()
      ? semantics.getDataPointColorScale().colorKeysInUse()
      : [];
    const colors = feed?.scale;

    if (colors instanceof BulletColorScale) {
      const isUpright =
        this._options.options?.targetLineDirection === Constants.DIRECTION.HORIZONTAL;
      const line = isUpright ? 'horizontal-target-line' : 'vertial-target-line';
      // The kind "actualValues" is looked up as "actualColor", and its bars are left out if a rule
      // already uses that key.
      const bars = BARS.filter((kind) => !ruled.includes(kind.replace('Values', 'Color')));
      // `splice(0)` empties the scale's own list while copying it. Without that, the rules would
      // be listed twice after the push.
      const rules = scale
        .items()
        .splice(0)
        .map((item) => ({ ...item, shape: 'square' }));
      // The order of the arguments is the order in the legend. Gaps are listed only if the scale
      // has any rows at all.
      scale
        .items()
        .push(
          ...rules,
          ...bars.flatMap((kind) => this._itemsOf(colors, kind, 'square')),
          ...(colors.getDomain().length > 0 ? this._gapItems() : []),
          ...this._targetItems(colors, line),
        );
    }
    return scale;
  }

  /**
   * The fields passed in are ignored in favour of the colour feed's fields and the measure names.
   * The latter come without values here, so `_constructTitle` does not leave them out as a single
   * measure.
   */
  override setBindingFields(_fields: readonly FieldMetadata[]): void {
    super.setBindingFields([
      ...(this._data?.color?.metaData ?? []),
      { id: Constants.BINDING.MEASURE_NAMES },
    ]);
  }

  override _calcDomain(items: readonly LegendItem[], hideNoValueLabel: boolean): Entry[] {
    return super
      ._calcDomain(items, hideNoValueLabel)
      .map((entry, index) => ({ ...entry, bulletClass: items[index].bulletClass }));
  }

  /**
   * A row holds the values of the colour fields and, last, the id of its measure. With a measure
   * m1 called Sales, the row ["Bikes", "m1"] reads "Bikes / Sales", and its context also demands
   * that m1 is not null.
   */
  private _itemsOf(colors: BulletColorScale, kind: BulletKind, shape: string): LegendItem[] {
    const fields = this._data?.color?.metaData ?? [];
    const textsOf = DataUtils.getDisplayTextsConverter(fields);
    const rows = colors.getDomain(kind);
    const contexts = ContextBuilder.getBindingContext({
      metaData: fields,
      scale: { getDomain: () => rows },
    });

    return rows.map((row, index) => ({
      data: [...textsOf(row.slice(0, -1)), this._nameOf(kind, row.at(-1))].join(' / '),
      color: colors.scale(row, kind),
      shape,
      context: { ...Object(contexts[index]), [String(row.at(-1))]: { notEqual: null } },
      bulletClass: Constants.CSS.CLASS.BULLET[kind],
    }));
  }

  /** All targets look alike, so one item stands for them. */
  private _targetItems(colors: BulletColorScale, shape: string): LegendItem[] {
    // The set keeps each name once: rows for Plan, Plan and Budget read "Plan & Budget". Without
    // targets there is no item to carry the text, and the result is empty.
    const names = new Set(
      colors.getDomain('targetValues').map((row) => this._nameOf('targetValues', row.at(-1))),
    );
    return this._itemsOf(colors, 'targetValues', shape)
      .slice(0, 1)
      .map((item) => ({ ...item, data: [...names].join(' & '), context: {} }));
  }

  private _gapItems(): LegendItem[] {
    const gap = this._properties.origin.proxy('plotArea.gap');
    // The type "both" lists the two gaps, a single sign only its own, and hidden gaps none.
    const signs = (['positive', 'negative'] as const).filter(
      (sign) => gap.get('visible') && ['both', sign].includes(gap.get('type')),
    );

    return signs.map((sign) => {
      const color = NameColorUtils.convertColor(gap.get<string>(`${sign}Color`));
      return {
        data:
          this._properties.get<string>(`label.text.${sign}Gap`) || LangManager.get(GAP_TEXTS[sign]),
        color: sign === 'negative' ? FillPatternUtils.getPatternId(color) : color,
        shape: 'square',
        context: [],
      };
    });
  }

  private _nameOf(kind: BulletKind, measure: unknown): string {
    // A measure that the metadata does not name is shown by its id.
    return this._data?.[kind]?.metaData.find(({ id }) => id === measure)?.name ?? String(measure);
  }
}

export default BulletLegend;
