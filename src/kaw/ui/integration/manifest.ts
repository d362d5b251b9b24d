/**
 * The shape of a card manifest. Content types and filters extend these records for their sections.
 * One type serves a section as it is written and as it is parsed: see `Bindable`.
 */
import type { HeaderPosition } from '../../f/library.ts';
import type { PropertyBindingInfo } from '../base/bindingRecords.ts';
import type { BindingText } from '../base/declared.ts';
import type { Control } from '../core/Control.ts';
import type { ChartSection } from './controls/microchart/sections.ts';
import type { CardActionType, CardDataMode } from './library.ts';
import type { Card } from './widgets/Card.ts';

/** A value, a text with bindings, or the binding info that such a text has been parsed into. */
export type Bindable<Value> = Value | BindingText | PropertyBindingInfo;

export interface CardManifest {
  /** Names the card, and the file with its texts. */
  'kaw.app'?: AppSection;
  /** The services that extensions of the framework provide. */
  'kaw.zt5'?: { services?: Record<string, ServiceDefinition>; [key: string]: unknown };
  /** The card itself. */
  'kaw.card'?: CardSection;
  [section: string]: unknown;
}

export interface AppSection {
  /** Identifies the card, as "my.orders". */
  id?: string;
  /** "card", or "component" for a component card. */
  type?: string;
  /** The card's file of texts, relative to the manifest. */
  i18n?: string | object;
  /** Services by name, which texts reach as "{{dataSources.<name>.uri}}" and component cards as models. */
  dataSources?: Record<string, unknown>;
  [key: string]: unknown;
}

export interface CardSection {
  /** What the content is. It decides which keys that has. */
  type?: string;
  /** A module relative to the card, or "module:" and the name of any module. */
  extension?: string;
  /** A module beside the manifest that describes the card to an editor. */
  designtime?: string;
  /** What the parts of the card share: parameters, filters, destinations. */
  configuration?: ConfigurationSection;
  /** Data that all parts can show. */
  data?: DataSection;
  /** What a press on the card does. */
  actions?: CardAction[];
  /** Title, icon, and numbers. */
  header?: HeaderSection | NumericHeaderSection;
  /** Above or below the content. "Top" by default. */
  headerPosition?: HeaderPosition;
  /** What the card shows, by its type. */
  content?: ContentSection;
  /** Buttons, links, and the pages of a long content. */
  footer?: FooterSection;
}

export interface ConfigurationSection {
  /** Values by name, which texts show as "{{parameters.<name>}}" or "{parameters>/<name>/value}". */
  parameters?: Record<string, ParameterDefinition>;
  /** Addresses that the app knows, by name: "{{destinations.<name>}}". */
  destinations?: Record<string, DestinationDefinition>;
  /** How tokens against forged requests are fetched: "{{csrfTokens.<name>}}". */
  csrfTokens?: Record<string, CsrfTokenDefinition>;
  /** What the user can narrow the data by: "{filters>/<name>/value}". */
  filters?: Record<string, FilterSection>;
  /** By the action type in lower case. */
  actionHandlers?: Record<string, DataRequest>;
  /** Texts of the card's own for what can happen. */
  messages?: { noData?: NoDataSection };
  /** The number of entries of a list that are shown at most. 1000 by default. */
  modelSizeLimit?: number;
  /** Milliseconds. */
  loadingDelay?: number;
  /** Adaptive cards: their texts may hold markdown. */
  enableMarkdown?: boolean;
  /** Component cards: what the component finds as its data. */
  componentData?: Record<string, unknown>;
  /** A module that lets a host edit the card. */
  editor?: string;
  /** The card's name in a host's help. */
  helpId?: string;
}

export interface ParameterDefinition {
  /** What the parameter stands for, unless the host gives another value. */
  value?: unknown;
  [key: string]: unknown;
}

export interface DestinationDefinition {
  /** What the host knows the destination by. */
  name?: string;
  /** Serves where the host doesn't know it. */
  defaultUrl?: string;
}

