/*
 * Starts what the configuration names, a component first and an application only when no component
 * is named. Modules are required synchronously, so the component exists by the time the function
 * returns. A component is also placed in the page if it can be; an application is only
 * constructed, and the caller gets nothing back for it.
 */
import assert from '../../../base/assert.ts';
import config from '../../../base/config.ts';
import Log from '../../../base/Log.ts';
import attempt from '../../../base/util/attempt.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import { BaseObject } from '../../base/BaseObject.ts';
import type { Component } from '../Component.ts';
import Configuration from '../Configuration.ts';

const COMPONENT = 'kaw.ui.core.Core.init()';

/** Creates the component that the configuration names and answers it, or starts an old application. */
function createRootComponent(): object | undefined {
  const componentName = Configuration.getRootComponent();
  const applicationName = Configuration.getApplication();

  if (componentName) {
    Log.info(`Loading Root Component: ${componentName}`, null, COMPONENT);
    kaw.ui.requireSync('kaw/ui/core/Component');
    const component: Component = kaw.ui.component({ name: componentName });
    // Runs after the creation and gives nothing back: a component that finds no place in the page
    // is still answered.
    attempt(
      () => show(component, componentName),
      'The root component could not be shown',
      COMPONENT,
    );
    return component;
  }
  if (applicationName) {
    startApplication(applicationName);
  }
  return undefined;
}

/** Puts the component into the page when it has controls and the configuration says where. */
function show(component: Component, name: string): void {
  const nodeId = config.get({ name: 'kawUiXxRootComponentNode', type: config.Type.String });
  const isVisible = BaseObject.isObjectA(component, 'kaw.ui.core.UIComponent');
  // No configured id, a component without controls and an id that no element has all end in null,
  // and then no container is made and nothing is logged.
  const node = nodeId && isVisible ? document.getElementById(nodeId) : null;

  if (node) {
    Log.info(`Creating ComponentContainer for Root Component: ${name}`, null, COMPONENT);
    const ComponentContainer = kaw.ui.requireSync('kaw/ui/core/ComponentContainer');
    new ComponentContainer({ component, propagateModel: true }).placeAt(node);
  }
}

function startApplication(name: string): void {
  Log.warning(
    "The configuration 'application' is deprecated. Please use the configuration 'component' instead! Please migrate from kaw.ui.app.Application to kaw.ui.core.Component.",
    'SyncXHR',
    null,
    () => ({ type: 'Deprecation', name: 'kaw.ui.core' }),
  );
  Log.info(`Loading Application: ${name}`, null, COMPONENT);
  // The name "my.app.Main" is required as "my/app/Main". This has to come before the lookup below,
  // which takes the dotted name and finds the class only once its module has run.
  kaw.ui.requireSync(name.replaceAll('.', '/'));

  const Application = ObjectPath.get(name);
  assert(Application !== undefined, `The specified application "${name}" could not be found!`);
  // With no class found, the constructor is skipped and the value stays undefined.
  const application = Application && new Application();
  assert(
    BaseObject.isObjectA(application, 'kaw.ui.app.Application'),
    `The specified application "${name}" must be an instance of kaw.ui.app.Application!`,
  );
}

export default createRootComponent;
