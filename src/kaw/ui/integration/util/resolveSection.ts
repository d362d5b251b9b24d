import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Card } from '../widgets/Card.ts';
import BindingHelper from './BindingHelper.ts';
import BindingResolver from './BindingResolver.ts';

/** A section that nobody reads, as a request, with the values that its binding texts have now for the source. */
function resolveSection<Section>(
  section: Section,
  card: Card,
  source: ManagedObject = card,
): Section {
  const bound = BindingHelper.createBindingInfos(section, card.getBindingNamespaces());
  return BindingResolver.resolveData(bound, source, '/', true);
}

export default resolveSection;
