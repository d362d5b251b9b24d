/*
 * Checks how classes and their metadata come about, whether through declareClass in a native class
 * or through extend. The first group mixes both ways in one inheritance chain and looks at
 * construction, public methods and the interface view. The second reads metadata: inherited
 * values, type checks, the older record form, errors, and which accessors are generated or left
 * alone. Most tests build small classes on top of Vehicle, whose init and static field serve as
 * probes.
 */
import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { BaseObject } from '../../../../src/kaw/ui/base/BaseObject.ts';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import { ManagedMetadata } from '../../../../src/kaw/ui/base/ManagedMetadata.ts';
import { ManagedObject } from '../../../../src/kaw/ui/base/ManagedObject.ts';
import { Metadata } from '../../../../src/kaw/ui/base/Metadata.ts';

/**
 * The interface is listed twice on purpose; a later test expects it once.
 */
class Vehicle extends ManagedObject {
  static {
    declareClass(this, 'test.Vehicle', {
      metadata: {
        interfaces: ['test.IMovable', 'test.IMovable'],
        properties: { wheels: { type: 'int', defaultValue: 4 } },
      },
    });
  }

  static usage: string | null = 'road';

  /**
   * Only declared, because a real class field would be initialized after the base constructor
   * returns and would wipe the value set by init.
   */
  declare _started: boolean;

  override init(): void {
    this._started = true;
  }

  move(): string {
    return 'moves';
  }
}

describe('classes made by extend', () => {
  it('derive from native classes by a constructor function, and native classes from them', () => {
    const Truck = Vehicle.extend('test.Truck', {
      metadata: { properties: { load: 'int' } },
      constructor: function (this: any, ...args: unknown[]) {
        // Another Vehicle is built before the base constructor has run for this object, so the
        // nested construction must not be mixed up with the outer one.
        this.trailer = new Vehicle(`${args[0]}-trailer`);
        // A native class cannot normally be called without new; here the call has to initialize
        // the existing object, including init, so that _started is set for the next step.
        Vehicle.apply(this, args as []);
        this.isReady = this._started;
      },
      move(this: any): string {
        return `${Vehicle.prototype.move.call(this)} ${this.getLoad()}`;
      },
    });
    class Tipper extends Truck {
      static {
        declareClass(this as any, 'test.Tipper');
      }
    }
    // Loader declares no metadata of its own, so extending it must work on a class that merely
    // inherits some.
    class Loader extends Tipper {}
    const Crane = (Loader as any).extend('test.Crane', {
      constructor(this: any, ...args: unknown[]) {
        Loader.prototype.constructor.apply(this, args);
      },
    });

    for (const Class of [Truck, Tipper, Crane]) {
      const truck = new (Class as any)('truck', { load: 7 });
      expect(truck).toBeInstanceOf(Class);
      expect(truck.getId()).toBe('truck');
      expect(truck.move()).toBe('moves 7');
      expect(truck.isReady).toBe(true);
      expect(truck.trailer.getId()).toBe('truck-trailer');
      expect(truck.getMetadata().getClass()).toBe(Class);
    }
  });

  it('are plain subclasses without a constructor, with members and public methods', () => {
    const Bike = Vehicle.extend('test.Bike', {
      // Of these members only ring is listed as public: the underscored name, the rendering
      // handler, init and the number are left out.
      ring: () => 'ring',
      _oil: () => {},
      onAfterRendering: () => {},
      init: () => {},
      one: 1,
    });
    const bike = new Bike({ wheels: 2 });
    // Taken from the base prototype and applied with call, so these implementations run even if a
    // metadata subclass overrides them.
    const { getPublicMethods, getAllPublicMethods } = Metadata.prototype;
    const metadata = Bike.getMetadata();

    expect(bike.ring()).toBe('ring');
    expect(getPublicMethods.call(metadata)).toEqual(['ring']);
    expect(getAllPublicMethods.call(metadata)).toEqual(
      expect.arrayContaining(['ring', 'move', 'getWheels', 'setWheels', 'isA']),
    );

    const view: any = bike.getInterface();
    // Chaining on the view returns the view and not the object behind it, while the value still
    // arrives in the object.
    expect(view.setWheels(3)).toBe(view);
    expect(bike.getWheels()).toBe(3);
    expect(view._oil).toBeUndefined();
  });
});

