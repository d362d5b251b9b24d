/** Makes a message of the server one that all can read. */
import asList from '../../../../asList.ts';
import type { ServerMessage } from '../../ModelInterface.ts';

const isText = (value: unknown) => typeof value === 'string';
const textOrNull = (value: unknown) => (isText(value) ? value : null);

/** By the names of members and annotations. */
const MEMBERS = new Map<string, (value: unknown) => unknown>([
  [
    'message',
    (value) => (isText((value as { value?: unknown } | null)?.value) ? value : textOrNull(value)),
  ],
  ['target', textOrNull],
  ['longtextUrl', textOrNull],
  ['additionalTargets', (value) => asList(value).filter(isText)],
]);

/**
 * Leaves out what is no text where all expect one. Gateways send what they like, and a refusal that can't be read would
 * take the refused change with it.
 */
function tidyMessage(message: ServerMessage): void {
  for (const [name, value] of Object.entries(message)) {
    const tidy = MEMBERS.get(name.replace(/^@.*\./, ''));
    if (tidy) {
      message[name] = tidy(value);
    }
  }
}
export default tidyMessage;
