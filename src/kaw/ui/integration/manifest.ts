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
  'kaw.app'?: AppSection;
  'kaw.zt5'?: { services?: Record<string, ServiceDefinition>; [key: string]: unknown };
  'kaw.card'?: CardSection;
  [section: string]: unknown;
}

export interface AppSection {
  id?: string;
  type?: string;
  i18n?: string | object;
  dataSources?: Record<string, unknown>;
  [key: string]: unknown;
}

export interface CardSection {
  type?: string;
  /** A module relative to the card, or "module:" and the name of any module. */
  extension?: string;
  designtime?: string;
  configuration?: ConfigurationSection;
  data?: DataSection;
  actions?: CardAction[];
  header?: HeaderSection | NumericHeaderSection;
  headerPosition?: HeaderPosition;
  content?: ContentSection;
  footer?: FooterSection;
}

export interface ConfigurationSection {
  parameters?: Record<string, ParameterDefinition>;
  destinations?: Record<string, DestinationDefinition>;
  csrfTokens?: Record<string, CsrfTokenDefinition>;
  filters?: Record<string, FilterSection>;
  /** By the action type in lower case. */
  actionHandlers?: Record<string, DataRequest>;
  messages?: { noData?: NoDataSection };
  modelSizeLimit?: number;
  /** Milliseconds. */
  loadingDelay?: number;
  /** Adaptive cards: their texts may hold markdown. */
  enableMarkdown?: boolean;
  /** Component cards: what the component finds as its data. */
  componentData?: Record<string, unknown>;
  editor?: string;
  helpId?: string;
}

export interface ParameterDefinition {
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
  data?: DataSection;
}

export interface ServiceDefinition {
  factoryName?: string;
  settings?: Record<string, unknown>;
}

export interface FilterSection {
  type?: string;
  value?: unknown;
  label?: Bindable<string>;
  visible?: Bindable<boolean | string>;
  data?: DataSection;
  /** Of search and combo-box filters. */
  placeholder?: Bindable<string>;
  /** Of combo-box filters; it goes before the value. */
  selectedKey?: Bindable<string>;
  /** Of date-range filters: the options that are offered, as "lastDays". */
  options?: string[];
  /** The entries of a select or combo-box filter, unless `item` makes them from its data. */
  items?: FilterEntry[];
  item?: { path?: string; template?: FilterEntry };
}

export interface FilterEntry {
  key?: Bindable<string | number>;
  title?: Bindable<string>;
  icon?: Bindable<string>;
  additionalText?: Bindable<string>;
}

export interface NoDataSection {
  type?: string;
  size?: string;
  title?: string;
  description?: string;
}

// data

export interface DataSection {
  request?: DataRequest;
  service?: string | { name: string; parameters?: Record<string, unknown> };
  extension?: { method: string; args?: unknown[] };
  json?: unknown;
  /** Where in the data the relative bindings of the part begin. */
  path?: string;
  /** Makes the data a model of that name, which all parts of the card see. */
  name?: string;
  mockData?: DataSection;
}

export interface DataRequest {
  url?: string;
  method?: string;
  mode?: string;
  parameters?: Record<string, unknown> | FormData;
  headers?: Record<string, string>;
  withCredentials?: boolean;
  batch?: Record<string, BatchRequest>;
  dataType?: string;
  /** Seconds. */
  retryAfter?: number | string;
}

export interface BatchRequest {
  method: string;
  url: string;
  headers?: Record<string, string>;
  body?: unknown;
}

// actions

export interface CardAction {
  type?: CardActionType;
  enabled?: Bindable<boolean | string>;
  service?: string | { name: string };
  parameters?: Record<string, unknown>;
  url?: Bindable<string>;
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
  title?: Bindable<string>;
  titleMaxLines?: Bindable<number>;
  subTitle?: Bindable<string>;
  subTitleMaxLines?: Bindable<number>;
  wrappingType?: Bindable<string>;
  status?: { text?: Bindable<string> | { format: StatusFormat }; visible?: Bindable<boolean> };
  icon?: HeaderIcon;
  banner?: { text?: Bindable<string>; visible?: Bindable<boolean>; diminished?: boolean }[];
  dataTimestamp?: Bindable<string>;
  visible?: Bindable<boolean>;
  closeButton?: { visible?: boolean };
  actions?: CardAction[];
  data?: DataSection;
}

/** A text of the card, as "{0} of {1}", and what goes into it. */
export interface StatusFormat {
  translationKey: string;
  /** A text is the path of a value, as "parameters>/visibleItems". */
  parts?: Bindable<string | number>[];
}

export interface HeaderIcon {
  src?: Bindable<string>;
  initials?: Bindable<string>;
  /** Another name for the initials. */
  text?: Bindable<string>;
  alt?: Bindable<string>;
  shape?: Bindable<string>;
  backgroundColor?: Bindable<string>;
  fitType?: Bindable<string>;
  visible?: Bindable<boolean>;
}

export interface NumericHeaderSection extends HeaderSection {
  unitOfMeasurement?: Bindable<string>;
  mainIndicator?: Indicator & { trend?: Bindable<string> };
  sideIndicators?: (Indicator & { title?: Bindable<string> })[];
  sideIndicatorsAlignment?: Bindable<string>;
  details?: Bindable<string> | HeaderDetails;
  detailsMaxLines?: Bindable<number>;
  chart?: ChartSection;
}

export interface Indicator {
  number?: Bindable<string | number>;
  unit?: Bindable<string>;
  state?: Bindable<string>;
  visible?: Bindable<boolean>;
}

export interface HeaderDetails {
  text?: Bindable<string>;
  maxLines?: Bindable<number>;
  state?: Bindable<string>;
}

export interface ContentSection {
  data?: DataSection;
  actions?: CardAction[];
  maxItems?: Bindable<number | string>;
  /** The number of items to keep room for while the content loads. */
  minItems?: Bindable<number | string>;
  /** Component cards: the whole manifest, which is that of their component too. */
  componentManifest?: CardManifest;
}

export interface FooterSection {
  visible?: Bindable<boolean>;
  closeButton?: { visible?: boolean };
  paginator?: PaginatorSection;
  actionsStrip?: ActionsStripSection;
}

export type ActionsStripSection = ActionsStripItem[] | ActionsStripTemplate;

/** One item for each entry of the list at the path. */
export interface ActionsStripTemplate {
  item?: { path?: string; template?: ActionsStripItem };
}

export interface ActionsStripItem {
  /** "Link", "Label" or "ToolbarSpacer"; anything else is a button. */
  type?: string;
  text?: Bindable<string>;
  tooltip?: Bindable<string>;
  icon?: Bindable<string>;
  /** A button with an icon shows its text only in the overflow menu. */
  preferIcon?: boolean;
  buttonType?: Bindable<string>;
  ariaHasPopup?: Bindable<string>;
  visible?: Bindable<boolean>;
  overflowGroup?: Bindable<number>;
  overflowPriority?: Bindable<string>;
  actions?: CardAction[];
}

export interface PaginatorSection {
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
