/** The items of an object card that are fields of its form, by their types. */
import type { Label } from '../../../../m/Label.ts';
import { ZT5Date } from '../../../core/date/ZT5Date.ts';
import type { ListItem } from '../../../core/ListItem.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import type { FormControl } from '../../util/form/formTypes.ts';
import toPickerText from '../../util/form/toPickerText.ts';
import type { ObjectContent } from '../ObjectContent.ts';
import type { EntryTemplate, ObjectItem } from './sections.ts';

const inputItems = {
  Input: field('liveChange', ({ value }) =>
    applyManifestValues(new (kaw.ui.requireSync('kaw/m/Input'))(), { value }),
  ),

  TextArea: field('liveChange', ({ value, rows }) =>
    applyManifestValues(new (kaw.ui.requireSync('kaw/m/TextArea'))(), { value, rows }),
  ),

  ComboBox: field('change', (item, content) => {
    const { selectedKey, value } = item;
    const box = new (kaw.ui.requireSync('kaw/ui/integration/controls/ComboBox'))();
    if (item.item) {
      content._lists.bind(item, box, 'items', createOption(item.item.template));
    } else {
      for (const option of item.items ?? []) {
        box.addItem(createOption(option));
      }
    }
    return applyManifestValues(box, (selectedKey ?? '') === '' ? { value } : { selectedKey });
  }),

  Duration: field('change', ({ value }) => {
    const TimePicker = kaw.ui.requireSync('kaw/m/TimePicker');
    const picker = new TimePicker({
      valueFormat: 'HH:mm',
      displayFormat: 'HH:mm',
      support2400: true,
      // the pickers begin with no hours, not with the time of day: who only sets minutes means just these
      initialFocusedDateValue: ZT5Date.getInstance(1970, 0, 1),
    });
    return applyManifestValues(picker, {
      value: BindingHelper.formattedProperty(value, (iso) => toPickerText(picker, iso)),
    });
  }),

  DateRange: field('change', ({ value }, content) =>
    kaw.ui
      .requireSync('kaw/ui/integration/util/CardDateInputHelper')
      .createInput({ options: ['date'], value }, content.getCardInstance(), true),
  ),
};

export default inputItems;

function createOption({ key, title }: EntryTemplate = {}): ListItem {
  const option = new (kaw.ui.requireSync('kaw/ui/core/ListItem'))();
  // the item has its key as a text, while its binding tells the form of the number
  const isNumber = typeof key === 'number';
  const shownKey = isNumber ? BindingHelper.fromRecord({ parts: [{ value: key }] }) : key;
  return applyManifestValues(option, { key: shownKey, text: title });
}

/** Adds what all fields have. The event is that by which the control tells of an edit. */
function field(
  eventName: 'change' | 'liveChange',
  create: (item: ObjectItem, content: ObjectContent) => FormControl,
) {
  return (item: ObjectItem, content: ObjectContent, label?: Label): FormControl => {
    const form = content._getForm();
    const control = applyManifestValues(create(item, content), {
      placeholder: item.placeholder,
      required: form.getRequiredValidationValue(item),
    });
    label?.setLabelFor(control);
    form.addControl(eventName, control, item);
    return control;
  };
}
