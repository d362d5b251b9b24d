/*
 * Words, shortens, hides and finishes the labels of pie and donut slices on top of the general
 * DataLabels. The geometry comes from a PiePlacement made of the slice and the settings, and its
 * mode decides whether a label is tested against its sector or against the plot. A layout has to
 * come first: it collects the naming fields that the names are built from, and clears the decoras
 * that the step after rendering sets again.
 */
import LangManager from '../../../framework/common/lang/LangManager.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import metrics from '../../layout/metrics.ts';
import type { Point } from '../contracts.ts';
import TextUtils from '../util/TextUtils.ts';
import type { Wording } from './buildDataLabelText.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import PiePlacement from './PiePlacement.ts';
import Placement from './Placement.ts';
import type { LabelInfo } from './types.ts';

const { MEASURE_NAMES } = Constants.BINDING;
const SMALLEST_SHARE = 1e-6;

const wording: Wording = {
  // Any other type, also a missing one, gives the name with the percentage.
  getTypes: (type) =>
    type === 'color' || type === 'value' || type === 'percentage'
      ? [type]
      : ['color', 'percentage'],
  mergeDataLabels: (texts) => texts.filter(Boolean).join(' '),
};

/** The labels of slices: on them, around the pie, or around it at the end of leader lines. */
export class PieDataLabels extends DataLabels {
  override readonly _wording = wording;
  /** The ids of the fields whose members name a slice. */
  private _namingFields = new Set<string>();

  override _layOut(points: DrawnPoint[]): Label[] {
    this._namingFields = this._findNamingFields();
    for (const { data } of points) {
      data.decoras = undefined;
    }
    // The naming fields must be known by now, since _getColorText filters by them and would return
    // an empty name.
    const precise = super._layOut(points);
    const { formatString, renderer } = this._settings;
    const fitting = (labels: Label[]) => labels.filter((one) => this._fitsOnSlice(one)).length;

    // A custom format or renderer rules out the second layout, and so do labels that already all
    // fit.
    if (formatString || renderer || fitting(precise) === points.length) {
      return precise;
    }
    // all shares do without their decimal where more labels fit that way
    this._shareDecimals = 0;
    const rounded = super._layOut(points);
    // Reset at once, so that the next layout starts with precise shares again.
    this._shareDecimals = undefined;
    // A tie keeps the decimals: with 6 precise labels that fit, 6 rounded ones change nothing, but
    // 7 win.
    return fitting(rounded) > fitting(precise) ? rounded : precise;
  }

  override _getDataLabelInfo(slice: DrawnPoint): LabelInfo {
    const { startAngle, endAngle } = PiePlacement.sectorOf(slice);
    // A slice from 0 to π/2 has a share of 0.25. Without sector data both angles are 0, and so is
    // the share.
    const share = (endAngle - startAngle) / (2 * Math.PI);
    const key = slice.context.measureNames || this._data?.size?.metaData[0]?.id;

    return {
      ...this._infoOf(key, slice.context[key ?? '']),
      percentage: share >= SMALLEST_SHARE ? share : 0,
    };
  }

  override _getColorText({ key, name }: LabelInfo, { context }: DrawnPoint): string | undefined {
    if (!key || !Object.hasOwn(context, key)) {
      return undefined;
    }
    const displayName = (id: string) =>
      id === MEASURE_NAMES ? name : context[id + Constants.DIMENSION_DISPLAYNAME_SUFFIX];

    // The parts follow the order of the context's keys. An empty display name falls back to the
    // raw value, where 0 counts as a value and only null or undefined gives the text for no value.
    return Object.keys(context)
      .filter((id) => id !== key && this._namingFields.has(id))
      .map((id) => displayName(id) || (context[id] ?? LangManager.get('IDS_ISNOVALUE')))
      .join('/');
  }

  override _computeDataLabelTranslate(label: Label): Point {
    return this._placementOf(label).translationOf(label.box);
  }

