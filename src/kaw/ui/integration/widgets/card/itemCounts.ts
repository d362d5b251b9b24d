/** How many items a list-like content shows, and keeps room for. Null leaves it to the content. */
import type { ContentSection } from '../../manifest.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import BindingResolver from '../../util/BindingResolver.ts';
import Utils from '../../util/Utils.ts';
import type { Card } from '../Card.ts';

const itemCounts = {
  pageSize(card: Card, section: ContentSection): number | null {
    const paginator = card.getPaginator();
    // An active paginator decides alone: with its page size of 5, a `maxItems` of 10 isn't even
    // resolved.
    if (paginator?.getActive()) {
      return paginator.getPageSize();
    }
    // Only null or undefined falls through, so a resolved 0 would stand before an inactive
    // paginator's page size.
    return resolveCount(card, section.maxItems) ?? paginator?.getPageSize() ?? null;
  },

  minItems(card: Card, section: ContentSection): number | null {
    return resolveCount(card, section.minItems) ?? itemCounts.pageSize(card, section);
  },
};

function resolveCount(card: Card, value: unknown): number | null {
  // The value can be a binding that calls the card's own functions, so it is parsed with these
  // before it is resolved.
  const parsed = BindingHelper.createBindingInfos(value, card.getBindingNamespaces());
  return Utils.toCount(BindingResolver.resolveValue(parsed, card));
}

export default itemCounts;
