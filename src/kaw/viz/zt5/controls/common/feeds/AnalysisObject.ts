/*
 * Holds one field of a feed and converts it between three shapes: this element, the plain Field of
 * the feed services, and the authoring library's own object. The way out to the authoring library
 * passes through the plain shape, so both exports share one treatment of dates. Each conversion
 * takes an array-like, keeps its order and builds new results without changing the input.
 */
import { declareClass } from '../../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../../ui/base/declared.ts';
import { Element } from '../../../../../ui/core/Element.ts';
import '../../../../library.ts';
import type { AnalysisObject as AuthoringObject } from '../../../../controls/common/feeds/AnalysisObject.ts';
import FeedConst from '../../../../vizservices/common/feed/FeedConst.ts';
import type { Field } from '../../../../vizservices/common/feed/types.ts';

/** One field on a feed, for who has more to say of it than its name. */
export class AnalysisObject extends Element {
  static {
    // The accessors that the conversions call, such as getUid and setDataType, come from these
    // property names, so renaming a property breaks them.
    declareClass(this, 'kaw.viz.zt5.controls.common.feeds.AnalysisObject', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          uid: { type: 'string', defaultValue: '' },
          name: { type: 'string', defaultValue: '' },
          /** "Dimension", "Measure" or "MND". */
          type: { type: 'string', defaultValue: '' },
          dataType: { type: 'string', defaultValue: null },
          inResult: { type: 'boolean', defaultValue: false },
        },
      },
    });
  }

  constructor(...args: Arguments<AnalysisObject>) {
    super(...args);
  }

  static toLightWeightFmt(objects: ArrayLike<AnalysisObject>): Field[] {
    return Array.from(objects, (object) => {
      const dataType = object.getDataType();
      // The name is dropped, and dataType and inResult appear as keys only when they are set.
      return {
        id: object.getUid(),
        type: object.getType(),
        ...(dataType && { dataType: dataType === 'date' ? FeedConst.DATA_TYPE_DATE : dataType }),
        ...(object.getInResult() && { inResult: true }),
      };
    });
  }

  /** For the authoring library, which loads with the first that are converted. */
  static toVizControlsFmt(objects: ArrayLike<AnalysisObject | Field>): AuthoringObject[] {
    const Target = kaw.ui.requireSync<new (...given: unknown[]) => AuthoringObject>(
      'kaw/viz/controls/common/feeds/AnalysisObject',
    );
    return Array.from(objects, (object) => {
      const isObject = object instanceof AnalysisObject;
      const { id, type, dataType } = isObject
        ? AnalysisObject.toLightWeightFmt([object])[0]
        : object;
      // Plain fields carry no name, and an element's may be empty; the id stands in for both.
      const name = (isObject && object.getName()) || id;
      return new Target(id, name, type.toLowerCase(), dataType);
    });
  }

  static fromVizControlsFmt(objects: ArrayLike<AuthoringObject>): AnalysisObject[] {
    return Array.from(objects, (object) => {
      const [id, type] = [object.id(), object.type()];
      // Undoes the lower-casing of the export: "measure" becomes "Measure", while "mnd" takes the
      // fixed id and type, whatever id it came with. The type must not be empty, since its first
      // letter is read.
      return new AnalysisObject()
        .setUid(type === 'mnd' ? FeedConst.ID_MND : id)
        .setName(object.name())
        .setType(type === 'mnd' ? FeedConst.TYPE_MND : type[0].toUpperCase() + type.slice(1))
        .setDataType(object.dataType());
    });
  }

  /** The caller owns the new objects. */
  static fromLightWeightFmt(fields: ArrayLike<Field>): AnalysisObject[] {
    // A uid "a" named "Sales" that has gone through the plain shape comes back named "a".
    return Array.from(fields, ({ id, type, dataType, inResult }) =>
      new AnalysisObject({ type, inResult })
        .setUid(id)
        .setName(id)
        .setDataType(dataType === FeedConst.DATA_TYPE_DATE ? 'date' : dataType),
    );
  }
}

export default AnalysisObject;
