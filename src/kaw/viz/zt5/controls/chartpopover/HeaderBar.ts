/*
 * Lays out a back button, a title and a close button in a bar, and turns presses of the buttons
 * into events. It decides nothing itself: the popover listens to the events and sets showNavButton
 * and title. Those two properties reach the inner controls only in onBeforeRendering, so a change
 * shows with the next rendering.
 */
import { Bar } from '../../../../m/Bar.ts';
import { Button } from '../../../../m/Button.ts';
import { Label } from '../../../../m/Label.ts';
import getText from '../../../../m/shared/getText.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import popoverClass from './popoverClass.ts';

/** The header of the chart popover: a way back, the title and a close button. */
export class HeaderBar extends Bar {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.chartpopover.HeaderBar', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          showNavButton: { type: 'boolean', defaultValue: false },
          title: { type: 'string', defaultValue: '' },
        },
        events: { navButtonPress: {}, closeButtonPress: {} },
      },
      renderer: { apiVersion: 2 },
    });
  }

  declare _navButton: Button;
  declare _titleLabel: Label;
  declare _closeButton: Button;

  constructor(...args: Arguments<HeaderBar>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._navButton = new Button(this.getId('popoverNavButton'), {
      type: 'Back',
      press: () => this.fireNavButtonPress(),
    });
    this._titleLabel = new Label(this.getId('popoverHeaderTitle'));
    this._closeButton = new Button(this.getId('popoverCloseButton'), {
      icon: 'kaw-icon://decline',
      press: () => this.fireCloseButtonPress(),
    });

    // When a page of sub-actions opens, the button appears and takes the focus, which the list
    // item just pressed is about to lose. The page moves it on to its own list shortly after.
    this._navButton.addDelegate({ onAfterRendering: () => this._navButton.focus() });
    this.addContentLeft(this._navButton.addStyleClass(popoverClass('backButton')));
    this.addContentMiddle(this._titleLabel.addStyleClass(popoverClass('titleLabel')));
    this.addContentRight(this._closeButton.addStyleClass(popoverClass('closeButton')));
    this.addAriaLabelledBy(this._titleLabel);
  }

  /**
   * The tooltips are read here as well, so each rendering fetches their texts anew.
   */
  override onBeforeRendering(): void {
    super.onBeforeRendering();
    this._navButton.setTooltip(getText('PAGE_NAVBUTTON_TEXT')).setVisible(this.getShowNavButton());
    this._titleLabel.setText(this.getTitle());
    this._closeButton.setTooltip(getText('MESSAGEPOPOVER_CLOSE'));
  }
}

export default HeaderBar;
