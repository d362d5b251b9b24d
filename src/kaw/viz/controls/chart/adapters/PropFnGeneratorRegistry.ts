/*
 * Keeps the renderer generators in one map for the whole module, so they must be registered before
 * a renderer is asked for by name.
 */
import PropFnGenerator, { type MakeRenderer } from './PropFnGenerator.ts';

const generators = new Map<string, PropFnGenerator>();

/** What makes the renderers of charts, by name. */
const PropFnGeneratorRegistry = {
  register(name: string, fn: MakeRenderer): void {
    // A name cannot be taken twice; to replace a generator, unregister it first.
    if (generators.has(name)) {
      throw `PropFnGenerator '${name}' exists.`;
    }
    generators.set(name, new PropFnGenerator(name, fn));
  },

  unregister(name: string): void {
    generators.delete(name);
  },

  get: (name: string): PropFnGenerator | undefined => generators.get(name),
};

export default PropFnGeneratorRegistry;
