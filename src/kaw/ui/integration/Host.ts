/**
 * How cards reach the application that embeds them. As it is, a host sends requests to the platform
 * and lets every action through; a subclass adds the hooks that it wants.
 */
import './library.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Element } from '../core/Element.ts';
import type { CardMenuAction, CsrfTokenDefinition, DataRequest, DataSection } from './manifest.ts';
import type { Card } from './widgets/Card.ts';

export interface OutgoingRequest {
  url: string;
  options: RequestInit;
}

/** As much of a response as cards read. */
export interface HostResponse {
  readonly ok: boolean;
  readonly status: number;
  readonly statusText: string;
  readonly headers: { get(name: string): string | null };
  text(): Promise<string>;
}

type MaybeLater<Value> = Value | Promise<Value>;

export class Host extends Element {
  static {
    declareClass(this, 'kaw.ui.integration.Host', {
      metadata: {
        library: 'kaw.ui.integration',
        events: {
          /** Offered each action after the extension and the card. Preventing it stops the action. */
          action: {
            allowPreventDefault: true,
            parameters: {
              type: { type: 'kaw.ui.integration.CardActionType' },
              card: { type: 'kaw.ui.integration.widgets.Card' },
              actionSource: { type: 'kaw.ui.core.Element' },
              parameters: { type: 'object' },
              formData: { type: 'object' },
            },
          },
        },
      },
    });
  }

  declare bUseExperimentalCaching: boolean | undefined;

  constructor(...args: Arguments<Host>) {
    super(...args);
  }

  /** All requests of the host's cards come through here, unless an extension serves them. */
  fetch(
    url: string,
    options: RequestInit,
    _request?: DataRequest,
    _card?: Card,
  ): Promise<HostResponse> {
    return fetch(url, options);
  }

  /** What the header menu of each card begins with. */
  getActions(): CardMenuAction[] | undefined {
    return undefined;
  }

  /**
   * Not told where the request leads, which `modifyRequest` is. So of what is added here, a server that
   * only data names gets no login.
   */
  modifyRequestHeaders?(
    headers: Record<string, string>,
    section: DataSection,
    card: Card,
  ): Record<string, string>;

  modifyRequest?(request: OutgoingRequest, section: DataSection, card: Card): OutgoingRequest;

  /** In place of the dialog that a child card would open in. */
  onShowCard?(card: Card, parameters: Record<string, unknown>): void;

  /** In place of closing the card: the host decides what becomes of it. */
  onHideCard?(card: Card): void;

  /** The value of a path, without its leading slash, in the model "context". */
  getContextValue?(path: string): unknown;

  /** The URL of a destination. Without one, the default URL of the manifest serves. */
  resolveDestination?(name: string, card: Card): MaybeLater<string | null | undefined>;

  /**
   * Of a host that gives each card URLs of its own: the one that such a URL stands for. Empty for one
   * that the host has not given.
   */
  getRealUrl?(url: string): string;

  /** True of a host that draws each card itself, from its resolved manifest. */
  drawsCards?(): boolean;

  /** A token that spares the card its own request for one. */
  getCsrfToken?(definition: CsrfTokenDefinition): MaybeLater<string | null | undefined>;

  getLumidraWidgetSrc?(): string | undefined;
}

export default Host;
