/**
 * Gives wrapped elements operations for the two attributes that name other elements by their ids:
 * "aria-labelledby" and "aria-describedby".
 */
import jQuery from '../jQuery.ts';

declare global {
  interface JQuery {
    /** Adds an id, in front of the others when asked. An id that is there already stays in place. */
    addAriaLabelledBy(id: string, prepend?: boolean): this;
    addAriaDescribedBy(id: string, prepend?: boolean): this;
    removeAriaLabelledBy(id: string): this;
    removeAriaDescribedBy(id: string): this;
  }
}

function readIds(element: Element, attribute: string): string[] {
  return element.getAttribute(attribute)?.match(/\S+/g) ?? [];
}

function addTo(attribute: string) {
  return function (this: JQuery, id: string, prepend?: boolean): JQuery {
    return this.each((_index, element) => {
      const ids = readIds(element, attribute);
      if (!ids.includes(id)) {
        const changed = prepend ? [id, ...ids] : [...ids, id];
        element.setAttribute(attribute, changed.join(' '));
      }
    });
  };
}

function removeFrom(attribute: string) {
  return function (this: JQuery, id: string): JQuery {
    return this.each((_index, element) => {
      const ids = readIds(element, attribute);
      const rest = ids.filter((other) => other !== id);
      if (rest.length === 0) {
        element.removeAttribute(attribute);
      } else if (rest.length < ids.length) {
        element.setAttribute(attribute, rest.join(' '));
      }
    });
  };
}

Object.assign(jQuery.fn, {
  addAriaLabelledBy: addTo('aria-labelledby'),
  addAriaDescribedBy: addTo('aria-describedby'),
  removeAriaLabelledBy: removeFrom('aria-labelledby'),
  removeAriaDescribedBy: removeFrom('aria-describedby'),
});

export default jQuery;
