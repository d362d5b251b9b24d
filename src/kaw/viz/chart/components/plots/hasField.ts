import type { FieldMetadata } from '../../../framework/chartmodel/types.ts';
import type { ChartData } from '../../views/ChartData.ts';

/** Whether a field of the data has this id, under which a plot must then write nothing into contexts. */
function hasField(data: ChartData, id: string): boolean {
  return Object.values(data).some((item) =>
    (item as { metaData?: FieldMetadata[] } | null)?.metaData?.some((field) => field.id === id),
  );
}

export default hasField;
