import type { Message } from '../../../../core/message/Message.ts';
import { Filter } from '../../../Filter.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

/**
 * A filter for the rows about which there are messages. Null where there are none, and `Filter.NONE`
 * where only rows have some that the server doesn't know.
 */
function findRowsWithMessages(
  binding: ODataListBinding,
  isWanted: (message: Message) => boolean = () => true,
): Filter | null {
  const { sDeepPath: deepPath, oModel: model } = binding;
  if (!binding.isResolved() || !deepPath) {
    return null;
  }

  const createdPaths = binding._getCreatedContexts().map((context) => context.getDeepPath());
  const targets = model
    .getMessagesByPath(deepPath, true)
    .filter(isWanted)
    .flatMap((message) => message.aFullTargets)
    // another collection's name may begin in the same way
    .filter(
      (target) => target.startsWith(deepPath) && /^$|^[(/]/.test(target.slice(deepPath.length)),
    );
  const isCreated = (target: string) => createdPaths.some((path) => target.startsWith(path));
  const predicates = targets
    .filter((target) => !isCreated(target))
    .map((target) => target.slice(deepPath.length).split('/')[0]);

  const filters = [...new Set(predicates)]
    .filter(Boolean)
    .map((predicate) => binding._getFilterForPredicate(predicate));
  if (!filters.length) {
    return targets.some(isCreated) ? Filter.NONE : null;
  }
  return filters.length === 1 ? filters[0] : new Filter(filters, false);
}

export default findRowsWithMessages;
