/*
 * Renders an attribute in one of three ways. An empty one is just a hidden root. One that is
 * clickable or belongs to an object header gets separate elements for title and value, so that the
 * value alone acts as the link. Otherwise title and value form one text control, with an indicator
 * after it when empty custom content asks for one.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ObjectAttribute } from './ObjectAttribute.ts';
import type { ObjectHeader } from './ObjectHeader.ts';
import renderTextPart from './shared/renderTextPart.ts';
import toAriaHasPopup from './shared/toAriaHasPopup.ts';
import writeDirection from './shared/writeDirection.ts';
import writeTooltip from './shared/writeTooltip.ts';

const ObjectAttributeRenderer = {
  apiVersion: 2,
  MAX_LINES: { SINGLE_LINE: 1 },

  render(rm: RendererInterface, attribute: ObjectAttribute): void {
    rm.openStart('div', attribute).class('kawMObjectAttributeDiv');
    if (attribute._isEmpty()) {
      rm.class('kawUiHidden').openEnd().close('div');
      return;
    }

    writeDirection(rm, attribute.getTextDirection());
    if (attribute._isClickable()) {
      rm.class('kawMObjectAttributeActive');
      rm.class(attribute.getReactiveAreaMode() === 'Overlay' ? 'kawMLnkLargeReactiveArea' : '');
      // Marks a clickable value that stands without a title.
      rm.class(attribute._getValue() && !attribute.getTitle() ? 'kawMObjectAttributeTextOnly' : '');
    }
    writeTooltip(rm, attribute);
    rm.openEnd();

    if (attribute._isClickable() || findHeader(attribute)) {
      this.renderActiveTitle(rm, attribute);
      this.renderActiveText(rm, attribute);
    } else {
      // These two calls don't compete for one control: with custom content the first returns its
      // clone, which leaves the inner text control to the indicator, and without custom content
      // the second returns undefined.
      rm.renderControl(attribute._getUpdatedTextControl());
      rm.renderControl(attribute._getEmptyIndicator());
    }
    rm.close('div');
  },

  renderActiveTitle(rm: RendererInterface, attribute: ObjectAttribute): void {
    renderTextPart(
      rm,
      attribute.getId('title'),
      'kawMObjectAttributeTitle',
      attribute._getTitleText(),
    );
  },

  renderActiveText(rm: RendererInterface, attribute: ObjectAttribute): void {
    const content = attribute.getCustomContent();

    // The attribute finds this element by its `text` suffix, both to accept taps and to place the
    // focus.
    rm.openStart('span', attribute.getId('text')).class('kawMObjectAttributeText');
    if (attribute._isSimulatedLink()) {
      // Makes the plain span reachable by keyboard and a link to screen readers. The label repeats
      // the title, which lies outside the span: "Owner" and "Sales" give "Owner Sales".
      rm.attr('tabindex', 0).accessibilityState({
        role: 'link',
        label: `${attribute.getTitle()} ${attribute.getText()}`.trim(),
        haspopup: toAriaHasPopup(attribute.getAriaHasPopup()),
      });
    }
    rm.openEnd();

    if (content) {
      // Custom content wraps only in a header that isn't responsive. Without a header the
      // comparison is with undefined, so the content stays on one line.
      attribute._setControlWrapping(content, findHeader(attribute)?.getResponsive() === false);
      rm.renderControl(content);
    } else if (attribute.getTextDirection() === 'Inherit') {
      // Isolates a value of unknown direction, so that it can't reorder the title beside it. An
      // explicit direction is already written on the root.
      rm.openStart('bdi').openEnd().text(attribute.getText()).close('bdi');
    } else {
      rm.text(attribute.getText());
    }
    rm.close('span');
  },
};

function findHeader(attribute: ObjectAttribute): ObjectHeader | undefined {
  const parent = attribute.getParent<ObjectHeader>();
  return parent?.isA('kaw.m.ObjectHeader') ? parent : undefined;
}

export default ObjectAttributeRenderer;
