/** The two icons at the end of an input: one empties it, one asks for its value help. Made at need. */
import followLanguage from '../../ui/core/followLanguage.ts';
import type { Icon } from '../../ui/core/Icon.ts';
import type { Input } from '../Input.ts';
import deviceKind from '../shared/deviceKind.ts';
import getText from '../shared/getText.ts';
import createClearIcon from './createClearIcon.ts';

/**
 * Each icon is made once at most and then kept: the update methods only show or hide it.
 */
export class InputIcons {
  private readonly input: Input;
  private valueHelp: Icon | undefined;
  private clear: Icon | undefined;

  constructor(input: Input) {
    this.input = input;
  }

  /**
   * Makes the icon if there is none yet, even while it is not due. The source is set at each call,
   * so that a changed one reaches an icon made earlier.
   */
  getValueHelp(): Icon {
    const { input } = this;
    this.valueHelp ??= followLanguage(
      input.addEndIcon({
        id: input.getId('vhi'),
        useIconTooltip: false,
        decorative: false,
        noTabStop: true,
        // with `valueHelpOnly` the tap on the whole field asks
        press: () => input.getValueHelpOnly() || input._requestValueHelp(false),
      }),
      (icon) => icon.setAlt(getText('INPUT_VALUEHELP_BUTTON')),
    );
    return this.valueHelp.setSrc(input.getValueHelpIconSrc());
  }

  getClear(): Icon {
    this.clear ??= createClearIcon(this.input, () => this.empty());
    return this.clear;
  }

  updateValueHelp(): void {
    const isDue = this.input._showsValueHelp();
    // Only an icon that is due goes through the getter. Otherwise the field is read, so that none
    // is made just to be hidden.
    (isDue ? this.getValueHelp() : this.valueHelp)?.setVisible(isDue);
  }

  updateClear(): void {
    const { input } = this;
    // Depends on the value, so an input that has been emptied loses the icon again.
    const isDue = input.getShowClearIcon() && input._isChangeable() && !!input.getValue();
    (isDue ? this.getClear() : this.clear)?.setVisible(isDue);
  }

  private empty(): void {
    const { input } = this;
    if (!input.getValue()) {
      return;
    }
    if (deviceKind.isDesktop()) {
      input.focus();
    }
    input.closeSuggestions();
    // The value is empty before either event is fired, so listeners that read it find what the
    // event tells them. "change" comes before "liveChange".
    input.setValue('').fireChangeEvent('');
    input.fireLiveChange({ value: '' });
  }
}

export default InputIcons;
