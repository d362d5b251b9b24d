/** A card as extensions and designtime modules see it. */
import type { Card } from '../Card.ts';

const OPERATIONS = [
  'getId',
  'getDomRef',
  'setVisible',
  'getParameters',
  'getCombinedParameters',
  'getManifestEntry',
  'resolveDestination',
  'request',
  'refresh',
  'refreshData',
  'showMessage',
  'getBaseUrl',
  'getRuntimeUrl',
  'getTranslatedText',
  'getModel',
  'triggerAction',
  'addActionDefinition',
  'removeActionDefinition',
  'insertActionDefinition',
  'getActionDefinition',
  'indexOfActionDefinition',
  'destroyActionDefinition',
  'showLoadingPlaceholders',
  'hideLoadingPlaceholders',
  'showCard',
  'hide',
  'getOpener',
  'validateControls',
  'showBlockingMessage',
  'hideBlockingMessage',
  'getBlockingMessage',
] as const;

export type LimitedCardInterface = Pick<Card, (typeof OPERATIONS)[number]>;

function limitedInterface(card: Card): LimitedCardInterface {
  const forwarders = OPERATIONS.map((name) => [
    name,
    (...args: unknown[]) => Reflect.apply(card[name], card, args),
  ]);
  return Object.fromEntries(forwarders);
}

export default limitedInterface;
