/**
 * What the native app draws: the manifest of an "updatedManifest", read as JSON. The build hands this file
 * on as `types/resolvedCard.d.ts`, so it holds types alone and imports nothing.
 */

export interface ResolvedManifest {
  'kaw.app'?: { id?: string; type?: string; [member: string]: unknown };
  'kaw.card': ResolvedCard;
  [section: string]: unknown;
}

export type ResolvedCard =
  | CardOf<'List', ListContent>
  | CardOf<'Table', TableContent>
  | CardOf<'Object', ObjectContent>
  | CardOf<'Analytical', AnalyticalContent>
  | CardOf<'Calendar', CalendarContent>
  | CardOf<'Timeline', TimelineContent>
  | CardOf<'WebPage', WebPageContent>
  /** The payload, filled with its data. */
  | CardOf<'AdaptiveCard', Record<string, unknown>>
  | CardOf<'Component', { minHeight?: string }>
  /** The image is asked for with `generateQEX`. */
  | CardOf<'Lumidra', Record<string, unknown>>
  /** A card that could not be made. */
  | CardOf<'Message', never>;

export interface CardOf<Type extends string, Content> {
  type: Type;
  header?: Header;
  headerPosition?: 'Top' | 'Bottom';
  /** An error, or that there is no data, stands in place of the content. */
  content?: Content | { message: BlockingMessage };
  footer?: Footer;
  /** Of a press on the whole card. */
  actions?: Action[];
  messageStrip?: { text: string; type: MessageType };
  configuration?: { filters?: Record<string, Filter>; [member: string]: unknown };
  extension?: string;
  designtime?: string;
}

/** A value of the data keeps its type, so a title can be a number. Where there is none, it may be absent. */
export type Shown = string | number | boolean | null;

export type State = 'None' | 'Success' | 'Warning' | 'Error' | 'Information';
export type MessageType = State | 'Loading' | 'Toast';

/** `performAction` fires it, at the path of what has these `actions`. */
export interface Action {
  type?: string;
  /** Offer none for which this is false, "false" or empty. */
  enabled?: Shown;
  parameters?: unknown;
  [member: string]: unknown;
}

export interface BlockingMessage {
  type: 'error' | 'noData';
  title: string;
  description?: string;
  /** For those who look for the cause. */
  details?: string;
  /** As "kawIllus-NoData". */
  illustrationType?: string;
  illustrationSize?: string;
  imageSrc?: string;
}

/** "kaw-icon://" and a name, or an address for `resolveUrl`. Without one, the initials are shown. */
export interface Icon {
  src?: Shown;
  alt?: Shown;
  initials?: Shown;
  text?: Shown;
  shape?: Shown;
  size?: Shown;
  fitType?: Shown;
  backgroundColor?: Shown;
  visible?: Shown;
}

// header and footer

export interface Header {
  /** "Numeric" for one with indicators. */
  type?: string;
  title?: Shown;
  titleMaxLines?: Shown;
  subTitle?: Shown;
  subTitleMaxLines?: Shown;
  wrappingType?: Shown;
  status?: { text?: Shown; visible?: Shown };
  icon?: Icon;
  banner?: { text?: Shown; visible?: Shown; diminished?: boolean }[];
  dataTimestamp?: Shown;
  visible?: Shown;
  closeButton?: { visible?: boolean };
  actions?: Action[];

  unitOfMeasurement?: Shown;
  mainIndicator?: Indicator;
  sideIndicators?: Indicator[];
  sideIndicatorsAlignment?: Shown;
  details?: Shown | { text?: Shown; maxLines?: Shown; state?: Shown };
  detailsMaxLines?: Shown;
  chart?: Record<string, unknown>;
}

export interface Indicator {
  title?: Shown;
  number?: Shown;
  unit?: Shown;
  /** "Good", "Critical", "Error" or "Neutral". */
  state?: Shown;
  /** "Up", "Down" or "None". */
  trend?: Shown;
  size?: Shown;
  visible?: Shown;
}

export interface Footer {
  visible?: Shown;
  actionsStrip?: StripItem[];
  paginator?: { pageSize: number; totalCount: number; pageIndex: number; pageCount: number };
  closeButton?: { visible: boolean; text: string; actions: Action[] };
}

export interface StripItem {
  /** "Link", "Label" or "ToolbarSpacer"; anything else is a button. */
  type?: string;
  text?: Shown;
  tooltip?: Shown;
  icon?: Shown;
  preferIcon?: boolean;
  buttonType?: Shown;
  ariaHasPopup?: Shown;
  visible?: Shown;
  overflowGroup?: Shown;
  overflowPriority?: Shown;
  actions?: Action[];
}

/** The new value goes back with `setFilterValue`, under the name by which the record has the filter. */
export interface Filter {
  /** "Select", "Search", "ComboBox" or "DateRange", in any letter case. */
  type?: string;
  label?: Shown;
  value?: unknown;
  visible?: Shown;
  placeholder?: Shown;
  selectedKey?: Shown;
  options?: string[];
  items?: Option[];
}

