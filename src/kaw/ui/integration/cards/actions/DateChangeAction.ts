import { declareClass } from '../../../base/declareClass.ts';
import { BaseAction } from './BaseAction.ts';

/** Does nothing of its own: its listeners are its effect. */
export class DateChangeAction extends BaseAction {
  static {
    declareClass(this, 'kaw.ui.integration.cards.actions.DateChangeAction', {
      metadata: { library: 'kaw.ui.integration' },
    });
  }
}

export default DateChangeAction;
