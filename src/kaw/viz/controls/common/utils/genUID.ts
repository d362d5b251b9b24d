import guid from '../../../framework/common/util/guid.ts';

/** An id that no other control of the page has. */
function genUID(): string {
  return `vizcontrols_${guid()}`;
}

export default genUID;
