/** Says in words what the value state of a control shows in colour. */
import library, { type ValueState } from './library.ts';
import readStateTexts from './readStateTexts.ts';

/** Nothing is said for the state None. */
const { None, ...states } = library.ValueState;

let texts: Map<string, string> | undefined;

const ValueStateSupport = {
  /** Takes a control or a state. Answers null where there is nothing to say. */
  getAdditionalText(controlOrState: { getValueState(): ValueState } | string): string | null {
    const state =
      typeof controlOrState === 'string' ? controlOrState : controlOrState?.getValueState?.();

    if (!Object.hasOwn(states, state)) {
      return null;
    }
    texts ??= readStateTexts('VALUE_STATE', states);
    return texts.get(state)!;
  },
};
export default ValueStateSupport;
