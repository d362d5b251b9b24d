import enumOf from '../base/util/enumOf.ts';
import { DataType } from '../ui/base/DataType.ts';

/** The sizes of an avatar. With Custom, the avatar names its own. */
const AvatarSize = enumOf('XS', 'S', 'M', 'L', 'XL', 'Custom');

DataType.registerEnum('kaw.m.AvatarSize', AvatarSize);

export default AvatarSize;
