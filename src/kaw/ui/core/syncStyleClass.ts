import assert from '../../base/assert.ts';
import { BaseObject } from '../base/BaseObject.ts';
import jQuery from '../dom/jQuery.ts';
import type { Control } from './Control.ts';

type Wrapped = JQuery<HTMLElement>;

/**
 * Gives the destination a style class exactly when the source, or anything around it, has it. So what
 * opens elsewhere in the page follows the density of the control that opened it. The source can be
 * given by the id of its element.
 */
function syncStyleClass<D extends Control | Wrapped>(
  styleClass: string | null | undefined,
  source: Control | Wrapped | string,
  destination: D,
): D {
  if (!styleClass) {
    return destination;
  }
  const wrapped = wrap(source);
  if (!wrapped) {
    assert(false, 'syncStyleClass(): the source must be a DOM query object, a control or a string');
    return destination;
  }

  const isPresent = wrapped.closest(`.${styleClass}`).length > 0;
  if (destination instanceof jQuery) {
    (destination as Wrapped).toggleClass(styleClass, isPresent);
  } else if (isControl(destination)) {
    destination.toggleStyleClass(styleClass, isPresent);
  } else {
    assert(false, 'syncStyleClass(): the destination must be a DOM query object or a control');
  }
  return destination;
}

function wrap(source: Control | Wrapped | string): Wrapped | undefined {
  if (typeof source === 'string') {
    const element = document.getElementById(source);
    return element ? jQuery(element) : jQuery();
  }
  if (isControl(source)) {
    return source.$();
  }
  return source instanceof jQuery ? (source as Wrapped) : undefined;
}

function isControl(object: unknown): object is Control {
  return BaseObject.isObjectA(object, 'kaw.ui.core.Control');
}

export default syncStyleClass;
