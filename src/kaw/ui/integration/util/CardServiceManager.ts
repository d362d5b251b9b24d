/** Makes the services that a manifest declares, each when it is first asked for. */
import ServiceFactoryRegistry, {
  type ServiceInstance,
} from '../../core/service/ServiceFactoryRegistry.ts';
import type { ServiceDefinition } from '../manifest.ts';
import type { Service } from '../services/Service.ts';
import type { Card } from '../widgets/Card.ts';

export class CardServiceManager {
  private readonly definitions: Map<string, ServiceDefinition>;
  private readonly card: Card;
  private readonly instances = new Map<string, Promise<ServiceInstance>>();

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

  /** The instances are left to their factories, which may hand one to many cards. */
  destroy(): void {
    this.definitions.clear();
    this.instances.clear();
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
