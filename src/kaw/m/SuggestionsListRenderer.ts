/*
 * Writes a listbox and lets each suggestion item write its own option into it, with the field's
 * value as the text to mark.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { SuggestionsList } from './SuggestionsList.ts';

const SuggestionsListRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, list: SuggestionsList): void {
    const searchValue = list._getField()?.getValue?.() ?? '';

    rm.openStart('ul', list).class('kawMSuL').class('kawMSelectList');
    rm.style('width', list.getWidth()).style('max-width', list.getMaxWidth());
    rm.accessibilityState({ role: 'listbox', multiselectable: false }).openEnd();
    list.getItems().forEach((item, index) => {
      // With the index at its default of -1, no item is selected.
      item.render(rm, item, searchValue, index === list.getSelectedItemIndex());
    });
    rm.close('ul');
  },
};

export default SuggestionsListRenderer;
