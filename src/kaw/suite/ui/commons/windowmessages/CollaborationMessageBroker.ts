/*
 * Answers requests for the provider configuration over the message broker of the surrounding
 * container. The first start connects, then subscribes with a handler that publishes the
 * configuration to whoever asked. Without a container it ends after a log entry.
 */
import Log from '../../../../base/Log.ts';
import type { ProviderConfiguration } from '../collaboration/ServiceContainer.ts';
import shell from '../collaboration/shell.ts';
import channel from './channel.ts';

const CLASS = 'kaw.suite.ui.commons.windowmessages.CollaborationMessageBroker';

/**
 * Set before the connection is tried and not reset, so a later call does nothing even if the first
 * attempt failed.
 */
let isStarted = false;

/** Tells applications that run beside the launchpad which provider it has. */
const CollaborationMessageBroker = {
  /** The first configuration is the one that is told. */
  startInstance(configuration: ProviderConfiguration): void {
    Log.info('CollaborationMessageBroker=>startInstance method is being called', null, CLASS);
    if (!isStarted) {
      isStarted = true;
      Log.info('CollaborationMessageBroker instance is created', null, CLASS);
      // Turned into text once, so every answer carries the state of this moment, whatever later
      // happens to the object.
      answerRequests(JSON.stringify(configuration)).catch((error) =>
        Log.error('The provider configuration cannot be told', error, CLASS),
      );
    }
  },
};

async function answerRequests(data: string): Promise<void> {
  const container = shell();
  if (!container) {
    Log.info("Hubtop Container instance doesn't exist", null, CLASS);
    return;
  }
  const broker = await container.getServiceAsync('MessageBroker');
  await broker.connect(channel.BROKER);
  Log.info(`Client ID: ${channel.BROKER} is connected successfully`, null, CLASS);

  const onMessage = async (sender: string, channelId: string, name: string) => {
    Log.info(`Message Received from CLIENT_ID: ${sender} on CHANNEL_ID: ${channelId}`, null, CLASS);
    // The channels may carry other messages too; only a request for the configuration is answered.
    if (name !== channel.GET_CONFIG) {
      Log.info(`Message: '${name}' is not supported`, null, CLASS);
      return;
    }
    const id = String(Date.now());
    try {
      // Addressed to the sender alone. A failure is caught here, so it is logged with that sender
      // and later requests are still answered.
      await broker.publish(channel.ID, channel.BROKER, id, channel.GET_CONFIG, [sender], data);
    } catch (error) {
      Log.error(`The provider configuration cannot be told to ${sender}`, error, CLASS);
      return;
    }
    Log.info(
      `Configuration published successfully to CLIENT_ID: ${sender} on CHANNEL_ID: ${channel.ID}`,
      null,
      CLASS,
    );
  };
  await broker.subscribe(channel.BROKER, channel.list(), onMessage, () => {});
}

export default CollaborationMessageBroker;
