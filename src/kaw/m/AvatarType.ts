/*
 * Names the three forms that an avatar's _getActualDisplayType chooses between, and registers them
 * as a data type.
 */
import enumOf from '../base/util/enumOf.ts';
import { DataType } from '../ui/base/DataType.ts';

/** What an avatar shows. */
const AvatarType = enumOf('Icon', 'Image', 'Initials');

DataType.registerEnum('kaw.m.AvatarType', AvatarType);

export default AvatarType;
