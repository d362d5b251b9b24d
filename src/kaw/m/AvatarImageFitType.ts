import enumOf from '../base/util/enumOf.ts';
import { DataType } from '../ui/base/DataType.ts';

/** Whether an image fills its avatar, or is shown whole. */
const AvatarImageFitType = enumOf('Cover', 'Contain');

DataType.registerEnum('kaw.m.AvatarImageFitType', AvatarImageFitType);

export default AvatarImageFitType;
