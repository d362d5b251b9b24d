/** Object cards for tests. */
import type { ManagedObject } from '../../../../../src/kaw/ui/base/ManagedObject.ts';
import type {
  ObjectItem,
  ObjectSection,
} from '../../../../../src/kaw/ui/integration/cards/object/sections.ts';
import type { CardSection } from '../../../../../src/kaw/ui/integration/manifest.ts';
import type { Card } from '../../../../../src/kaw/ui/integration/widgets/Card.ts';
import { manifestOf, resolved, show } from '../widgets/cards.ts';

/**
 * The section is spread last, so a caller's own entries win over the type and content given here.
 */
export function showObject(content: ObjectSection, section: CardSection = {}) {
  return show(manifestOf({ type: 'Object', content, ...section }));
}

/** A card with one group. */
export function showItems(items: ObjectItem[], section?: CardSection) {
  return showObject({ groups: [{ items }] }, section);
}

/** The items of the first group, as the app gets them. */
export function itemsOf(card: Card): Record<string, unknown>[] {
  // Bindings are already replaced at this point, so a test compares plain values. A card without
  // groups makes this throw.
  return (resolved(card).content as { groups: { items: [] }[] }).groups[0].items;
}

/**
 * Searches the whole tree below the card, not just its direct children. The instanceof check also
 * lets subclasses of the given class through.
 */
export function controlsOf<Kind extends ManagedObject>(card: Card, Class: new () => Kind): Kind[] {
  return card.findAggregatedObjects(true).filter((object) => object instanceof Class) as Kind[];
}
