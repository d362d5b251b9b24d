/*
 * Writes a label element that holds the text in a bdi and, if asked for, a colon in a span.
 * Classes, styles and attributes of the label, including what LabelEnablement writes, must come
 * before its openEnd(), and the content after it.
 */
import LabelEnablement from '../ui/core/LabelEnablement.ts';
import Renderer from '../ui/core/Renderer.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import HyphenationSupport from './HyphenationSupport.ts';
import type { Label } from './Label.ts';
import library from './library.ts';

const LabelRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, label: Label): void {
    const direction = label.getTextDirection();
    const tooltip = label.getTooltip_AsString();

    rm.openStart('label', label).class('kawMLabel').class('kawUiSelectable');
    if (label.getDesign() === library.LabelDesign.Bold) {
      rm.class('kawMLabelBold');
    }
    rm.class(label.isWrapping() ? 'kawMLabelWrapped' : 'kawMLabelNoWrap');
    // With required and displayOnly both true the class is left out, as there is nothing for the
    // user to fill in.
    if (label.isRequired() && !label.isDisplayOnly()) {
      rm.class('kawMLabelRequired');
    }
    HyphenationSupport.writeHyphenationClass(rm, label);

    rm.style('width', label.getWidth());
    rm.style('text-align', Renderer.getTextAlign(label.getTextAlign(), direction));
    if (label.getVAlign() !== 'Inherit') {
      rm.style('vertical-align', label.getVAlign().toLowerCase());
    }
    if (direction !== 'Inherit') {
      rm.attr('dir', direction.toLowerCase());
    }
    LabelEnablement.writeLabelForAttribute(rm, label);
    if (tooltip) {
      rm.attr('title', tooltip);
    }
    rm.openEnd();

    // A bdi isolates the direction of its text, so right-to-left words in it don't shift the colon
    // that follows.
    rm.openStart('bdi', `${label.getId()}-bdi`).openEnd();
    rm.text(HyphenationSupport.getTextForRender(label, 'main')).close('bdi');
    if (label.getShowColon()) {
      rm.openStart('span').class('kawMLabelColon').openEnd().text(':').close('span');
    }
    rm.close('label');
  },
};

export default LabelRenderer;
