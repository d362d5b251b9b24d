/** Skeletons name the fields of a date pattern and their widths, in any order: "yMMMd", "Hm". */

/** What a field tells of a date, from the greatest to the smallest. */
export type FieldGroup =
  | 'Era'
  | 'Year'
  | 'Quarter'
  | 'Month'
  | 'Week'
  | 'Day'
  | 'DayPeriod'
  | 'Hour'
  | 'Minute'
  | 'Second'
  | 'Other';

/** The groups of fields in which two dates differ. */
export type Differences = Partial<Record<FieldGroup, boolean>>;

export interface SkeletonField {
  symbol: string;
  digits: number;
  group: FieldGroup;
}

const letters: Record<FieldGroup, string> = {
  Era: 'G',
  Year: 'yYuUr',
  Quarter: 'Qq',
  Month: 'ML',
  Week: 'wW',
  Day: 'dDFgEec',
  DayPeriod: 'abB',
  Hour: 'hHkKj',
  Minute: 'm',
  Second: 's',
  Other: '',
};
const groups = Object.keys(letters) as FieldGroup[];

const skeleton = {
  groups,

  groupOf(symbol: string): FieldGroup {
    return groups.find((group) => letters[group].includes(symbol)) ?? 'Other';
  },

  parse(text: string): SkeletonField[] {
    return Array.from(text.matchAll(/([A-Za-z])\1*/g), ([{ length }, symbol]) => ({
      symbol: symbol!,
      digits: length,
      group: skeleton.groupOf(symbol!),
    }));
  },

  isTime({ group, symbol }: SkeletonField): boolean {
    return groups.indexOf(group) >= groups.indexOf('DayPeriod') || /[zZvVOXxS]/.test(symbol);
  },
};

export default skeleton;