describe('metadata', () => {
  it('knows classes, interfaces and static members along the chain', () => {
    const Wagon = Vehicle.extend('test.Wagon', { metadata: { stereotype: 'wagon' } });
    const Coach = Wagon.extend('test.Coach');
    const metadata = Coach.getMetadata();

    expect(metadata.getStereotype()).toBe('wagon');
    expect(metadata.getStaticProperty('usage')).toBe('road');
    // An own null on Wagon hides the inherited "road". Null counts as found, whereas an unknown
    // name gives undefined.
    Wagon.usage = null;
    expect(metadata.getStaticProperty('usage')).toBeNull();
    expect(metadata.getStaticProperty('price')).toBeUndefined();
    expect(Vehicle.getMetadata().getInterfaces()).toEqual(['test.IMovable']);

    expect(metadata.isInstanceOf('test.IMovable')).toBe(true);
    // isInstanceOf on metadata answers for interfaces only; isA on the object covers class names
    // as well and accepts a list, of which one match is enough.
    expect(metadata.isInstanceOf('test.Vehicle')).toBe(false);
    const coach = new Coach();
    expect(coach.isA(['test.Ship', 'test.Vehicle'])).toBe(true);
    expect(coach.isA('test.IMovable')).toBe(true);
    expect(coach.isA('test.Ship')).toBe(false);
    expect(BaseObject.isObjectA(coach, 'test.Wagon')).toBe(true);
    // Having an isA method that says yes is not enough to be taken for such an object.
    expect(BaseObject.isObjectA({ isA: () => true }, 'test.Wagon')).toBe(false);
    expect(BaseObject.isObjectA(null, 'test.Wagon')).toBe(false);
  });

  it('takes the old form, in which the record is the block and the class is global', () => {
    const Legacy = class {};
    // No constructor is passed in this form, so the class is looked up by its dotted name from the
    // global object.
    vi.stubGlobal('legacy', { Thing: Legacy });
    const info = { abstract: true };
    const metadata = new Metadata('legacy.Thing', info);

    expect(metadata.getClass()).toBe(Legacy);
    expect(metadata.isAbstract()).toBe(true);
    // The passed record itself is changed: it receives a version mark.
    expect(info).toEqual({ abstract: true, __version: 1 });
    vi.unstubAllGlobals();
  });

  it('refuses what it can make no class of', () => {
    const fatal = vi.spyOn(Log, 'fatal').mockImplementation(() => {});
    // Returns a function instead of creating the metadata, so that expect can call it and catch
    // the error.
    const withBase = (baseType: any) => () =>
      new Metadata('test.X', { metadata: { baseType }, constructor: () => {} });

    expect(() => new Metadata('test.X', { metadata: {} })).toThrow(
      'constructor for class test.X must have been declared before creating metadata for it',
    );
    expect(withBase(() => {})).toThrow('baseType must be a ZT5 class');
    expect(withBase('test.Missing')).toThrow();
    expect(fatal).toHaveBeenCalledWith("base class 'test.Missing' does not exist");
  });

  it('lets a metadata class bring its own accessors', () => {
    class LazyMetadata extends ManagedMetadata {
      static {
        const { metaFactoryAggregation: Base } = ManagedMetadata.prototype;
        this.prototype.metaFactoryAggregation = class extends Base {
          override generate(add: Parameters<typeof Base.prototype.generate>[0]): void {
            const { name } = this;
            // Added before the base generates its own set: the getter that comes first stays, as
            // the results below show, and the base supplies the others, such as destroySlices.
            add(this._sGetter, () => `made for ${name}`);
            super.generate(add);
          }
        };
      }
    }
    const info = { metadata: { aggregations: { axis: { multiple: false } } } };
    const Chart = ManagedObject.extend('test.Chart', info, LazyMetadata);
    // Pie names no metadata class and still gets the custom getters, so the choice is inherited
    // from Chart.
    const Pie = Chart.extend('test.Pie', { metadata: { aggregations: { slices: {} } } });

    expect(new Chart().getAxis()).toBe('made for axis');
    expect(new Pie().getSlices()).toBe('made for slices');
    expect(new Pie().destroySlices).toBeTypeOf('function');
  });

  it('keeps accessors that a class or its base writes itself', () => {
    const declared = { metadata: { properties: { name: 'string' } } };
    const Person = ManagedObject.extend('test.Person', {
      ...declared,
      getName(this: any) {
        return this.getProperty('name').toUpperCase();
      },
    });
    // Child declares the property again. A freshly generated getName here would hide the one in
    // Person, and "ann" would come back in lower case.
    const Child = Person.extend('test.Child', declared);
    const child = new Child({ name: 'ann' });

    expect(child.getName()).toBe('ANN');
    expect(child.getMetadata().getProperty('name')._sGetter).toBe('getName');
  });
});
