/*
 * Builds the enum of standard illustration types from a single list of words and registers it by
 * name. The list is constant, so the type of the result knows each key with its exact value, such
 * as "kawIllus-Tent" for Tent. The illustrated message splits such a value at "-" and uses the
 * first two parts, so a word in the list must not contain that character; variants use an
 * underscore, as in NoMail_v1.
 */
import { DataType } from '../ui/base/DataType.ts';

// biome-ignore format: a list of words
const names = [
  'AddColumn', 'AddDimensions', 'AddPeople', 'BalloonSky', 'BeforeSearch', 'Connection',
  'EmptyCalendar', 'EmptyList', 'EmptyPlanningCalendar', 'ErrorScreen', 'FilterTable',
  'GroupTable', 'NewMail', 'NoActivities', 'NoColumnsSet', 'NoData', 'NoDimensionsSet',
  'NoEntries', 'NoFilterResults', 'NoMail', 'NoMail_v1', 'NoNotifications', 'NoSavedItems',
  'NoSavedItems_v1', 'NoSearchResults', 'NoTasks', 'NoTasks_v1', 'PageNotFound', 'ReloadScreen',
  'ResizeColumn', 'SearchEarth', 'SearchFolder', 'SignOut', 'SimpleBalloon', 'SimpleBell',
  'SimpleCalendar', 'SimpleCheckMark', 'SimpleConnection', 'SimpleEmptyDoc', 'SimpleEmptyList',
  'SimpleError', 'SimpleMagnifier', 'SimpleMail', 'SimpleNoSavedItems', 'SimpleNotFoundMagnifier',
  'SimpleReload', 'SimpleTask', 'SleepingBell', 'SortColumn', 'SuccessBalloon',
  'SuccessCheckMark', 'SuccessHighFive', 'SuccessScreen', 'Survey', 'Tent', 'UnableToLoad',
  'UnableToLoadImage', 'UnableToUpload', 'UploadCollection', 'UploadToCloud',
] as const;

/** What the illustrations of the standard set show. A value is the set, "-" and the key. */
const IllustratedMessageType = Object.fromEntries(
  names.map((name) => [name, `kawIllus-${name}`]),
) as { readonly [Name in (typeof names)[number]]: `kawIllus-${Name}` };

DataType.registerEnum('kaw.m.IllustratedMessageType', IllustratedMessageType);

export default IllustratedMessageType;
