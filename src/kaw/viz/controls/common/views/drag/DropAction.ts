/** What becomes of an analysis object that is dropped. */
const DropAction = {
  DENY: 'deny',
  ACCEPT: 'accept',
  ACCEPT_AS_REPLACEMENT: 'acceptAsReplacement',
  ACCEPT_AS_COPY: 'acceptAsCopy',
  /** The object is thrown away. */
  AS_TRASH: 'asTrash',
} as const;

export type DropActionName = (typeof DropAction)[keyof typeof DropAction];

export default DropAction;
