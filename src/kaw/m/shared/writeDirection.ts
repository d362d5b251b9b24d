import type { TextDirection } from '../../ui/core/library.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';

/** Writes the direction of a text into the open start tag, unless it is that of its surroundings. */
function writeDirection(rm: RendererInterface, direction: TextDirection): void {
  if (direction !== 'Inherit') {
    rm.attr('dir', direction.toLowerCase());
  }
}

export default writeDirection;