export interface CsrfTokenDefinition {
  /** The request that fetches the token, from the header "X-CSRF-Token" or from its `path`. */
  data?: DataSection;
}

export interface ServiceDefinition {
  /** The service that is made, as the host has registered it. */
  factoryName?: string;
  /** What the service is made with. */
  settings?: Record<string, unknown>;
}

export interface FilterSection {
  /** "Select", "Search", "ComboBox" or "DateRange". "Select" by default. */
  type?: string;
  /** What is set at first: a key, a text, or a date range. */
  value?: unknown;
  /** Names the filter for people who don't see it. */
  label?: Bindable<string>;
  /** True by default. */
  visible?: Bindable<boolean | string>;
  /** Where the entries come from. */
  data?: DataSection;
  /** Of search and combo-box filters. */
  placeholder?: Bindable<string>;
  /** Of combo-box filters; it goes before the value. */
  selectedKey?: Bindable<string>;
  /** Of date-range filters: the options that are offered, as "lastDays". */
  options?: string[];
  /** The entries of a select or combo-box filter, unless `item` makes them from its data. */
  items?: FilterEntry[];
  /** One entry for each record of the list at the path. */
  item?: { path?: string; template?: FilterEntry };
}

export interface FilterEntry {
  /** What requests get when the entry is picked. */
  key?: Bindable<string | number>;
  /** What the user reads. */
  title?: Bindable<string>;
  /** Stands before the title. */
  icon?: Bindable<string>;
  /** Stands behind the title. */
  additionalText?: Bindable<string>;
}

export interface NoDataSection {
  /** The illustration, as "kawIllus-NoData". */
  type?: string;
  /** The size of the illustration: "Auto" (by default), "Base", "Dot", "Spot", "Dialog" or "Scene". */
  size?: string;
  /** Says that there is nothing to show. */
  title?: string;
  /** Says what the user can do. */
  description?: string;
}

// data

export interface DataSection {
  /** Asks a server. */
  request?: DataRequest;
  /** Asks a service of the host, by its name. */
  service?: string | { name: string; parameters?: Record<string, unknown> };
  /** Calls a method of the card's extension. */
  extension?: { method: string; args?: unknown[] };
  /** The data itself. */
  json?: unknown;
  /** Where in the data the relative bindings of the part begin. */
  path?: string;
  /** Makes the data a model of that name, which all parts of the card see. */
  name?: string;
  /** Takes the place of this data while a host previews the card. */
  mockData?: DataSection;
}

export interface DataRequest {
  /** The address, absolute or relative to the manifest. */
  url?: string;
  /** "GET" by default. */
  method?: string;
  /** "cors" (by default), "no-cors" or "same-origin". */
  mode?: string;
  /** Go into the query, or into the body, as the method has it. */
  parameters?: Record<string, unknown> | FormData;
  /** By their names. */
  headers?: Record<string, string>;
  /** Whether a cross-origin request takes along who the user is. False by default. */
  withCredentials?: boolean;
  /** Named requests that go out as one. Each answer is the member of that name in the data. */
  batch?: Record<string, BatchRequest>;
  /** Has no effect: the answer says itself what it is. */
  dataType?: string;
  /** Seconds. */
  retryAfter?: number | string;
}

export interface BatchRequest {
  /** As "GET". */
  method: string;
  /** Relative to that of the batch. */
  url: string;
  /** By their names. */
  headers?: Record<string, string>;
  /** Goes out as JSON. */
  body?: unknown;
}

// actions

export interface CardAction {
  /** What happens. Without it, nothing does. */
  type?: CardActionType;
  /** Whether it can be pressed. True by default. */
  enabled?: Bindable<boolean | string>;
  /** The host's service that is asked in place of the app, by its name. */
  service?: string | { name: string };
  /** What it takes: "url" and "target" for "Navigation", "manifest", "data" and "parameters" for "ShowCard". */
  parameters?: Record<string, unknown>;
  /** An older place for `parameters.url`. */
  url?: Bindable<string>;
  /** An older place for `parameters.target`. */
  target?: Bindable<string>;
  /** What a custom action calls. */
  action?: (card: Card, source: Control) => void;
}

