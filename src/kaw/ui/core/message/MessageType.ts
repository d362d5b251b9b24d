import enumOf from '../../../base/util/enumOf.ts';

/** How serious a message is. Value states have the same names. */
const MessageType = enumOf('Information', 'Warning', 'Error', 'None', 'Success');

type MessageType = keyof typeof MessageType;

export type { MessageType };
export default MessageType;
