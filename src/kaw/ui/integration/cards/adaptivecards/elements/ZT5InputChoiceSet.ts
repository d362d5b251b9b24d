/*
 * Draws a choice input out of native HTML controls and reads the answer back from them. Rendering
 * fills `entries` with one control or option for each choice, and `value` joins the values of the
 * chosen ones, so there is no value before the first rendering. Changes bubble up to the
 * surrounding field, where `connect` listens for them.
 */
import uid from '../../../../../base/util/uid.ts';
import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';
import overwrites from '../overwrites/inputsGeneralOverwrites.ts';

/** "Input.ChoiceSet": check boxes for several choices; for one, radio buttons or a drop-down list. */
export class ZT5InputChoiceSet extends AdaptiveCards.ChoiceSetInput {
  static {
    overwrites.install(this, 'aria-labelledby');
  }

  private entries: (HTMLInputElement | HTMLOptionElement)[] = [];

  override get value(): string | undefined {
    const values = this.entries
      .filter((entry) => ('checked' in entry ? entry.checked : entry.selected))
      .map((entry) => entry.value);
    return values.join(this.hostConfig.choiceSetInputValueSeparator) || undefined;
  }

  protected override internalRender(): HTMLElement {
    const field = document.createElement('zt5-choice-set');

    if (this.isMultiSelect || this.style === 'expanded') {
      field.setAttribute('role', this.isMultiSelect ? 'group' : 'radiogroup');
      field.append(...this.createToggles());
    } else {
      field.append(this.createList());
    }
    return overwrites.connect(this, field, 'change');
  }

  private createToggles(): HTMLElement[] {
    const { isMultiSelect, defaultValue } = this;
    const chosen = isMultiSelect ? this.readChosen() : [defaultValue];
    const common = { type: isMultiSelect ? 'checkbox' : 'radio', name: uid() };

    this.entries = this.choices.map(({ value = '' }) => {
      const checked = chosen.includes(value);
      return Object.assign(document.createElement('input'), common, { value, checked });
    });
    return this.entries.map((toggle, index) => {
      const label = document.createElement('label');
      label.append(toggle, this.choices[index].title ?? '');
      label.style.whiteSpace = this.wrap ? '' : 'nowrap';
      return label;
    });
  }

  /** The separator can be part of a value: the longest that fits is meant. People write a blank behind it, too. */
  private readChosen(): string[] {
    const { defaultValue, hostConfig, choices } = this;
    const separator = hostConfig.choiceSetInputValueSeparator;
    const values = choices.map(({ value = '' }) => value);
    // Separators at both ends let the first and last value match like those between. Without a
    // default the text stays empty, so that not even a choice with an empty value fits.
    let rest = defaultValue === undefined ? '' : separator + defaultValue + separator;

    // With "," as separator, choices "a" and "a,b" and the default "a,b", the longer one is tried
    // first and uses up the text, so "a" is not checked as well.
    return values
      .sort((one, other) => other.length - one.length)
      .filter((value) => {
        const forms = [value, ` ${value}`].map((form) => separator + form + separator);
        const found = forms.find((form) => rest.includes(form));
        // Neighbours share a separator, so one is put back: taking "a" out of ",a,b," leaves
        // ",b,", where "b" still fits.
        rest = found ? rest.replace(found, separator) : rest;
        return !!found;
      });
  }

  /** Its first entry stands for no choice. */
  private createList(): HTMLElement {
    const list = document.createElement('select');

    this.entries = this.choices.map(({ title, value = '' }) => new Option(title, value));
    list.append(new Option(this.placeholder, ''), ...this.entries);
    // The placeholder shifts the options by one: the choice at index 2 is option 3, and a default
    // that is not found gives -1 + 1 = 0, the placeholder.
    list.selectedIndex = this.entries.findIndex(({ value }) => value === this.defaultValue) + 1;
    return list;
  }
}

export default ZT5InputChoiceSet;
