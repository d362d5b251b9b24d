/*
 * Defines a list row whose content is whatever controls the application puts in, and works out the
 * text that announces it: the given description or, without one, the texts of the controls.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import CustomListItemRenderer from './CustomListItemRenderer.ts';
import { ListItemBase } from './ListItemBase.ts';

/** A row that holds any controls. */
export class CustomListItem extends ListItemBase {
  static {
    declareClass(this, 'kaw.m.CustomListItem', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** What screen readers say in place of the content. */
          accDescription: { type: 'string', group: 'Behavior', defaultValue: '' },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'content',
            bindable: true,
          },
        },
      },
      renderer: CustomListItemRenderer,
    });
  }

  constructor(...args: Arguments<CustomListItem>) {
    super(...args);
  }

  setAccDescription(text: string | null | undefined): this {
    // The description isn't part of the rendered content but is read when the row is announced, so
    // a change needs no new rendering.
    return this.setProperty('accDescription', text, true);
  }

  override getContentAnnouncement(): string {
    // A function, so that the controls are asked for their texts only when there is no
    // description. Texts "A" and "B" give "A B"; an empty first text leaves " B", which is trimmed
    // to "B".
    const texts = () =>
      this.getContent().map((control) => ListItemBase.getAccessibilityText(control));
    return this.getAccDescription() || texts().join(' ').trim();
  }
}
export default CustomListItem;