type MenuState = boolean | ((card: Card) => boolean | Promise<boolean>);

/** An entry that a host or an extension adds to the menu of the header. */
export interface CardMenuAction extends Omit<CardAction, 'enabled'> {
  text?: string;
  icon?: string;
  tooltip?: string;
  startsSection?: boolean;
  enabled?: MenuState;
  visible?: MenuState;
  actions?: CardMenuAction[];
}

/** The parameters of an action that opens another card. */
export interface ChildCardSettings {
  /** The manifest, or its URL relative to the opener. */
  manifest?: CardManifest | string;
  baseUrl?: string | null;
  /** Data by the name of the model that the child finds it in. */
  data?: Record<string, object>;
  parameters?: Record<string, unknown> | null;
  dataMode?: CardDataMode;
  showCloseButton?: boolean;
}

// parts

export interface HeaderSection {
  /** "Numeric", in any letter case, or else the default header. */
  type?: string;
  /** The first line. */
  title?: Bindable<string>;
  /** 3 by default. */
  titleMaxLines?: Bindable<number>;
  /** The line below the title. */
  subTitle?: Bindable<string>;
  /** 2 by default. */
  subTitleMaxLines?: Bindable<number>;
  /** "Hyphenated" divides long words. "Normal" by default. */
  wrappingType?: Bindable<string>;
  /** A short text at the end of the title's line, such as "4 of 20". */
  status?: { text?: Bindable<string> | { format: StatusFormat }; visible?: Bindable<boolean> };
  /** A picture or initials before the title. */
  icon?: HeaderIcon;
  /** Up to two lines above the title. One that is `diminished` stands back. */
  banner?: { text?: Bindable<string>; visible?: Bindable<boolean>; diminished?: boolean }[];
  /** When the data was read, as an ISO text. Shown as "5 minutes ago". */
  dataTimestamp?: Bindable<string>;
  /** True by default. */
  visible?: Bindable<boolean>;
  /** Whether a card in a dialog can be closed here. */
  closeButton?: { visible?: boolean };
  /** What a press on the header does. */
  actions?: CardAction[];
  /** Data of the header's own. */
  data?: DataSection;
}

/** A text of the card, as "{0} of {1}", and what goes into it. */
export interface StatusFormat {
  /** The text's key in the card's file of texts. */
  translationKey: string;
  /** A text is the path of a value, as "parameters>/visibleItems". */
  parts?: Bindable<string | number>[];
}

export interface HeaderIcon {
  /** "kaw-icon://" and the name of an icon, or the address of a picture. */
  src?: Bindable<string>;
  /** One or two letters, shown where there is no picture. */
  initials?: Bindable<string>;
  /** Another name for the initials. */
  text?: Bindable<string>;
  /** Describes the picture to people who don't see it. */
  alt?: Bindable<string>;
  /** "Circle" (by default) or "Square". */
  shape?: Bindable<string>;
  /** "Accent1" to "Accent10", "Placeholder", "Random" or "Transparent". */
  backgroundColor?: Bindable<string>;
  /** "Cover" (by default) fills the shape, "Contain" shows the whole picture. */
  fitType?: Bindable<string>;
  /** True by default. */
  visible?: Bindable<boolean>;
}

export interface NumericHeaderSection extends HeaderSection {
  /** Stands beside the subtitle, as "EUR". */
  unitOfMeasurement?: Bindable<string>;
  /** The large number. */
  mainIndicator?: Indicator & { trend?: Bindable<string> };
  /** Smaller numbers beside it, each with a title. */
  sideIndicators?: (Indicator & { title?: Bindable<string> })[];
  /** "Begin" (by default) or "End". */
  sideIndicatorsAlignment?: Bindable<string>;
  /** The line below the numbers. */
  details?: Bindable<string> | HeaderDetails;
  /** 1 by default. */
  detailsMaxLines?: Bindable<number>;
  /** A micro chart, where the app has a library that draws these. */
  chart?: ChartSection;
}

