import './library.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Element } from '../core/Element.ts';

/** An entry that is added to the menu of a card's header while the card runs. The menu follows its changes. */
export class ActionDefinition extends Element {
  static {
    declareClass(this, 'kaw.ui.integration.ActionDefinition', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          type: { type: 'kaw.ui.integration.CardActionType', defaultValue: 'Custom' },
          parameters: { type: 'object', defaultValue: null },
          text: { type: 'string', defaultValue: '' },
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          enabled: { type: 'boolean', defaultValue: true },
          visible: { type: 'boolean', defaultValue: true },
          /** A separator stands before it. */
          startsSection: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          /** With these, it opens a submenu and is no action itself. */
          actionDefinitions: {
            type: 'kaw.ui.integration.ActionDefinition',
            multiple: true,
            singularName: 'actionDefinition',
          },
        },
        associations: { _menuItem: { type: 'kaw.m.MenuItem', visibility: 'hidden' } },
        events: {
          /** What a custom action does, unless extension, card or host has stopped it. */
          press: {},
        },
      },
    });
  }

  constructor(...args: Arguments<ActionDefinition>) {
    super(...args);
  }
}

export default ActionDefinition;
