import FormatManager from '../../../../framework/common/format/FormatManager.ts';
import isShareCode from '../../../../framework/common/format/isShareCode.ts';
import shortNumber from '../../../../framework/common/format/shortNumber.ts';
import UnitFormat from '../../../../framework/common/format/UnitFormat.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import TypeUtils from '../../../../framework/common/util/TypeUtils.ts';
import type { ScaleFactor } from '../../../../framework/scale/DynamicScaleProcessor.ts';
import metrics from '../../../layout/metrics.ts';
import ValueScale from '../../../scales/ValueScale.ts';
import ValueScaleUtil from '../../../scales/ValueScaleUtil.ts';
import type { ChartPaddingInfo } from '../../contracts.ts';
import Scaling from '../../util/Scaling.ts';
import type { TextStyle } from '../../util/StyleUtils.ts';
import ValueAxisUtils, { type AxisLabel } from '../../util/ValueAxisUtils.ts';
import ValueBodyRenderer from '../renderer/ValueBodyRenderer.ts';
import type ValueAxisBody from './ValueAxisBody.ts';

/** Formats, measures and thins the labels of a value axis. */
export class ValueAxisLabels {
  protected readonly _body: ValueAxisBody;
  private _areShort = false;
  /** By value, as long as what decides how numbers are written stays the same. */
  private readonly _texts = new Map<number, string>();
  private _writing: readonly unknown[] = [];

  constructor(body: ValueAxisBody) {
    this._body = body;
  }

  /**
   * Settles how the numbers are written: in short, such as 1.5B, where the whole ones are wider than
   * the room beside an upright axis, or would displace each other on a lying one. There a format that
   * somebody has chosen stays as long as any labels fit: 4% in short would be 0.04.
   */
  fitInto(width: number, ticks: readonly number[], scale: ValueScale): void {
    this._areShort = false;
    const labels = this.shown(ticks, scale, true);
    const fewest = this._settings().code ? 1 : ticks.length;

    this._areShort = this._body._isVertical()
      ? this.widest(labels) > width
      : labels.length < fewest;
  }

  /** The labels that do not overlap: at least two, or none. */
  shown(ticks: readonly number[], scale: ValueScale, noAdjust = false): AxisLabel[] {
    const hidesNegatives = !noAdjust && this._wasPushedBelowZero(scale);
    const labels = this.measured(ticks, scale);
    const thinned = ValueAxisUtils.calculateLabelsToDraw(labels, hidesNegatives);

    if (
      thinned.length < 2 ||
      (thinned.length === 2 && ValueAxisUtils.isOverLapped(thinned[0], thinned[1]))
    ) {
      return [];
    }
    return thinned.map((label) =>
      hidesNegatives && label.value < 0 ? { ...label, text: '' } : label,
    );
  }

  /** A label for each value, with its size and its extent along the axis. */
  measured(
    values: readonly number[],
    scale: ValueScale,
    textOf = (value: number) => this.formatTickValue(value),
  ): AxisLabel[] {
    const body = this._body;
    const style = body._properties.get<TextStyle | undefined>('label.style') ?? {};

    this._forgetOtherTexts();
    const labels = values.map((value) => {
      const text = textOf(value);
      const size = Number.isNaN(value)
        ? { width: 0, height: 0 }
        : body._measureTextSize(text, style);
      return { value, text, ...size, start: 0, end: 0 };
    });
    const base = body._options.applyTrellisBehavior
      ? ValueBodyRenderer.getTrellisBaseValueIndex(labels)
      : -1;

    labels.forEach((label, index) => {
      const extent = body._isVertical()
        ? label.height
        : label.width + metrics.AXIS.VALUE_LABEL_DISTANCE;
      const at = scale.scale(label.value);
      let [before, after] = [extent / 2, extent / 2];

      if (index === base) {
        [before, after] = index === 0 ? [0, extent] : [extent, 0];
      } else if (index === labels.length - 1 && this.endsAtTick(label)) {
        [before, after] = [(extent + label.width) / 2, extent];
      }
      [label.start, label.end] = [at - before, at + after];
    });
    return labels;
  }

  /** One layout asks for the same ticks again and again, so their texts are kept. */
  formatTickValue(value: number): string {
    const text = this._texts.get(value) ?? this._write(value);
    this._texts.set(value, text);
    return text;
  }

