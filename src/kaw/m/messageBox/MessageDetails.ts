/** The details of a message box: a link that gives way to them, and a way to try again when they don't load. */
import type { Dialog } from '../Dialog.ts';
import type { FlexBox } from '../FlexBox.ts';
import { FormattedText } from '../FormattedText.ts';
import { Link } from '../Link.ts';
import { MessageStrip } from '../MessageStrip.ts';
import getText from '../shared/getText.ts';

/** A text is markup; a record is shown as JSON. */
export type Details = string | object | (() => Promise<string | object>);

export class MessageDetails {
  private readonly details: Details;
  private readonly dialog: Dialog;
  private readonly link = createLink('MSGBOX_LINK_TITLE').addStyleClass('kawMMessageBoxLinkText');
  private readonly retry = createLink('MSGBOX_DETAILS_RETRY_LOADING');
  private readonly failure = new MessageStrip({ type: 'Error', visible: false, link: this.retry });
  private readonly text = new FormattedText({ visible: false });

  constructor(details: Details, dialog: Dialog) {
    this.details = details;
    this.dialog = dialog;
    this.link.setBusyIndicatorDelay(0).attachPress(() => this.request());
    this.retry.attachPress(() => {
      this.failure.setVisible(false);
      afterRendering(this.link.setVisible(true), () => this.request());
    });
  }

  addTo(area: FlexBox): void {
    this.failure
      .setText(getText('MSGBOX_DETAILS_LOAD_ERROR'))
      .addStyleClass('kawMMessageBoxErrorText');
    area
      .addItem(this.link)
      .addItem(this.failure)
      .addItem(this.text.addStyleClass('kawMMessageBoxDetails'));
  }

  private async request(): Promise<void> {
    const { details, dialog, link } = this;
    if (typeof details !== 'function') {
      this.show(details);
      return;
    }
    link.setBusy(true).getDomRef('busyIndicator')?.focus();
    try {
      const loaded = await details();
      if (!dialog.isDestroyed()) {
        this.show(loaded);
      }
    } catch {
      if (!dialog.isDestroyed()) {
        this.showFailure();
      }
    }
  }

  private show(details: string | object): void {
    const { dialog, link, text } = this;
    const initialFocus = dialog.getInitialFocus();
    dialog.addAriaLabelledBy(text.setHtmlText(format(details)).setVisible(true));
    if (!initialFocus || initialFocus === link.getId()) {
      dialog.setInitialFocus(dialog.getButtons()[0]);
    }
    dialog._setInitialFocus();
    link.setBusy(false).setVisible(false);
  }

  private showFailure(): void {
    if (document.activeElement === this.link.getDomRef('busyIndicator')) {
      // so that the link doesn't pass the focus on by itself when it goes
      this.dialog.focus();
      afterRendering(this.retry, () => this.retry.focus());
    }
    this.link.setBusy(false).setVisible(false);
    this.failure.setVisible(true);
  }
}

function createLink(textKey: string): Link {
  return new Link({ accessibleRole: 'button' }).setText(getText(textKey));
}

/** A record is usually a server's answer: nothing in it may pass for markup, a binding or a placeholder. */
function format(details: string | object): string {
  if (typeof details !== 'object') {
    return details;
  }
  const escaped = JSON.stringify(details, null, '\t')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('{', '&#x007B;')
    .replace(/%(?=%)/g, '%<span></span>');
  return `<pre>${escaped}</pre>`;
}

function afterRendering(link: Link, callback: () => void): void {
  const delegate = {
    onAfterRendering() {
      link.removeDelegate(delegate);
      callback();
    },
  };
  link.addDelegate(delegate);
}

export default MessageDetails;
