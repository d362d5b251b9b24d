/*
 * A button that carries a state and a priority, by which a connection decides which of its labels
 * to show. The marks for selection, highlight and dimming are style classes, switched directly by
 * the setters. Locking turns the enabled property off for a time and puts the earlier value back
 * afterwards.
 */
import './library.ts';
import { Button } from '../../../m/Button.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import ProcessFlowConnectionLabelRenderer from './ProcessFlowConnectionLabelRenderer.ts';

const CLASS = 'kawSuiteUiCommonsProcessFlowLabel';

/** Stands on the line into a node, and can be pressed. Of several, the gravest shows. */
export class ProcessFlowConnectionLabel extends Button {
  static {
    declareClass(this, 'kaw.suite.ui.commons.ProcessFlowConnectionLabel', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          state: {
            type: 'kaw.suite.ui.commons.ProcessFlowConnectionLabelState',
            group: 'Appearance',
            defaultValue: 'Neutral',
          },
          /** Decides between labels of the same state. */
          priority: { type: 'int', group: 'Misc', defaultValue: 0 },
        },
      },
      renderer: ProcessFlowConnectionLabelRenderer,
    });
  }

  /**
   * This and the next two marks are undefined until their setters are first called, which reads as
   * false in a condition.
   */
  declare _isSelected: boolean;
  declare _isHighlighted: boolean;
  declare _hasNavigationFocus: boolean;
  /** Whether it could be pressed before other nodes were highlighted. */
  declare _isEnabledByItself: boolean | undefined;

  constructor(...args: Arguments<ProcessFlowConnectionLabel>) {
    super(...args);
  }

  override onBeforeRendering(event: ControlEvent): void {
    super.onBeforeRendering?.(event);
    for (const state of ['Neutral', 'Positive', 'Critical', 'Negative']) {
      // Each state's class is switched on or off, so the one of an earlier state does not linger.
      this.toggleStyleClass(CLASS + state, state === this.getState());
    }
    this.addStyleClass(CLASS);
  }

  _getSelected(): boolean {
    return this._isSelected;
  }

  _setSelected(isSelected: boolean): void {
    this._isSelected = isSelected;
    this.toggleStyleClass(`${CLASS}Selected`, isSelected);
  }

  _getHighlighted(): boolean {
    return this._isHighlighted;
  }

  _setHighlighted(isHighlighted: boolean): void {
    this._isHighlighted = isHighlighted;
    this.toggleStyleClass(`${CLASS}Highlighted`, isHighlighted);
  }

  _setDimmed(isDimmed: boolean): void {
    // Unlike selection and highlight, dimming is not remembered in a field; the class is its only
    // trace.
    this.toggleStyleClass(`${CLASS}Dimmed`, isDimmed);
  }

  _getNavigationFocus(): boolean {
    return this._hasNavigationFocus;
  }

  _setNavigationFocus(hasFocus: boolean): void {
    this._hasNavigationFocus = hasFocus;
  }

  /** For as long as other nodes are highlighted, it cannot be pressed. */
  _setLocked(isLocked: boolean): void {
    if (isLocked) {
      // Only the first lock notes the value. A second lock would otherwise note the false set by
      // the first, and the label would stay disabled after unlocking.
      this._isEnabledByItself ??= this.getEnabled();
      this.setProperty('enabled', false, true);
    } else if (this._isEnabledByItself !== undefined) {
      this.setProperty('enabled', this._isEnabledByItself, true);
      this._isEnabledByItself = undefined;
    }
  }
}
export default ProcessFlowConnectionLabel;
