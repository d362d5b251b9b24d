/*
 * Turns what the directory says of a person into the state, icon and tooltip of a badge. The
 * out-of-office flag chooses one of two tables, the activity is looked up there, and the status
 * found is the key to a pair of state and icon. An activity that the table lacks falls back to OOO
 * or OFFLINE, so there is a badge for an empty profile too.
 */
import getText from '../util/getText.ts';
import type { ContactProfile } from './contactDirectory.ts';

const STATUSES = {
  OOO: ['Information', 'kaw-icon://offsite-work'],
  BUSYOOO: ['Error', 'kaw-icon://circle-task'],
  ONLINEOOO: ['Success', 'kaw-icon://sys-enter'],
  AVAILABLE: ['Success', 'kaw-icon://sys-enter-2'],
  AWAY: ['Warning', 'kaw-icon://pending'],
  BUSY: ['Error', 'kaw-icon://circle-task-2'],
  PRESENTING: ['Error', 'kaw-icon://sys-minus'],
  OFFLINE: ['Error', 'kaw-icon://message-error'],
} as const;

type Status = keyof typeof STATUSES;

/**
 * Keys are matched by exact case. The tooltip takes its text from the activity, not from the
 * status: "InACall" shows as BUSY but reads the text INACALL.
 */
const ACTIVITIES = new Map<string, Status>([
  ['Available', 'AVAILABLE'],
  ['Away', 'AWAY'],
  ['Inactive', 'AWAY'],
  ['Busy', 'BUSY'],
  ['DoNotDisturb', 'PRESENTING'],
  ['InACall', 'BUSY'],
  ['InAMeeting', 'BUSY'],
  ['Presenting', 'PRESENTING'],
  ['BeRightBack', 'AWAY'],
  ['OffWork', 'OFFLINE'],
  ['Offline', 'OFFLINE'],
]);

/** What somebody does who is out of the office, and how that shows. */
const OUT_OF_OFFICE = new Map<string, Status>([
  ['Available', 'ONLINEOOO'],
  ['Busy', 'BUSYOOO'],
  ['DoNotDisturb', 'PRESENTING'],
]);

/** The badge that tells whether the person can be reached. */
function badgeOf({ activity, isoutofoffice }: ContactProfile) {
  // Out of office, "Busy" gives BUSYOOO and the texts BUSY and OOO; "Away" is not in that table,
  // so it gives OOO and that text alone.
  const own = isoutofoffice ? OUT_OF_OFFICE.get(activity ?? '') : ACTIVITIES.get(activity ?? '');
  const [badgeValueState, badgeIcon] = STATUSES[own ?? (isoutofoffice ? 'OOO' : 'OFFLINE')];
  const texts = [
    ...(isoutofoffice && !own
      ? []
      : [getText(own && activity ? activity.toUpperCase() : 'OFFLINE')]),
    ...(isoutofoffice ? [getText('OOO')] : []),
  ];
  return { badgeValueState, badgeIcon, badgeTooltip: texts.join(', ') };
}

export default badgeOf;
