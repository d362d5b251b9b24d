/** How serious a message is. Value states have the same names. */
const MessageType = {
  Information: 'Information',
  Warning: 'Warning',
  Error: 'Error',
  None: 'None',
  Success: 'Success',
} as const;

type MessageType = keyof typeof MessageType;

export type { MessageType };
export default MessageType;
