/*
 * Defines a list row that shows one text and reacts like a button: it starts out active, takes no
 * part in selection, and treats the space key as the enter key.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import ActionListItemRenderer from './ActionListItemRenderer.ts';
import { ListItemBase } from './ListItemBase.ts';
import type { ListMode } from './library.ts';

/** A row that acts as a button. */
export class ActionListItem extends ListItemBase {
  static {
    declareClass(this, 'kaw.m.ActionListItem', {
      metadata: {
        library: 'kaw.m',
        properties: { text: { type: 'string', group: 'Misc', defaultValue: null } },
      },
      renderer: ActionListItemRenderer,
    });
  }

  constructor(...args: Arguments<ActionListItem>) {
    super(...args);
  }

  override init(): void {
    this.setType('Active');
  }

  /**
   * The mode is fixed here, so a selection mode set on the surrounding list adds no selection
   * control to this row.
   */
  override getMode(): ListMode {
    return 'None';
  }

  override getContentAnnouncement(): string {
    return this.getText() ?? '';
  }

  override onkawspace(event: ControlEvent): void {
    // Stops the browser from scrolling the page on space.
    event.preventDefault();
    this.onkawenter(event);
  }
}
export default ActionListItem;
