import enumOf from '../../../base/util/enumOf.ts';

/** Of what a model wants the server's messages. */
const MessageScope = enumOf(
  /** The objects that a request touches. */
  'RequestedObjects',
  /** The whole business object to which they belong. */
  'BusinessObject',
);

type MessageScope = keyof typeof MessageScope;

export default MessageScope;
