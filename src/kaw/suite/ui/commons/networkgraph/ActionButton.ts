import '../library.ts';
import { Timers } from '../../../../base/util/Timers.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Element } from '../../../../ui/core/Element.ts';

/** Who shows action buttons: a node or a line. */
interface ButtonOwner {
  readonly _bActionButtonsRendered?: boolean;
  showActionButtons?(areShown: boolean): void;
  _showFocus?(): void;
}

/** An icon button that stands beside a selected node or line. */
export class ActionButton extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.ActionButton', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          icon: { type: 'string', group: 'Appearance' },
          title: { type: 'string', group: 'Appearance' },
          enabled: { type: 'boolean', group: 'Appearance', defaultValue: true },
          position: {
            type: 'kaw.suite.ui.commons.networkgraph.ActionButtonPosition',
            group: 'Appearance',
            defaultValue: 'Right',
          },
        },
        events: {
          /** `buttonElement` is the button's element in the document. */
          press: { parameters: { buttonElement: 'object' } },
        },
      },
    });
  }

  declare _timers: Timers;

  constructor(...args: Arguments<ActionButton>) {
    super(...args);
  }

  override init(): void {
    this._timers = new Timers();
  }

  override exit(): void {
    this._timers.stopAll();
  }

  /** The buttons that are on display are drawn again, once for all changes of a task. */
  override invalidate(): void {
    if (this._getOwner()?._bActionButtonsRendered && !this._timers.isPending('refresh')) {
      this._timers.restart('refresh', () => {
        const owner = this._getOwner();
        if (owner?._bActionButtonsRendered) {
          owner.showActionButtons?.(true);
          owner._showFocus?.();
        }
      });
    }
  }

  _getOwner(): ButtonOwner | null {
    return this.getParent() as ButtonOwner | null;
  }
}
export default ActionButton;
