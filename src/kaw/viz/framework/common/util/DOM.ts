/** Questions to the document. Call them through this object: the host replaces some at the start. */
const DOM = {
  /** The element's computed style, or one value of it by its script name ("fontSize"). */
  getBrowserComputedStyle(element: Element, name?: string): CSSStyleDeclaration | string | null {
    const style = window.getComputedStyle(element);
    return name ? Reflect.get(style, name) || null : style;
  },
};

export default DOM;
