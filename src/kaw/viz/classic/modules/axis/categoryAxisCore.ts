import callable from '../callable.ts';
import CategoryAxisBody from './CategoryAxisBody.ts';
import type { CategoryAxisCore } from './contract.ts';

/** Draws the body of a category axis. */
function categoryAxisCore(): CategoryAxisCore {
  return callable(new CategoryAxisBody());
}

export default categoryAxisCore;
