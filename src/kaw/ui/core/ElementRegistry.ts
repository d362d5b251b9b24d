/** All live elements by their ids. */
import Log from '../../base/Log.ts';
import type { ManagedObject } from '../base/ManagedObject.ts';
import ObjectRegistry from '../base/ObjectRegistry.ts';
import Configuration from './Configuration.ts';
import type { Element } from './Element.ts';

const ElementRegistry = ObjectRegistry.create<Element>({ onDuplicate });
export default ElementRegistry;

/**
 * Binding templates that nobody owns give way. Where duplicate ids are allowed, the newer element
 * is the one that is found.
 */
function onDuplicate(id: string, existing: Element): void {
  let outermost: ManagedObject = existing;
  while (outermost.getParent()) {
    outermost = outermost.getParent()!;
  }
  if (outermost._kawui_candidateForDestroy) {
    Log.debug(
      `destroying dangling template ${outermost} when creating new object with same ID`,
      '',
      'kaw.ui.core.Element',
    );
    outermost.destroy();
    return;
  }

  const message = `adding element with duplicate id '${id}'`;
  if (!Configuration.getNoDuplicateIds()) {
    Log.warning(message);
    return;
  }
  Log.error(message);
  throw new Error(`Error: ${message}`);
}
