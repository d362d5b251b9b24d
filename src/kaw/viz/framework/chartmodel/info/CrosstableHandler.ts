import AdditionalData from './AdditionalData.ts';
import customLabel from './customLabel.ts';
import InfoRegistry from './InfoRegistry.ts';

/** The processors of the info entries that a cross table takes. */
const CrosstableHandler = new InfoRegistry(new AdditionalData(), customLabel);

export default CrosstableHandler;
