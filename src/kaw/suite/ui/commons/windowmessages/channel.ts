/** How the launchpad and the applications beside it talk about sharing. */
const channel = {
  ID: 'collaboration-channel',
  VERSION: '1.0',
  BROKER: 'kaw-suite-ui-commons-collaboration-message-broker',
  CONSUMER: 'kaw-suite-ui-commons-collaboration-client-appruntime',
  GET_CONFIG: 'get-provider-config',

  list: () => [{ channelId: channel.ID, version: channel.VERSION }],
};

export default channel;
