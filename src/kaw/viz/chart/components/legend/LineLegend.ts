/*
 * Extends the colour legend so that an entry can show a line behind its marker and can explain the
 * line styles of semantic rules. _calcDomain adds the series shape and rule style to the entries,
 * _getGroupItemInfo turns them into symbol options, and _createShapeItems draws the lines before
 * it hands the markers to the inherited drawing. The marker width and the content offsets are both
 * widened under the condition in _isShowWideMarker, so that they agree. Line settings come from
 * the plot area, not from the legend.
 */
import type Selection from '../../../framework/common/svg/Selection.ts';
import type { LegendItem } from '../../../framework/scale/legend/types.ts';
import metrics from '../../layout/metrics.ts';
import lineDashOf from '../util/lineDashOf.ts';
import ColorLegend from './ColorLegend.ts';
import type { Unmeasured } from './color/measureItems.ts';
import type { ContentDomain, Entry, ItemInfo, SymbolOptions } from './types.ts';

const { HORIZONTAL_OFFSET, MARKER_ON_LINE } = metrics.LEGEND;
const BLACK = '#000000';
/** Of a rule that gives a line only its type. */
const NEUTRAL = '#aaaaaa';

/** The legend of charts with lines: a piece of each line runs through its marker. */
export class LineLegend extends ColorLegend {
  override _getMarkerWidth(): number {
    return super._getMarkerWidth() * (this._isShowWideMarker() ? 2 : 1);
  }

  override _calcDomain(items: readonly LegendItem[], hideNoValueLabel: boolean): Entry[] {
    const semantics = this._runtime.semanticManager();
    const hasLineRules = semantics.hasDataPointLineStyle();
    const hasColorRules = semantics.hasDataPointColorStyle();

    // The index ties an entry to its item, so this relies on the inherited step returning one
    // entry per item in the same order. The fields of a line rule are spread last and so replace
    // the entry's own shape; for other items that spread adds nothing.
    return super._calcDomain(items, hideNoValueLabel).map((entry, index) => {
      const { seriesShape, isSemanticItem } = items[index];
      return {
        ...entry,
        seriesShape,
        color: isSemanticItem && !hasColorRules ? undefined : entry.color,
        ...(isSemanticItem && hasLineRules && this._lineOfRule(items[index])),
      };
    });
  }

  override _calcMetaInfo(unmeasured: Unmeasured): ContentDomain {
    const domain = super._calcMetaInfo(unmeasured);
    const size = domain.markerSize;

    // With a marker size of 10, the shape moves to 10 plus HORIZONTAL_OFFSET, and the text and
    // both widths grow by 10. This makes room for the line, which _drawLine extends by one marker
    // size to either side of the marker's x, 20 in total.
    if (this._isShowWideMarker()) {
      domain.shapeX = domain.postRenderX = size + HORIZONTAL_OFFSET;
      domain.textX += size;
      domain.miscWidth += size;
      domain.eachItemWidth += size;
    }
    return domain;
  }

  override _getGroupItemInfo(domain: ContentDomain): ItemInfo[] {
    const infos = super._getGroupItemInfo(domain);
    const showsLine = this._isShowLine();

    domain.items.forEach((entry, index) => {
      // Changed in place, within the infos that the inherited method returned. A rule gets its
      // line options even while lines are hidden; _createShapeItems then leaves the line out.
      const options = infos[index].shapeOptions;
      if (entry.isSemantic) {
        Object.assign(options, this._ruleSymbol(entry));
      } else if (showsLine) {
        Object.assign(options, this._seriesSymbol(entry), {
          fillColor: options.fillColor ?? BLACK,
        });
      }
    });
    return infos;
  }

  override _createShapeItems(
    groups: Selection[],
    domain: ContentDomain,
    infos: readonly ItemInfo[],
  ): void {
    const showsLine = this._isShowLine();
    const stroke = this._isShowMarkerStroke() && {
      borderColor: this._convertColor(this._plotSetting<string>('dataPoint.stroke.color')),
      borderWidth: 1,
    };

    // The options are copied so that shrinking rx and ry does not alter the given infos. Lines are
    // drawn during this step to lie beneath the markers, which follow in the inherited call.
    const markers = infos.map((info, index) => {
      const options = { ...info.shapeOptions, ...stroke };
      if (showsLine && options.lineColor) {
        this._drawLine(groups[index], domain, info);
        options.rx *= MARKER_ON_LINE;
        options.ry *= MARKER_ON_LINE;
      }
      // A symbol without a fill takes the colour of its line, and without either it stays hollow.
      options.fillColor ??= options.lineColor ?? 'none';
      return { ...info, shapeOptions: options };
    });
    super._createShapeItems(groups, domain, markers);
  }

