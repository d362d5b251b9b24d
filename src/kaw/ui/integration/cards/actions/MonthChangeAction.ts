import { declareClass } from '../../../base/declareClass.ts';
import { BaseAction } from './BaseAction.ts';

/** Does nothing of its own: its listeners are its effect. */
export class MonthChangeAction extends BaseAction {
  static {
    declareClass(this, 'kaw.ui.integration.cards.actions.MonthChangeAction', {
      metadata: { library: 'kaw.ui.integration' },
    });
  }
}

export default MonthChangeAction;
