/*
 * Lists the ten accent colours and registers them under the type name that the avatar's
 * badgeIconColor property refers to.
 */
import enumOf from '../base/util/enumOf.ts';
import { DataType } from '../ui/base/DataType.ts';

/** The colours of an avatar's badge. */
const AvatarBadgeColor = enumOf(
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
);

DataType.registerEnum('kaw.m.AvatarBadgeColor', AvatarBadgeColor);

export default AvatarBadgeColor;
