/** The change handlers by which an adaptation tool hides and shows a timeline and the parts of its toolbar. */
import Log from '../../../../base/Log.ts';
import { PropertyChangeMapper, type PropertyNames } from './changeHandler/PropertyChangeMapper.ts';

/**
 * Keyed by how the id of a toolbar part ends, since the part before it differs with each timeline.
 * The filter icon stands for two properties, which are switched together.
 */
const PROPERTIES_BY_ENDING = Object.freeze({
  '-sortIcon': 'showSort',
  '-filterIcon': Object.freeze(['showItemFilter', 'showTimeFilter']),
  '-searchField': 'showSearch',
  '-headerBar': 'showHeaderBar',
});

/**
 * Hiding finds its id in removedElement and writes false; showing again finds it in
 * revealedElementId and writes true.
 */
const changeHandlers = {
  hideToolbarItem: new PropertyChangeMapper((info) => propertiesOf(info.removedElement?.id), false),
  unhideToolbarItem: new PropertyChangeMapper((info) => propertiesOf(info.revealedElementId), true),
  hideControl: 'default',
  unhideControl: 'default',
  moveControls: 'default',
};

export default changeHandlers;

function propertiesOf(id = ''): PropertyNames {
  // An id that is missing counts as empty and matches no ending. Such a case is logged and gives
  // null.
  const found = Object.entries(PROPERTIES_BY_ENDING).find(([ending]) => id.endsWith(ending));
  if (!found) {
    Log.fatal(`Unkonw id of an inner component: ${id}`);
  }
  return found?.[1] ?? null;
}
