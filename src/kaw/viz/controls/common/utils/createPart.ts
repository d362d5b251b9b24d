import jQuery from '../../../../ui/dom/jQuery.ts';

/** A new element for a part of a control. */
function createPart(className: string, tag = 'div'): JQuery<HTMLElement> {
  return jQuery(document.createElement(tag)).addClass(className);
}

export default createPart;
