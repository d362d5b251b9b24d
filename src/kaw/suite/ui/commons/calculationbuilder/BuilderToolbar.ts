/*
 * Builds the toolbar of a calculation builder and keeps its buttons in step with the builder's
 * state. The constructor creates the controls and hands the toolbar to the builder; texts,
 * visibility and the full screen icon come only with refresh, which therefore has to run before
 * the toolbar is shown. Presses go back to the builder or its expression, while the full screen
 * state is held here.
 */
import type { Button } from '../../../../m/Button.ts';
import MessageBox from '../../../../m/MessageBox.ts';
import { OverflowToolbar } from '../../../../m/OverflowToolbar.ts';
import { OverflowToolbarButton } from '../../../../m/OverflowToolbarButton.ts';
import { OverflowToolbarToggleButton } from '../../../../m/OverflowToolbarToggleButton.ts';
import { Title } from '../../../../m/Title.ts';
import { ToolbarSpacer } from '../../../../m/ToolbarSpacer.ts';
import type { CalculationBuilder } from '../CalculationBuilder.ts';
import FullScreenUtil from '../util/FullScreenUtil.ts';
import getText from '../util/getText.ts';

const CalculationBuilderIcon = {
  SHOW_EXPRESSION: 'kaw-icon://document-text',
  EXPAND_VARIABLE: 'kaw-icon://expand-all',
  FULL_SCREEN: 'kaw-icon://full-screen',
  EXIT_FULL_SCREEN: 'kaw-icon://exit-full-screen',
};

/** The title of the builder, and what concerns the expression as a whole. */
export class BuilderToolbar {
  readonly control: OverflowToolbar;
  readonly #builder: CalculationBuilder;
  readonly #title = new Title({ titleStyle: 'H4' });
  readonly #inputButton: OverflowToolbarToggleButton;
  readonly #expandButton: Button;
  readonly #fullScreenButton: Button;
  /**
   * The only record of the state in this class. Text and icon of the button are derived from it,
   * so it has to change before they are refreshed.
   */
  #isFullScreen = false;

  constructor(builder: CalculationBuilder) {
    this.#builder = builder;
    this.#inputButton = new OverflowToolbarToggleButton({
      type: 'Transparent',
      icon: CalculationBuilderIcon.SHOW_EXPRESSION,
      pressed: true,
      press: () => builder._toggleInput(),
    });
    this.#expandButton = new OverflowToolbarButton({
      type: 'Transparent',
      icon: CalculationBuilderIcon.EXPAND_VARIABLE,
      press: () => this.#confirmExpansion(),
    });
    this.#fullScreenButton = new OverflowToolbarButton({
      type: 'Transparent',
      press: () => this.toggleFullScreen(),
    });
    const buttons = [this.#inputButton, this.#expandButton, this.#fullScreenButton];
    this.control = new OverflowToolbar(builder.getId('toolbar'), {
      content: [this.#title, new ToolbarSpacer(), ...buttons],
    });
    this.control.addStyleClass('kawCalculationBuilderToolbar');
    builder.setAggregation('_toolbar', this.control);
  }

  /**
   * Reads everything from the builder again, so it can be called as often as its settings change.
   * An empty title is hidden.
   */
  refresh(): void {
    const builder = this.#builder;
    this.#title.setText(builder.getTitle()).setVisible(!!builder.getTitle());
    setTitle(this.#inputButton, 'TOGGLE_EXPRESSION');
    this.#inputButton.setVisible(builder._isInputVisible());
    setTitle(this.#expandButton, 'EXPAND_ALL');
    this.refreshExpandButton();
    this.#showFullScreen();
  }

  /**
   * Separate from refresh, so that a change of the items alone need not set all texts again. One
   * expandable item is enough; an empty or read-only expression disables the button.
   */
  refreshExpandButton(): void {
    const builder = this.#builder;
    const canExpand = builder.getItems().some((item) => item.isExpandable());
    this.#expandButton.setEnabled(canExpand && !builder._isReadOnly());
  }

  toggleFullScreen(): void {
    this.#isFullScreen = !this.#isFullScreen;
    this.#showFullScreen();
    // The utility gets this same method as a callback, so that leaving full screen through it also
    // flips the flag and updates the button.
    const toggle = () => this.toggleFullScreen();
    const button = this.#fullScreenButton;
    FullScreenUtil.toggleFullScreen(this.#builder, this.#isFullScreen, button, toggle);
  }

  /**
   * The button names what a press will do, not the present state: while full screen is on, it
   * offers the exit.
   */
  #showFullScreen(): void {
    const isOn = this.#isFullScreen;
    setTitle(this.#fullScreenButton, isOn ? 'EXIT_FULL_SCREEN' : 'ENTER_FULL_SCREEN');
    this.#fullScreenButton.setIcon(
      isOn ? CalculationBuilderIcon.EXIT_FULL_SCREEN : CalculationBuilderIcon.FULL_SCREEN,
    );
  }

  /**
   * Expanding waits for the user's answer, which arrives later in onClose. Anything but OK leaves
   * the expression as it is.
   */
  #confirmExpansion(): void {
    MessageBox.show(getText('CALCULATION_BUILDER_EXPAND_ALL_MESSAGE_TEXT'), {
      icon: MessageBox.Icon.WARNING,
      title: getText('CALCULATION_BUILDER_EXPAND_ALL_MESSAGE_TITLE'),
      actions: [MessageBox.Action.OK, MessageBox.Action.CANCEL],
      onClose: (action) => {
        // the builder may have gone meanwhile
        if (action === MessageBox.Action.OK && !this.#builder.isDestroyed()) {
          this.#builder._getExpression()._expandAllVariables();
        }
      },
    });
  }
}

/** The text shows where the toolbar has no room for the button. */
function setTitle(button: Button, key: string): void {
  const title = getText(`CALCULATION_BUILDER_${key}_BUTTON`);
  button.setText(title).setTooltip(title);
}

export default BuilderToolbar;
