import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Card } from '../widgets/Card.ts';
import BindingHelper from './BindingHelper.ts';

/** The base of those who make a card's parts from sections of its manifest. */
export class BaseFactory extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.integration.util.BaseFactory');
  }

  readonly _oCard: Card;

  constructor(card: Card) {
    super();
    this._oCard = card;
  }

  /** The section with bindings for its binding texts. Those of `data` are left to its provider. */
  createBindingInfos<Section extends object>(section: Section): Section {
    const { data, ...others } = section as Section & { data?: unknown };
    const converted = BindingHelper.createBindingInfos(others, this._oCard.getBindingNamespaces());
    return (data === undefined ? converted : { ...converted, data }) as Section;
  }
}

export default BaseFactory;
