/** Who brings the data of a card's models, where they don't have it from elsewhere. */
import type { Model } from '../../model/Model.ts';
import type { DataProvider } from './DataProvider.ts';

const providerOf = new WeakMap<Model, DataProvider>();

export default providerOf;
