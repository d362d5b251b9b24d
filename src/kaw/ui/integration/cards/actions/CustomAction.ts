import { declareClass } from '../../../base/declareClass.ts';
import { BaseAction } from './BaseAction.ts';

/** Calls the function that a host or an extension has given the action. */
export class CustomAction extends BaseAction {
  static {
    declareClass(this, 'kaw.ui.integration.cards.actions.CustomAction', {
      metadata: { library: 'kaw.ui.integration' },
    });
  }

  override execute(): void {
    const { action } = this.getConfig();
    if (typeof action === 'function') {
      action(this.getCardInstance(), this.getSourceInstance());
    }
  }
}

export default CustomAction;
