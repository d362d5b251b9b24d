/*
 * Writes a link as one anchor element: first its classes, styles, target, tooltip and
 * accessibility attributes, then the start icon, the text or an indicator for its absence, and the
 * end icon. Attributes have to come before openEnd, which closes the start tag. What needs a
 * decision, such as the target that is really used, is asked of the control and not worked out
 * again here.
 */
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import Renderer from '../ui/core/Renderer.ts';
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import defaultLinkTypes from '../ui/util/defaultLinkTypes.ts';
import type { Link } from './Link.ts';
import nameBesideLabels from './shared/nameBesideLabels.ts';
import renderEmptyIndicator from './shared/renderEmptyIndicator.ts';
import toAriaHasPopup from './shared/toAriaHasPopup.ts';
import writeDirection from './shared/writeDirection.ts';
import writeTextDirection from './shared/writeTextDirection.ts';
import writeTooltip from './shared/writeTooltip.ts';

const LinkRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, link: Link): void {
    rm.openStart('a', link);
    writeLook(rm, link);
    writeTarget(rm, link);
    writeTooltip(rm, link);
    rm.accessibilityState(link, getAccessibilityValues(link)).openEnd();

    if (link.getIcon()) {
      rm.renderControl(link._getIcon('_icon', link.getIcon()));
    }
    // The indicator takes the place of the text in any mode but 'Off'. With 'Off' the text element
    // is written even when it is empty.
    if (!link.getText() && link.getEmptyIndicatorMode() !== 'Off') {
      renderEmptyIndicator(rm, link);
    } else {
      rm.openStart('span').class('kawMLnkText');
      writeTextDirection(rm, link.getTextDirection());
      rm.openEnd().text(link.getText()).close('span');
    }
    if (link.getEndIcon()) {
      rm.renderControl(link._getIcon('_endIcon', link.getEndIcon()));
    }
    rm.close('a');
  },
};

function writeLook(rm: RendererInterface, link: Link): void {
  rm.class('kawMLnk');
  rm.class(link.getSubtle() ? 'kawMLnkSubtle' : '');
  rm.class(link.getEmphasized() ? 'kawMLnkEmphasized' : '');
  rm.class(link.getEnabled() ? '' : 'kawMLnkDsbl');
  rm.class(link.getWrapping() ? 'kawMLnkWrapping' : '');
  rm.class(link.getReactiveAreaMode() === 'Overlay' ? 'kawMLnkLargeReactiveArea' : '');
  rm.class(link.getWidth() ? '' : 'kawMLnkMaxWidth').style('width', link.getWidth());
  rm.style('text-align', Renderer.getTextAlign(link.getTextAlign(), link.getTextDirection()));
  writeDirection(rm, link.getTextDirection());
}

function writeTarget(rm: RendererInterface, link: Link): void {
  const target = link.getTarget();
  const rel = defaultLinkTypes(link.getRel(), target);
  // There must be something to see for the Tab key to stop here. An enabled link with only an end
  // icon gets 0; one without text and icons gets -1, even if it shows the empty indicator.
  const isReachable =
    link.getEnabled() && !!(link.getText() || link.getIcon() || link.getEndIcon());

  rm.attr('tabindex', isReachable ? 0 : -1);
  // Without the attribute the browser has nothing to follow on a disabled link.
  if (link.getEnabled()) {
    rm.attr('href', link._getTarget());
  }
  if (target) {
    rm.attr('target', target);
  }
  if (rel) {
    rm.attr('rel', rel);
  }
}

function getAccessibilityValues(link: Link): AccessibilityValues {
  const styleIds = link._getStyleTextKeys().map((key) => InvisibleText.getStaticId('kaw.m', key));
  return {
    role: link.getAccessibleRole() === 'button' ? 'button' : null,
    haspopup: toAriaHasPopup(link.getAriaHasPopup()),
    labelledby: nameBesideLabels(link),
    describedby: styleIds.length > 0 ? { value: styleIds.join(' '), append: true } : undefined,
  };
}

export default LinkRenderer;
