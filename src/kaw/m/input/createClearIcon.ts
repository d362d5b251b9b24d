import followLanguage from '../../ui/core/followLanguage.ts';
import type { Icon } from '../../ui/core/Icon.ts';
import IconPool from '../../ui/core/IconPool.ts';
import type { InputBase } from '../InputBase.ts';
import keepFocus from '../inputUtils/keepFocus.ts';
import getText from '../shared/getText.ts';

/** Gives a field the icon that empties it, hidden and before its other end icons. */
function createClearIcon(field: InputBase, press: () => void): Icon {
  const icon = field.addEndIcon(
    {
      src: IconPool.getIconURI('decline'),
      visible: false,
      noTabStop: true,
      useIconTooltip: false,
      decorative: false,
      press,
    },
    0,
  );
  return followLanguage(keepFocus(icon), () => icon.setAlt(getText('INPUT_CLEAR_ICON_ALT')));
}

export default createClearIcon;
