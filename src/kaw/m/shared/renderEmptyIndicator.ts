/*
 * Writes an outer span around two inner ones, both filled through getText and so in the language
 * in force. The control's mode decides nothing but a class on the outer span.
 */
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import type { EmptyIndicatorMode } from '../library.ts';
import getText from './getText.ts';

/** Writes a dash in the place of a missing value, and words for screen readers. */
function renderEmptyIndicator(
  rm: RendererInterface,
  control: { getEmptyIndicatorMode(): EmptyIndicatorMode },
): void {
  rm.openStart('span').class('kawMEmptyIndicator');
  if (control.getEmptyIndicatorMode() === 'Auto') {
    rm.class('kawMEmptyIndicatorAuto');
  }
  rm.openEnd();
  // Hidden from screen readers, which would otherwise read the dash beside the words.
  rm.openStart('span').attr('aria-hidden', true).openEnd();
  rm.text(getText('EMPTY_INDICATOR')).close('span');
  rm.openStart('span').class('kawUiPseudoInvisibleText').openEnd();
  rm.text(getText('EMPTY_INDICATOR_TEXT')).close('span');
  rm.close('span');
}

export default renderEmptyIndicator;
