import { declareClass } from '../../../base/declareClass.ts';
import type { Arguments } from '../../../base/declared.ts';
import { ManagedObject } from '../../../base/ManagedObject.ts';
import { Element } from '../../../core/Element.ts';
import type { CardAction } from '../../manifest.ts';
import BindingResolver from '../../util/BindingResolver.ts';
import type { Card } from '../../widgets/Card.ts';

/** Performs one firing of an action that nobody has stopped, and is destroyed right after. */
export class BaseAction extends ManagedObject {
  static {
    declareClass(this, 'kaw.ui.integration.cards.actions.BaseAction', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          /** The action as the manifest has it. */
          config: { type: 'object' },
          /** Its parameters, resolved. */
          parameters: { type: 'object' },
          /** What the card's configuration says for all actions of the type. */
          actionHandler: { type: 'object' },
        },
        associations: {
          card: { type: 'kaw.ui.integration.widgets.Card' },
          source: { type: 'kaw.ui.core.Element' },
        },
      },
    });
  }

  constructor(...args: Arguments<BaseAction>) {
    super(...args);
  }

  execute(): void {}

  getResolvedConfig(): CardAction {
    const source = this.getSourceInstance();
    return BindingResolver.resolveData(
      this.getConfig(),
      source,
      source?.getBindingContext()?.getPath(),
    );
  }

  /** A listener of the action may have destroyed the card, and so the source. */
  getCardInstance(): Card | undefined {
    return Element.getElementById(this.getCard());
  }

  getSourceInstance(): Element | undefined {
    return Element.getElementById(this.getSource());
  }
}

export default BaseAction;
