/** What a navigation service has to say about an action: whether it is possible, and where it leads. */

import type { ManagedObject } from '../../../base/ManagedObject.ts';
import type { Context } from '../../../model/Context.ts';
import type { Navigation } from '../../services/Navigation.ts';
import BindingResolver from '../../util/BindingResolver.ts';
import cardLog from '../../util/cardLog.ts';
import type { ActionParameters, Attachment } from './CardAction.ts';
import enabledState from './enabledState.ts';

/** The answer for an item is kept in its entry of the data, and goes with that. */
interface MarkedEntry {
  __promise?: boolean;
  __resolved?: boolean;
  __enabled?: unknown;
}

const actionServices = {
  /** With the parameters of the item at the path. */
  async isEnabled(attachment: Attachment, path: string | undefined): Promise<boolean> {
    const { action, control } = attachment;
    const parameters = BindingResolver.resolveData(action.parameters, control, path);
    const services = control.getServiceManager?.();
    return !!services && services.askEnabled({ ...action, parameters });
  },

  /** Each item of a template is disabled until the service has answered for it. */
  bindEnabledPerItem(attachment: Attachment): void {
    attachment.actionControl.bindProperty(attachment.enabledPropertyName!, {
      path: '',
      formatter(this: ManagedObject, entry: MarkedEntry | undefined) {
        if (entry && typeof entry === 'object' && !entry.__promise) {
          askForItem(attachment, entry, this.getBindingContext()!);
        }
        return enabledState.toValue(attachment, !!entry?.__resolved && entry.__enabled);
      },
    });
  },

  async navigate(attachment: Attachment, parameters: ActionParameters | undefined): Promise<void> {
    try {
      (await getService(attachment))?.navigate({ parameters });
    } catch (error) {
      cardLog.error('Navigation service unavailable', error);
    }
  },
};

export default actionServices;

async function getService({ action, control }: Attachment): Promise<Navigation | undefined> {
  const { service } = action;
  const name = typeof service === 'string' ? service : service!.name;
  return control.getServiceManager?.()?.getService<Navigation>(name);
}

async function askForItem(
  attachment: Attachment,
  entry: MarkedEntry,
  context: Context,
): Promise<void> {
  entry.__promise = true;
  entry.__enabled = await actionServices.isEnabled(attachment, context.getPath());
  entry.__resolved = true;
  if (!attachment.control.isDestroyed()) {
    context.getModel().checkUpdate(true);
  }
}