export interface Option {
  key?: string;
  title?: Shown;
  icon?: Shown;
  additionalText?: Shown;
}

// contents

/** Items below one heading; a list without headings is one group. */
export interface Group {
  title?: Shown;
}

export interface Status {
  value?: Shown;
  state?: Shown;
  showStateIcon?: Shown;
  customStateIcon?: Shown;
  visible?: Shown;
}

export interface Row {
  highlight?: Shown;
  highlightText?: Shown;
  actions?: Action[];
}

export interface ListContent {
  groups: (Group & { items: ListItem[] })[];
}

export interface ListItem extends Row {
  title?: Shown | Status;
  description?: Shown | Status;
  info?: Shown | Status;
  infoState?: Shown;
  icon?: Shown | Icon;
  attributes?: Status[];
  attributesLayoutType?: Shown;
  chart?: Record<string, unknown>;
  actionsStrip?: StripItem[];
}

export interface TableContent {
  headers: Cell[];
  groups: (Group & { rows: (Row & { columns: Cell[] })[] })[];
}

/** The head of a column has its `title`, a cell its `value`. */
export interface Cell extends Status {
  title?: Shown;
  width?: Shown;
  hAlign?: Shown;
  identifier?: Shown | object;
  additionalText?: Shown;
  icon?: Icon;
  progressIndicator?: { percent?: Shown; text?: Shown; state?: Shown };
  url?: Shown;
  target?: Shown;
  actions?: Action[];
}

export interface ObjectContent {
  groups: ObjectGroup[];
  /** What a Submit would send, by the ids of the fields. */
  formData?: Record<string, { type?: string; value?: unknown }>;
  actions?: Action[];
}

export interface ObjectGroup extends Group {
  titleMaxLines?: Shown;
  visible?: Shown;
  alignment?: string;
  labelWrapping?: Shown;
  items: ObjectItem[];
}

/** Which of the members there are depends on the type; docs/cards.md lists the types. */
export interface ObjectItem extends Omit<Status, 'value'> {
  type?: string;
  label?: Shown;
  showColon?: Shown;
  labelWrapping?: Shown;
  value?: unknown;
  icon?: Icon;
  tooltip?: Shown;
  actions?: Action[];
  maxLines?: Shown;

  /** Of a field: what `updateForm` is called with. */
  id?: string;
  placeholder?: Shown;
  rows?: Shown;
  selectedKey?: Shown;
  validations?: Record<string, unknown>[];
  valueState?: { type: string; message: string };
  /** What is wrong with the field, once the user is to know. */
  messageText?: string;
  messageType?: 'Error' | 'Warning';

  /** The options of a combo box, or the icons or buttons of a group. */
  items?: (Omit<Option, 'icon'> & {
    icon?: Shown | Icon;
    text?: Shown;
    tooltip?: Shown;
    visible?: Shown;
    actions?: Action[];
  })[];
  size?: Shown;

  url?: Shown;
  target?: Shown;
  emailSubject?: Shown;

  mainIndicator?: Indicator;
  sideIndicators?: Indicator[];
  details?: Shown;
  maxValue?: Shown;
  visualMode?: Shown;

  src?: Shown;
  fallbackSrc?: Shown;
  alt?: Shown;
  height?: Shown;
  imageFit?: Shown;
  imagePosition?: Shown;
  fullWidth?: boolean;
  overlay?: Record<string, unknown>;
}

/** The chart itself is asked for with `generateSvg`. */
export interface AnalyticalContent {
  chartType?: string;
  actionableArea?: string;
  popover?: { active?: boolean; actionsStrip?: StripItem[] };
  minHeight?: string;
  actions?: Action[];
  [member: string]: unknown;
}

/** Dates are ISO 8601 texts in universal time. */
export interface CalendarContent {
  date?: string;
  items: (Dates & { title?: Shown; text?: Shown; icon?: Icon; actions?: Action[] })[];
  specialDates: (Dates & { secondaryType?: Shown; color?: Shown; tooltip?: Shown })[];
  legendItems: { text?: Shown; type?: Shown }[];
  maxItems?: Shown;
  maxLegendItems?: Shown;
  noItemsText?: Shown;
  /** Where the day has more items than `maxItems`. */
  moreItems?: { actions?: Action[] };
}

export interface Dates {
  startDate?: string;
  endDate?: string;
  /** "Type01" to "Type20". */
  type?: Shown;
}

export interface TimelineContent {
  items: {
    dateTime?: { value?: Shown };
    title?: { value?: Shown };
    description?: { value?: Shown };
    owner?: { value?: Shown };
    ownerImage?: { value?: Shown };
    icon?: Icon;
    actions?: Action[];
  }[];
}

export interface WebPageContent {
  /** For `resolveUrl`. */
  src?: string;
  minHeight?: string;
  sandbox?: string;
  omitSandbox?: true;
  allow?: string;
  allowFullscreen: boolean;
}
