/** All live components by their ids. */
import Log from '../../base/Log.ts';
import ObjectRegistry from '../base/ObjectRegistry.ts';
import type { Component } from './Component.ts';
import ElementRegistry from './ElementRegistry.ts';

const ComponentRegistry = ObjectRegistry.create<Component>({ onDuplicate, onDeregister });
export default ComponentRegistry;

/** Objects know their owner by its id alone, so two components can't share one. */
function onDuplicate(id: string): void {
  throw new Error(`Error: adding component with duplicate id '${id}'`);
}

function onDeregister(id: string): void {
  const dangling = ElementRegistry.filter(
    (element) =>
      element._sOwnerId === id && !!element._kawui_candidateForDestroy && !element.getParent(),
  );
  for (const template of dangling) {
    Log.debug(`destroying dangling template ${template} when destroying the owner component`);
    template.destroy();
  }
}