  /** Whether the last label of a lying axis would leave the chart if it were centred on its tick. */
  endsAtTick({ width }: AxisLabel): boolean {
    const body = this._body;
    if (!body._isHorizontal()) {
      return false;
    }
    const status = body.runtime().statusManager();
    const paddings = status.get<ChartPaddingInfo | undefined>('ChartPaddingInfo');
    const chart = body._properties.origin;
    const [from = 0, to = 0] = body._data?.getRange() ?? [];
    const hasLegendBeside =
      chart.get('legendGroup.computedVisibility') &&
      status.get('legendGroup.isHorizontal') === false;

    if (!paddings || from > to || hasLegendBeside) {
      return false;
    }
    const padding = paddings.paddingRight || paddings.padding;
    const setting = chart.get('general.layout.paddingRight') ?? chart.get('general.layout.padding');
    const room = TypeUtils.isExist(setting)
      ? padding
      : Math.max(padding, metrics.AXIS.END_LABEL_ROOM);
    return width / 2 > room;
  }

  /** The ends of a domain that is wider than the visible one count too. */
  widest(labels: readonly AxisLabel[]): number {
    const body = this._body;
    const key = body.getName() === 'valueAxis2' ? 'globalDomain2' : 'globalDomain';
    const domain = body.runtime().statusManager().get<number[] | undefined>(key);
    const ends = domain && body._data ? this.measured(domain, body._data) : [];

    return Math.max(0, ...[...labels, ...ends].map(({ width }) => width));
  }

  /** The widest label that any page of paged data can bring, so that the plot keeps its place. */
  widestOfAllPages(scale: ValueScale): number {
    if (!this._body.paginationOptions() || !scale.maximizedDomain || scale.isFixed()) {
      return 0;
    }
    const domain = scale.maximizedDomain.map((end) => (NumberUtils.isNoValue(end) ? 0 : end));
    const whole = new ValueScale(domain, scale.getRange());
    const hint = (scale.getTickHint() ?? 1) ** 2;

    whole.setTickHint(hint);
    ValueScaleUtil.perfectTicks(whole, hint);
    return this.widest(this.measured(ValueScaleUtil.getTicks(whole), whole));
  }

  private _write(value: number): string {
    const body = this._body;
    const { code, unit, decimalFormatString, factor } = this._settings();
    const format = (formatter: Pick<ScaleFactor, 'format'>) =>
      String(formatter.format(value, code, unit, { decimalFormatString }));

    if (body._isPercentageMode) {
      return isShareCode(code)
        ? format(FormatManager)
        : String(UnitFormat.format(NumberUtils.preciseSimple(value * 100)));
    }
    if (this._areShort && !factor?.postfix) {
      return shortNumber(value, unit);
    }
    return code || unit || factor?.postfix
      ? format(factor ?? UnitFormat)
      : String(UnitFormat.format(NumberUtils.precise(value)));
  }

  private _settings() {
    const { _properties: properties } = this._body;
    return {
      code: properties.get<string | null>('label.formatString'),
      unit: properties.get<string | null>('label.unitFormatType'),
      decimalFormatString: FormatManager.getDecimalFormatString('valueAxis'),
      // one that the title names holds for the labels, whether or not they have a format
      factor: Scaling.ofAxis(this._body.runtime(), this._body.getName()),
    };
  }

  /** Those that were written in another way than numbers are now. */
  private _forgetOtherTexts(): void {
    const settings = Object.values(this._settings());
    const writing = [this._areShort, this._body._isPercentageMode, ...settings];

    if (writing.some((setting, index) => setting !== this._writing[index])) {
      this._writing = writing;
      this._texts.clear();
    }
  }

  /** Whether the domain reaches below zero only to keep marks off the plot's edge. */
  private _wasPushedBelowZero(scale: ValueScale): boolean {
    const body = this._body;
    const status = body.runtime().statusManager();

    return Boolean(
      body._properties.origin.get('plotArea.adjustScale') &&
        scale.getDomainChanged() &&
        (status.get<number[] | undefined>(`${body.getName()}ScaleDomain`)?.[0] ?? -1) >= 0 &&
        scale.getDomain()[0] < 0,
    );
  }
}

export default ValueAxisLabels;
