/*
 * Reuses the input renderer and replaces the parts in which a search field differs from a plain
 * input.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { InputBase } from './InputBase.ts';
import InputBaseRenderer from './InputBaseRenderer.ts';
import getText from './shared/getText.ts';

const SearchFieldRenderer = {
  ...InputBaseRenderer,

  addOuterClasses(rm: RendererInterface): void {
    rm.class('kawMSF');
  },

  getPlaceholder(field: InputBase): string {
    // A placeholder set on the field wins; an empty one gives way to the translated standard text.
    return field.getPlaceholder() || getText('SEARCHFIELD_PLACEHOLDER');
  },

  getAriaRole(): string {
    return 'searchbox';
  },

  writeInnerAttributes(rm: RendererInterface): void {
    rm.attr('type', 'search').attr('autocomplete', 'off');
  },
};

export default SearchFieldRenderer;
