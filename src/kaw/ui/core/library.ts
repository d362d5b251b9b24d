/** The core library: its enumerations, data types and interfaces. */
import { DataType } from '../base/DataType.ts';
import cssTypes from './cssTypes.ts';
import declareLibrary from './lib/declareLibrary.ts';
import MessageType from './message/MessageType.ts';

const settings = {
  name: 'kaw.ui.core',
  types: [
    'kaw.ui.core.CSSColor',
    'kaw.ui.core.CSSGapShortHand',
    'kaw.ui.core.CSSSize',
    'kaw.ui.core.Collision',
    'kaw.ui.core.IconPaint',
    'kaw.ui.core.URI',
  ],
  interfaces: [
    'kaw.ui.core.IAsyncContentCreation',
    'kaw.ui.core.ILabelable',
    'kaw.ui.core.IShrinkable',
    'kaw.ui.core.Label',
  ],
};

const library = declareLibrary(settings, {
  /** Begin is where the text of the language begins; with Initial no alignment is written. */
  TextAlign: ['Begin', 'End', 'Left', 'Right', 'Center', 'Initial'],

  TextDirection: ['LTR', 'RTL', 'Inherit'],

  VerticalAlign: ['Bottom', 'Middle', 'Top', 'Inherit'],

  /** How many items of a group in a menu can carry a mark. */
  ItemSelectionMode: ['None', 'SingleSelect', 'MultiSelect'],
  /** With Auto the control chooses. */
  TitleLevel: ['Auto', 'H1', 'H2', 'H3', 'H4', 'H5', 'H6'],

  /** How a field for texts of several lines breaks them. */
  Wrapping: ['None', 'Soft', 'Hard', 'Off'],

  ValueState: ['Error', 'Warning', 'Success', 'Information', 'None'],

  IndicationColor: [
    'Indication01',
    'Indication02',
    'Indication03',
    'Indication04',
    'Indication05',
    'Indication06',
    'Indication07',
    'Indication08',
    'Indication09',
    'Indication10',
    'Indication11',
    'Indication12',
    'Indication13',
    'Indication14',
    'Indication15',
    'Indication16',
    'Indication17',
    'Indication18',
    'Indication19',
    'Indication20',
  ],

  /** Colours of the theme that an icon can take by name. */
  IconColor: [
    'Default',
    'Positive',
    'Negative',
    'Critical',
    'Neutral',
    'Contrast',
    'NonInteractive',
    'Tile',
    'Marker',
  ],

  /** Auto goes by the size of what is busy. */
  BusyIndicatorSize: ['Auto', 'Small', 'Medium', 'Large', 'Section'],

  /** Whether an announced text waits until the user pauses. */
  InvisibleMessageMode: ['Polite', 'Assertive'],

  aria: {
    /** What a control opens. */
    HasPopup: ['None', 'Menu', 'ListBox', 'Tree', 'Grid', 'Dialog'],
  },

  dnd: {
    DropPosition: ['On', 'Before', 'After'],
    /** The positions that a target takes. */
    DropArea: ['On', 'Between', 'OnOrBetween'],
    DropLayout: ['Vertical', 'Horizontal'],
  },

  message: { MessageType },
});
export default library;

export type TextAlign = keyof typeof library.TextAlign;
export type TextDirection = keyof typeof library.TextDirection;
export type VerticalAlign = keyof typeof library.VerticalAlign;
export type ItemSelectionMode = keyof typeof library.ItemSelectionMode;
export type TitleLevel = keyof typeof library.TitleLevel;
export type Wrapping = keyof typeof library.Wrapping;
export type ValueState = keyof typeof library.ValueState;
export type IndicationColor = keyof typeof library.IndicationColor;
export type IconColor = keyof typeof library.IconColor;
export type BusyIndicatorSize = keyof typeof library.BusyIndicatorSize;
export type InvisibleMessageMode = keyof typeof library.InvisibleMessageMode;
export type HasPopup = keyof typeof library.aria.HasPopup;
export type DropPosition = keyof typeof library.dnd.DropPosition;
export type DropArea = keyof typeof library.dnd.DropArea;
export type DropLayout = keyof typeof library.dnd.DropLayout;

DataType.createType('kaw.ui.core.CSSSize', { isValid: cssTypes.isSize }, 'string');
DataType.createType('kaw.ui.core.CSSGapShortHand', { isValid: isGap }, 'string');
DataType.createType('kaw.ui.core.CSSColor', { isValid: cssTypes.isColor }, 'string');
/** What gives an icon its colour: a colour of the theme, by name, or one of CSS. */
DataType.createType(
  'kaw.ui.core.IconPaint',
  { isValid: (value) => Object.hasOwn(library.IconColor, value) || cssTypes.isColor(value) },
  'string',
);
DataType.createType('kaw.ui.core.URI', {}, 'string');
/** What to do where there is no room: for both directions, or first for the horizontal one. */
DataType.createType(
  'kaw.ui.core.Collision',
  { isValid: (value) => /^((flip|fit|flipfit|none)( (flip|fit|flipfit|none))?)?$/.test(value) },
  'string',
);

/** One size, or those between rows and between columns. */
function isGap(text: string): boolean {
  const sizes = text.split(' ');
  return sizes.length <= 2 && sizes.every(cssTypes.isSize);
}
