/** The button that opens a tag picker. It says which tags the note has. */
import { Button } from '../../../../m/Button.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';

const SELECTED = 'kawSuiteUiCommonsNoteTakerFeederButtonSelected';

const tagButton = {
  create(id: string, press: () => void): Button {
    const button = new Button(id, { icon: 'kaw-icon://tags', type: 'Transparent', press });
    // Begins without tags, so the plain tooltip applies and the selected style stays off until
    // show() gets some.
    tagButton.show(button, []);
    return button;
  },

  // To be called again when the tags change, since tooltip and style both follow from the array:
  // ['a', 'b'] ends the tooltip with ": a b".
  show(button: Button, tags: string[]): void {
    const tooltip = () =>
      tags.length
        ? `${getText('NOTETAKERFEEDER_BUTTON_ADD_TAGS_SELECTED_TOOLTIP')}: ${tags.join(' ')}`
        : getText('NOTETAKERFEEDER_BUTTON_TAG_TOOLTIP');
    withTexts(button, { tooltip }).toggleStyleClass(SELECTED, tags.length > 0);
  },
};

export default tagButton;
