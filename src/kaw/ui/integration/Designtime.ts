/** The base of the module that tells an editor what can be configured in a card. */
import './library.ts';
import { declareClass } from '../base/declareClass.ts';
import { ManagedObject } from '../base/ManagedObject.ts';
import type { Card } from './widgets/Card.ts';
import type { LimitedCardInterface } from './widgets/card/limitedInterface.ts';

export type DesigntimeSettings = Record<string, unknown>;

export class Designtime extends ManagedObject {
  static {
    declareClass(this, 'kaw.ui.integration.Designtime', {
      metadata: { library: 'kaw.ui.integration' },
    });
  }

  declare settings: DesigntimeSettings;
  declare _oCard: LimitedCardInterface | null;
  declare _oInternalCard: Card | null;

  constructor(settings?: DesigntimeSettings) {
    super();
    this.settings = settings ?? this.create?.() ?? {};
  }

  /** The settings of a module that is constructed without any. */
  create?(): DesigntimeSettings;

  override init(): void {
    this._oCard = null;
    this._oInternalCard = null;
  }

  override exit(): void {
    this._oCard = null;
    this._oInternalCard = null;
  }

  onCardReady(cardInterface: LimitedCardInterface, card: Card): void {
    this._oCard = cardInterface;
    this._oInternalCard = card;
  }

  getCard(): LimitedCardInterface | null {
    return this._oCard;
  }

  getSettings(): DesigntimeSettings {
    return this.settings;
  }

  /** The card hands the module out when this has settled. */
  _readyPromise(cardInterface: LimitedCardInterface, card: Card): Promise<void> {
    this.onCardReady(cardInterface, card);
    return Promise.resolve();
  }
}

export default Designtime;
