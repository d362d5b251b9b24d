import type { SelectionVariantJSON } from '../SelectionVariant.ts';

interface OfProperty {
  PropertyName: string;
}

/** What an application saves of its state. */
export interface AppData<Variant = SelectionVariantJSON | string> {
  selectionVariant?: Variant;
  tableVariantId?: string;
  customData?: object;
  presentationVariant?: object;
  valueTexts?: { Texts?: { PropertyTexts?: OfProperty[] }[] };
  semanticDates?: { Dates?: OfProperty[] };
  /** These are saved only under OData V4. */
  [member: string]: unknown;
}
