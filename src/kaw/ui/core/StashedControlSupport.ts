/**
 * Lets a control stand in for one that is created only when somebody asks for it. The stand-in is
 * stashed: it keeps a function that creates the real control.
 */
import assert from '../../base/assert.ts';
import Log from '../../base/Log.ts';
import type { Control } from './Control.ts';
import { Element as ControlElement } from './Element.ts';

export interface StashedControl {
  /** Id of the stand-in. */
  wrapperId: string;
  /** The first control that it creates is the real one. With the flag it must not wait. */
  fnCreate(sync: boolean): Control[] | Promise<Control[]>;
}

/** What the classes have after `mixInto`. */
export interface Stashable {
  unstash(async: true): this | Promise<Control>;
  unstash(async?: false): Control;
  isStashed(): boolean;
}

const stashed = new Map<string, StashedControl>();
/** Creations that are under way. */
const creations = new WeakMap<StashedControl, Promise<Control>>();

const StashedControlSupport = {
  /** Gives a class of controls `unstash` and `isStashed`. */
  // biome-ignore lint/suspicious/noExplicitAny: it adds to the prototype of any class of controls
  mixInto(controlClass: any): void {
    const { prototype } = controlClass;
    assert(
      !prototype.unstash,
      "StashedControlSupport: fnClass already has method 'unstash', sideeffects possible",
    );
    if (prototype.isA(['kaw.ui.core.Fragment', 'kaw.ui.core.mvc.View'])) {
      throw new Error('Stashing is not supported for kaw.ui.core.Fragment or kaw.ui.core.mvc.View');
    }

    const { clone, destroy } = prototype;
    Object.assign(prototype, {
      isStashed(this: Control) {
        return stashed.has(this.getId());
      },

      unstash(this: Control & Stashable, async?: boolean) {
        if (!this.isStashed()) {
          return this;
        }
        return async ? unstash(this) : unstashSync(this);
      },

      clone(this: Control & Stashable, ...args: unknown[]) {
        if (this.isStashed()) {
          throw new Error(`A stashed control cannot be cloned, id: '${this.getId()}'.`);
        }
        return clone.apply(this, args);
      },

      destroy(this: Control, ...args: unknown[]) {
        stashed.delete(this.getId());
        return destroy.apply(this, args);
      },
    });
  },

  createStashedControl(settings: StashedControl): StashedControl {
    const { wrapperId, fnCreate } = settings;
    const record = { wrapperId, fnCreate };
    stashed.set(wrapperId, record);
    return record;
  },

  /** With the id of a parent, only those that lie in it. */
  getStashedControlIds(parentId?: string): string[] {
    return find(parentId).map(({ id }) => id);
  },

  getStashedControls(parentId?: string): (ControlElement | undefined)[] {
    return find(parentId).map(({ control }) => control);
  },
};

function find(parentId?: string): { id: string; control: ControlElement | undefined }[] {
  return Array.from(stashed.keys(), (id) => ({
    id,
    control: ControlElement.getElementById(id),
  })).filter(({ control }) => !parentId || control?.getParent()?.getId() === parentId);
}

/** Whoever asks while the creation is under way gets the same promise. */
function unstash(control: Control): Promise<Control> {
  const record = stashed.get(control.getId())!;
  let creation = creations.get(record);
  if (!creation) {
    creation = finishCreation(record, control).finally(() => creations.delete(record));
    creations.set(record, creation);
  }
  return creation;
}

async function finishCreation(record: StashedControl, control: Control): Promise<Control> {
  const [created] = await create(record, control, false);
  // meanwhile another stand-in may have taken over the id
  if (stashed.get(record.wrapperId) === record) {
    stashed.delete(record.wrapperId);
  }
  return created;
}

function unstashSync(control: Control): Control {
  Log.fatal(
    'Unstashing synchronous is no longer supported. Please switch to the asynchronous variant!',
  );
  const id = control.getId();
  const [created] = create(stashed.get(id)!, control, true) as Control[];
  stashed.delete(id);
  return created;
}

function create(
  { fnCreate }: StashedControl,
  control: Control,
  sync: boolean,
): Control[] | Promise<Control[]> {
  const parent = control.getParent();
  const Component = kaw.ui.require('kaw/ui/core/Component');
  const owner = parent && Component?.getOwnerComponentFor(parent);
  return owner ? owner.runAsOwner(() => fnCreate(sync)) : fnCreate(sync);
}

export default StashedControlSupport;
