/** Who belongs to which component. Views ask here, so that they don't need the component class. */
import config from '../../../base/config.ts';
import { ManagedObject } from '../../base/ManagedObject.ts';
import type { Component } from '../Component.ts';
import ComponentRegistry from '../ComponentRegistry.ts';
import type { Element } from '../Element.ts';
import ElementRegistry from '../ElementRegistry.ts';

/** A component, its id, or an object that it owns. */
export type CustomizingSource = string | ManagedObject | null | undefined;

const owners = {
  byId(id: string | null | undefined): Component | undefined {
    return id ? ComponentRegistry.get(id) : undefined;
  },

  of(object: ManagedObject | null | undefined): Component | undefined {
    return owners.byId(ManagedObject.getOwnerIdFor(object));
  },

  /** The owner of what is being made just now. */
  current(): Component | undefined {
    return owners.byId(ManagedObject._sOwnerId);
  },

  elementsOf(component: Component): Element[] {
    return ElementRegistry.filter((element) => element._sOwnerId === component.getId());
  },

  componentsOf(component: Component): Component[] {
    return ComponentRegistry.filter((other) => other._sOwnerId === component.getId());
  },

  /**
   * What a manifest has under "/kaw.zt5/extends/extensions" for a type: the entry of that name, or
   * all of them.
   */
  getCustomizing<Entry = unknown>(
    source: CustomizingSource,
    { type, name }: { type: string; name?: string | undefined },
  ): Entry | undefined {
    const component = findCustomizer(source);
    const entries = component?._getManifestEntry(`/kaw.zt5/extends/extensions/${type}`, true);
    if (name === undefined) {
      return entries ?? undefined;
    }
    return entries && Object.hasOwn(entries, name) ? entries[name] : undefined;
  },
};

export default owners;

function findCustomizer(source: CustomizingSource): Component | undefined {
  if (!source || config.get({ name: 'kawUiXxDisableCustomizing', type: config.Type.Boolean })) {
    return undefined;
  }
  const component = owners.byId(typeof source === 'string' ? source : componentIdOf(source));
  if (!component?.getExtensionComponent) {
    return component;
  }
  const extension = component.getExtensionComponent();
  if (!extension) {
    throw new Error('getExtensionComponent() must return an instance.');
  }
  return extension;
}

function componentIdOf(object: ManagedObject): string | undefined {
  return object.isA('kaw.ui.core.Component') ? object.getId() : object._sOwnerId;
}
