declare module 'jsdom/lib/generated/idl/utils.js' {
  const utils: { implForWrapper(wrapper: object): any };
  export default utils;
}
