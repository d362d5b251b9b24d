import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import type MessageType from '../ui/core/message/MessageType.ts';
import { Button } from './Button.ts';
import type { FormattedText } from './FormattedText.ts';
import MessageStripRenderer from './MessageStripRenderer.ts';
import MessageStripUtilities from './MessageStripUtilities.ts';
import animation from './shared/animation.ts';
import getText from './shared/getText.ts';
import { Text } from './Text.ts';

const { CLASSES, MESSAGES } = MessageStripUtilities;

/** Shows a message between other content, until the user closes it. */
export class MessageStrip extends Control {
  static {
    declareClass(this, 'kaw.m.MessageStrip', {
      metadata: {
        library: 'kaw.m',
        properties: {
          text: { type: 'string', group: 'Data', defaultValue: '' },
          type: { type: 'kaw.ui.core.message.MessageType', defaultValue: 'Information' },
          showIcon: { type: 'boolean', defaultValue: false },
          /** Instead of the icon of the type. */
          customIcon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          showCloseButton: { type: 'boolean', defaultValue: false },
          /** The text is markup, as that of a formatted text. */
          enableFormattedText: { type: 'boolean', defaultValue: false },
        },
        defaultAggregation: 'link',
        aggregations: {
          link: { type: 'kaw.m.Link', multiple: false },
          _text: { type: 'kaw.m.Text', multiple: false, visibility: 'hidden' },
          _formattedText: { type: 'kaw.m.FormattedText', multiple: false, visibility: 'hidden' },
          _closeButton: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
        },
        events: { close: {} },
      },
      renderer: MessageStripRenderer,
    });
  }

  constructor(...args: Arguments<MessageStrip>) {
    super(...args);
  }

  declare _stopClosing: (() => void) | undefined;

  override exit(): void {
    this._stopClosing?.();
  }

  setType(type: keyof typeof MessageType | null | undefined): this {
    if (type === 'None') {
      Log.warning(MESSAGES.TYPE_NOT_SUPPORTED);
    }
    return this.setProperty('type', type === 'None' ? 'Information' : type);
  }

  /** Hides the strip and fires `close`, after its transition where it has one. */
  close(): void {
    const root = this.getDomRef();
    const finish = () => {
      root?.classList.remove(CLASSES.CLOSING_TRANSITION);
      this.setVisible(false).fireClose();
    };
    if (!root) {
      finish();
    } else if (!root.classList.contains(CLASSES.CLOSING_TRANSITION)) {
      root.classList.add(CLASSES.CLOSING_TRANSITION);
      this._stopClosing = animation.whenEnded(root, finish);
    }
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    const link = this.getLink();
    return {
      type: MessageStripUtilities.getAriaTypeText.call(this),
      description: this._getTextControl().getAccessibilityInfo().description,
      children: link ? [link] : [],
    };
  }

  _getTextControl(): Text | FormattedText {
    if (!this.getEnableFormattedText()) {
      const text = this.getAggregation('_text') ?? new Text();
      this.setAggregation('_text', text, true);
      return text.setText(this.getText());
    }
    // cleaning markup takes a package that most strips never need
    const text =
      this.getAggregation('_formattedText') ?? new (kaw.ui.requireSync('kaw/m/FormattedText'))();
    this.setAggregation('_formattedText', text, true);
    return text.setHtmlText(this.getText());
  }

  _getCloseButton(): Button {
    let button = this.getAggregation('_closeButton');
    if (!button) {
      button = new Button({
        type: 'Transparent',
        icon: 'kaw-icon://decline',
        press: () => this.close(),
      });
      this.setAggregation('_closeButton', button.addStyleClass(CLASSES.CLOSE_BUTTON), true);
    }
    return button.setTooltip(getText('MESSAGE_STRIP_CLOSE'));
  }
}

export default MessageStrip;
