/** The content sections of list and table cards. */
import type {
  AvatarColor,
  AvatarImageFitType,
  AvatarShape,
  AvatarSize,
} from '../../../../m/library.ts';
import type { TextAlign, ValueState } from '../../../core/library.ts';
import type { ChartSection } from '../../controls/microchart/sections.ts';
import type { AttributesLayoutType } from '../../library.ts';
import type { ActionsStripSection, Bindable, CardAction, ContentSection } from '../../manifest.ts';
import type { GroupConfiguration } from '../../util/SorterHelper.ts';

export interface IconSection {
  /** "kaw-icon://" and the name of an icon, or the address of a picture. */
  src?: Bindable<string>;
  /** Describes the picture to people who don't see it. */
  alt?: Bindable<string>;
  /** "Circle" by default, and "Square" in lists. */
  shape?: Bindable<AvatarShape>;
  /** "XS" by default; lists choose it by the number of lines. */
  size?: Bindable<AvatarSize>;
  /** "Cover" (by default) fills the shape, "Contain" shows the whole picture. */
  fitType?: Bindable<AvatarImageFitType>;
  /** One or two letters, shown where there is no picture. */
  initials?: Bindable<string>;
  /** The older name of `initials`. */
  text?: Bindable<string>;
  /** "Transparent" by default, and a colour behind initials. */
  backgroundColor?: Bindable<AvatarColor>;
  /** True by default. */
  visible?: Bindable<boolean>;
}

export interface TextSection {
  /** The text itself. */
  value?: Bindable<string>;
  /** True by default. */
  visible?: Bindable<boolean>;
}

export interface StatusSection extends TextSection {
  /** The meaning of the text, which gives it a colour. "None" by default. */
  state?: Bindable<ValueState>;
  /** Whether the icon of the state stands before the text. False by default. */
  showStateIcon?: Bindable<boolean>;
  /** Stands in place of the state's own icon. */
  customStateIcon?: Bindable<string>;
}

/** What items and rows have in common. */
export interface RowSection {
  /**
   * A coloured mark at the start: "None" (by default), "Success", "Warning", "Error", "Information", or
   * "Indication01" to "Indication20".
   */
  highlight?: Bindable<string>;
  /** Says what the mark means to people who don't see it. */
  highlightText?: Bindable<string>;
  /** What a press does. */
  actions?: CardAction[];
}

export interface ItemSection extends RowSection {
  /** The first line. */
  title?: Bindable<string> | TextSection;
  /** The line below the title. */
  description?: Bindable<string> | TextSection;
  /** A text at the end of the title's line. */
  info?: StatusSection;
  /** A picture or initials before the texts. */
  icon?: IconSection;
  /** Further texts, below the description. */
  attributes?: StatusSection[];
  /** How many of them share a line. "TwoColumns" by default. */
  attributesLayoutType?: Bindable<AttributesLayoutType>;
  /** A micro chart, where the app has a library that draws these. */
  chart?: ChartSection;
  /** Buttons and links below the texts. */
  actionsStrip?: ActionsStripSection;
}

export interface StaticItemSection extends RowSection {
  /** The first line. */
  title?: Bindable<string>;
  /** The line below the title. */
  description?: Bindable<string>;
  /** "kaw-icon://" and the name of an icon, or the address of a picture. */
  icon?: Bindable<string>;
  /** A text at the end of the title's line. */
  info?: Bindable<string>;
  /** The meaning of this text. "None" by default. */
  infoState?: Bindable<ValueState>;
  /** The address that a press opens. */
  action?: { url?: Bindable<string> };
  /** The window in which it opens. "_blank" by default. */
  target?: Bindable<string>;
}

export interface ListLikeSection extends ContentSection {
  /** Puts entries with the same title below one heading. */
  group?: GroupConfiguration;
}

export interface ListSection extends ListLikeSection {
  /** The template for the entries of the data; or else the items themselves. */
  item?: ItemSection;
  /** Items that don't come from data. */
  items?: StaticItemSection[];
}

/** The older way to make a cell a link. */
export interface LinkSection {
  /** The address that a press opens. */
  url?: Bindable<string>;
  /** The window in which it opens. */
  target?: Bindable<string>;
}

/** A column with its cell; in a static table, either of the two. */
export interface ColumnSection extends StatusSection, LinkSection {
  /** Stands above the column. */
  title?: Bindable<string>;
  /** As "8rem" or "20%". What is left is shared. */
  width?: Bindable<string>;
  /** "Begin" by default. */
  hAlign?: Bindable<TextAlign>;
  /** Whether the value names the row, and stands out. False by default. */
  identifier?: Bindable<boolean> | LinkSection;
  /** Below an identifier. */
  additionalText?: Bindable<string>;
  /** What a press on the cell does, which makes it a link. */
  actions?: CardAction[];
  /** The cell shows a picture or initials. */
  icon?: IconSection;
  /** The cell shows how far something is: its percentage, with a text and a state. */
  progressIndicator?: {
    percent?: Bindable<number>;
    text?: Bindable<string>;
    state?: Bindable<ValueState>;
  };
}

export interface TableSection extends ListLikeSection {
  /** The template for the entries of the data; or else the columns and rows themselves. */
  row?: RowSection & { columns?: ColumnSection[] };
  /** The columns of rows that don't come from data. */
  columns?: ColumnSection[];
  /** Rows that don't come from data. */
  rows?: (RowSection & { cells?: ColumnSection[] })[];
}
