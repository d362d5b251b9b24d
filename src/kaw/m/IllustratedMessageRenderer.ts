/*
 * Writes an illustrated message as a figure: the illustration and its caption in one block, the
 * additional controls in a second. The child controls and effective texts come from the message,
 * which creates or updates them when asked, so defaults are already included.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { IllustratedMessage } from './IllustratedMessage.ts';

const IllustratedMessageRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, message: IllustratedMessage): void {
    rm.openStart('figure', message).class('kawMIllustratedMessage');
    rm.class(
      message.getEnableVerticalResponsiveness() ? 'kawMIllustratedMessageScalable' : '',
    ).openEnd();

    rm.openStart('div').class('kawMIllustratedMessageMainContent').openEnd();
    rm.renderControl(message._getIllustration());
    renderCaption(rm, message);
    rm.close('div');

    rm.openStart('div').class('kawMIllustratedMessageAdditionalContent').openEnd();
    for (const control of message.getAdditionalContent()) {
      rm.renderControl(control);
    }
    rm.close('div').close('figure');
  },
};

function renderCaption(rm: RendererInterface, message: IllustratedMessage): void {
  const title = message._getTitle();
  // Asks for the text rather than the control, so that no description control is created when
  // there is nothing to show.
  const hasDescription = !!message._getDescriptionText();
  // Leaves out the whole caption instead of writing an empty figcaption.
  if (!title.getText() && !hasDescription) {
    return;
  }
  rm.openStart('figcaption').openEnd();
  if (title.getText()) {
    rm.renderControl(title);
  }
  if (hasDescription) {
    rm.renderControl(message._getDescription().addStyleClass('kawMIllustratedMessageDescription'));
  }
  rm.close('figcaption');
}

export default IllustratedMessageRenderer;
