import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { ManagedObject } from '../../../ui/base/ManagedObject.ts';
import './library.ts';

const text = { type: 'string', group: 'Data' } as const;
const flag = { type: 'boolean', group: 'Data' } as const;

/** A file or a folder, as the service of its share describes it. */
export class CloudFileInfo extends ManagedObject {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CloudFileInfo', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          fileShareId: text,
          fileShareItemId: text,
          isFolder: flag,
          parentFileShareItemId: text,
          fileShareItemName: text,
          createdByUser: text,
          creationDateTime: text,
          lastChangedByUser: text,
          lastChangeDateTime: text,
          fileShareItemContent: text,
          fileShareItemContentType: text,
          fileShareItemContentSize: text,
          fileShareItemContentLink: text,
          isDocumentCreationAllowed: flag,
          fileShareItemHumanContentType: text,
        },
      },
    });
  }

  constructor(...args: Arguments<CloudFileInfo>) {
    super(...args);
  }

  /** Of a folder that the user has opened: where the model finds it. */
  declare path: string | undefined;
}
export default CloudFileInfo;
