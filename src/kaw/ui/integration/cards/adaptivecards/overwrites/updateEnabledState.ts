import type { SubmitActionBase } from 'adaptivecards';
import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';

const { updateEnabledState: lookAtInputs } = AdaptiveCards.SubmitActionBase.prototype;

/**
 * Only a button that waits for a change follows its inputs. The renderer looks for those of every button with each
 * letter that is typed, which in a list of hundreds with forms takes longer than the next letter.
 */
function updateEnabledState(this: SubmitActionBase): void {
  if (this.disabledUnlessAssociatedInputsChange) {
    lookAtInputs.call(this);
  }
}

export default updateEnabledState;
