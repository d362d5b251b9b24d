import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { PropertyDefinition } from '../../../framework/property/PropertyManager.ts';

/** A property that falls back to its default when it is given what it cannot take. */
function only(accepts: (value: unknown) => boolean, defaultValue: unknown): PropertyDefinition {
  return { defaultValue, set: (value, own) => (accepts(value) ? value : own.defaultValue) };
}

const isText = (value: unknown) => typeof value === 'string';
const renderer = { ...only((value) => typeof value === 'function', null), serializable: false };

/** The defaults of the tooltip. */
const tooltip = {
  visible: true,
  /** It stays inside the chart, and shortens long texts for that. */
  layinChart: true,
  background: { color: '#ffffff', borderColor: '#cccccc' },
  bodyDimensionLabel: { color: '#666666' },
  bodyDimensionValue: { color: '#666666' },
  bodyMeasureLabel: { color: '#666666' },
  /** Of a value that is a share too: "value", "percentage" or "valueAndPercentage". */
  bodyMeasureValue: { color: '#000000', type: 'value' },
  closeButton: { backgroundColor: '#ffffff', borderColor: '#cccccc' },
  footerLabel: { color: '#000000' },
  separationLine: { color: '#a7a9ac' },
  preRender: renderer,
  postRender: renderer,
  /** A pattern, those of values and of shares, or a record of either by field id. */
  formatString: only(
    (value) => isText(value) || Array.isArray(value) || isPlainObject(value),
    null,
  ),
  unitFormatType: only(isText, 'FinancialUnits'),
  /** Times are written as the time axis writes them, unless their field has a format above. */
  applyTimeAxisFormat: true,
};

export default tooltip;
