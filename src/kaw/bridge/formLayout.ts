/** The fields of an object card's form, as they stand in its resolved manifest. */
import type { CardInfo } from './CardInfo.ts';

interface Field {
  id?: string;
  type?: string;
}

const formLayout = {
  /** Submitted data by the ids of the fields, each with the type of its field. */
  mapFormData(
    { resolvedManifest }: Pick<CardInfo, 'resolvedManifest'>,
    data: Record<string, unknown>,
  ): Record<string, { type?: string; value: unknown }> {
    const groups = (resolvedManifest?.['kaw.card'].content?.groups ?? []) as { items?: Field[] }[];
    const entries = groups
      .flatMap(({ items = [] }) => items)
      .flatMap(({ id, type }) =>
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