  /** Of a name with a percentage only the first word is shortened, and not below three letters. */
  override truncateText(labels: Label[]): void {
    const { type } = this._settings;
    if (type === 'value' || type === 'percentage') {
      return;
    }
    const options = { reverseDots: this._runtime.envManager().reverseDots() };

    for (const label of labels.filter(
      (one) => !one.content && !this.isDataLabelOutOfDataPoint(one),
    )) {
      const { text, dataPoint, style } = label;
      // "North 25%" is cut into "North" and " 25%", and only the first part may shrink. Without a
      // space the head is empty and the tail keeps the whole text.
      const cut = type === 'color' ? text.length : Math.max(text.indexOf(' '), 0);
      const [head, tail] = [text.slice(0, cut), text.slice(cut)];
      const least = type === 'color' ? '' : `${[...head].slice(0, 3).join('')}...`;
      // From half a pie upwards widthFor is infinite, so the box of the slice sets the limit.
      const width = Math.min(
        dataPoint.box.width,
        this._placementOf(label).widthFor(label.ink.height),
      );
      // The lower bound wins on narrow slices, so the label may still be too wide afterwards and
      // is left to hideConditional.
      const room = Math.max(
        width - label.measure(tail).width,
        Math.ceil(label.measure(least).width),
      );

      label.shorten(TextUtils.ellipsis(head, null, room, style.cssString, options) + tail);
      // The shorter text has another box, so the old translation would leave it off centre.
      label.translation = this._computeDataLabelTranslate(label);
    }
  }

  /** Also hides what could not be read: a label that spills off the pie, or that the edge would cut. */
  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    const plot = { x: 0, y: 0, ...this._getPlotSize() };
    const isReadable = (label: Label) =>
      this.isDataLabelOutOfDataPoint(label)
        ? Placement.contains(plot, label.bounds)
        : this._placementOf(label).holds(label.ink);

    return super.hideConditional(labels.filter(isReadable), points);
  }

  /** It keeps to its slice, or to the line from there. */
  override _seemsOthers(): boolean {
    return false;
  }

  override isDataLabelOutOfDataPoint(label: Label): boolean {
    return this._placementOf(label).mode !== 'inside';
  }

  override _afterRender(labels: Label[]): void {
    const stroke = ColorUtils.safePaint(NameColorUtils.convertColor(this._settings.line?.color));

    for (const label of labels) {
      const placement = this._placementOf(label);

      // Labels that were not drawn leave the undefined from _layOut in place.
      label.dataPoint.data.decoras = label.node?.node;
      if (placement.mode === 'line' && label.text) {
        // The path goes into the label's own node, which is already translated, so leaderLine
        // subtracts that translation.
        const d = placement.leaderLine(label);
        label.node?.append('path', { d, stroke, fill: 'none', 'stroke-width': 1 });
      } else if (placement.mode === 'inside' && !this._fitsOnSlice(label)) {
        label.drawPlate();
      }
    }
  }

  /**
   * Stricter than holds alone, as the overhang must also stay within PIE_BLANK_CORNER. A label
   * between the two limits is kept, but gets a plate.
   */
  private _fitsOnSlice(label: Label): boolean {
    const placement = this._placementOf(label);
    return (
      placement.mode === 'inside' &&
      placement.holds(label.ink) &&
      placement.overhangOf(label.ink) <= metrics.DATALABEL.PIE_BLANK_CORNER
    );
  }

  private _placementOf({ dataPoint }: Label): PiePlacement {
    return new PiePlacement(dataPoint, this._settings, Boolean(this._options.isDonut));
  }

  /** The name of a measure that all slices share says nothing, unless nothing else names them. */
  private _findNamingFields(): Set<string> {
    const { metaData = [], values = [] } = this._data?.color ?? {};
    const fields = new Set(metaData.filter(({ hidden }) => !hidden).map(({ id }) => id));
    // The index is taken from the unfiltered metaData, because values has a column for hidden
    // fields too.
    const measures = values[metaData.findIndex(({ id }) => id === MEASURE_NAMES)];

    // With two fields and the measure "m1" on every slice the set has one entry, so the measure is
    // dropped; "m1" and "m2" keep it.
    if (fields.size > 1 && new Set(measures?.map((id) => String(id || ''))).size < 2) {
      fields.delete(MEASURE_NAMES);
    }
    return fields;
  }
}

export default PieDataLabels;
