import type { ClassInfo, ObjectClass } from './classInfo.ts';

/**
 * Gives a native class its metadata and the accessors that follow from it. Call it in a static
 * block, before anything else uses the class.
 */
export function declareClass(objectClass: ObjectClass, name: string, info: ClassInfo = {}): void {
}
export default declareClass;
