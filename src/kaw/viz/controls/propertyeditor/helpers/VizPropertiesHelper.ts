/*
 * Finds the list of editable properties for a type of chart, and translates their values to and
 * from CSS. A registered provider goes first, and the other types share one list for multiple
 * charts and one for single charts. Callers get the shared arrays themselves, so a change to an
 * item would show up for each later caller.
 */
import LangManager from '../../common/managers/LangManager.ts';
import TrellisUtils from '../../common/utils/TrellisUtils.ts';
import CSSHelper, { type FontItem } from './CSSHelper.ts';
import ItemType from './items/ItemType.ts';
import multipleChartItems from './items/multipleChartItems.ts';
import numberChartItems from './items/numberChartItems.ts';
import type { PropertyItem } from './items/PropertyItem.ts';
import singleChartItems from './items/singleChartItems.ts';

type Provider = () => readonly PropertyItem[];

const providers = new Map<string, Provider>();

/** What of a classic chart can be edited, by its type. The lists are shared, and made once. */
const VizPropertiesHelper = {
  ...ItemType,

  // A later provider for the same type replaces the earlier one, and a call without a type or a
  // provider does nothing.
  register(type?: string | null, provider?: Provider | null): void {
    if (type && provider) {
      providers.set(type, provider);
    }
  },

  getProperties(type: string): readonly PropertyItem[] {
    const provider = providers.get(type);
    return provider
      ? provider()
      : TrellisUtils.isMultipleChart(type)
        ? multipleItems()
        : singleItems();
  },

  /** Fonts become declarations. Other values are styles by themselves. */
  toCSSValue(type: string, value: unknown): string | undefined {
    return value && type === ItemType.Type_Font
      ? CSSHelper.fontToCss(value as FontItem)
      : (value as string | undefined);
  },

  fromCSSValue(type: string, value: unknown): unknown {
    return value && type === ItemType.Type_Font ? CSSHelper.cssTofont(value) : value;
  },
};

const singleItems = once(singleChartItems);
const multipleItems = once(multipleChartItems);
// The texts are looked up when the list is first asked for, not on import, and they stay as they
// were then.
VizPropertiesHelper.register(
  'viz/number',
  once(() => numberChartItems(LangManager.get)),
);

function once<Value>(make: () => Value): () => Value {
  let made: Value | undefined;
  return () => (made ??= make());
}

export default VizPropertiesHelper;
