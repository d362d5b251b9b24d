/**
 * Data that a form of a card shows. A text that is typed for a record which the data lacks, such as the delivery of an
 * order that has none yet, makes that record: else its field would empty itself, and the form go out without it.
 */
import { declareClass } from '../../base/declareClass.ts';
import { JSONModel } from '../../model/json/JSONModel.ts';
import type { MaybeContext } from '../../model/Model.ts';
import isNoRecord from './isNoRecord.ts';
import pickedRecords from './pickedRecords.ts';

export class FormDataModel extends JSONModel {
  static {
    declareClass(this, 'kaw.ui.integration.model.FormDataModel');
  }

  override setProperty(
    path: string,
    value: unknown,
    context?: MaybeContext,
    asyncUpdate?: boolean,
  ): boolean {
    const [, owner, name] = /^(.*)\/([^/]+)$/.exec(this.resolve(path, context) ?? '') ?? [];
    const hasOwner = !name || !isNoRecord(this.getProperty(owner || '/'));
    // an emptied field has nothing to keep
    if (!hasOwner && (value ?? '') !== '') {
      this.setProperty(owner || '/', /^\d+$/.test(name) ? [] : {}, undefined, true);
    }
    if (owner && /^id$/i.test(name)) {
      const record = Object(this.getProperty(owner));
      if (!pickedRecords.has(record)) {
        pickedRecords.set(record, { former: { ...record }, filledFor: String(record[name] ?? '') });
      }
    }
    return super.setProperty(path, value, context, asyncUpdate);
  }
}

export default FormDataModel;
