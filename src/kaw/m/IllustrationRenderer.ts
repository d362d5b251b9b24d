/*
 * Draws an illustration as an svg whose `use` element refers to `_sSymbolId` by fragment, so it
 * stays empty until an element with that id is in the document.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Illustration } from './Illustration.ts';

const IllustrationRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, illustration: Illustration): void {
    rm.openStart('svg', illustration).class('kawMIllustration');
    rm.accessibilityState(illustration).openEnd();
    rm.openStart('use').attr('href', `#${illustration._sSymbolId}`);
    rm.attr('width', '100%').attr('height', '100%').openEnd().close('use');
    rm.close('svg');
  },
};

export default IllustrationRenderer;
