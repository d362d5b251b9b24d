/** Stands in for a content whose shape is not known. */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import GenericPlaceholderRenderer from './GenericPlaceholderRenderer.ts';
import { PlaceholderBase } from './PlaceholderBase.ts';

/**
 * Has no properties of its own, because its picture is the same for every content. The renderer is
 * handed the instance but reads nothing from it.
 */
export class GenericPlaceholder extends PlaceholderBase {
  static {
    declareClass(this, 'kaw.f.cards.loading.GenericPlaceholder', {
      metadata: { library: 'kaw.f' },
      renderer: GenericPlaceholderRenderer,
    });
  }

  constructor(...args: Arguments<GenericPlaceholder>) {
    super(...args);
  }
}

export default GenericPlaceholder;
