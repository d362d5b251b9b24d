/** The model types for the types of OData, with the constraints that the metadata states. */

import type { SimpleType, TypeOptions } from '../../../SimpleType.ts';
import { EdmBoolean } from '../../type/Boolean.ts';
import { Byte } from '../../type/Byte.ts';
import { EdmDate } from '../../type/Date.ts';
import { DateTimeOffset } from '../../type/DateTimeOffset.ts';
import { Decimal } from '../../type/Decimal.ts';
import { Double } from '../../type/Double.ts';
import { Guid } from '../../type/Guid.ts';
import { Int16 } from '../../type/Int16.ts';
import { Int32 } from '../../type/Int32.ts';
import { Int64 } from '../../type/Int64.ts';
import { Raw } from '../../type/Raw.ts';
import { SByte } from '../../type/SByte.ts';
import { Single } from '../../type/Single.ts';
import { EdmString } from '../../type/String.ts';
import { TimeOfDay } from '../../type/TimeOfDay.ts';
import type { MetadataValue } from '../lib/queryOptions.ts';

interface Row {
  type: new (formatOptions?: TypeOptions, constraints?: TypeOptions) => SimpleType;
  /** Constraints by the facets that they come from. */
  constraints?: Record<string, string>;
}

const TYPES: Record<string, Row> = {
  // binary data and durations are shown as they are written
  'Edm.Binary': { type: EdmString },
  'Edm.Boolean': { type: EdmBoolean },
  'Edm.Byte': { type: Byte },
  'Edm.Date': { type: EdmDate },
  'Edm.DateTimeOffset': { type: DateTimeOffset, constraints: { $Precision: 'precision' } },
  'Edm.Decimal': {
    type: Decimal,
    constraints: { $Precision: 'precision', $Scale: 'scale' },
  },
  'Edm.Double': { type: Double },
  'Edm.Duration': { type: EdmString },
  'Edm.Guid': { type: Guid },
  'Edm.Int16': { type: Int16 },
  'Edm.Int32': { type: Int32 },
  'Edm.Int64': { type: Int64 },
  'Edm.SByte': { type: SByte },
  'Edm.Single': { type: Single },
  'Edm.String': { type: EdmString, constraints: { $MaxLength: 'maxLength' } },
  'Edm.TimeOfDay': { type: TimeOfDay, constraints: { $Precision: 'precision' } },
};

/** What the client knows of its rows. */
const FLAG = /^@\$zt5\.(context|node)\.is/;

let flagType: EdmBoolean | undefined;
let countType: Int64 | undefined;
let rawType: Raw | undefined;

const propertyTypes = {
  /** Of what is no property of the service, though a path can end with it. */
  getSpecialType(name: string): SimpleType | undefined {
    if (name === '$count') {
      return (countType ??= new Int64());
    }
    return FLAG.test(name) ? (flagType ??= new EdmBoolean()) : undefined;
  },

  /** Passes values through, where no other type can be made. */
  getRawType(): SimpleType {
    return (rawType ??= new Raw());
  },

  isSupported(type: string | undefined): boolean {
    return !!type && Object.hasOwn(TYPES, type);
  },

  create(property: Record<string, MetadataValue>, formatOptions?: TypeOptions): SimpleType {
    const { type: Type } = TYPES[property.$Type]!;
    return new Type(formatOptions, propertyTypes.getConstraints(property));
  },

  /** Nothing when there are none. */
  getConstraints(property: Record<string, MetadataValue>): TypeOptions | undefined {
    if (!propertyTypes.isSupported(property.$Type)) {
      return undefined;
    }
    const facets = Object.entries(TYPES[property.$Type]!.constraints ?? {});
    const constraints = {
      ...Object.fromEntries(
        facets
          .filter(([facet]) => property[facet] !== undefined)
          .map(([facet, name]) => [name, property[facet]]),
      ),
      ...(property.$Nullable === false && { nullable: false }),
      ...(property.$Type === 'Edm.DateTimeOffset' && { V4: true }),
    };
    return Object.keys(constraints).length > 0 ? constraints : undefined;
  },
};
export default propertyTypes;
