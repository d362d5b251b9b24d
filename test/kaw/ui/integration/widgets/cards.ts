/** Cards for tests of the card itself. Their type "Lines" has the least content that shows data. */
import { afterEach, beforeEach, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import { VBox } from '../../../../../src/kaw/m/VBox.ts';
import { declareClass } from '../../../../../src/kaw/ui/base/declareClass.ts';
import type { Settings } from '../../../../../src/kaw/ui/base/declared.ts';
import { BaseContent } from '../../../../../src/kaw/ui/integration/cards/BaseContent.ts';
import type { Extension } from '../../../../../src/kaw/ui/integration/Extension.ts';
import type {
  CardManifest,
  CardSection,
  ContentSection,
} from '../../../../../src/kaw/ui/integration/manifest.ts';
import CardManifestResolver from '../../../../../src/kaw/ui/integration/util/CardManifestResolver.ts';
import { ContentFactory } from '../../../../../src/kaw/ui/integration/util/ContentFactory.ts';
import { Card } from '../../../../../src/kaw/ui/integration/widgets/Card.ts';
import { platform } from '../../../../support/platform.ts';

interface LinesSection extends ContentSection {
  /**
   * The text each entry gets, such as a binding in braces. Without it the entry shows its name.
   */
  line?: string;
}

/** One text for each entry of the data. */
export class LinesContent extends BaseContent {
  static {
    declareClass(this, 'test.LinesContent');
  }

  declare _configuration: LinesSection;

  override applyConfiguration(): void {
    const section = this.getParsedConfiguration();
    const box = new VBox();
    // The box becomes the content before it is bound, and getStaticConfiguration later reads it
    // back from this aggregation.
    this.setAggregation('_content', box);
    // A page size of null becomes undefined, so that no length is set and the binding is not cut
    // short.
    this._bindAggregationToControl('items', box, {
      template: new Text({ text: section.line ?? '{name}' }),
      templateShareable: false,
      length: this.getCardInstance().getContentPageSize(section) ?? undefined,
    });
    super.applyConfiguration();
  }

  /**
   * Decides anew after each change of the data, so that a message shown for an empty list goes
   * away once entries arrive.
   */
  override onDataChanged(): void {
    if (this._items.getDataLength() > 0) {
      this.hideNoDataMessage();
    } else {
      this.showNoDataMessage({ title: 'Nothing', illustrationSize: 'Spot' });
    }
  }

  /**
   * Takes the texts from the controls and not from the data, so that tests see what the binding
   * has really produced, after paging and formatting.
   */
  override getStaticConfiguration() {
    const box = this.getAggregation('_content') as VBox;
    return { lines: box.getItems().map((item) => (item as Text).getText()) };
  }
}

export const BASE = 'https://cards.example/orders';

/** The texts of the errors that have been logged in this test. */
export const errors: string[] = [];

/**
 * Every card that place() has put on the page, kept so that the clean-up can destroy it.
 */
const cards: Card[] = [];
let extensionCount = 0;

beforeEach(() => {
  // The real method is taken out before the spy replaces it. Looked up inside the mock, it would
  // be the mock itself and recurse without end.
  const { getClass } = ContentFactory.prototype;
  vi.spyOn(ContentFactory.prototype, 'getClass').mockImplementation((type) =>
    type === 'Lines' ? LinesContent : getClass(type),
  );
  // Emptied in place, because the importing tests hold this same array.
  errors.length = 0;
  platform.network.requests.length = 0;
  vi.spyOn(Log, 'error').mockImplementation((message) => void errors.push(String(message)));
});

afterEach(() => {
  vi.useRealTimers();
  // splice(0) empties the list while handing out its cards, so none is destroyed twice. The mocks
  // are restored afterwards, which keeps errors logged during destruction out of the console.
  for (const card of cards.splice(0)) {
    card.destroy();
  }
  vi.restoreAllMocks();
});

export function manifestOf(section: CardSection & { content?: LinesSection }): CardManifest {
  return {
    'kaw.app': { id: 'test.orders' },
    'kaw.card': { type: 'Lines', content: {}, ...section },
  };
}

export function entries(...names: string[]) {
  return names.map((name) => ({ name }));
}

export function place<Kind extends Card>(card: Kind): Kind {
  cards.push(card);
  return card.placeAt(document.body.appendChild(document.createElement('div')));
}

/** A placed card that has done all that it can without time passing. */
export async function show(manifest: CardManifest | string, settings: Settings<Card> = {}) {
  // A text is the address of a manifest and needs no base, while a manifest given as an object
  // gets BASE. The settings are spread later and may override either.
  const baseUrl = typeof manifest === 'string' ? null : BASE;
  const card = place(new Card({ baseUrl, ...settings }).setManifest(manifest));
  await platform.flush();
  return card;
}

export function resolved(card: Card) {
  return CardManifestResolver.resolveCard(card)['kaw.card'];
}

export function linesOf(card: Card) {
  return resolved(card).content?.lines;
}

/** The value for "extension" in a manifest. */
export function moduleOf(extension: typeof Extension): string {
  // The counter is not reset between tests, since a module name stays defined: the first is
  // test/Extension0, the next test/Extension1.
  const name = `test/Extension${extensionCount++}`;
  kaw.ui.define(name, [], () => extension);
  return `module:${name}`;
}

/** Of the last request. */
export function sentBody(): string {
  return new TextDecoder().decode(platform.network.requests.at(-1)?.body as Uint8Array);
}

export function requestedUrls(): string[] {
  // Requests for the library's own resources are left out, as they depend on what happens to be
  // loaded already.
  return platform.network.requests
    .map(({ url }) => url)
    .filter((url) => !url.includes('/resources/'));
}
