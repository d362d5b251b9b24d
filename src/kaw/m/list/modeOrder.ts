import type { ListMode } from '../library.ts';

/** Where the control of a mode stands in a row: -1 before the content, 1 after it, 0 when there is none. */
const modeOrder: Record<ListMode, -1 | 0 | 1> = {
  None: 0,
  SingleSelectMaster: 0,
  SingleSelect: 1,
  SingleSelectLeft: -1,
  MultiSelect: -1,
  Delete: 1,
};

export default modeOrder;
