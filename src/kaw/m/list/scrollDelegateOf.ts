import type { ScrollEnablement } from '../../ui/core/delegate/ScrollEnablement.ts';
import getScrollDelegate from '../library/getScrollDelegate.ts';

/** What scrolls a list, if anything does. */
const scrollDelegateOf = getScrollDelegate<ScrollEnablement>;

export default scrollDelegateOf;
