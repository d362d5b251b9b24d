import DateRange from '../../bindingFeatures/DateRange.ts';
import cardFormatters from '../../formatters/cardFormatters.ts';
import type { Card } from '../Card.ts';

/** The functions that the bindings of a card can call, by the names that lead to them. */
function bindingNamespaces(card: Card) {
  return {
    format: cardFormatters,
    dateRange: DateRange,
    extension: { formatters: card.getExtension()?.getFormatters() ?? {} },
    /** The value for the card's display variant: `size({ small: 2, standard: 4 })`. */
    size: (values: Record<string, unknown>): unknown =>
      values[card.getDisplayVariant().toLowerCase()] ?? values.standard,
  };
}

export default bindingNamespaces;
