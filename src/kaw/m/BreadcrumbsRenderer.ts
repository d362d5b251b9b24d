/*
 * Writes a nav with an ordered list: first the select, if it is shown, then the entries that are
 * left in the trail. Which entries these are is decided by the control, whose state must be
 * settled before the rendering starts.
 */
import type { Control } from '../ui/core/Control.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Breadcrumbs } from './Breadcrumbs.ts';

/**
 * Backslashes are escaped: BackSlash shows one and DoubleBackSlash two.
 */
const SEPARATORS = {
  Slash: '/',
  BackSlash: '\\',
  DoubleSlash: '//',
  DoubleBackSlash: '\\\\',
  GreaterThan: '>',
  DoubleGreaterThan: '>>',
};

const BreadcrumbsRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, breadcrumbs: Breadcrumbs): void {
    const label = InvisibleText.getStaticId('kaw.m', 'BREADCRUMB_LABEL');
    const separator = SEPARATORS[breadcrumbs.getSeparatorStyle()];
    const select = breadcrumbs._overflow.getShownSelect();

    rm.openStart('nav', breadcrumbs).class('kawMBreadcrumbs');
    // The general label comes after the labels that the application has set.
    rm.attr('aria-labelledby', [...breadcrumbs.getAriaLabelledBy(), label].join(' '));
    rm.style('min-width', breadcrumbs._minWidth && `${breadcrumbs._minWidth}px`).openEnd();
    rm.openStart('ol').openEnd();
    if (select) {
      renderEntry(rm, select, separator, 'kawMBreadcrumbsSelectItem');
    }
    for (const entry of breadcrumbs._getControlsForBreadcrumbTrail()) {
      renderEntry(rm, entry, separator);
    }
    rm.close('ol').close('nav');
  },
};

export default BreadcrumbsRenderer;

/**
 * Each item carries the separator that follows it, hidden from screen readers. The current
 * location ends the trail and gets none.
 */
function renderEntry(rm: RendererInterface, entry: Control, separator: string, extra = ''): void {
  rm.openStart('li').class('kawMBreadcrumbsItem').class(extra).openEnd();
  rm.renderControl(entry.addStyleClass('kawMBreadcrumbsLink'));
  if (!entry.hasStyleClass('kawMBreadcrumbsCurrentLocation')) {
    rm.openStart('span').class('kawMBreadcrumbsSeparator').attr('aria-hidden', true).openEnd();
    rm.text(separator).close('span');
  }
  rm.close('li');
}
