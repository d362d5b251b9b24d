import type { Control } from '../../ui/core/Control.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';

/** Opens the root of a content of tiles. It takes the focus once somebody listens to its `press`. */
function openContentRoot(rm: RendererInterface, content: Control, styleClass: string): void {
  const tooltip = content.getTooltip();

  rm.openStart('div', content).class(styleClass).attr('role', 'presentation');
  rm.attr('aria-label', typeof tooltip === 'string' ? tooltip : '');
  if (content.hasListeners('press')) {
    rm.class('kawMPointer').attr('tabindex', '0');
  }
  rm.openEnd();
}

export default openContentRoot;
