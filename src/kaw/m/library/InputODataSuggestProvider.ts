/** Suggests values for an input that is bound to an OData model, from the property's value list. */

import assert from '../../base/assert.ts';
import type { Control } from '../../ui/core/Control.ts';
import { Filter } from '../../ui/model/Filter.ts';
import type { ListBinding } from '../../ui/model/ListBinding.ts';
import readValueList, { type ValueList } from './readValueList.ts';

export interface SuggestingInput extends Control {
  setShowTableSuggestionValueHelp(show: boolean): unknown;
}

export interface SuggestEvent {
  getSource(): SuggestingInput;
  getParameter(name: 'suggestValue'): string;
}

const InputODataSuggestProvider = {
  /**
   * Binds the suggestion rows of the input that fired the event. With `useInParameters`, the values
   * of the other properties that the list depends on narrow it. Without a value list nothing happens.
   */
  suggest(
    event: SuggestEvent,
    useInParameters = true,
    useAnnotation = true,
    length?: number,
  ): void {
    const input = event.getSource();
    const key = input.getId('#valueListAnnotation');
    if (!input.data(key)) {
      input.data(key, readValueList(input, useAnnotation));
    }
    const list: ValueList | null = input.data(key);
    if (!list) {
      return;
    }

    const typed = event.getParameter('suggestValue');
    const select = list.selection.join(',');
    const ownProperty = list.inParameters[list.inProperty]?.value;
    const filters = useInParameters ? filtersOfOtherValues(input, list) : [];
    if (!list.searchSupported && ownProperty) {
      filters.unshift(new Filter(ownProperty, 'StartsWith', typed));
    }
    const focus = useInParameters ? ownProperty : undefined;

    input.bindAggregation('suggestionRows', {
      path: `/${list.collectionPath}`,
      model: list.model,
      length,
      filters,
      parameters: list.searchSupported
        ? { select, custom: search(list, typed, focus) }
        : { select },
      events: {
        dataReceived: () => {
          const count = input.getBinding<ListBinding>('suggestionRows')!.getLength();
          const showsAll = count > 0 && length !== undefined && count <= length;
          input.setShowTableSuggestionValueHelp(!showsAll);
        },
      },
      template: list.listItem,
      // the record keeps it for the next suggestion
      templateShareable: true,
    });
  },
};

function filtersOfOtherValues(input: Control, { inParameters, inProperty }: ValueList): Filter[] {
  const binding = input.getBinding('value');
  return Object.entries(inParameters).flatMap(([property, { value: listProperty }]) => {
    const value =
      property !== inProperty && binding?.getModel()?.getProperty(property, binding.getContext());
    return value ? new Filter(listProperty, 'StartsWith', value) : [];
  });
}

function search(list: ValueList, typed: string, focus?: string): Record<string, string> {
  if (focus) {
    return { search: typed, 'search-focus': focus };
  }
  assert(Object.keys(list.inParameters).length === 0, 'no search-focus defined');
  return { search: typed };
}

export default InputODataSuggestProvider;
