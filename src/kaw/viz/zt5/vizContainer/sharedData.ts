import type { ManagedObject } from '../../../ui/base/ManagedObject.ts';
import type { Dataset } from '../data/Dataset.ts';

/** A control that shows a dataset, which is its child while the control has it from nobody else. */
interface User extends ManagedObject {
  invalidate(origin?: ManagedObject): void;
}

const AGGREGATION = '_dataset';
const usersOf = new WeakMap<Dataset, Set<User>>();

/**
 * Several charts may show one dataset, which has only one parent. From that it gets its models, and the
 * parent passes changes on to the others. When the parent leaves, another user takes its place, so that the
 * dataset never is without models in between.
 */
const sharedData = {
  join(user: User, data: Dataset): void {
    const users = usersOf.get(data) ?? new Set();
    usersOf.set(data, users.add(user));
    if (!users.has(data.getParent() as User)) {
      user.setAggregation(AGGREGATION, data, true);
    }
  },

  leave(user: User, data: Dataset): void {
    const users = usersOf.get(data);
    users?.delete(user);
    if (data.getParent() === user) {
      const [next] = users ?? [];
      next?.setAggregation(AGGREGATION, data, true);
      user.setAggregation(AGGREGATION, null, true);
    }
  },

  /** The parent has heard of a change from its dataset. */
  tellOthers(parent: User, data: Dataset): void {
    for (const user of usersOf.get(data) ?? []) {
      if (user !== parent) {
        user.invalidate();
      }
    }
  },
};

export default sharedData;
