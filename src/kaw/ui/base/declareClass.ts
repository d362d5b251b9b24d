/**
 * Gives a native class its metadata, and the accessors of its properties, aggregations,
 * associations and events. An accessor is added only where the class has no method of that name.
 *
 * Call it in a static block, so that nobody sees the class without its metadata. `MetadataClass` is
 * the class of the metadata, by default that of the base class.
 */
import type { BaseObject } from './BaseObject.ts';
import type { ClassInfo, MetadataBlock, ObjectClass } from './classInfo.ts';
import { Metadata } from './Metadata.ts';

export function declareClass<Instance extends BaseObject>(
  objectClass: ObjectClass<Instance>,
  name: string,
  info: ClassInfo<NoInfer<Instance>> = {},
  MetadataClass?: typeof Metadata,
): void {
  const parent = (Object.getPrototypeOf(objectClass) as ObjectClass).getMetadata?.();
  const parentClass = parent?.getClass();
  const ActualMetadata = MetadataClass ?? (parent?.constructor as typeof Metadata) ?? Metadata;

  // components of old name the file of their metadata
  const block: (MetadataBlock & { _src?: string }) | undefined =
    typeof info.metadata === 'string' ? { _src: info.metadata } : info.metadata;
  const metadata = new ActualMetadata(name, {
    ...info,
    metadata: {
      ...block,
      baseType: parentClass,
      publicMethods: [...(block?.publicMethods ?? []), ...publicMethods(objectClass, parentClass)],
    },
    constructor: objectClass,
  });
  Object.defineProperty(objectClass.prototype, '_classMetadata', {
    value: metadata,
    configurable: true,
    writable: true,
  });
}
export default declareClass;

/** Undeclared classes between this one and its declared base count as part of it. */
function publicMethods(objectClass: ObjectClass, parentClass: ObjectClass | undefined): string[] {
  const names: string[] = [];
  const end = parentClass?.prototype ?? Object.prototype;
  for (let link = objectClass.prototype; link !== end; link = Object.getPrototypeOf(link)) {
    names.push(...Object.getOwnPropertyNames(link));
  }
  return names.filter(Metadata.isPublicName);
}
