/**
 * Declares loose types for two inner jsdom modules, leaving their objects as `any`.
 */
declare module 'jsdom/lib/generated/idl/utils.js' {
  const utils: { implForWrapper(wrapper: object): any };
  export default utils;
}

declare module 'jsdom/lib/jsdom/living/nodes/Document-impl.js' {
  const module: { implementation: { prototype: any } };
  export default module;
}
