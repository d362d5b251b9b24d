import Log from '../../../../../base/Log.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';

/**
 * Holds the batch for what the binding will read. Controls may take a few renderings until they ask for their
 * data; after that nobody else has to wait for them any longer.
 */
function createReadGroupLock(
  binding: ODataParentBinding,
  groupId: string | undefined,
  isLocked: boolean,
  extraPasses = 0,
): void {
  binding.removeReadGroupLock();
  const lock = binding.lockGroup(groupId, isLocked);
  binding.oReadGroupLock = lock;
  if (!isLocked) {
    return;
  }

  let passes = 2 + extraPasses;
  const waitForPass = () => {
    binding.oModel.addPrerenderingTask(() => {
      if (binding.oReadGroupLock !== lock) {
        return;
      }
      passes -= 1;
      if (passes > 0) {
        Promise.resolve().then(waitForPass);
      } else {
        Log.debug(
          `Timeout: unlocked ${lock}`,
          undefined,
          'kaw.ui.model.odata.v4.ODataParentBinding',
        );
        binding.removeReadGroupLock();
      }
    });
  };
  waitForPass();
}

export default createReadGroupLock;
