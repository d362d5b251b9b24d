/*
 * Draws a blocking message as one div that takes its height from the message and wraps the
 * illustrated message that the control supplies.
 */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { BlockingMessage } from './BlockingMessage.ts';

const BlockingMessageRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, message: BlockingMessage): void {
    rm.openStart('div', message).class('kawUiIntBlockingMsg');
    rm.style('height', message.getHeight()).openEnd();
    rm.renderControl(message._getIllustratedMessage()).close('div');
  },
};

export default BlockingMessageRenderer;
