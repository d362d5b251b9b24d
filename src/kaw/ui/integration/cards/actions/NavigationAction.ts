/*
 * Resolves the action's configuration against its source and passes the resulting URL to
 * openWindow, or does nothing if there is none or isSafeUrl rejects it.
 */
import isSafeUrl from '../../../../base/security/isSafeUrl.ts';
import { declareClass } from '../../../base/declareClass.ts';
import openWindow from '../../../util/openWindow.ts';
import { BaseAction } from './BaseAction.ts';

/** Opens a URL, unless a service has navigated already. */
export class NavigationAction extends BaseAction {
  static {
    declareClass(this, 'kaw.ui.integration.cards.actions.NavigationAction', {
      metadata: { library: 'kaw.ui.integration' },
    });
  }

  override execute(): void {
    const config = this.getResolvedConfig();
    const parameters = this.getParameters();
    // The configuration wins over the parameters, for the target too, which falls back to
    // '_blank'.
    const url = config.url || parameters?.url;

    if (!config.service && url && isSafeUrl(url)) {
      openWindow(String(url), String(config.target || parameters?.target || '_blank'));
    }
  }
}

export default NavigationAction;
