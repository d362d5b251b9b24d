import type { Bar } from '../../m/Bar.ts';
import { Button } from '../../m/Button.ts';
import { Dialog, type EscapeDecision } from '../../m/Dialog.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import getText from './getText.ts';
import './library.ts';

/** A large window above the page. Before the user closes it, its owner is asked. */
export class OverlayContainer extends Dialog {
  static {
    declareClass(this, 'kaw.ui.commons.OverlayContainer', {
      metadata: {
        library: 'kaw.ui.commons',
        events: {
          /** The user wants to close the window. Preventing the default keeps it open. */
          close: { allowPreventDefault: true },
        },
      },
    });
  }

  constructor(...args: Arguments<OverlayContainer>) {
    super(...args);
  }

  override init(): void {
    super.init();
    const button = new Button(this.getId('close'), {
      icon: 'kaw-icon://decline',
      type: 'Transparent',
      tooltip: getText('OVERLAY_CLOSE'),
      press: () => this._requestClose(),
    });
    (this._header.get() as Bar).addContentRight(button);
    this.setEscapeHandler(({ resolve, reject }: EscapeDecision) =>
      this.fireClose() ? resolve() : reject(),
    );
  }

  /** The focus goes to the control with the id. */
  override open(initialFocusId?: string): this {
    if (initialFocusId) {
      this.setInitialFocus(initialFocusId);
    }
    return super.open();
  }

  _requestClose(): void {
    if (this.fireClose()) {
      this.close();
    }
  }
}
export default OverlayContainer;
