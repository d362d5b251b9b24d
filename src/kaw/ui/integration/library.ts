/** The library of cards that are made from manifests, with its enumerations. */
import type { ValueOf } from '../../base/util/enumOf.ts';
import declareLibrary from '../core/lib/declareLibrary.ts';
import '../../f/library.ts';

const settings = {
  name: 'kaw.ui.integration',
  dependencies: ['kaw.ui.core', 'kaw.m', 'kaw.f'],
  interfaces: ['kaw.ui.integration.util.IServiceDataProvider'],
  noLibraryCSS: true,
};

const library = declareLibrary(settings, {
  /** How many attributes of a list item share a line. */
  AttributesLayoutType: ['OneColumn', 'TwoColumns'],

  /** Where in a card an action is attached. */
  CardActionArea: [
    'None',
    'Card',
    'Header',
    'Content',
    'ContentItem',
    'ContentItemDetail',
    'ActionsStrip',
  ],
  CardActionType: [
    'Custom',
    'DateChange',
    'HideCard',
    'MonthChange',
    'Navigation',
    'ShowCard',
    'Submit',
  ],

  /** The parts of a card that show loading placeholders. */
  CardArea: ['Header', 'Filters', 'Content'],
  CardBlockingMessageType: ['Error', 'NoData'],

  /** When a card processes its manifest: at once, never, or when it first comes into view. */
  CardDataMode: ['Active', 'Inactive', 'Auto'],
  CardDesign: ['Solid', 'Transparent'],
  CardDisplayVariant: ['Standard', 'Small', 'Large', 'HeaderOnly'],

  /** The kinds of the message strip at the top of a content. */
  CardMessageType: ['Error', 'Warning', 'Success', 'Information', 'None', 'Loading', 'Toast'],
  CardOverflow: ['Default', 'ShowMore'],

  /** What stands in for real data: nothing, the mock data of the manifest, or placeholders. */
  CardPreviewMode: ['Off', 'MockData', 'Abstract'],
});

export type AttributesLayoutType = ValueOf<typeof library.AttributesLayoutType>;
export type CardActionArea = ValueOf<typeof library.CardActionArea>;
export type CardActionType = ValueOf<typeof library.CardActionType>;
export type CardArea = ValueOf<typeof library.CardArea>;
export type CardBlockingMessageType = ValueOf<typeof library.CardBlockingMessageType>;
export type CardDataMode = ValueOf<typeof library.CardDataMode>;
export type CardDisplayVariant = ValueOf<typeof library.CardDisplayVariant>;
export type CardMessageType = ValueOf<typeof library.CardMessageType>;

export default library;
