import isShareCode from '../../../framework/common/format/isShareCode.ts';
import type { SelectionPath } from '../../data/types.ts';
import FormatManager from '../../format/FormatManager.ts';
import Constants from '../../util/Constants.ts';
import NumberUtils from '../../util/NumberUtils.ts';
import type { DataLabelSettings, LabelledDatum } from './types.ts';

/** What the label of a data point says; nothing for one without value. */
function labelText(datum: LabelledDatum, settings: DataLabelSettings): string {
  const place = placeOfValue(datum, settings);
  const shown = settings.isMekko ? datum.percentage : undefined;
  const value = shown === undefined ? pick(datum.val, place) : shown;
  const custom = pick(datum.info, place)?.customlabel;

  if (String(value ?? '').trim() === '' || Number.isNaN(value)) {
    return '';
  }
  if (value === 0 && !settings.showZero) {
    return '';
  }
  if (custom && custom.type !== 'url') {
    return custom.type === 'string' ? String(custom.val ?? '') : '';
  }
  const path = datum.totalOf ?? pick(datum.ctx, place)?.path;
  const pattern = patternFor(datum, path, settings);
  return String(FormatManager.format(pattern ? value : plain(value), pattern));
}

/** A mark with several values is mostly labelled with the second, which is the one on the value axis. */
function placeOfValue(
  { val, ctx, labelIndex = 1 }: LabelledDatum,
  settings: DataLabelSettings,
): number {
  const isSingle = !Array.isArray(val) || [ctx].flat().length < 2;
  return isSingle || settings.isGeoChart || settings.isMekko ? 0 : labelIndex;
}

/** Measures beyond the last pattern of their group share that. */
function patternFor(
  { val }: LabelledDatum,
  path: SelectionPath | undefined,
  { formatString, isBubbleChart, isPercentMode }: DataLabelSettings,
): string | undefined {
  const { mg = 0, mi = 0 } = path ?? {};
  const ofBubbles = isBubbleChart && formatString && formatString.length > 1 ? 1 : 0;
  const patterns = formatString?.[Array.isArray(val) ? ofBubbles : Number(mg)];
  const pattern = patterns?.[Math.min(Number(mi), patterns.length - 1)];

  return isPercentMode && !isShareCode(pattern) ? Constants.SHARE_PATTERN : pattern;
}

/** Without the noise of binary fractions. */
function plain(value: unknown): unknown {
  return typeof value === 'number' ? NumberUtils.precise(value) : value;
}

function pick<T>(values: T | readonly T[], place: number): T | undefined {
  return Array.isArray(values) ? values[place] : (values as T);
}

export default labelText;
