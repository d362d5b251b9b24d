/*
 * Writes a div with a title part and a text part. Without a title the title part is left out and
 * the child for it is not even asked for.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ObjectIdentifier } from './ObjectIdentifier.ts';
import writeTooltip from './shared/writeTooltip.ts';

const ObjectIdentifierRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, identifier: ObjectIdentifier): void {
    rm.openStart('div', identifier).class('kawMObjectIdentifier');
    writeTooltip(rm, identifier);
    rm.openEnd();

    if (identifier.getTitle()) {
      rm.openStart('div', identifier.getId('title')).class('kawMObjectIdentifierTitle').openEnd();
      // The lookup also copies the current title into the child, so it has to happen here, right
      // before the child is rendered.
      rm.renderControl(identifier.getTitleControl()).close('div');
    }
    // also when it is empty: the link of the title refers to it
    rm.openStart('div', identifier.getId('text')).class('kawMObjectIdentifierText').openEnd();
    rm.text(identifier.getText()).close('div');
    rm.close('div');
  },
};

export default ObjectIdentifierRenderer;
