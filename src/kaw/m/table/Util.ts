/** What all kinds of tables share: widths of columns, messages and popovers, and tests of their bindings. */
import { InvisibleMessage } from '../../ui/core/InvisibleMessage.ts';
import Theming from '../../ui/core/Theming.ts';
import type { ListBinding } from '../../ui/model/ListBinding.ts';
import type { IllustratedMessage } from '../IllustratedMessage.ts';
import getText from '../shared/getText.ts';
import columnWidths from './columnWidths.ts';
import tablePopovers from './tablePopovers.ts';

/**
 * Both methods are optional, since isEmpty takes plain list bindings as well.
 */
interface AnalyticalBinding extends ListBinding {
  providesGrandTotal?(): boolean;
  hasTotaledMeasures?(): boolean;
}

interface DownloadableBinding extends ListBinding {
  getDownloadUrl?(): string | null | undefined;
}

const Util = {
  ...columnWidths,
  ...tablePopovers,

  /** With a handler, the message has a button for the table's settings. */
  getNoColumnsIllustratedMessage(press?: () => void): IllustratedMessage {
    // Both classes are loaded when the message is asked for, not along with this module, which
    // imports IllustratedMessage as a type only.
    const Message = kaw.ui.requireSync('kaw/m/IllustratedMessage');
    const Button = kaw.ui.requireSync('kaw/m/Button');
    const message = new Message({ illustrationType: 'kawIllus-AddColumn' })
      .setTitle(getText('TABLE_NO_COLUMNS_TITLE'))
      .setDescription(getText('TABLE_NO_COLUMNS_DESCRIPTION'));
    return press
      ? message.addAdditionalContent(new Button({ icon: 'kaw-icon://action-settings', press }))
      : message;
  },

  announceTableUpdate(name: string, count?: number): void {
    // The key's ending follows the count: 3 gives _MULT, 1 gives _SING, 0 gives _NOITEMS, and no
    // count at all leaves the key as it is.
    const key = 'table.ANNOUNCEMENT_TABLE_UPDATED';
    const text =
      count && count >= 1
        ? getText(`${key}_${count > 1 ? 'MULT' : 'SING'}`, name, count)
        : getText(count === undefined ? key : `${key}_NOITEMS`, name);
    InvisibleMessage.getInstance().announce(text, 'Polite');
  },

  /** A grand total alone is no entry. */
  isEmpty(binding?: AnalyticalBinding | null): boolean {
    // No binding counts as length 0, and so as empty.
    const length = binding?.getLength() ?? 0;
    const hasTotal =
      binding?.isA('kaw.ui.model.analytics.AnalyticalBinding') &&
      binding.providesGrandTotal?.() &&
      binding.hasTotaledMeasures?.();
    // With a grand total, length 1 is the total alone and still empty, while length 2 means one
    // real entry. Without a total, length 1 is already an entry.
    return length <= (hasTotal ? 1 : 0);
  },

  isExportable(binding?: DownloadableBinding | null): boolean {
    if (!binding || Util.isEmpty(binding)) {
      return false;
    }
    // A binding that has no getDownloadUrl needs only entries. One that has it must also be
    // resolved, which is checked before the URL is asked for.
    return !binding.getDownloadUrl || (binding.isResolved() && binding.getDownloadUrl() !== null);
  },

  isThemeApplied(): boolean {
    let isApplied = false;
    const listener = () => {
      isApplied = true;
    };
    // The answer is true only if attachApplied calls the listener before it returns. The listener
    // is detached at once, so a theme applied later calls nothing here.
    Theming.attachApplied(listener);
    Theming.detachApplied(listener);
    return isApplied;
  },
};

export default Util;
