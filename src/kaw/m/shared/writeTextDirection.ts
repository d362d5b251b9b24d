import type { TextDirection } from '../../ui/core/library.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';

/**
 * Writes the direction of an element that holds nothing but a text. Unless the text has one of its
 * own, its first letter decides, so that "+46 8 555" keeps its order on a page in Hebrew.
 */
function writeTextDirection(rm: RendererInterface, direction: TextDirection = 'Inherit'): void {
  rm.attr('dir', direction === 'Inherit' ? 'auto' : direction.toLowerCase());
}

export default writeTextDirection;
