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
  src?: Bindable<string>;
  alt?: Bindable<string>;
  shape?: Bindable<AvatarShape>;
  size?: Bindable<AvatarSize>;
  fitType?: Bindable<AvatarImageFitType>;
  initials?: Bindable<string>;
  /** The older name of `initials`. */
  text?: Bindable<string>;
  backgroundColor?: Bindable<AvatarColor>;
  visible?: Bindable<boolean>;
}

export interface TextSection {
  value?: Bindable<string>;
  visible?: Bindable<boolean>;
}

export interface StatusSection extends TextSection {
  state?: Bindable<ValueState>;
  showStateIcon?: Bindable<boolean>;
  customStateIcon?: Bindable<string>;
}

/** What items and rows have in common. */
export interface RowSection {
  highlight?: Bindable<string>;
  highlightText?: Bindable<string>;
  actions?: CardAction[];
}

export interface ItemSection extends RowSection {
  title?: Bindable<string> | TextSection;
  description?: Bindable<string> | TextSection;
  info?: StatusSection;
  icon?: IconSection;
  attributes?: StatusSection[];
  attributesLayoutType?: Bindable<AttributesLayoutType>;
  chart?: ChartSection;
  actionsStrip?: ActionsStripSection;
}

export interface StaticItemSection extends RowSection {
  title?: Bindable<string>;
  description?: Bindable<string>;
  icon?: Bindable<string>;
  info?: Bindable<string>;
  infoState?: Bindable<ValueState>;
  action?: { url?: Bindable<string> };
  target?: Bindable<string>;
}

export interface ListLikeSection extends ContentSection {
  group?: GroupConfiguration;
}

export interface ListSection extends ListLikeSection {
  /** The template for the entries of the data; or else the items themselves. */
  item?: ItemSection;
  items?: StaticItemSection[];
}

/** The older way to make a cell a link. */
export interface LinkSection {
  url?: Bindable<string>;
  target?: Bindable<string>;
}

/** A column with its cell; in a static table, either of the two. */
export interface ColumnSection extends StatusSection, LinkSection {
  title?: Bindable<string>;
  width?: Bindable<string>;
  hAlign?: Bindable<TextAlign>;
  identifier?: Bindable<boolean> | LinkSection;
  additionalText?: Bindable<string>;
  actions?: CardAction[];
  icon?: IconSection;
  progressIndicator?: {
    percent?: Bindable<number>;
    text?: Bindable<string>;
    state?: Bindable<ValueState>;
  };
}

export interface TableSection extends ListLikeSection {
  /** The template for the entries of the data; or else the columns and rows themselves. */
  row?: RowSection & { columns?: ColumnSection[] };
  columns?: ColumnSection[];
  rows?: (RowSection & { cells?: ColumnSection[] })[];
}
