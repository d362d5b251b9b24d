/**
 * What the native app may call, and what it is told. The build hands this file on as
 * `types/bridge.d.ts`, so it holds types alone and imports nothing.
 */

/** The members of `BridgedResource` once "zt5Booted" has come. A card is named by the app's own id. */
export interface Operations {
  /**
   * Makes the card, or gives it a new manifest: a record, its JSON text, or its URL. The answer is an
   * "updatedManifest", and another follows whenever the card changes.
   */
  refreshCard(cardId: string, manifest: Manifest | string, options?: RefreshOptions): void;
  /** Ends the card and its child cards. Nothing more is told of them. */
  destroyCard(cardId: string): void;

  /**
   * The path leads to what has `actions` in the resolved manifest: "/kaw.card/content/groups/0/items/2".
   * All of them are fired: to heed their `enabled` is up to the app.
   */
  performAction(cardId: string, actionPath: string): void;
  /** The key of an entry, or the text of a search. A date range can't be set. */
  setFilterValue(cardId: string, filterId: string, value: string): void;
  /** What the user has entered into one field of an object card. */
  updateForm(cardId: string, fieldId: string, input: FormInput): void;
  /** A text is read as in ISO 8601; a date alone is that day in the configured zone. */
  setCalendarDate(cardId: string, date: Date | string): void;
  /** Closes the card's message strip. */
  hideMessage(cardId: string): void;

  /** Asks for the chart of an analytical card. The answer is an "updatedSVG" or an "errorSVG". */
  generateSvg(...request: ImageRequest): void;
  /** Makes the analytics service's widget ready for a tenant, named by its https URL. */
  prepareQEX(destination: string): void;
  /** Asks for the image of a "Lumidra" card's widget. The summary follows it as a "widgetSummary". */
  generateQEX(...request: WidgetRequest): void;

  /** The real URL of a resource, such as an icon, that a resolved manifest names. */
  resolveUrl(url: string): string;
  setLogLevel(level: 'TRACE' | 'DEBUG' | 'INFO' | 'WARN' | 'ERROR'): void;
}

/** By name, the payloads of `Integration.sendEvent`. */
export interface NativeEvents {
  zt5Booted: null;
  /** `manifest` is JSON text. A failure is in its `content.message`. */
  updatedManifest: { cardId: string; manifest: string; hostActions: never[] };
  /** An action has opened a child card. Its manifest follows under the new id. */
  showCard: { cardId: string; openerId: string };
  /** The card stays until the app destroys it. */
  hideCard: { cardId: string; openerId: string | undefined };
  updatedSVG: { cardId: string; key: string; svg: string; isWidget: boolean };
  errorSVG: { cardId: string; key: string; message: string; isWidget: boolean };
  /** A success has no message. */
  qexPrepareCompleted: { success: boolean; message?: string };
  widgetSummary: { cardId: string; summary: string };
}

export interface Manifest {
  'kaw.app'?: { id?: string; [member: string]: unknown };
  'kaw.card'?: object;
  [section: string]: unknown;
}

export interface RefreshOptions {
  /** The card works, but the app gets no "updatedManifest" for it. */
  noNotify?: boolean;
}

/** The key of a field with entries, the value of any other. */
export interface FormInput {
  key?: string;
  value?: unknown;
}

/**
 * The key comes back with the answer. The styles are theme parameters that lie over the scheme's, in
 * place of the app's standing ones.
 */
export type ImageRequest = [
  cardId: string,
  width: number,
  height: number,
  scheme: 'light' | 'dark' | null,
  key: string,
  styles?: Record<string, string> | null,
];

export type WidgetRequest = [...ImageRequest, enableWidgetSummary?: boolean, remember?: boolean];
