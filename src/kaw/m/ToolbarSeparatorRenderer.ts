/*
 * Writes a separator as one empty `div`, to which the `separator` role gives its meaning for
 * assistive technology, as it has no text.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ToolbarSeparator } from './ToolbarSeparator.ts';

const ToolbarSeparatorRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, separator: ToolbarSeparator): void {
    rm.openStart('div', separator).class('kawMTBSeparator');
    rm.accessibilityState(separator, { role: 'separator' }).openEnd().close('div');
  },
};

export default ToolbarSeparatorRenderer;
