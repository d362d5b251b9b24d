/*
 * Runs 300 repeatable sequences of 12 actions on four nodes and compares their properties with a
 * simple calculation made from scratch. The actions record in given what they do to a node, and
 * findModel and findPath work out from those records and the parent chain what should be shown.
 * Comparing after every step catches states that depend on the order of events.
 */
import { expect, it } from 'vitest';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import { ManagedObject } from '../../../../src/kaw/ui/base/ManagedObject.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';

class Node extends ManagedObject {
  static {
    declareClass(this, 'test.PlacedNode', {
      metadata: {
        properties: { text: 'string', other: 'string' },
        aggregations: { nodes: { type: 'test.PlacedNode' } },
      },
    });
  }

  /** What was done to this node, by model name. */
  declare given: { models: Record<string, JSONModel>; entries: Record<string, string> };

  /**
   * Set here because init runs during construction, before an action can write to the record.
   */
  override init(): void {
    this.given = { models: {}, entries: {} };
  }
}

const PROPERTIES = { text: undefined, other: 'named' };
const models = ['a', 'b'].map((text) => new JSONModel({ text, in: { text: `${text} in` } }));

/**
 * The node itself comes first and the topmost parent last; findModel relies on this to prefer the
 * nearest model.
 */
const withParents = (node: any): any[] => (node ? [node, ...withParents(node.getParent())] : []);

const findModel = (node: any, name?: string): JSONModel | undefined =>
  withParents(node)
    .map(({ given }) => given.models[`${name}`])
    .find((model) => model);

/** Where relative paths of the node start: each entry on the way leads on from the one above. */
const findPath = (node: any, name?: string): string | undefined =>
  withParents(node).reduceRight((above, parent) => {
    // An entry counts only where a model is found. With /in above and in below, the path grows
    // from the top to /in/in; a relative entry with nothing above gives no path.
    const entry = findModel(parent, name) && parent.given.entries[`${name}`];
    return entry?.startsWith('/') ? entry : entry && above ? `${above}/${entry}` : above;
  }, undefined);

/** The same choices in each run. */
let seed = 1;
const pick = <T>(choices: T[]): T => {
  // The product stays below the largest exact integer. The first seed is 48271, and with four
  // choices that selects index 3.
  seed = (seed * 48271) % 2147483647;
  return choices[seed % choices.length];
};

const ACTIONS: Record<string, (node: any, name: string | undefined, target: any) => void> = {
  move(node, _name, target) {
    // Prevents a cycle; withParents includes the target itself, so moving a node into itself is
    // ruled out too.
    if (!withParents(target).includes(node)) {
      target.addNode(node);
    }
  },
  setModel(node, name) {
    const model = pick([...models, null]);
    // A null is recorded as well, but findModel passes over it and goes on to the parent.
    node.given.models[`${name}`] = model;
    node.setModel(model, name);
  },
  bindElement(node, name) {
    const path = pick(['/', '/in', 'in']);
    node.given.entries[`${name}`] = path;
    node.bindElement({ path, model: name });
  },
  leave(node) {
    node.getParent()?.removeNode(node);
  },
};

it('every object shows what it finds from its place, whatever happens around it', async () => {
  for (let run = 0; run < 300; run += 1) {
    const nodes: any[] = [0, 1, 2, 3].map(
      () => new Node({ text: '{text}', other: '{named>text}' }),
    );
    const done: string[] = [];

    for (let step = 0; step < 12; step += 1) {
      const [node, target, name] = [pick(nodes), pick(nodes), pick(Object.values(PROPERTIES))];
      // Listing move twice makes it more likely, so that deeper trees arise.
      const action = pick(['setModel', 'bindElement', 'leave', 'move', 'move']);
      ACTIONS[action](node, name, target);
      done.push(`${nodes.indexOf(node)} ${action} ${name}`);
      // Gives work put off to a microtask after a removal its turn before values are compared.
      await Promise.resolve();

      for (const shown of nodes) {
        for (const [property, modelName] of Object.entries(PROPERTIES)) {
          const model = findModel(shown, modelName);
          const path = findPath(shown, modelName);
          // Without a model a property may still hold its last value, so nothing is compared.
          if (model) {
            const text = path && model.getProperty(`${path}/text`);
            // The joined history of steps is the failure message and tells how to reach the state.
            expect(shown.getProperty(property), done.join()).toBe(text ?? '');
          }
        }
      }
    }
  }
});
