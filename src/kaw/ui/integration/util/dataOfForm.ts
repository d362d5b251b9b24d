/**
 * The models whose data a card's form asks for by itself, as for the rooms of the hall that is picked there. The form
 * belongs to no record in them: else the hall would go with the answer to its own question.
 */
import type { Model } from '../../model/Model.ts';

const dataOfForm = new WeakSet<Model>();

export default dataOfForm;
