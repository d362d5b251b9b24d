import Log from '../../../../base/Log.ts';
import parseJSON from '../../../../base/util/parseJSON.ts';
import type { ProviderConfiguration } from '../collaboration/ServiceContainer.ts';
import shell, { type MessageBroker } from '../collaboration/shell.ts';
import channel from './channel.ts';

const CLASS = 'kaw.suite.ui.commons.windowmessages.CollaborationMessageConsumer';

type Settle = (configuration: ProviderConfiguration) => void;

let known: ProviderConfiguration | undefined;
const waiting = new Set<Settle>();

/** Asks the launchpad beside this application which provider it has. */
const CollaborationMessageConsumer = {
  /** Empty where there is none, or nobody to ask. */
  getProviderConfiguration(): Promise<ProviderConfiguration> {
    return known
      ? Promise.resolve(known)
      : new Promise((settle) => {
          waiting.add(settle);
          request(settle);
        });
  },
};

async function request(settle: Settle): Promise<void> {
  const container = shell();
  if (!container) {
    Log.info("Hubtop Container instance doesn't exist", null, CLASS);
    giveUp(settle);
    return;
  }

  let broker: MessageBroker | undefined;
  try {
    broker = await container.getServiceAsync('MessageBroker');
    if (!(await connect(broker))) {
      giveUp(settle);
      return;
    }
    Log.info(`Client ID: ${channel.CONSUMER} is connected successfully`, null, CLASS);
    await broker.subscribe(channel.CONSUMER, channel.list(), receive, () => {});
    const id = String(Date.now());
    await broker.publish(channel.ID, channel.CONSUMER, id, channel.GET_CONFIG, [channel.BROKER]);
  } catch {
    Log.info("Provider Configuration doesn't exist", null, CLASS);
    await disconnect(broker);
    giveUp(settle);
    return;
  }
  if (!(await disconnect(broker))) {
    settleOne(settle, known ?? {});
  }
}

/** Only the launchpad's broker is believed: the answer says where shared pages are sent. */
function receive(sender: string, channelId: string, name: string, data?: string): void {
  Log.info(`Message Received from CLIENT_ID: ${sender} on CHANNEL_ID: ${channelId}`, null, CLASS);
  if (name !== channel.GET_CONFIG) {
    Log.info(`Message: '${name}' is not supported`, null, CLASS);
    return;
  }
  if (sender !== channel.BROKER) {
    Log.warning(`A provider configuration of ${sender} is ignored`, null, CLASS);
    return;
  }
  known = parseConfiguration(data);
  for (const settle of [...waiting]) {
    settleOne(settle, known);
  }
}

/** What can't be read is no provider, or all who ask would wait for ever. */
function parseConfiguration(data: string | undefined): ProviderConfiguration {
  try {
    return parseJSON(data ?? '') ?? {};
  } catch (error) {
    Log.error('The provider configuration cannot be read', error, CLASS);
    return {};
  }
}

function giveUp(settle: Settle): void {
  known = {};
  settleOne(settle, known);
}

function settleOne(settle: Settle, configuration: ProviderConfiguration): void {
  waiting.delete(settle);
  settle(configuration);
}

/** A client that is refused is not disconnected: another request may have it connected and wait. */
async function connect(broker: MessageBroker): Promise<boolean> {
  try {
    await broker.connect(channel.CONSUMER);
    return true;
  } catch {
    return false;
  }
}

async function disconnect(broker: MessageBroker | undefined): Promise<boolean> {
  try {
    await broker?.disconnect(channel.CONSUMER);
    return true;
  } catch {
    return false;
  }
}

export default CollaborationMessageConsumer;
