import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Element } from '../ui/core/Element.ts';
import type { Button } from './Button.ts';
import type { ColumnHeaderPopover } from './ColumnHeaderPopover.ts';
import './library.ts';

/** The base of what the popover of a column header offers. */
export class ColumnPopoverItem extends Element {
  static {
    declareClass(this, 'kaw.m.ColumnPopoverItem', {
      metadata: {
        abstract: true,
        library: 'kaw.m',
        properties: { visible: { type: 'boolean', group: 'Misc', defaultValue: true } },
      },
    });
  }

  constructor(...args: Arguments<ColumnPopoverItem>) {
    super(...args);
  }

  /** The button that stands for the item. It belongs to the popover, as does any content added there. */
  _createButton(_id: string, _owner: ColumnHeaderPopover): Button {
    throw new Error(
      'Abstract function _create Button must be implemented in your Item (that extends this abstract object).',
    );
  }
}

export default ColumnPopoverItem;
