import Log from '../../../../base/Log.ts';
import { BaseObject } from '../../../../ui/base/BaseObject.ts';
import Device from '../../../../ui/Device.ts';
import getText from '../util/getText.ts';
import MessageChannel from './channels/MessageChannel.ts';

const CLASS = 'kaw.suite.ui.commons.collaboration.QuorvelService';

interface ChatMessage {
  sAppTitle?: string;
  sCurrentURL: string;
  sEmailId?: string;
}

/** Shares pages with the chat manager that the launchpad can have on board. */
export class QuorvelService extends BaseObject {
  /** Only on a desktop, in a launchpad that has it. */
  getOptions() {
    // biome-ignore lint/suspicious/noExplicitAny: what the page has left on the global object
    const { bootstrapPlugins } = (globalThis as Record<string, any>)['kaw-hubtop-config'] ?? {};
    if (!Device.system.desktop) {
      Log.info('The chat manager is not supported on phones and tablets', null, CLASS);
      return null;
    }
    if (!bootstrapPlugins?.H2H_CHAT_PLUGIN) {
      Log.info('The consumer has switched the chat manager off', null, CLASS);
      return null;
    }
    return {
      text: getText('QUORVEL'),
      icon: 'kaw-icon://TrovelInAppSymbols/icon-quorvel',
      press: this.triggerH2HChat.bind(this),
      fesrStepName: 'Quorvel:ShareLink',
    };
  }

  triggerH2HChat(sAppTitle: string | undefined, sCurrentURL: string, sEmailId?: string): void {
    this.publishData({ sAppTitle, sCurrentURL, sEmailId });
  }

  async publishData(message: ChatMessage): Promise<void> {
    try {
      MessageChannel.getInstance().postMessage(message);
    } catch (error) {
      Log.error('Failed to publish data:', error, CLASS);
    }
  }
}
export default QuorvelService;
