import type { ChartMetadata } from '../../../chart/metadata/metadata.ts';
import { BindingDef } from './BindingDef.ts';
import { MetadataBase } from './MetadataBase.ts';

type Binding = NonNullable<ChartMetadata['bindings']>[number];

/** The groups of roles in the order in which their feeds get fields, and the measure names. */
const FIELD_ORDER = ['layout', 'mark', 'trellis', 'frame'];
const MND_ORDER = ['mark', 'layout', 'trellis', 'frame'];

/** A chart type whose id begins with "info/", or an extension chart. */
export class InfoMetadata extends MetadataBase<ChartMetadata> {
  constructor(raw: ChartMetadata) {
    super(raw, 'FlatTableDataset');
  }

  getName(): string {
    return this._raw.name ?? this._raw.type;
  }

  dataScale(): unknown {
    return this._raw.scales;
  }

  getRawPropertiesDef(): object | undefined {
    return this._raw.properties;
  }

  protected _membersOf({ children }: { children?: object }): object | undefined {
    return children;
  }

  protected _adaptBindingDefs(): BindingDef[] {
    const bindings = this._raw.bindings ?? [];
    const sorted = bindings.toSorted((a, b) => rankOf(a) - rankOf(b));

    return bindings.map((binding) => {
      const group = groupOf(binding);
      const bvrPriority = sorted.indexOf(binding);

      return new BindingDef({
        ...binding,
        mndEnumerable: binding.type === 'Measure' && group === 'layout',
        mndMode: binding.acceptMND ? (binding.MNDOnly ? 'mndOnly' : 'support') : 'none',
        bvrPriority,
        bvrMNDPriority: 1000 * MND_ORDER.indexOf(group) + bvrPriority,
      });
    });
  }
}

export default InfoMetadata;

function groupOf({ role = '' }: Binding): string {
  return role.split('.')[0];
}

/** The rows of a trellis come before its columns. */
function rankOf(binding: Binding): number {
  const isColumns = binding.role === 'trellis.columnCategory';
  return FIELD_ORDER.indexOf(groupOf(binding)) + (isColumns ? 0.5 : 0);
}