export interface Indicator {
  /** The number, or a text that has been formatted. */
  number?: Bindable<string | number>;
  /** Behind the number, as "K" or "%". */
  unit?: Bindable<string>;
  /** "Good", "Critical", "Error" or "Neutral" (by default). */
  state?: Bindable<string>;
  /** True by default. */
  visible?: Bindable<boolean>;
}

export interface HeaderDetails {
  /** The text itself. */
  text?: Bindable<string>;
  /** 1 by default. */
  maxLines?: Bindable<number>;
  /** "None" (by default), "Success", "Warning", "Error" or "Information". */
  state?: Bindable<string>;
}

export interface ContentSection {
  /** Data of the content's own. */
  data?: DataSection;
  /** What a press on the content does. */
  actions?: CardAction[];
  /** The number of items that are shown at most. */
  maxItems?: Bindable<number | string>;
  /** The number of items to keep room for while the content loads. */
  minItems?: Bindable<number | string>;
  /** Component cards: the whole manifest, which is that of their component too. */
  componentManifest?: CardManifest;
}

export interface FooterSection {
  /** True by default. */
  visible?: Bindable<boolean>;
  /** Whether a card in a dialog can be closed here. */
  closeButton?: { visible?: boolean };
  /** Shows the items in pages. */
  paginator?: PaginatorSection;
  /** Buttons, links and labels: the items themselves, or one for each record of a list. */
  actionsStrip?: ActionsStripSection;
}

export type ActionsStripSection = ActionsStripItem[] | ActionsStripTemplate;

/** One item for each entry of the list at the path. */
export interface ActionsStripTemplate {
  /** The path of the list, and what is shown for each of its records. */
  item?: { path?: string; template?: ActionsStripItem };
}

export interface ActionsStripItem {
  /** "Link", "Label" or "ToolbarSpacer"; anything else is a button. */
  type?: string;
  /** What is written on it. */
  text?: Bindable<string>;
  /** Says more where there is a mouse. */
  tooltip?: Bindable<string>;
  /** "kaw-icon://" and the name of an icon. */
  icon?: Bindable<string>;
  /** A button with an icon shows its text only in the overflow menu. */
  preferIcon?: boolean;
  /** "Default", "Emphasized", "Transparent", "Accept", "Reject" or "Attention". */
  buttonType?: Bindable<string>;
  /** What a press opens, for people who don't see it: "Dialog", "Menu" or "ListBox". */
  ariaHasPopup?: Bindable<string>;
  /** True by default. */
  visible?: Bindable<boolean>;
  /** Items with the same number move to the overflow menu together. */
  overflowGroup?: Bindable<number>;
  /** "AlwaysOverflow", "Low", "High" (by default) or "NeverOverflow". */
  overflowPriority?: Bindable<string>;
  /** What a press does. */
  actions?: CardAction[];
}

export interface PaginatorSection {
  /** The number of items on a page. */
  pageSize?: Bindable<number | string>;
  /** Given where the server sends one page at a time. */
  totalCount?: Bindable<number | string>;
}

// what the native app draws from

/** What a part of a card shows, as plain JSON. */
export type StaticConfiguration = Record<string, unknown>;

export interface ResolvedManifest {
  'kaw.app'?: AppSection;
  'kaw.card': ResolvedCard;
  [section: string]: unknown;
}

export interface ResolvedCard {
  type?: string;
  header?: StaticConfiguration;
  /** A blocking message stands alone under `message`. */
  content?: StaticConfiguration;
  footer?: StaticConfiguration;
  configuration?: StaticConfiguration;
  messageStrip?: { text: string; type: string };
  [key: string]: unknown;
}
