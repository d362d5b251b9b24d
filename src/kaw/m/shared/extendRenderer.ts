import Renderer from '../../ui/core/Renderer.ts';

/** As the member `extend` of a renderer: makes one that falls back to it for the hooks that it lacks. */
function extendRenderer<Base extends object, Hooks extends object>(
  this: Base,
  name: string,
  hooks: Hooks & ThisType<Base & Hooks>,
): Base & Hooks {
  return Object.assign(Renderer.extend.call(this, name, hooks), { extend: extendRenderer });
}

export default extendRenderer;
