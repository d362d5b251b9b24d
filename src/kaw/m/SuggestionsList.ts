/*
 * Defines a list control that has no items of its own. It finds a field through the id in its
 * `parentInput` association and asks that field for the items at each call, so the list keeps no
 * copy that could grow stale. The renderer reads the search value from the same field.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import { Element } from '../ui/core/Element.ts';
import type { SuggestionItem } from './SuggestionItem.ts';
import SuggestionsListRenderer from './SuggestionsListRenderer.ts';
import './library.ts';

/**
 * Both methods are optional, since the association admits controls that lack them; callers must
 * use `?.` and a fallback.
 */
interface SuggestingField extends Element {
  getSuggestionItems?(): SuggestionItem[];
  getValue?(): string;
}

/** Shows the suggestion items of a search field as options. They stay the field's. */
export class SuggestionsList extends Control {
  static {
    declareClass(this, 'kaw.m.SuggestionsList', {
      metadata: {
        library: 'kaw.m',
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: 'auto' },
          maxWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
          selectedItemIndex: { type: 'int', defaultValue: -1 },
        },
        associations: { parentInput: { type: 'kaw.ui.core.Control', multiple: false } },
      },
      renderer: SuggestionsListRenderer,
    });
  }

  constructor(...args: Arguments<SuggestionsList>) {
    super(...args);
  }

  /**
   * Gives an empty array where no field is found or the field offers no items.
   */
  getItems(): SuggestionItem[] {
    return this._getField()?.getSuggestionItems?.() ?? [];
  }

  _getField(): SuggestingField | undefined {
    return Element.getElementById(this.getParentInput());
  }
}
export default SuggestionsList;
