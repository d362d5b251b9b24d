/** Texts with placeholders for bindings of cards. */
import formatMessage from '../../../base/strings/formatMessage.ts';

const TextFormatter = {
  /** A pattern that has not arrived yet gives no text. */
  text: (pattern: unknown, values?: unknown) => formatMessage(String(pattern ?? ''), values),
};

export default TextFormatter;
