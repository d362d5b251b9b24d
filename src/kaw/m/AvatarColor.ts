import enumOf from '../base/util/enumOf.ts';
import { DataType } from '../ui/base/DataType.ts';

/** The colours behind an avatar's initials or icon. Random is one of the accent colours. */
const AvatarColor = enumOf(
  'Accent1',
  'Accent2',
  'Accent3',
  'Accent4',
  'Accent5',
  'Accent6',
  'Accent7',
  'Accent8',
  'Accent9',
  'Accent10',
  'Random',
  'Transparent',
  'TileIcon',
  'Placeholder',
);

DataType.registerEnum('kaw.m.AvatarColor', AvatarColor);

export default AvatarColor;
