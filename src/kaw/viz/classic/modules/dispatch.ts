import createDispatcher from '../svg/createDispatcher.ts';

/** Makes the named events of a module: `dispatch('initialized', 'showTooltip')`. */
export default createDispatcher;
