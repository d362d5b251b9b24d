/*
 * Writes the numeric part of a header section into its header. The details and the main indicator
 * are set as properties in one go, and the side indicators are added after them. The chart comes
 * last and is not awaited, so the header is complete without it.
 */
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { NumericHeader } from '../../../../f/cards/NumericHeader.ts';
import { NumericSideIndicator } from '../../../../f/cards/NumericSideIndicator.ts';
import type { HeaderDetails, NumericHeaderSection } from '../../manifest.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import addMicroChart from './addMicroChart.ts';

/** Sets what a numeric header has beyond the default one. */
function applyNumbers(header: NumericHeader, section: NumericHeaderSection): void {
  const { mainIndicator, sideIndicators } = section;
  // Details can be a text, a binding or a record with members of its own. The first two are
  // wrapped, so 'In EUR' becomes { text: 'In EUR' }.
  const details = isRecord(section.details) ? section.details : { text: section.details };

  applyManifestValues(header, {
    unitOfMeasurement: section.unitOfMeasurement,
    details: details.text,
    detailsState: details.state,
    detailsMaxLines: details.maxLines ?? section.detailsMaxLines,
    sideIndicatorsAlignment: section.sideIndicatorsAlignment,
    number: mainIndicator?.number,
    scale: mainIndicator?.unit,
    trend: mainIndicator?.trend,
    state: mainIndicator?.state,
    numberVisible: mainIndicator?.visible,
  });
  for (const { title, number, unit, state, visible } of sideIndicators ?? []) {
    const values = { title, number, unit, state, visible };
    header.addSideIndicator(applyManifestValues(new NumericSideIndicator(), values));
  }
  if (section.chart) {
    header.addStyleClass(sideIndicators ? 'kawFCardNumericHeaderSIMC' : 'kawFCardNumericHeaderMC');
    addMicroChart(header, section.chart);
  }
}

export default applyNumbers;

function isRecord(details: NumericHeaderSection['details']): details is HeaderDetails {
  // A binding info can be a plain object too. Taken for a record, it would be searched for a text
  // member instead of being bound.
  return isPlainObject(details) && !BindingHelper.isBindingInfo(details);
}
