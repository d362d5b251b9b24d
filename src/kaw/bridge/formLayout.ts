/** The fields of an object card's form, as they stand in its resolved manifest. */

import type { FieldState, FormItem } from '../ui/integration/util/form/formTypes.ts';
import type { JSONModel } from '../ui/model/json/JSONModel.ts';
import type { CardInfo } from './CardInfo.ts';

type Field = FormItem & FieldState;

const formLayout = {
  /**
   * Completes the resolved manifest of a card that has a form: `content.formData` is what a Submit would
   * send, and a field that shows a validation message gets its `messageText` and `messageType`.
   */
  addFormState(info: Pick<CardInfo, 'card' | 'resolvedManifest'>): void {
    const content = info.resolvedManifest?.['kaw.card'].content;
    const data = info.card?.getModel<JSONModel>('form')?.getData() ?? {};
    if (!content?.groups || Object.keys(data).length === 0) {
      return;
    }

    content.formData = formLayout.mapFormData(info, data);
    const fields = getItems(info).filter((item) => item.valueState);
    for (const { id, valueState } of fields) {
      if (id && valueState) {
        formLayout.patch(fields, id, valueState.message, valueState.type);
      }
    }
  },

  /** Submitted data by the ids of the fields, each with the type of its field. */
  mapFormData(
    info: Pick<CardInfo, 'resolvedManifest'>,
    data: Record<string, unknown>,
  ): Record<string, { type?: string; value: unknown }> {
    const entries = getItems(info).flatMap(({ id, type }) =>
      id ? [[id, { type, value: Object.hasOwn(data, id) ? data[id] : undefined }]] : [],
    );
    return Object.fromEntries(entries);
  },

  /** Writes a message into the first record with that id, depth first. Answers whether there is one. */
  patch(root: unknown, id: string, message: string, type: string): boolean {
    if (typeof root !== 'object' || root === null) {
      return false;
    }
    if (Object.hasOwn(root, 'id') && (root as Field).id === id) {
      Object.assign(root, { messageText: message, messageType: type });
      return true;
    }
    return Object.values(root).some((member) => formLayout.patch(member, id, message, type));
  },
};

export default formLayout;

function getItems({ resolvedManifest }: Pick<CardInfo, 'resolvedManifest'>): Field[] {
  const groups = (resolvedManifest?.['kaw.card'].content?.groups ?? []) as { items?: Field[] }[];
  return groups.flatMap(({ items = [] }) => items);
}
