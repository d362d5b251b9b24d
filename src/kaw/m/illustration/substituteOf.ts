import IllustratedMessageType from '../IllustratedMessageType.ts';

type TypeName = keyof typeof IllustratedMessageType;

/** The pictures that are drawn, each with the types that mean much the same. The first match counts. */
const SUBSTITUTES: [drawn: TypeName, types: RegExp][] = [
  ['SimpleCheckMark', /Success|CheckMark/],
  ['ErrorScreen', /Unable|Connection|Reload|PageNotFound/],
  ['AddColumn', /Column|Dimensions|Table/],
  ['NoEntries', /Empty|Activities|Bell|Mail|Notifications|Results|SavedItems|Task/],
];

/** What shows for a type of the standard set that has no picture. Nothing does for any other. */
function substituteOf(set: string, type: string): TypeName | undefined {
  if (set !== 'kawIllus' || !Object.hasOwn(IllustratedMessageType, type)) {
    return undefined;
  }
  return SUBSTITUTES.find(([, types]) => types.test(type))?.[0] ?? 'NoData';
}

export default substituteOf;
