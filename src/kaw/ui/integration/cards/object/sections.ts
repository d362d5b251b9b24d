/** The content section of object cards. */
import type { Bindable, CardAction, ContentSection, Indicator } from '../../manifest.ts';
import type { FormItem } from '../../util/form/formTypes.ts';
import type { IconSection, StatusSection } from '../list/sections.ts';

export interface ObjectSection extends ContentSection {
  groups?: GroupSection[];
}

export interface GroupSection {
  title?: Bindable<string>;
  titleMaxLines?: Bindable<number>;
  visible?: Bindable<boolean | string>;
  /** "Stretch" gives the group a row of its own; the others flow side by side. */
  alignment?: string;
  labelWrapping?: Bindable<boolean>;
  items?: ObjectItem[];
}

/** Which of the members count depends on the `type`. */
export interface ObjectItem
  extends FormItem,
    Omit<StatusSection, 'value' | 'visible'>,
    LinkMembers,
    NumericMembers,
    ListMembers,
    InputMembers,
    ImageMembers {
  label?: Bindable<string>;
  showColon?: Bindable<boolean>;
  labelWrapping?: Bindable<boolean>;
  visible?: Bindable<boolean | string>;
  icon?: IconSection;
  tooltip?: Bindable<string>;
  value?: unknown;
  maxLines?: Bindable<number>;
  actions?: CardAction[];
  /** Of ratings. */
  maxValue?: Bindable<number>;
  visualMode?: Bindable<string>;
}

interface LinkMembers {
  url?: Bindable<string>;
  target?: Bindable<string>;
  emailSubject?: Bindable<string>;
}

interface NumericMembers {
  mainIndicator?: Indicator & { size?: Bindable<string>; trend?: Bindable<string> };
  sideIndicators?: (Indicator & { title?: Bindable<string> })[];
  details?: Bindable<string>;
}

/** Of groups of icons and of buttons: one for each entry of the list at the path. */
interface ListMembers {
  path?: string;
  size?: Bindable<string>;
  template?: EntryTemplate;
}

export interface EntryTemplate {
  /** A record for an avatar, the source alone for a button. */
  icon?: IconSection | Bindable<string>;
  text?: Bindable<string>;
  tooltip?: Bindable<string>;
  visible?: Bindable<boolean>;
  actions?: CardAction[];
  /** Of the options of a combo box. */
  key?: Bindable<string>;
  title?: Bindable<string>;
}

interface InputMembers {
  placeholder?: Bindable<string>;
  rows?: Bindable<number>;
  selectedKey?: Bindable<string | number>;
  /** The options of a combo box. */
  item?: { path?: string; template?: EntryTemplate };
}

interface ImageMembers {
  src?: Bindable<string>;
  fallbackSrc?: Bindable<string>;
  alt?: Bindable<string>;
  height?: Bindable<string>;
  imageFit?: Bindable<string>;
  imagePosition?: Bindable<string>;
  fullWidth?: boolean;
  overlay?: OverlaySection;
}

export interface OverlaySection {
  supertitle?: Bindable<string>;
  title?: Bindable<string>;
  subTitle?: Bindable<string>;
  verticalPosition?: Bindable<string>;
  horizontalPosition?: Bindable<string>;
  textColor?: Bindable<string>;
  textFilter?: Bindable<string>;
  background?: Bindable<string>;
  padding?: Bindable<string>;
  animation?: Bindable<string>;
}
