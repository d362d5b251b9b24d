/** Puts a component to rest with all that it owns, and wakes it again. */
import Log from '../../../base/Log.ts';
import _enforceNoReturnValue from '../../util/_enforceNoReturnValue.ts';
import type { Component } from '../Component.ts';
import ResizeHandler from '../ResizeHandler.ts';
import owners from './owners.ts';

/** The two ways differ in the names of what is called. */
const WAKING = {
  isActive: true,
  noun: 'Activation',
  state: 'active',
  operation: 'activate',
  ownerHook: 'onOwnerActivation',
  listening: 'resume',
  routing: 'initialize',
  hook: 'onActivate',
} as const;

const RESTING = {
  isActive: false,
  noun: 'Deactivation',
  state: 'inactive',
  operation: 'deactivate',
  ownerHook: 'onOwnerDeactivation',
  listening: 'suspend',
  routing: 'stop',
  hook: 'onDeactivate',
} as const;

const keepAlive = {
  // A component counts as supported only when its own config says so and each component it owns
  // says so too, so one nested component without support keeps the whole tree from being turned.
  isSupported(component: Component): boolean {
    return (
      !!component._oKeepAliveConfig?.supported &&
      owners.componentsOf(component).every((owned) => owned.isKeepAliveSupported())
    );
  },

  activate(component: Component): void {
    turn(component, WAKING);
  },

  deactivate(component: Component): void {
    // Only the outermost component is put to rest directly; turn reaches the nested ones
    // afterwards, when their owner is already inactive.
    if (owners.of(component)?.isActive()) {
      throw new Error('Component.deactivate must not be called on nested components.');
    }
    turn(component, RESTING);
  },
};

export default keepAlive;

function turn(component: Component, way: typeof WAKING | typeof RESTING): void {
  const refusal = `${way.noun} of component failed. Component '${component.getId()}'`;
  if (!component.isKeepAliveSupported()) {
    Log.warning(`${refusal} does not support 'keepAlive'.`);
    return;
  }
  if (component.isActive() === way.isActive) {
    Log.warning(`${refusal} is already ${way.state}.`);
    return;
  }

  component[way.ownerHook]();
  // Has to change before the loop over owned components: deactivate throws while the owner is
  // still active, so a later change would stop the way down at the first nested component.
  component._bIsActive = way.isActive;
  for (const element of owners.elementsOf(component)) {
    ResizeHandler[way.listening](element.getDomRef());
    element[way.ownerHook]?.();
  }
  for (const owned of owners.componentsOf(component)) {
    owned[way.operation]();
  }
  component._oEventBus?.[way.listening]();
  component.getRouter()?.[way.routing]();
  // Runs last, so the hook finds elements, owned components, event bus and router already turned.
  _enforceNoReturnValue(component[way.hook]?.(), { name: way.hook, component: component.getId() });
}