  _isShowLine(): boolean {
    // A lineVisible of false is final, because line.visible is consulted just for null or
    // undefined. A missing width becomes NaN, which fails the comparison and so hides the line.
    return (
      this._properties.get('marker.showLine') === true &&
      Boolean(this._plotSetting('lineVisible') ?? this._plotSetting('line.visible')) &&
      this._lineWidth() > 0
    );
  }

  _isShowWideMarker(): boolean {
    const semantics = this._runtime.semanticManager();
    return (
      this._isShowLine() || semantics.hasDataPointColorStyle() || semantics.hasDataPointLineStyle()
    );
  }

  _isShowMarkerStroke(): boolean {
    return Boolean(this._plotSetting('dataPoint.stroke.visible'));
  }

  _isCombination(): boolean {
    return this._runtime.markManager().getMode() === 'combination';
  }

  private _lineOfRule({ lineColor, lineType, shape }: LegendItem): Partial<Entry> {
    // In a combination chart, a rule with a line colour or type takes the marker shape of the
    // plot's lines, and another rule that of the legend's markers. The rule's own shape serves in
    // other charts, or when that setting is empty.
    const inCombination =
      lineColor || lineType
        ? this._plotSetting<string>('line.marker.shape')
        : this._properties.get<string>('marker.shape');

    return {
      lineColor: this._convertColor(lineColor),
      lineType,
      shape: (this._isCombination() && inCombination) || shape,
    };
  }

  private _ruleSymbol({ lineColor, lineType, seriesShape }: Entry): Partial<SymbolOptions> {
    // Without a line colour or type the colour stays undefined, which makes _createShapeItems skip
    // the line.
    return {
      lineColor: lineColor ?? (lineType ? NEUTRAL : undefined),
      lineType: lineType ?? undefined,
      lineWidth: this._lineWidth(),
      seriesShape,
    };
  }

  private _seriesSymbol(entry: Entry): Partial<SymbolOptions> {
    const { seriesShape, color } = entry;
    // Other series, such as bars, get no line colour here and therefore no line.
    if (seriesShape !== 'line' && seriesShape !== 'combination') {
      return { seriesShape };
    }
    const rule = this._getSeriesStyle(entry, 'line')?.line;
    // The texts "null" and "undefined" count as missing too; being truthy, they need tests of
    // their own.
    const own = color && color !== 'null' && color !== 'undefined' ? color : BLACK;

    return {
      lineColor: this._convertColor(rule?.color ?? own),
      lineWidth: rule?.width ?? this._lineWidth(),
      lineType: rule?.type,
      seriesShape,
    };
  }

  private _drawLine(group: Selection, domain: ContentDomain, info: ItemInfo): void {
    const { lineColor, lineType, lineWidth = 0 } = info.shapeOptions;
    const { dash, linecap } = lineDashOf(lineType, lineWidth);
    const x = this._body.markerX(domain, info);

    // The stroke is capped at the marker size: a line width of 16 beside a marker size of 10 is
    // drawn 10 thick.
    group.append('path', {
      class: 'v-legend-line',
      d: `M${x - domain.markerSize},${domain.shapeY}H${x + domain.markerSize}`,
      fill: 'none',
      stroke: this._runtime.effectManager().register({ fillColor: lineColor }),
      'stroke-width': Math.min(lineWidth, domain.markerSize),
      'stroke-dasharray': dash,
      'stroke-linecap': linecap,
    });
  }

  private _lineWidth(): number {
    return Number(this._plotSetting('line.width') ?? this._plotSetting('width'));
  }

  private _plotSetting<T>(path: string): T | undefined {
    return this._properties.origin.get<T | undefined>(`plotArea.${path}`);
  }
}

export default LineLegend;
