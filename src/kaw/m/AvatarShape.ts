import enumOf from '../base/util/enumOf.ts';
import { DataType } from '../ui/base/DataType.ts';

/** The outline of an avatar. */
const AvatarShape = enumOf('Circle', 'Square');

DataType.registerEnum('kaw.m.AvatarShape', AvatarShape);

export default AvatarShape;
