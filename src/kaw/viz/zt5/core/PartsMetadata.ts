import type { AggregationDeclaration, ObjectClass } from '../../../ui/base/classInfo.ts';
import { AggregationInfo } from '../../../ui/base/metadata/AggregationInfo.ts';
import type { AddAccessor } from '../../../ui/base/metadata/SettingInfo.ts';
import { ElementMetadata } from '../../../ui/core/ElementMetadata.ts';

/** An aggregation whose getter makes the child, if that is a property type. */
class PartInfo extends AggregationInfo {
  constructor(objectClass: ObjectClass, name: string, declaration?: AggregationDeclaration) {
    super(objectClass, name, declaration);
    this.isMadeOnDemand = !this.multiple && this.type.startsWith('kaw.viz.zt5.types.');
  }

  override generate(add: AddAccessor): void {
    const { name } = this;

    if (this.isMadeOnDemand) {
      add(this._sGetter, function () {
        return this._getOrCreate(name);
      });
    }
    super.generate(add);
  }
}

/** Describes classes that consist of property types: the legacy charts, and those types themselves. */
export class PartsMetadata extends ElementMetadata {
  static {
    Object.assign(this.prototype, { metaFactoryAggregation: PartInfo });
  }
}
export default PartsMetadata;
