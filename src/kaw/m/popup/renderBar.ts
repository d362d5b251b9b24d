import type { Control } from '../../ui/core/Control.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import { BarBase, type BarContext } from '../BarBase.ts';

/** Writes a header or a footer, if there is one, inside an element of those classes. */
function renderBar(
  rm: RendererInterface,
  bar: Control | null | undefined,
  context: BarContext,
  ...styleClasses: string[]
): void {
  if (!bar) {
    return;
  }
  if (bar instanceof BarBase) {
    bar._applyContextClassFor(context);
  }
  const tag = context === 'footer' ? 'footer' : 'header';
  rm.openStart(tag);
  for (const name of styleClasses) {
    rm.class(name);
  }
  rm.openEnd().renderControl(bar).close(tag);
}

export default renderBar;
