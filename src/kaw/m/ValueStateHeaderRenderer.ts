/*
 * Writes the header's root with a class for its value state, and in it either the formatted text
 * or the plain one.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ValueStateHeader } from './ValueStateHeader.ts';

const ValueStateHeaderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, header: ValueStateHeader): void {
    const state = header.getValueState();
    const formatted = header.getFormattedText();

    rm.openStart('div', header).class('kawMValueStateHeaderRoot');
    rm.class(`kawMValueStateHeader${state}`);
    // In the state None the root and its content are still written, but take no room.
    rm.style('display', state === 'None' ? 'none' : null).openEnd();
    if (formatted) {
      rm.renderControl(formatted);
    } else {
      rm.openStart('span', header.getId('inner')).class('kawMValueStateHeaderText').openEnd();
      rm.text(header.getText()).close('span');
    }
    rm.close('div');
  },
};

export default ValueStateHeaderRenderer;
