/** What a message strip and its renderer share. The functions are called on a strip. */
import type { ResourceBundle } from '../base/i18n/ResourceBundle.ts';
import IconPool from '../ui/core/IconPool.ts';
import { Lib } from '../ui/core/Lib.ts';
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { MessageStrip } from './MessageStrip.ts';

const ICON_NAMES: Record<string, string> = {
  Error: 'error',
  Warning: 'alert',
  Success: 'sys-enter-2',
  Information: 'information',
};

const MessageStripUtilities = {
  MESSAGES: {
    TYPE_NOT_SUPPORTED:
      "Value 'module:kaw/ui/core/message/MessageType.None' for property 'type' is not supported. " +
      "Defaulting to 'module:kaw/ui/core/message/MessageType.Information'",
  },
  CLASSES: {
    ROOT: 'kawMMsgStrip',
    ICON: 'kawMMsgStripIcon',
    MESSAGE: 'kawMMsgStripMessage',
    CLOSE_BUTTON: 'kawMMsgStripCloseButton',
    CLOSING_TRANSITION: 'kawMMsgStripClosing',
  },
  ATTRIBUTES: { CLOSABLE: 'data-kaw-ui-ms-closable' },

  get RESOURCE_BUNDLE(): ResourceBundle {
    return Lib.getResourceBundleFor('kaw.m');
  },

  getIconURI(this: MessageStrip): string {
    return this.getCustomIcon() || IconPool.getIconURI(ICON_NAMES[this.getType()]);
  },

  /** Says in words what the colour and the icon show. */
  getAriaTypeText(this: MessageStrip): string {
    return MessageStripUtilities.RESOURCE_BUNDLE.getText(
      `MESSAGE_STRIP_${this.getType().toUpperCase()}`,
    );
  },

  getAccessibilityState(this: MessageStrip): AccessibilityValues {
    return {
      role: 'note',
      labelledby: { value: `${this.getId('info')} ${this.getId('content')}`, append: true },
    };
  },
};

export default MessageStripUtilities;
