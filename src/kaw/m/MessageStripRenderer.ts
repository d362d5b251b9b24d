import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { MessageStrip } from './MessageStrip.ts';
import MessageStripUtilities from './MessageStripUtilities.ts';
import writeTooltip from './shared/writeTooltip.ts';

const { ATTRIBUTES, CLASSES } = MessageStripUtilities;

const MessageStripRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, strip: MessageStrip): void {
    this.startMessageStrip(rm, strip);
    if (strip.getShowIcon()) {
      rm.openStart('div').class(CLASSES.ICON).openEnd();
      rm.icon(MessageStripUtilities.getIconURI.call(strip), null, {
        title: null,
        'aria-hidden': true,
      });
      rm.close('div');
    }
    this.renderAriaTypeText(rm, strip);
    this.renderTextAndLink(rm, strip);
    if (strip.getShowCloseButton()) {
      this.renderCloseButton(rm, strip);
    }
    this.endMessageStrip(rm);
  },

  startMessageStrip(rm: RendererInterface, strip: MessageStrip): void {
    rm.openStart('div', strip)
      .class(CLASSES.ROOT)
      .class(CLASSES.ROOT + strip.getType());
    if (strip.getShowCloseButton()) {
      rm.attr(ATTRIBUTES.CLOSABLE, true);
    }
    writeTooltip(rm, strip);
    rm.accessibilityState(strip, MessageStripUtilities.getAccessibilityState.call(strip)).openEnd();
  },

  renderAriaTypeText(rm: RendererInterface, strip: MessageStrip): void {
    rm.openStart('span', strip.getId('info')).class('kawUiPseudoInvisibleText').openEnd();
    rm.text(MessageStripUtilities.getAriaTypeText.call(strip)).close('span');
  },

  renderTextAndLink(rm: RendererInterface, strip: MessageStrip): void {
    rm.openStart('div', strip.getId('content')).class(CLASSES.MESSAGE).openEnd();
    rm.renderControl(strip._getTextControl()).renderControl(strip.getLink()).close('div');
  },

  renderCloseButton(rm: RendererInterface, strip: MessageStrip): void {
    rm.renderControl(strip._getCloseButton());
  },

  endMessageStrip(rm: RendererInterface): void {
    rm.close('div');
  },
};

export default MessageStripRenderer;
