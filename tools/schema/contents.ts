/** The content that each type of card has. */
import type { AdaptiveSection } from '../../src/kaw/ui/integration/cards/AdaptiveContent.ts';
import type { AnalyticalSection } from '../../src/kaw/ui/integration/cards/analytical/AnalyticalSection.ts';
import type { ComponentSection } from '../../src/kaw/ui/integration/cards/ComponentContentRenderer.ts';
import type { CalendarSection } from '../../src/kaw/ui/integration/cards/calendar/sections.ts';
import type { LumidraSection } from '../../src/kaw/ui/integration/cards/LumidraContent.ts';
import type {
  ListSection,
  TableSection,
} from '../../src/kaw/ui/integration/cards/list/sections.ts';
import type { ObjectSection } from '../../src/kaw/ui/integration/cards/object/sections.ts';
import type { TimelineSection } from '../../src/kaw/ui/integration/cards/TimelineContent.ts';
import type { WebPageSection } from '../../src/kaw/ui/integration/cards/WebPageContent.ts';

/**
 * Nothing here holds a value: manifestSchema looks this interface up by its name and writes its
 * members. Each member name becomes a value that the schema allows as a card's type, and the
 * member's type becomes the schema of content for that value. Renaming, adding or removing a
 * member therefore changes which manifests validate, so the names must match the type strings that
 * manifests use.
 */
export interface Contents {
  List: ListSection;
  Table: TableSection;
  Object: ObjectSection;
  Analytical: AnalyticalSection;
  Calendar: CalendarSection;
  Timeline: TimelineSection;
  WebPage: WebPageSection;
  /** Its other members are those of an adaptive payload. */
  AdaptiveCard: Omit<AdaptiveSection, 'actions'> & Record<string, unknown>;
  Component: ComponentSection;
  Lumidra: LumidraSection;
}
