/**
 * The shape of a card manifest. Content types and filters extend these records for their sections.
 * One type serves a section as it is written and as it is parsed: see `Bindable`.
 */
import type { HeaderPosition } from '../../f/library.ts';
import type { PropertyBindingInfo } from '../base/bindingRecords.ts';
import type { BindingText } from '../base/declared.ts';
import type { Control } from '../core/Control.ts';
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
  header?: HeaderSection;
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
  visible?: Bindable<boolean>;
  data?: DataSection;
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
  subTitle?: Bindable<string>;
  visible?: Bindable<boolean>;
  closeButton?: { visible?: boolean };
  actions?: CardAction[];
  data?: DataSection;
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
  actionsStrip?: object[];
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
