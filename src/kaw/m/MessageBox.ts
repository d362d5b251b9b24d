/** Dialogs that show a message and tell which of their actions the user has chosen. */
import enumOf, { type ValueOf } from '../base/util/enumOf.ts';
import uid from '../base/util/uid.ts';
import type { Control } from '../ui/core/Control.ts';
import { Button } from './Button.ts';
import { Dialog } from './Dialog.ts';
import { FlexBox } from './FlexBox.ts';
import { type Details, MessageDetails } from './messageBox/MessageDetails.ts';
import getText from './shared/getText.ts';
import { Text } from './Text.ts';

const Action = enumOf('OK', 'CANCEL', 'YES', 'NO', 'ABORT', 'RETRY', 'IGNORE', 'CLOSE', 'DELETE');
const Icon = {
  NONE: undefined,
  ...enumOf('INFORMATION', 'WARNING', 'ERROR', 'SUCCESS', 'QUESTION'),
};

type IconName = ValueOf<typeof Icon>;
/** Gets null when the user has left with Escape. */
type OnClose = (action: string | null) => void;

export interface MessageBoxOptions {
  icon?: IconName;
  title?: string | undefined;
  /** Values of `Action`; any other text is shown as it is. */
  actions?: string | string[] | undefined;
  emphasizedAction?: string | null | undefined;
  id?: string | undefined;
  /** A control, its id, or an action. */
  initialFocus?: Control | string | undefined;
  onClose?: OnClose | undefined;
  styleClass?: string | undefined;
  details?: Details;
}

type ShortForm =
  | [options?: MessageBoxOptions]
  | [onClose?: OnClose, title?: string, id?: string, styleClass?: string];

const LOOKS = {
  INFORMATION: { icon: 'kaw-icon://information', state: 'Information' },
  WARNING: { icon: 'kaw-icon://alert', state: 'Warning' },
  ERROR: { icon: 'kaw-icon://error', state: 'Error' },
  SUCCESS: { icon: 'kaw-icon://sys-enter-2', state: 'Success' },
  QUESTION: { icon: 'kaw-icon://question', state: 'None' },
} as const;

const KINDS = {
  alert: { icon: Icon.NONE, actions: ['OK'] },
  confirm: { icon: Icon.QUESTION, actions: ['OK', 'CANCEL'] },
  error: { icon: Icon.ERROR, actions: ['CLOSE'] },
  info: { icon: Icon.INFORMATION, actions: ['OK'] },
  warning: { icon: Icon.WARNING, actions: ['OK'] },
  success: { icon: Icon.SUCCESS, actions: ['OK'] },
};

const MessageBox = {
  Action,
  Icon,

  /** With options, or with the icon and what follows it. */
  show(
    message: string | Control,
    first?: MessageBoxOptions | IconName,
    title?: string,
    actions?: string | string[],
    onClose?: OnClose,
    emphasizedAction?: string,
  ): void {
    open(
      message,
      first && typeof first === 'object'
        ? first
        : { icon: first, title, actions, onClose, emphasizedAction },
    );
  },

  alert: (message: string | Control, ...rest: ShortForm) =>
    showKind('alert', message, toOptions(rest)),
  confirm: (message: string | Control, ...rest: ShortForm) =>
    showKind('confirm', message, toOptions(rest)),
  error: (message: string | Control, options?: MessageBoxOptions) =>
    showKind('error', message, options),
  information: (message: string | Control, options?: MessageBoxOptions) =>
    showKind('info', message, options),
  warning: (message: string | Control, options?: MessageBoxOptions) =>
    showKind('warning', message, options),
  success: (message: string | Control, options?: MessageBoxOptions) =>
    showKind('success', message, options),
};

function toOptions([first, title, id, styleClass]: ShortForm): MessageBoxOptions {
  return first && typeof first === 'object' ? first : { onClose: first, title, id, styleClass };
}

function showKind(
  kind: keyof typeof KINDS,
  message: string | Control,
  options: MessageBoxOptions = {},
): void {
  const given = Object.entries(options).filter(([, value]) => value !== undefined);
  MessageBox.show(message, {
    ...KINDS[kind],
    id: `__${kind}-${uid()}`,
    title: getText(`MSGBOX_TITLE_${kind.toUpperCase()}`),
    emphasizedAction: options.actions || kind === 'error' ? null : Action.OK,
    ...Object.fromEntries(given),
  });
}

function open(message: string | Control, options: MessageBoxOptions): void {
  const shown =
    typeof message === 'string' ? new Text({ renderWhitespace: true }).setText(message) : message;
  const area = new FlexBox({
    renderType: 'Bare',
    direction: 'Column',
    alignItems: 'Start',
    items: shown,
  });
  const dialog = new Dialog(options.id, {
    ...(options.icon && LOOKS[options.icon]),
    type: 'Message',
    content: area,
    ariaLabelledBy: shown,
  });
  dialog.setTitle(options.title).setProperty('role', 'alertdialog');
  dialog.addStyleClass(`kawMMessageBox ${options.styleClass ?? ''}`);

  let chosen: string | null = null;
  const buttons = new Map<unknown, Button>();
  const actions = [options.actions ?? []].flat();
  for (const action of actions.length > 0 ? actions : [Action.OK]) {
    const button = new Button({
      type: action === options.emphasizedAction ? 'Emphasized' : 'Default',
    });
    button
      .setText(Object.hasOwn(Action, action) ? getText(`MSGBOX_${action}`) : action)
      .attachPress(() => {
        chosen = action;
        dialog.close();
      });
    buttons.set(action, button);
    dialog.addButton(button);
  }
  dialog.setInitialFocus(buttons.get(options.initialFocus) ?? options.initialFocus ?? null);
  if (options.details) {
    new MessageDetails(options.details, dialog).addTo(area);
  }
  dialog.attachAfterClose(() => {
    dialog.destroy();
    options.onClose?.(chosen);
  });
  dialog.open();
}

export default MessageBox;
