import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Element } from '../ui/core/Element.ts';
import './library.ts';

/** A mark on a generic tile: an icon, a short text or both. */
export class GenericTileBadge extends Element {
  static {
    declareClass(this, 'kaw.m.GenericTileBadge', {
      metadata: {
        library: 'kaw.m',
        properties: {
          src: { type: 'kaw.ui.core.URI', defaultValue: '' },
          text: { type: 'string', defaultValue: '' },
          /** Names of colours, with which the badge's style classes end. */
          backgroundColor: { type: 'string', defaultValue: 'Default' },
          textColor: { type: 'string', defaultValue: 'Default' },
          borderColor: { type: 'string', defaultValue: 'Default' },
        },
      },
    });
  }

  constructor(...args: Arguments<GenericTileBadge>) {
    super(...args);
  }
}

export default GenericTileBadge;
