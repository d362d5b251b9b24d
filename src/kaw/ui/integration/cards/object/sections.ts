/** The content section of object cards. */
import type { Bindable, CardAction, ContentSection, Indicator } from '../../manifest.ts';
import type { FormItem } from '../../util/form/formTypes.ts';
import type { IconSection, StatusSection } from '../list/sections.ts';

export interface ObjectSection extends ContentSection {
  /** Stand side by side as far as the width allows. */
  groups?: GroupSection[];
}

export interface GroupSection {
  /** Stands above the group. */
  title?: Bindable<string>;
  /** 1 by default. */
  titleMaxLines?: Bindable<number>;
  /** True by default. */
  visible?: Bindable<boolean | string>;
  /** "Stretch" gives the group a row of its own; the others flow side by side. */
  alignment?: string;
  /** Whether long labels go on in a second line. False by default. */
  labelWrapping?: Bindable<boolean>;
  /** What the group shows or asks for, each with its label. */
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
  /** Stands above the value. */
  label?: Bindable<string>;
  /** Whether a colon follows the label. True by default. */
  showColon?: Bindable<boolean>;
  /** Set it for the whole group. */
  labelWrapping?: Bindable<boolean>;
  /** True by default. */
  visible?: Bindable<boolean | string>;
  /** A picture or initials beside label and value. */
  icon?: IconSection;
  /** Says more where there is a mouse. */
  tooltip?: Bindable<string>;
  /** What is shown, or is in the field at first. */
  value?: unknown;
  /** Of a long text. */
  maxLines?: Bindable<number>;
  /** What a press does. */
  actions?: CardAction[];
  /** Of ratings. */
  maxValue?: Bindable<number>;
  /** Of ratings: "Full" or "Half" stars. "Half" by default. */
  visualMode?: Bindable<string>;
}

interface LinkMembers {
  /** Of a "link": the address. The value is one too. */
  url?: Bindable<string>;
  /** The window in which it opens. "_blank" by default. */
  target?: Bindable<string>;
  /** Of an "email". */
  emailSubject?: Bindable<string>;
}

interface NumericMembers {
  /** The large number. Its size is "S", "M" or "L", and its trend "Up", "Down" or "None". */
  mainIndicator?: Indicator & { size?: Bindable<string>; trend?: Bindable<string> };
  /** Smaller numbers beside it, each with a title. */
  sideIndicators?: (Indicator & { title?: Bindable<string> })[];
  /** The line below the numbers. */
  details?: Bindable<string>;
}

/** Of groups of icons and of buttons: one for each entry of the list at the path. */
interface ListMembers {
  /** Where the list is in the data. */
  path?: string;
  /** Of the icons. "XS" by default. */
  size?: Bindable<string>;
  /** What is shown for each of its records. */
  template?: EntryTemplate;
}

export interface EntryTemplate {
  /** A record for an avatar, the source alone for a button. */
  icon?: IconSection | Bindable<string>;
  /** Of a button. */
  text?: Bindable<string>;
  /** Says more where there is a mouse. */
  tooltip?: Bindable<string>;
  /** True by default. */
  visible?: Bindable<boolean>;
  /** What a press does. */
  actions?: CardAction[];
  /** Of the options of a combo box. */
  key?: Bindable<string | number>;
  /** What the user reads. */
  title?: Bindable<string>;
}

interface InputMembers {
  /** Stands in an empty field. */
  placeholder?: Bindable<string>;
  /** Of a text area. 2 by default. */
  rows?: Bindable<number>;
  /** The option of a combo box that is set at first. It goes before the value. */
  selectedKey?: Bindable<string | number>;
  /** The options of a combo box, one for each record of the list at the path. */
  item?: { path?: string; template?: EntryTemplate };
  /** Options that don't come from data. */
  items?: EntryTemplate[];
}

interface ImageMembers {
  /** The address of the picture. */
  src?: Bindable<string>;
  /** Another picture, where the first can't be had. */
  fallbackSrc?: Bindable<string>;
  /** Describes the picture to people who don't see it. */
  alt?: Bindable<string>;
  /** As "10rem". */
  height?: Bindable<string>;
  /** How the picture fills its box, as CSS has it: "cover", "contain" or a size. */
  imageFit?: Bindable<string>;
  /** Where in the box it lies, as CSS has it. */
  imagePosition?: Bindable<string>;
  /** Whether it reaches to the edges of the card. False by default. */
  fullWidth?: boolean;
  /** Texts that lie over the picture. */
  overlay?: OverlaySection;
}

export interface OverlaySection {
  /** The line above the title. */
  supertitle?: Bindable<string>;
  /** The large line. */
  title?: Bindable<string>;
  /** The line below the title. */
  subTitle?: Bindable<string>;
  /** "Start" (by default), "Center" or "End". */
  verticalPosition?: Bindable<string>;
  /** "Start" (by default), "Center" or "End". */
  horizontalPosition?: Bindable<string>;
  /** As CSS has it. */
  textColor?: Bindable<string>;
  /** As CSS has it, such as a shadow. */
  textFilter?: Bindable<string>;
  /** Between picture and texts, as CSS has it. */
  background?: Bindable<string>;
  /** "MediumStart" indents the texts. */
  padding?: Bindable<string>;
  /** "FadeIn" lets the texts appear gradually. */
  animation?: Bindable<string>;
}
