/** Makes the services that a manifest declares, each when it is first asked for. */
import ServiceFactoryRegistry, {
  type ServiceInstance,
} from '../../core/service/ServiceFactoryRegistry.ts';
import enabledState from '../cards/actions/enabledState.ts';
import type { CardAction, ServiceDefinition } from '../manifest.ts';
import type { Navigation } from '../services/Navigation.ts';
import type { Service } from '../services/Service.ts';
import type { Card } from '../widgets/Card.ts';

export class CardServiceManager {
  private readonly definitions: Map<string, ServiceDefinition>;
  private readonly card: Card;
  private readonly instances = new Map<string, Promise<ServiceInstance>>();
  /** What services have said last, by the action that they were asked for. */
  private readonly enabledStates = new Map<string, boolean>();

  constructor(definitions: Record<string, ServiceDefinition> | undefined, card: Card) {
    this.definitions = new Map(Object.entries(definitions ?? {}));
    this.card = card;
  }

  /** Rejects for a name that is not declared, and for a service that can't be made. */
  async getService<Kind extends Service = Service>(name: string): Promise<Kind> {
    if (!this.instances.has(name)) {
      this.instances.set(name, this.createInstance(name));
    }
    const instance = await this.instances.get(name)!;
    return (instance.getInterface?.() ?? instance) as Kind;
  }

  /** Asks the navigation service of an action with resolved parameters. One that is missing or fails says no. */
  async askEnabled(action: CardAction): Promise<boolean> {
    const key = keyOf(action);
    let isEnabled = false;
    try {
      const service = await this.getService<Navigation>(nameOf(action));
      isEnabled = enabledState.isOn(await service.enabled({ parameters: action.parameters }));
    } catch {
      // stays disabled
    }

    const hasChanged = isEnabled !== !!this.enabledStates.get(key);
    this.enabledStates.set(key, isEnabled);
    if (hasChanged) {
      this.card._reportChange();
    }
    return isEnabled;
  }

  /** The last answer. Until there is one, the action is disabled, and the card changes when it comes. */
  isEnabled(action: CardAction): boolean {
    const key = keyOf(action);
    if (!this.enabledStates.has(key)) {
      this.enabledStates.set(key, false);
      this.askEnabled(action);
    }
    return !!this.enabledStates.get(key);
  }

  /** The instances are left to their factories, which may hand one to many cards. */
  destroy(): void {
    this.definitions.clear();
    this.instances.clear();
    this.enabledStates.clear();
  }

  private async createInstance(name: string): Promise<ServiceInstance> {
    const { factoryName, settings = {} } = this.definitions.get(name) ?? {};
    if (!factoryName) {
      throw new Error(`Service ${name} not declared!`);
    }
    const factory = ServiceFactoryRegistry.get(factoryName);
    if (!factory) {
      throw new Error(
        `The ServiceFactory ${factoryName} for Service ${name} not found in ServiceFactoryRegistry!`,
      );
    }
    return factory.createInstance({ scopeObject: this.card, scopeType: 'card', settings });
  }
}

export default CardServiceManager;

function nameOf({ service }: CardAction): string {
  return typeof service === 'string' ? service : service!.name;
}

function keyOf(action: CardAction): string {
  return JSON.stringify([nameOf(action), action.parameters]);
}
