/**
 * The base of the one module of code that a card may bring along. It can offer formatters and menu
 * actions, stop actions, serve requests and replace error messages.
 */
import './library.ts';
import Log from '../../base/Log.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { ManagedObject } from '../base/ManagedObject.ts';
import type { BlockingMessageSettings } from './controls/BlockingMessage.ts';
import type { HostResponse } from './Host.ts';
import type { CardMenuAction, DataRequest } from './manifest.ts';
import type { Card } from './widgets/Card.ts';
import type { LimitedCardInterface } from './widgets/card/limitedInterface.ts';

export type Formatters = Record<string, (...values: never[]) => unknown>;

export class Extension extends ManagedObject {
  static {
    declareClass(this, 'kaw.ui.integration.Extension', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          /** Entries of the header menu, after the host's. Action definitions are the newer way. */
          actions: { type: 'object[]', deprecated: true },
          /** Bindings call them as "extension.formatters.name". */
          formatters: { type: 'object' },
        },
        events: {
          /** Offered each action first. Preventing it stops the action. */
          action: {
            allowPreventDefault: true,
            parameters: {
              type: { type: 'kaw.ui.integration.CardActionType' },
              card: { type: 'kaw.ui.integration.widgets.Card' },
              actionConfig: { type: 'object' },
              actionSource: { type: 'kaw.ui.core.Element' },
              parameters: { type: 'object' },
              formData: { type: 'object' },
            },
          },
        },
      },
    });
  }

  declare _oCard: Card | null;
  declare _oCardInterface: LimitedCardInterface | null;

  constructor(...args: Arguments<Extension>) {
    super(...args);
  }

  override init(): void {
    this._setCard(null, null);
  }

  override exit(): void {
    this._setCard(null, null);
  }

  setActions(actions: CardMenuAction[] | null | undefined): this {
    this.setProperty('actions', actions);
    this._oCard?._refreshActionsMenu();
    return this;
  }

  /** Belongs into `init`: bindings that have been made don't see later formatters. */
  setFormatters(formatters: Formatters | null | undefined): this {
    this.setProperty('formatters', formatters);
    const card = this._oCard;
    if (card && (!card._processing.isManifestPending() || card.getExtension() !== this)) {
      Log.error(
        'Extension formatters must be set before the initialization of the card. Do this inside Extension#init().',
      );
    }
    return this;
  }

  /** The card as extensions see it; none yet while `init` runs. */
  getCard(): LimitedCardInterface | null {
    return this._oCardInterface ?? null;
  }

  /** The card can serve requests now, and is about to build its parts. */
  onCardReady(): void {}

  /** Contents wait for this before they apply their configuration. */
  loadDependencies(): Promise<unknown> {
    return Promise.resolve();
  }

  /** Every request of the card comes through here. */
  fetch(url: string, options: RequestInit, request?: DataRequest): Promise<HostResponse> {
    const card = this._oCard ?? undefined;
    const host = card?.getHostInstance();
    return host ? host.fetch(url, options, request, card) : fetch(url, options);
  }

  /** The message to show in place of the card's own for an error; the response if there is one. */
  overrideBlockingMessage(_response?: HostResponse): BlockingMessageSettings | null {
    return null;
  }

  _setCard(card: Card | null, cardInterface: LimitedCardInterface | null): void {
    this._oCard = card;
    this._oCardInterface = cardInterface;
  }
}

export default Extension;
