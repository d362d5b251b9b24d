/** The library of the parts that cards are made of: frame, headers and loading placeholders. */
import type { ValueOf } from '../base/util/enumOf.ts';
import declareLibrary from '../ui/core/lib/declareLibrary.ts';
import '../m/library.ts';

const settings = {
  name: 'kaw.f',
  dependencies: ['kaw.ui.core', 'kaw.m'],
  interfaces: ['kaw.f.ICard'],
  noLibraryCSS: true,
};

const library = declareLibrary(settings, {
  /** Whether a row of avatars is one button, or each avatar is one. */
  AvatarGroupType: ['Group', 'Individual'],
  /** Whether a badge goes once the user has turned to its card. */
  CardBadgeVisibilityMode: ['Disappear', 'Persist'],

  cards: {
    HeaderPosition: ['Top', 'Bottom'],
    NumericHeaderSideIndicatorsAlignment: ['Begin', 'End'],
    /** What a card is to screen readers. A list item can take the focus as a whole. */
    SemanticRole: ['Region', 'ListItem'],
  },
});

export type HeaderPosition = ValueOf<typeof library.cards.HeaderPosition>;

export default library;
