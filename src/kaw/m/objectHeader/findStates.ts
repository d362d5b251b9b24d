/** The attributes and statuses of an object header that have something to show. */
import Log from '../../base/Log.ts';
import type { Control } from '../../ui/core/Control.ts';
import type { ObjectAttribute } from '../ObjectAttribute.ts';
import type { ObjectHeader } from '../ObjectHeader.ts';
import { ObjectStatus } from '../ObjectStatus.ts';

/**
 * Both lists keep the order in which they are shown. Statuses are typed as plain controls because
 * progress indicators may be among them.
 */
export interface States {
  attributes: ObjectAttribute[];
  statuses: Control[];
}

/** Warns of controls that are no statuses. A condensed header has room for its first attribute only. */
function findStates(header: ObjectHeader): States {
  if (header.getCondensed() && !header.getResponsive()) {
    // The cut comes before the filter: if the first attribute is hidden or empty, the header shows
    // none, and the second does not move up.
    return { attributes: header.getAttributes().slice(0, 1).filter(showsAttribute), statuses: [] };
  }
  // The two single statuses may be unset. They come before those of the aggregation and need only
  // be visible to count.
  const singles = [header.getFirstStatus(), header.getSecondStatus()].filter((status) => !!status);
  return {
    attributes: header.getAttributes().filter(showsAttribute),
    statuses: [
      ...singles.filter((status) => status.getVisible()),
      ...header.getStatuses().filter((status) => status.getVisible() && showsStatus(status)),
    ],
  };
}

export default findStates;

function showsAttribute(attribute: ObjectAttribute): boolean {
  return attribute.getVisible() && !attribute._isEmpty();
}

/**
 * Called for visible controls only, so a hidden control of a wrong kind brings no warning.
 */
function showsStatus(control: Control): boolean {
  if (control instanceof ObjectStatus) {
    return !control._isEmpty();
  }
  if (control.isA('kaw.m.ProgressIndicator')) {
    return true;
  }
  Log.warning(
    'Only kaw.m.ObjectStatus or kaw.m.ProgressIndicator are allowed in "kaw.m.ObjectHeader.statuses" aggregation.' +
      ` Current object is ${control.getMetadata().getName()} with id "${control.getId()}"`,
    null,
    'kaw.m.ObjectHeader',
  );
  return false;
}
