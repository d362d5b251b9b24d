import { Element } from '../../ui/core/Element.ts';
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import LabelEnablement from '../../ui/core/LabelEnablement.ts';
import { Button } from '../Button.ts';
import type { DateTimeField } from '../DateTimeField.ts';
import { InputBase } from '../InputBase.ts';
import { ResponsivePopover } from '../ResponsivePopover.ts';
import deviceKind from '../shared/deviceKind.ts';
import getText from '../shared/getText.ts';

export interface PickerPopoverSettings {
  /** The keys of the texts of its buttons. */
  okKey: string;
  cancelKey: string;
  /** The key of its name for assistive technology. */
  getNameKey(): string;
  onOK(): void;
}

/**
 * The frame of a field's picker, which the field owns: the value state and an OK button, with Cancel
 * beside it. Phones get the field's labels as a title, and a button that closes in place of Cancel.
 */
function createPickerPopover(
  field: DateTimeField,
  { okKey, cancelKey, getNameKey, onOK }: PickerPopoverSettings,
): ResponsivePopover {
  const isPhone = deviceKind.isPhone();
  const popover = new ResponsivePopover(field.getId('RP'), {
    showHeader: isPhone,
    showCloseButton: isPhone,
    showArrow: false,
    placement: 'VerticalPreferredBottom',
    content: field._getValueStateHeader(),
    beginButton: new Button(field.getId('OK'), {
      text: getText(okKey),
      type: 'Emphasized',
      press: onOK,
    }),
    afterClose: () => field.removeStyleClass(InputBase.ICON_PRESSED_CSS_CLASS),
  }).addStyleClass('kawMPickerPopover');
  popover.attachBeforeOpen(() => {
    popover._oControl.removeAllAssociation('ariaLabelledBy', true);
    popover._oControl.addAriaLabelledBy(InvisibleText.getStaticId('kaw.m', getNameKey()));
    popover.setTitle(isPhone ? getTitle(field) : '');
    field.addStyleClass(InputBase.ICON_PRESSED_CSS_CLASS).closeValueStateMessage();
  });

  if (!isPhone) {
    const press = () => popover.close();
    popover.setEndButton(new Button(field.getId('Cancel'), { text: getText(cancelKey), press }));
    popover._getPopup().setDurations(0, 0);
  }
  field.setAggregation('_popup', popover, true);
  return popover;
}

export default createPickerPopover;

function getTitle(field: DateTimeField): string {
  const ids = new Set([
    ...LabelEnablement.getReferencingLabels(field),
    ...field.getAriaLabelledBy(),
  ]);
  return [...ids]
    .map((id) => Element.getElementById<Element & { getText?(): string }>(id)?.getText?.())
    .filter(Boolean)
    .join(' ')
    .trim();
}
