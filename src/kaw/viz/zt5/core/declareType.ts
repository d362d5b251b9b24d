import type { ObjectClass, PropertyDeclaration } from '../../../ui/base/classInfo.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { BaseStructuredType } from './BaseStructuredType.ts';

interface TypeDeclaration {
  /** The type "enum" stands for the enumeration that is named after the owner and the property. */
  properties?: Record<string, PropertyDeclaration>;
  /** Their types are named after the owner and the part: `Area_marker` for the `marker` of `Area`. */
  parts?: Record<string, { deprecated?: boolean }>;
}

/** Declares one of the types that a chart's settings consist of, by its name under `kaw.viz.zt5.types`. */
function declareType(
  typeClass: ObjectClass<BaseStructuredType>,
  name: string,
  { properties = {}, parts = {} }: TypeDeclaration = {},
): void {
  const fullName = `kaw.viz.zt5.types.${name}`;
  const partTypeOf = (part: string) => `${fullName}_${part === 'toolTip' ? 'tooltip' : part}`;

  declareClass(typeClass, fullName, {
    metadata: {
      library: 'kaw.viz',
      properties: mapValues(properties, (property, declaration) =>
        declaration.type === 'enum'
          ? { ...declaration, type: `${fullName}_${property}` }
          : declaration,
      ),
      aggregations: mapValues(parts, (part, declaration) => ({
        ...declaration,
        type: partTypeOf(part),
        multiple: false,
      })),
    },
  });
}

export default declareType;

function mapValues<Value, Result>(
  record: Record<string, Value>,
  map: (name: string, value: Value) => Result,
): Record<string, Result> {
  return Object.fromEntries(
    Object.entries(record).map(([name, value]) => [name, map(name, value)]),
  );
}
