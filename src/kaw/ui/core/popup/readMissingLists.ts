import { ListBinding } from '../../model/ListBinding.ts';
import { Element as ControlElement } from '../Element.ts';
import type { PopupContent } from '../Popup.ts';

/**
 * A list that could not be read is asked for once more when the user opens it. The entries of a field's popup
 * are bound at the field.
 */
function readMissingLists(content: PopupContent | null): void {
  if (content instanceof ControlElement) {
    for (const owner of [content.getParent(), content, ...content.findAggregatedObjects(true)]) {
      for (const { binding } of Object.values(owner?.mBindingInfos ?? {})) {
        if (binding instanceof ListBinding) {
          binding.retry();
        }
      }
    }
  }
}

export default readMissingLists;
