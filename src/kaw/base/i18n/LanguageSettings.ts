import Localization from './Localization.ts';

/** An older name of the localization settings. */
export default Localization;
