/*
 * Writes an icon as a span that carries its character in an attribute and its font as an inline
 * style. The pool is asked first: its answer decides whether the box gets a character, stays
 * empty, or stays empty until a promise settles and the icon is rendered again.
 */
import Log from '../../base/Log.ts';
import encodeCSS from '../../base/security/encodeCSS.ts';
import type { Icon } from './Icon.ts';
import IconPool from './IconPool.ts';
import library from './library.ts';
import type { RendererInterface } from './rendering/RendererInterface.ts';

const IconRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, icon: Icon): void {
    const answer = IconPool.getIconInfo(icon.getSrc(), undefined, 'mixed');
    if (answer instanceof Promise) {
      answer.then(
        () => icon.invalidate(),
        () => {}, // the box stays empty, as for an icon that nobody knows
      );
    }
    const info = answer instanceof Promise ? undefined : answer;
    // A pending promise is truthy, so the error is logged only for a source that was looked up in
    // vain.
    if (!answer && icon.getSrc()) {
      Log.error(`No icon is called "${icon.getSrc()}"`, icon.getId(), 'kaw.ui.core.Icon');
    }
    const title = icon._getOutputTitle(info);

    rm.openStart('span', icon).class('kawUiIcon');
    if (info) {
      rm.accessibilityState(icon, icon._getAccessibilityAttributes(info));
      rm.attr('data-kaw-ui-icon-content', info.content);
      rm.style('font-family', `'${encodeCSS(info.fontFamily)}'`);
      if (!info.suppressMirroring) {
        rm.class('kawUiIconMirrorInRTL');
      }
    }
    if (icon.hasListeners('press')) {
      rm.class('kawUiIconPointer');
      if (!icon.getNoTabStop()) {
        rm.attr('tabindex', '0');
      }
    }
    rm.style('width', icon.getWidth());
    rm.style('height', icon.getHeight());
    rm.style('line-height', icon.getHeight());
    rm.style('font-size', icon.getSize());
    rm.style('color', withoutNamed(icon.getColor()));
    rm.style('background-color', withoutNamed(icon.getBackgroundColor()));
    rm.openEnd();

    if (title) {
      rm.openStart('span').class('kawUiIconTitle').attr('title', title);
      rm.attr('aria-hidden', true).openEnd().close('span');
    }
    // An icon without info gets no label, even if the aggregation still holds one.
    const label = info && icon.getAggregation('_invisibleText');
    if (label && icon._isLabelled()) {
      rm.renderControl(label);
    }
    rm.close('span');
  },
};

/** Colours of the theme are style classes of the icon. */
function withoutNamed(color: string | null): string | null {
  // Only own keys count, so "toString" isn't taken for a colour of the theme. A value that is no
  // key, such as "#ff0000", passes through unchanged.
  return color && Object.hasOwn(library.IconColor, color) ? null : color;
}

export default IconRenderer;
