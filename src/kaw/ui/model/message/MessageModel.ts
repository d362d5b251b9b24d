/** The messages that the message facade holds, for controls to bind to. It can only be read. */
import Log from '../../../base/Log.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Message } from '../../core/message/Message.ts';
import BindingMode from '../BindingMode.ts';
import { ClientModel } from '../ClientModel.ts';

export class MessageModel extends ClientModel {
  static {
    declareClass(this, 'kaw.ui.model.message.MessageModel');
  }

  constructor() {
    super();
    this.oData = [];
    this.sDefaultBindingMode = BindingMode.OneWay;
    this.mSupportedBindingModes = { OneWay: true };
  }

  setData(messages: Message[]): void {
    this.oData = messages;
    this.checkUpdate();
  }

  override setProperty(): boolean {
    Log.error(`${this}not implemented: Only 'OneWay' binding mode supported`);
    return false;
  }
}
export default MessageModel;
