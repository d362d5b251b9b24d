/** The base of the services that a manifest declares and the embedding application provides. */
import adoption from '../../base/adoption.ts';

export class Service {
  /** So that a constructor function can call its base. */
  static apply = adoption.apply;
  static call = adoption.call;

  constructor(..._args: unknown[]) {
    const adopted = adoption.take(new.target);
    if (adopted) {
      // biome-ignore lint/correctness/noConstructorReturn: this is how an existing object is adopted
      return adopted as this;
    }
  }

  /** Makes a subclass, for authors who don't write native classes. */
  static extend<Class extends typeof Service>(
    this: Class,
    construct?: (this: InstanceType<Class>, ...args: never[]) => void,
  ): Class {
    const callBase = (receiver: Service, args: unknown[]) => this.apply(receiver, args);
    function inherited(this: Service, ...args: unknown[]): void {
      callBase(this, args);
    }
    const subclass = adoption.fromFunction((construct ?? inherited) as () => void);
    subclass.prototype = Object.create(this.prototype, {
      constructor: { value: subclass, configurable: true, writable: true },
    });
    return Object.setPrototypeOf(subclass, this);
  }

  /** What cards get of the service. */
  getInterface(): Service {
    return this;
  }
}

export default Service;
