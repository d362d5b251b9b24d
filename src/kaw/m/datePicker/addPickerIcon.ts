import followLanguage from '../../ui/core/followLanguage.ts';
import type { Icon } from '../../ui/core/Icon.ts';
import Device from '../../ui/Device.ts';
import type { DateTimeField } from '../DateTimeField.ts';
import deviceKind from '../shared/deviceKind.ts';
import getText from '../shared/getText.ts';

/** The icon at the end of a field that opens its picker, and closes one that is open. */
function addPickerIcon(field: DateTimeField): Icon {
  // the press itself may close the picker before it is reported
  let wasOpen = false;
  const icon = field.addEndIcon({
    id: field.getId('icon'),
    noTabStop: true,
    useIconTooltip: false,
    decorative: !Device.support.touch || deviceKind.isDesktop(),
    press: () => field.toggleOpen(wasOpen),
  });
  icon.addEventDelegate({
    ontouchstart: () => {
      wasOpen = field.isOpen();
    },
  });
  return followLanguage(icon, () => icon.setAlt(getText('OPEN_PICKER_TEXT')));
}

export default addPickerIcon;
