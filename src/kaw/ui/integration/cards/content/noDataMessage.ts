/*
 * Binding texts in the manifest's section are first parsed with the card's namespaces and then
 * resolved against the card, so the choice between section and defaults falls on final values,
 * once per call.
 */
import mobile from '../../../../m/library.ts';
import type { BlockingMessageSettings } from '../../controls/BlockingMessage.ts';
import type { NoDataSection } from '../../manifest.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import BindingResolver from '../../util/BindingResolver.ts';
import type { Card } from '../../widgets/Card.ts';

/** The message for a content without data: what the manifest says, else the content's defaults. */
function noDataMessage(
  section: NoDataSection | undefined,
  defaults: BlockingMessageSettings,
  card: Card,
): BlockingMessageSettings {
  const parsed = BindingHelper.createBindingInfos(section ?? {}, card.getBindingNamespaces());
  const { type, size, title, description }: NoDataSection = BindingResolver.resolveValue(
    parsed,
    card,
  );
  // A type that the enumeration lacks is passed on as it stands, while an unknown size gives way
  // to the default. A title or description that resolves to an empty text counts as missing.
  return {
    type: 'NoData',
    illustrationType:
      lookUp(mobile.IllustratedMessageType, type) || type || defaults.illustrationType,
    illustrationSize: lookUp(mobile.IllustratedMessageSize, size) ?? defaults.illustrationSize,
    title: title || defaults.title,
    description: description || defaults.description,
  };
}

function lookUp<Value>(enumeration: Record<string, Value>, key = ''): Value | undefined {
  // Only own members count: a size of "toString" would otherwise find the inherited function and
  // keep the default from being used.
  return Object.hasOwn(enumeration, key) ? enumeration[key] : undefined;
}

export default noDataMessage;
